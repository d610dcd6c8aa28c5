#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/core/global.h"
#include "engine/core/type_name.h"

namespace services {

// Whether the player's region asks for consent to personalised ads.
NAMED_ENUM(ConsentDialogState, Unknown, Applies, DoesNotApply);
enum class BannerPosition { TopCenter };

struct SdkConfiguration {
    services::ConsentDialogState ConsentDialogState = services::ConsentDialogState::Unknown;
};

struct AdReward {
    std::string Label;
    int Amount = 0;
};

// Each comes in a frame after the call that caused it, with the ad unit.
struct MaxSdkCallbacks {
    using UnitEvent = engine::Event<const std::string&>;
    using FailureEvent = engine::Event<const std::string&, int>;  // with an error code

    static MaxSdkCallbacks& All();

    engine::Event<const SdkConfiguration&> OnSdkInitializedEvent;  // once
    UnitEvent OnInterstitialLoadedEvent, OnInterstitialDisplayedEvent, OnInterstitialClickedEvent,
        OnInterstitialHiddenEvent;
    FailureEvent OnInterstitialLoadFailedEvent, OnInterstitialAdFailedToDisplayEvent;
    UnitEvent OnRewardedAdLoadedEvent, OnRewardedAdDisplayedEvent, OnRewardedAdHiddenEvent;
    FailureEvent OnRewardedAdLoadFailedEvent, OnRewardedAdFailedToDisplayEvent;
    engine::Event<const std::string&, const AdReward&> OnRewardedAdReceivedRewardEvent;  // before it is hidden
    UnitEvent OnBannerAdLoadedEvent;
    FailureEvent OnBannerAdLoadFailedEvent;
};

// The ad service. The local one, the host "ads", has nothing but our own cards: the tips of data/house_ads.json.
// One load serves one show. A show is reported as displayed and later as hidden, or else as failed.
class MaxSdk {
public:
    static void SetSdkKey(std::string key);
    static void SetUserId(std::string id);
    static void InitializeSdk();  // keeps trying; loads wait for it

    static void LoadInterstitial(const std::string& unit);
    static bool IsInterstitialReady(const std::string& unit);
    static void ShowInterstitial(const std::string& unit);

    static void LoadRewardedAd(const std::string& unit);
    static bool IsRewardedAdReady(const std::string& unit);
    static void ShowRewardedAd(const std::string& unit);

    static void CreateBanner(const std::string& unit, BannerPosition position);
    static void ShowBanner(const std::string& unit);  // as soon as it has loaded
    static void HideBanner(const std::string& unit);

    static bool HasUserConsent() { return false; }  // it personalises nothing, and is never told
    static void ShowMediationDebugger();            // logs what is loaded
};

struct MaxSdkUtils {
    // In canvas units, and the same for every width.
    static constexpr float GetAdaptiveBannerHeight(float /*width*/) { return 80; }
};

}  // namespace services
