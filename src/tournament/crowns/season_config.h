#pragma once

#include "engine/system/json.h"

// A season of crowns.
struct SeasonConfig {
    std::string Id, Name, Theme;
    std::int64_t Start = 0, End = 0;  // its first and its last second, since 1970
    JSON_FIELDS(Id, Name, Theme, Start, End)
};
