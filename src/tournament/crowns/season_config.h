#pragma once

#include "engine/system/json.h"

// A season of crowns.
struct SeasonConfig {
    bool IsActiveSeason() const;
    bool IsLastSeason() const;  // it is over
    bool IsUpcomingSeason() const;
    std::string GetStartMonth() const;  // "Jan"
    std::string GetEndMonth() const;
    std::string GetSeasonPeriod() const;  // "Jan-Mar"

    std::string Id, Name, Theme;
    std::int64_t Start = 0, End = 0;  // its first and its last second, since 1970
    JSON_FIELDS(Id, Name, Theme, Start, End)
};
