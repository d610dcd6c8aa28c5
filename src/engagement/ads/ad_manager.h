#pragma once

#include "engine/core.h"

class AdManagerImpl;
class AdSettings;
class FirstTimeAdsABController;
class IStatisticsManager;

// Bit flags: before a game's first round, and after a round.
NAMED_ENUM(InterstitialPlacements, None = 0, PreRoll = 1, RoundOver = 2, All = -1);

struct InterstitialPlacementExtensions {
    static constexpr bool Contains(InterstitialPlacements a, InterstitialPlacements b) { return int(a) & int(b); }
};

// The game's one door to advertising. Before Initialize there is no ad: questions answer no, and requests are dropped.
class AdManager : public Trackable {
public:
    // The ad units are configured under these names.
    NESTED_NAMED_ENUM(RewardedAdLocation, Unknown, OFFER_XP_BONUS, OFFER_COINS, OFFER_GoldenHand, OFFER_LEVELUP_COINS,
                      OFFER_RECHARGE);
    NESTED_NAMED_ENUM(InterstitialLocation, INTERSTITIAL_GAME);
    NESTED_NAMED_ENUM(BannerLocation, BANNER_GAME);

    // Each is called once, inside the call or much later: take `this` through Bind.
    using InterstitialHandler = std::function<void(bool shownAndClosed)>;
    using RewardedHandler = std::function<void(bool earned, int amount)>;

    static constexpr std::string_view InterstitialAdCompleted = "AdManager.interstitialAdCompleted";
    static constexpr std::string_view RewardedVideoDisplayed = "AdManager.rewardedVideoDisplayed";
    static constexpr std::string_view RewardedVideoCompleted = "AdManager.rewardedVideoCompleted";
    static constexpr std::string_view RewardedVideoDismissed = "AdManager.rewardedVideoDismissed";
    static constexpr std::string_view RewardedVideoAvailable = "AdManager.rewardedVideoLoaded";  // with the unit
    static constexpr std::string_view BannerShownNotification = "AdManager.bannerShown";
    static constexpr std::string_view BannerDestroyNotification = "AdManager.bannerDestroy";
    static constexpr const char* AppLovinMediationId = "applovin";
    static constexpr const char* MediationPlatformKey = "admanager.mediationId";

    static inline Global<Ref<AdManager>> sharedManager;  // the first that was initialised
    static inline Global<Event<>> onInitialized;         // the ad service has started

    AdManager();
    ~AdManager() override;
    void Initialize(IStatisticsManager& statisticsManager);

    static AdManagerImpl* Impl();  // null without a manager
    static void OnInitialized() { onInitialized->InvokeGuarded("AdManager.onInitialized"); }
    static bool IsAdSdkInitialized();
    static bool SessionState();  // the player has been away long enough for a new ad session
    static bool FirstAdShown();  // an interstitial was ever completed on this device
    static int InterstitialsShownInSession();
    static int RewardedShownInSession();
    bool IsValidSessionForAds() const;  // the player has played long enough to see interstitials
    bool AdsDisable() const;            // by the club; banners and videos stay

    // `force` skips the tests for the club and for new players.
    static void PrepareInterstitial(bool force);
    static void PrepareInterstitialBetweenAds(std::string_view source);
    static bool HasInterstitial();
    // `force` skips the wait between two of them.
    static void ShowInterstitialAd(InterstitialHandler handler, InterstitialPlacements placement, bool force);
    static void SignalInterstitialComplete(InterstitialHandler handler, bool success);  // in the next frame

    // Features show their videos through RewardedAdsAttemptableDialog.
    static void LoadRewardedVideo(RewardedAdLocation location);
    static void LoadRewardedVideos(const std::vector<RewardedAdLocation>& locations);
    static bool HasIncentivizedAd(RewardedAdLocation location);
    static void ShowIncentivizedAd(RewardedAdLocation location, RewardedHandler handler);

    static bool BannersEnabled();
    static bool IsValidSessionForBannerAds();
    static bool BannersIsAvailable() { return BannersEnabled() && IsValidSessionForBannerAds(); }
    static bool IsBannerAllowedOnDevice();
    static void InvokeBanner();
    static void DestroyBanner();  // only hides it
    static bool CheckBannersActivated();
    static float GetBannerHeight();  // in canvas units

    std::string LastMediationPlatform() const;
    void SetLastMediationPlatform(std::string platform);
    void UpdateMediationPlatform();

    // For the debug console.
    static AdSettings& AdSettingsData();  // throws before Initialize
    static bool GetInterStitialState();
    static bool GetBanerState();
    static float GetInterstitialTime();  // the seconds that must lie between two interstitials
    static float GetTimeToShoeAD();      // those of them that have passed
    static void SetDebugAdState(bool state);
    static bool Test_LoadInterstitial(const std::string& id);  // whether it was loaded already
    static void Test_ShowInterstitial(const std::string& id);
    static bool Test_LoadRewardedVideo(const std::string& id);
    static void Test_ShowRewardedVideo(const std::string& id, RewardedHandler handler);

    // A console line, unless the settings' debug mode is off.
    template <class... Arguments>
    static void Log(std::string_view text, const Arguments&... arguments) {
        WriteLog(text, {FormatArgument(arguments)...});
    }

private:
    static void WriteLog(std::string_view text, std::initializer_list<FormatArgument> arguments);
    void LoadMediation();

    IStatisticsManager* _statisticsManager = nullptr;
    std::unique_ptr<FirstTimeAdsABController> _firstTimeAdsAbController;
    std::unique_ptr<AdManagerImpl> _impl;
};
