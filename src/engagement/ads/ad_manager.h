#pragma once

#include <functional>
#include <string_view>

#include "foundation/logging/log_utils.h"

class IStatisticsManager;

enum class InterstitialPlacements { None = 0, PreRoll = 1, RoundOver = 2, All = -1 };

// The game's side of advertising. No ad is ever loaded or shown.
class AdManager {
public:
    enum class RewardedAdLocation {
        Unknown,
        OFFER_XP_BONUS,
        OFFER_COINS,
        OFFER_GoldenHand,
        OFFER_LEVELUP_COINS,
        OFFER_RECHARGE
    };

    static constexpr std::string_view RewardedVideoCompleted = "AdManager.rewardedVideoCompleted";

    void Initialize(IStatisticsManager&) { LogUtils::Log("Initialize AdManager", "red"); }

    static bool FirstAdShown() { return false; }
    static int InterstitialsShownInSession() { return 0; }
    static int RewardedShownInSession() { return 0; }
    static void LoadRewardedVideo(RewardedAdLocation) {}
    static void LoadRewardedVideos(const std::vector<RewardedAdLocation>&) {}
    static bool CheckBannersActivated() { return false; }
    static float GetBannerHeight() { return 0; }
    static void InvokeBanner() {}
    static void DestroyBanner() {}
    // `completed` hears whether one was displayed, inside the call or frames later.
    static void ShowInterstitialAd(std::function<void(bool)> completed, InterstitialPlacements, bool /*force*/) {
        completed(false);
    }
    static void PrepareInterstitial(bool /*force*/) {}
    static void PrepareInterstitialBetweenAds(std::string_view /*source*/) {}
};
