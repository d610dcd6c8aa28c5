#pragma once

#include <cstdint>
#include <string_view>

#include "services/device.h"

namespace Ombrix {

// What the game knows of its device. The platform's identifier is the same on every one.
class SystemInfoManager {
public:
    static std::string BundleVersion() { return services::Device::BundleVersion(); }
    static std::string BundleIdentifier() { return services::Device::PackageIdentifier(); }
    static std::string PlatformIdentifer() { return "goog"; }
    static bool IsReachable() { return services::Device::IsReachable(); }
};

// Versions are up to four numbers between points; missing ones count as 0. Anything else throws std::invalid_argument.
class BundleVersionUtils {
public:
    static std::uint64_t BundleVersionToInt(std::string_view bundleVersion);
    static bool DoesVersionMeetMinimum(std::string_view version, std::string_view minimum) {
        return BundleVersionToInt(version) >= BundleVersionToInt(minimum);
    }
};

}  // namespace Ombrix
