#pragma once

#include <string>

// What the game knows of its device: an Android phone whose app came from Google Play.
class SystemInfoManager {
public:
    static std::string PlatformIdentifer() { return "goog"; }
};
