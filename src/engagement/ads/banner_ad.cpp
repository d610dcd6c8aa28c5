#include "engagement/ads/banner_ad.h"

#include "analytics/system_info_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"

using Ombrix::SystemInfoManager;
using services::MaxSdk;

std::string BannerAd::BannerUnit() const { return FirstUnit(_units.AllBannerZones()); }

void BannerAd::CreateBanner(services::BannerPosition position) {
    if (!AdManager::BannersEnabled() || BannerUnit().empty()) return;
    if (!PlatformHasAds("CreateBanner: Banners disabled on current platform: {0}")) return;
    auto& sdk = services::MaxSdkCallbacks::All();
    sdk.OnBannerAdLoadedEvent.Add(
        this, [](const std::string& unit) { AdManager::Log("Ad Loaded Successfully - {0}", unit); });
    sdk.OnBannerAdLoadFailedEvent.Add(this, [](const std::string& unit, int code) {
        AdManager::Log("Ad Failed to Load! - {0} Error: {1}", unit, code);
    });
    AdManager::Log("CreateBanner: {0}", BannerUnit());
    AdLogCommand::Instance().AddLog("CreateBanner");
    MaxSdk::CreateBanner(BannerUnit(), position);
}

void BannerAd::InvokeBanner() {
    const bool isEnabled = AdManager::BannersEnabled(), isDue = AdManager::IsValidSessionForBannerAds();
    AdLogCommand::Instance().AddLog("InvokeBanner(Enabled and Valid Session)", isEnabled && isDue);
    AdLogCommand::Instance().AddLog("BannersEnabled", isEnabled);
    AdLogCommand::Instance().AddLog("IsValidSessionForAdsStatic", isDue);
    if (!isEnabled || !isDue || BannerUnit().empty()) return;
    MaxSdk::ShowBanner(BannerUnit());
    bannersActivated = true;
    NotificationManager::PostNotification(this, AdManager::BannerShownNotification);
}

void BannerAd::DestroyBanner() {
    if (!bannersActivated) return;
    MaxSdk::HideBanner(BannerUnit());
    NotificationManager::PostNotification(AdManager::BannerDestroyNotification);
    bannersActivated = false;
}

bool BannerAd::IsBannerAllowedOnDevice() {
    return !SystemInfoManager::IsRuntimeIOS() || !SystemInfoManager::IsTablet();
}
