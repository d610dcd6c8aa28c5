#include "engagement/ads/ad_settings.h"

#include "analytics/system_info_manager.h"
#include "engine/system/assets.h"
#include "foundation/core/app_controller.h"

using Ombrix::SystemInfoManager;

namespace {

const Ads* SectionForThisPlatform(const AdNetworkConfiguration& config) {
    const auto choose = [](const Ads& section, std::string_view logLine) {
        AdManager::Log(logLine);
        return &section;
    };
    if (SystemInfoManager::IsAmazonStore()) return choose(config.amazon, "Adding amazon config");
    if (SystemInfoManager::IsGooglePlay()) return choose(config.android, "Adding google play config");
    if (SystemInfoManager::IsBuildIOS()) return choose(config.iOS, "Adding ios config");
    return SystemInfoManager::IsRuntimeEditor() ? &config.editor : nullptr;
}

}  // namespace

void AdSettings::SetDebugMode(bool value) {
    Log::Info(Format("Updating debug mode: {0}", value));
    debugMode = value;
}

const AdNetworkConfiguration& AdNetworkConfiguration::Get(std::string_view name) {
    return Assets::Load<AdNetworkConfiguration>(name);
}

AdUnitConfiguration::AdUnitConfiguration(const AdNetworkConfiguration& config) {
    if (const Ads* section = SectionForThisPlatform(config)) {
        Add(section->interstitialAds, interstitialIdentifiers, {});
        Add(section->rewardedVideoAds, rewardedIdentifiers, "Adding RVA: {0}:{1}");
        Add(section->bannerAds, bannerIdentifiers, "Adding banner: {0}:{1}");
    }
    AdManager::Log("AdUnitConfiguration: " + Json::From(identifiers).Dump());
}

void AdUnitConfiguration::Add(const std::vector<AdLocation>& locations, Names& units, std::string_view logLine) {
    for (const AdLocation& location : locations) {
        if (SkipAdLocation(location.id)) continue;
        identifiers[location.id] = location.ResolvedAdUnitId();
        units.push_back(location.ResolvedAdUnitId());
        if (!logLine.empty()) AdManager::Log(logLine, location.id, units.back());
    }
}

bool AdUnitConfiguration::SkipAdLocation(std::string_view locationId) {
    return locationId.starts_with("TEST_") && !AppController::IsDebug() && !SystemInfoManager::IsRuntimeEditor();
}

std::string AdUnitConfiguration::GetValue(const std::string& id) const {
    if (const std::string* unit = identifiers.Find(id)) return *unit;
    Log::Error(Format("AdManager: GetValue failed for id: {0}", id));
    return {};
}

std::string AdUnitConfiguration::GetIdentifiersKey(std::string_view adUnitId) const {
    for (const auto& [id, unit] : identifiers)
        if (unit == adUnitId) return id;
    return {};
}

AdUnitConfiguration::Names AdUnitConfiguration::AllIdentifiers() const {
    Names units;
    for (const auto& [id, unit] : identifiers) units.push_back(unit);
    return units;
}

AdUnitConfiguration::Names AdUnitConfiguration::AllZones() const {
    Names ids;
    for (const auto& [id, unit] : identifiers) ids.push_back(id);
    return ids;
}

std::string FirstUnit(const AdUnitConfiguration::Names& units) { return units.empty() ? "" : units.front(); }

bool PlatformHasAds(std::string_view otherwise) {
    if (SystemInfoManager::IsRuntimePlatform(RuntimePlatform::Android, RuntimePlatform::IPhonePlayer)) return true;
    if (!otherwise.empty()) AdManager::Log(otherwise, SystemInfoManager::Platform());
    return false;
}
