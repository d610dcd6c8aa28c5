#pragma once

#include "engine/system/json.h"

namespace services {

// The title data as it ships: for each key, the text of its file in assets/data/title_data/. The cloud serves it, and
// the game has it built in. Throws a JsonError that names a faulty file.
const engine::Json& ShippedTitleData();

}  // namespace services
