#pragma once

#include "engagement/ads/ad_settings.h"

// What AdManager needs of a mediation service; the calls mean what they mean there.
class AdManagerImpl : public Trackable {
public:
    using Location = AdManager::RewardedAdLocation;

    virtual int InterstitialsShownInSession() const = 0;
    virtual int RewardedShownInSession() const = 0;
    virtual bool sessionState() const = 0;
    virtual AdSettings& AdSettingsData() = 0;
    virtual bool IsAdSdkInitialized() const = 0;
    virtual bool FirstAdShown() const = 0;
    virtual void SetFirstAdShown(bool value) = 0;
    virtual float GetBannerHeight() const = 0;
    virtual void Initialize() = 0;

    virtual void PrepareInterstitial(bool force) = 0;
    virtual bool HasInterstitial() const = 0;
    virtual void ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement,
                                    bool force) = 0;
    virtual bool GetInterStitialState() const = 0;
    virtual bool GetBanerState() const = 0;
    virtual float GetInterstitialTime() const = 0;
    virtual float GetTimeToShoeAD() const = 0;
    virtual void SetDebugAdState(bool state) = 0;

    virtual void InvokeBanner() = 0;
    virtual void DestroyBanner() = 0;
    virtual bool CheckBannersActivated() const = 0;
    virtual bool IsBannerAllowedOnDevice() const { return true; }

    virtual void ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler) = 0;
    virtual bool HasIncentivizedAd(Location location) const = 0;
    virtual void LoadRewardedVideo(Location location) = 0;
    virtual void LoadRewardedVideos(const std::vector<Location>& locations) = 0;

    virtual bool Test_LoadInterstitial(const std::string& id) = 0;
    virtual void Test_ShowInterstitial(const std::string& id) = 0;
    virtual bool Test_LoadRewardedVideo(const std::string& id) = 0;
    virtual void Test_ShowRewardedVideo(const std::string& id, AdManager::RewardedHandler handler) = 0;
};
