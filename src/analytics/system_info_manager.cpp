#include "analytics/system_info_manager.h"

#include "analytics/client/system_info_impl.h"
#include "engine/system/json.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "services/device.h"

namespace Ombrix {
namespace {

Global<std::unique_ptr<SystemInfoManager::SystemInfoImpl>> s_systemInfoImpl;

SystemInfoManager::SystemInfoImpl& Provider() {
    auto& provider = *s_systemInfoImpl;
    if (!provider) {
        provider = std::make_unique<SystemInfoManager::SystemInfoAndroid>();
        services::Device::Initialize(Bind(provider.get(), &SystemInfoManager::SystemInfoImpl::onReachabilityUpdated));
    }
    return *provider;
}

}  // namespace

std::string SystemInfoManager::BundleVersion() { return Provider().bundleVersion(); }
std::string SystemInfoManager::BundleIdentifier() { return Provider().bundleIdentifier(); }
std::string SystemInfoManager::AdvertisingIdentifier() { return Provider().advertisingIdentifier(); }
std::string SystemInfoManager::VendorIdentifier() { return Provider().vendorIdentifier(); }
std::string SystemInfoManager::Locale() { return Provider().locale(); }
float SystemInfoManager::ApiLevel() { return Provider().ApiLevel(); }
SystemInfoManager::DeviceType SystemInfoManager::deviceType() { return Provider().deviceType(); }
std::string SystemInfoManager::PlatformIdentifer() { return Provider().PlatformIdentifer(); }
bool SystemInfoManager::IsAmazonStore() { return Provider().IsAmazonStore(); }
bool SystemInfoManager::IsGooglePlay() { return Provider().IsGoogleStore(); }
bool SystemInfoManager::IsBuildAndroid() { return Provider().IsBuildAndroid(); }
bool SystemInfoManager::IsBuildIOS() { return Provider().IsBuildIOS(); }
bool SystemInfoManager::IsBuildWebGL() { return Provider().IsBuildWebGL(); }
bool SystemInfoManager::IsReachable() { return Provider().IsReachable(); }
SystemInfoManager::Reachability SystemInfoManager::CurrentReachability() { return Provider().lastReachabilty; }
bool SystemInfoManager::CanOpenApp(std::string_view appIdentifer) { return Provider().CanOpenApp(appIdentifer); }
std::string SystemInfoManager::Platform() { return IsAmazonStore() ? "amazon" : "google"; }

std::string SystemInfoManager::GetDiagnosticInfo() {
    const Json facts = Json::Object{{"bundleVersion", BundleVersion()},
                                    {"bundleIdentifier", BundleIdentifier()},
                                    {"deviceModel", services::Device::Model()},
                                    {"deviceType", EnumName(deviceType())},
                                    {"operatingSystem", System::OperatingSystem()},
                                    {"platform", Platform()}};
    return facts.Dump();
}

void SystemInfoManager::SetClipboardContents(const std::string& text) {
    Provider().SetClipboardContents(text);
    OnCopiedToClipboard->InvokeGuarded("OnCopiedToClipboard", text);
}

bool SystemInfoManager::CheckMinimumBundleVersion(std::optional<std::string_view> minimumBundleVersion) {
    return minimumBundleVersion && BundleVersionUtils::DoesVersionMeetMinimum(BundleVersion(), *minimumBundleVersion);
}

bool SystemInfoManager::CheckMinimumBundleVersiovnV2(std::string_view minimumBundleVersion) {
    return minimumBundleVersion.empty() || CheckMinimumBundleVersion(minimumBundleVersion);
}

std::uint64_t BundleVersionUtils::BundleVersionToInt(std::string_view bundleVersion) {
    constexpr int kShifts[] = {48, 40, 32, 0};
    const auto parts = Split(bundleVersion, '.');
    std::uint64_t packed = 0;
    for (std::size_t i = 0; i < std::min(parts.size(), std::size(kShifts)); ++i) {
        const auto number = ParseInteger(parts[i]);
        if (!number || *number < 0) throw std::invalid_argument(Format("\"{0}\" is no version", bundleVersion));
        packed += static_cast<std::uint64_t>(*number) << kShifts[i];
    }
    return packed;
}

}  // namespace Ombrix

constexpr std::string_view kTestBuildKey = "IsTestFlightBuildOverride";

std::optional<bool> TestFlightUtility::IsTestFlightBuildOverride() {
    if (!Preferences::HasKey(kTestBuildKey)) return std::nullopt;
    return Preferences::GetInt(kTestBuildKey) != 0;
}

void TestFlightUtility::SetIsTestFlightBuildOverride(std::optional<bool> value) {
    if (value) return Preferences::SetInt(kTestBuildKey, *value);
    Preferences::DeleteKey(kTestBuildKey);
}
