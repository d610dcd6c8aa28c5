#pragma once

#include <string_view>

// The game's side of the cloud back end. Nobody signs in, so there is no player with tags.
class PlayFabManager {
public:
    static bool HasPlayerTag(std::string_view /*tagName*/) { return false; }
};
