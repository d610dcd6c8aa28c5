#pragma once

#include "engagement/ads/ad_manager_impl.h"
#include "engagement/ads/banner_ad.h"
#include "engagement/ads/interstitial_ads.h"
#include "engagement/ads/rewarded_videos.h"

// Starts services::MaxSdk, and passes each call on to the part that it is meant for.
class AdManagerApplovin : public AdManagerImpl {
public:
    static constexpr const char* configurationFileName = "AppLovinAdNetworkConfiguration";

    explicit AdManagerApplovin(const AdManager& adManager) : _adManager(adManager) {}
    void Initialize() override;
    bool IsAdSdkInitialized() const override { return _isAdSdkInitialized; }

    bool sessionState() const override { return _session.sessionState(); }
    AdSettings& AdSettingsData() override { return _session.AdSettingsData(); }
    void SetDebugAdState(bool state) override { AdSettingsData().SetDebugMode(state); }
    float GetInterstitialTime() const override { return _session.GetInterstitialTime(); }
    float GetTimeToShoeAD() const override { return _session.GetTimeBeforeLastInterShow(); }

    bool FirstAdShown() const override { return _interstitials.FirstAdShown(); }
    void SetFirstAdShown(bool value) override { _interstitials.SetFirstAdShown(value); }
    int InterstitialsShownInSession() const override { return _interstitials.InterstitialsShownInSession(); }
    void PrepareInterstitial(bool force) override { _interstitials.PrepareInterstitial(force); }
    bool HasInterstitial() const override { return _interstitials.HasInterstitial(); }
    void ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement,
                            bool force) override {
        _interstitials.ShowInterstitialAd(std::move(handler), placement, force);
    }
    bool GetInterStitialState() const override { return _interstitials.GetInterStitialState(); }
    bool Test_LoadInterstitial(const std::string& id) override { return _interstitials.Test_LoadInterstitial(id); }
    void Test_ShowInterstitial(const std::string&) override { _interstitials.Test_ShowInterstitial(); }

    int RewardedShownInSession() const override { return _videos.RewardedShownInSession(); }
    void LoadRewardedVideo(Location location) override { LoadRewardedVideos({location}); }
    void LoadRewardedVideos(const std::vector<Location>& locations) override { _videos.LoadRewardedVideos(locations); }
    bool HasIncentivizedAd(Location location) const override { return _videos.HasIncentivizedAd(location); }
    void ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler) override {
        _videos.ShowIncentivizedAd(location, std::move(handler));
    }
    bool Test_LoadRewardedVideo(const std::string& id) override { return _videos.Test_LoadRewardedVideo(id); }
    void Test_ShowRewardedVideo(const std::string&, AdManager::RewardedHandler handler) override {
        _videos.Test_ShowRewardedVideo(std::move(handler));
    }

    void InvokeBanner() override { _banner.InvokeBanner(); }
    void DestroyBanner() override { _banner.DestroyBanner(); }
    bool CheckBannersActivated() const override { return _banner.CheckBannersActivated(); }
    float GetBannerHeight() const override { return services::MaxSdkUtils::GetAdaptiveBannerHeight(-1); }
    bool IsBannerAllowedOnDevice() const override { return _banner.IsBannerAllowedOnDevice(); }
    bool GetBanerState() const override { return _loads.IsLoaded(_banner.BannerUnit()); }

private:
    void OnSdkInitialized(const services::SdkConfiguration& configuration);
    Routine FinishInitialization();
    void OnApplicationPause(bool paused);

    const AdManager& _adManager;
    AdUnitConfiguration adUnitConfiguration;
    AdLoads _loads;
    AdSession _session{_adManager};
    InterstitialAds _interstitials{_adManager, adUnitConfiguration, _loads, _session};
    RewardedVideos _videos{adUnitConfiguration, _loads};
    BannerAd _banner{adUnitConfiguration};
    bool _isAdSdkInitialized = false;  // the first ads have been asked for
    bool hasPaused = false;
};
