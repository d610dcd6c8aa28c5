#pragma once

#include <string>

namespace services {

// The device that the game runs on, and how the game is installed there.
class Device {
public:
    static std::string BundleVersion();
    static std::string PackageIdentifier();
    static bool IsIPhone() { return false; }
    // It has a network, whatever answers there: false only while the local network is switched to offline.
    static bool IsReachable();
};

}  // namespace services
