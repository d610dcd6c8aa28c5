#pragma once

#include <map>

#include "engagement/ads/ad_manager_impl.h"

enum class ABTestPredefinedVariable;

// Loads, paces and shows the ads of services::MaxSdk.
class AdManagerApplovin : public AdManagerImpl {
public:
    static constexpr const char* keyEndAppTime = "adManager:exitTime";
    static constexpr const char* keyTimeBeforeLastInt = "adManager:timeBeforeLastInter";
    static constexpr const char* keyFirstAdShown = "firstAdShown";
    static constexpr const char* configurationFileName = "AppLovinAdNetworkConfiguration";

    void Initialize(AdManager& adManager) override;
    bool IsAdSdkInitialized() const override { return _isAdSdkInitialized; }
    bool sessionState() const override { return _sessionState; }
    AdSettings& AdSettingsData() override { return adSettings; }
    void SetDebugAdState(bool state) override { adSettings.SetDebugMode(state); }
    bool FirstAdShown() const override;
    void SetFirstAdShown(bool value) override;
    int InterstitialsShownInSession() const override { return _interstitialsShownInSession; }
    int RewardedShownInSession() const override { return _rewardedShownInSession; }

    void PrepareInterstitial(bool force) override;
    bool HasInterstitial() const override;
    void ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement,
                            bool force) override;
    bool GetInterStitialState() const override { return IsLoaded(InterstitialUnit()); }
    float GetInterstitialTime() const override { return adInterstitialTimer; }
    float GetTimeToShoeAD() const override { return GetTimeBeforeLastInterShow(); }
    bool Test_LoadInterstitial(const std::string& id) override;
    void Test_ShowInterstitial(const std::string& id) override;

    void LoadRewardedVideo(Location location) override { LoadRewardedVideos({location}); }
    void LoadRewardedVideos(const std::vector<Location>& locations) override;
    bool HasIncentivizedAd(Location location) const override;
    void ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler) override;
    bool Test_LoadRewardedVideo(const std::string& id) override;
    void Test_ShowRewardedVideo(const std::string& id, AdManager::RewardedHandler handler) override;

    void InvokeBanner() override;
    void DestroyBanner() override;
    bool CheckBannersActivated() const override { return bannersActivated; }
    float GetBannerHeight() const override { return services::MaxSdkUtils::GetAdaptiveBannerHeight(-1); }
    bool IsBannerAllowedOnDevice() const override;
    bool GetBanerState() const override { return IsLoaded(BannerUnit()); }

private:
    using Unit = std::string;

    // Start-up and ad sessions
    void OnSdkInitialized(const services::SdkConfiguration& configuration);
    Routine FinishInitialization();
    void InitializeAdSettings();
    InterstitialPlacements GetActiveInterstitialPlacements() const;
    void UpdateParametresByLevel();
    static float CurrentAdInterstitialParameters(ABTestPredefinedVariable variable, float defaultValue);
    static std::size_t GetIndexByLevel(std::size_t length);
    void CheckNewSession();
    void SetAdInterstitialTime(bool isNewSession);
    void OnApplicationPause(bool paused);
    void SaveExitAdData() const;
    float GetTimeBeforeLastInterShow() const;

    // Loads
    bool IsLoaded(const Unit& unit) const { return loadedAds.contains(unit) && loadedAds.at(unit); }
    void IncrementAdLoadFailureCount(const Unit& unit) { ++adLoadFailureCount[unit]; }
    void ResetAdLoadFailureCount(const Unit& unit) { adLoadFailureCount.erase(unit); }
    int GetAdLoadFailureCount(const Unit& unit) const;
    float GetBackoffDelay(const Unit& unit) const;
    void SetAdRequestTime(const Unit& unit) { adLoadTime[unit] = Clock::UtcNow(); }
    void MathTimeAdFill(const Unit& unit) const;
    void NoteLoaded(const Unit& unit);

    // Interstitials
    Unit InterstitialUnit() const;
    void ListenToInterstitials();
    void RequestInterstitialAd();
    Routine _requestInterstitialAd();
    bool CanShowNewInterstitial(bool force);
    void _ShowInterstitialAd(AdManager::InterstitialHandler handler);
    void SignalInterstitialComplete(bool success);

    // Rewarded videos
    void ListenToRewardedVideos();
    void PrepareRewardedVideos();
    void LoadRewardedVideo(const Unit& unit, float delay);
    void RequestRewardedVideo(const Unit& unit);
    bool HasRewardedVideo(const Unit& unit) const;
    void ShowRewardedVideo(const Unit& unit) { services::MaxSdk::ShowRewardedAd(unit); }
    void SignalRewardedVideoComplete(const services::AdReward* reward);

    // The banner
    Unit BannerUnit() const;
    void CreateBanner();

    Ref<AdManager> _adManager;
    bool mediationInitializationComplete = false;  // the service has started
    bool _isAdSdkInitialized = false;              // and the first ads have been asked for
    bool hasPaused = false, _sessionState = true, bannersActivated = false;
    bool _hasSettings = false;  // the remote variables have been read, and the wait has begun
    UtcTime lastDisplayTime;    // from which that wait counts
    int _interstitialsShownInSession = 0, _rewardedShownInSession = 0;
    std::map<Unit, bool> loadedAds;
    std::map<Unit, int> adLoadFailureCount;
    std::map<Unit, UtcTime> adLoadTime;
    double adRequestTime = 0;  // of the first video, in real time
    RoutineHandle _interstitialRequest;
    AdManager::InterstitialHandler interstitialCompletionHandler;
    AdManager::RewardedHandler incentivizedCompletionHandler;
};
