#pragma once

#include <string_view>

#include "engine/system/json.h"

namespace services {

// A service's addresses, keys and ids: its section of assets/data/services.json, and over that, member by member, what
// the player's own services.json in the persistent folder says. What is faulty there, the file or one member, is logged
// and ignored.
const engine::Json& SettingsOf(std::string_view service);

}  // namespace services
