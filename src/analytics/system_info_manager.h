#pragma once

#include "engine/core.h"

NAMED_ENUM(RuntimePlatform, Android, IPhonePlayer, WebGLPlayer, Editor);

namespace Ombrix {

// What the game knows of its device and of how it is installed there.
class SystemInfoManager {
public:
    NESTED_NAMED_ENUM(DeviceType, Uninitialized, Phone, Tablet, Desktop, Web, Unknown);
    NESTED_NAMED_ENUM(Reachability, Unknown, NotReachable, ReachableViaWiFi, ReachableViaWWAN);
    class SystemInfoImpl;
    class SystemInfoAndroid;
    class SystemInfoDummy;

    static constexpr std::string_view ReachabilityUpdatedNotification = "sim:ReachabilityUpdatedNotification";
    static inline Global<Event<>> OnReachabilityChanged;
    static inline Global<Event<const std::string&>> OnCopiedToClipboard;

    static std::string BundleVersion();
    static std::string BundleIdentifier();
    static std::string AdvertisingIdentifier();  // empty if the device has none
    static std::string VendorIdentifier();       // likewise
    static std::string Locale();
    static float ApiLevel();
    static DeviceType deviceType();
    static bool IsTablet() { return deviceType() == DeviceType::Tablet; }
    static bool IsPhone() { return deviceType() == DeviceType::Phone; }
    static std::string GetDiagnosticInfo();

    static std::string Platform();           // "google" or "amazon"
    static std::string PlatformIdentifer();  // "goog" or "amzn"
    static bool IsAmazonStore();
    static bool IsGooglePlay();
    static bool IsBuildAndroid();
    static bool IsBuildIOS();
    static bool IsBuildWebGL();
    template <std::same_as<RuntimePlatform>... Platforms>
    static bool IsRuntimePlatform(Platforms... platforms) {
        return ((platforms == RuntimePlatform::Android) || ...);
    }
    static bool IsRuntimeEditor() { return IsRuntimePlatform(RuntimePlatform::Editor); }
    static bool IsFacebook() { return IsRuntimePlatform(RuntimePlatform::WebGLPlayer); }
    static bool IsRuntimeAndroid() { return IsBuildAndroid() && IsRuntimePlatform(RuntimePlatform::Android); }
    static bool IsRuntimeIOS() { return IsBuildIOS() && IsRuntimePlatform(RuntimePlatform::IPhonePlayer); }
    static bool IsRuntimeWebGL() { return IsBuildWebGL() && IsRuntimePlatform(RuntimePlatform::WebGLPlayer); }
    static bool IsRunTimeGooglePlay() { return IsRuntimeAndroid() && IsGooglePlay(); }
    static bool IsRuntimeAmazon() { return IsRuntimeAndroid() && IsAmazonStore(); }
    static bool CanOpenApp(std::string_view appIdentifer);

    // Whether there is a network, whatever answers there.
    static bool IsReachable();
    static Reachability CurrentReachability();

    static void SetClipboardContents(const std::string& text);

    // Without a minimum the first says no, the second yes. A text that is no version throws.
    static bool CheckMinimumBundleVersion(std::optional<std::string_view> minimumBundleVersion);
    static bool CheckMinimumBundleVersiovnV2(std::string_view minimumBundleVersion);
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

// The stored switch that makes this a test build.
class TestFlightUtility {
public:
    static std::optional<bool> IsTestFlightBuildOverride();
    static void SetIsTestFlightBuildOverride(std::optional<bool> value);
    static bool IsTestFlightBuild() { return IsTestFlightBuildOverride().value_or(false); }
};
