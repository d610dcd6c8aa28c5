#pragma once

#include <functional>
#include <string>

namespace services {

// The device that the game runs on, and how the game is installed there: the section "device" of the settings.
class Device {
public:
    // `onReachabilityUpdated` hears "ReachableViaWiFi" or "NotReachable": at once, and in the frame after each change.
    // The device has no network only while the local network is switched to offline.
    static void Initialize(std::function<void(const std::string&)> onReachabilityUpdated);

    static std::string BundleVersion();
    static std::string PackageIdentifier();
    static std::string AdvertisingIdentifier();
    static std::string Type();  // "Phone" or "Tablet"
    static std::string Model();
    static float ApiLevel();
    static bool IsPackageFromAmazon();
    static bool IsIPhone() { return false; }
};

}  // namespace services
