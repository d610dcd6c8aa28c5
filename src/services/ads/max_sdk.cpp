#include "services/ads/max_sdk.h"

#include <set>

#include "engine/core.h"
#include "engine/system/preferences.h"
#include "services/ads/house_ads.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

constexpr const char* kNextTipKey = "houseAds:nextTip";
constexpr float kTimeOutSeconds = 10, kSecondsBetweenStarts = 5;
constexpr float kNextFrame = 0.001f;
enum ErrorCode { kNoAnswer = -1, kNotReady = -2 };

struct Shelf {
    std::set<std::string> loading, ready;  // units
};

struct Sdk {
    std::string key, userId;
    bool isStarted = false, isCardUp = false, isBannerWanted = false, isBannerUp = false;
    Shelf interstitials, videos, banners;
    Event<> onStarted;
};

Global<Sdk> sdk;
Global<MaxSdkCallbacks> callbacks;

const LocalHost localAds("ads", [](const HttpRequest&) {
    const Json answer = Json::Object{{"consentState", EnumName(HouseAds::Get().consentState)}};
    return HttpResponse{.status = 200, .body = answer.Dump()};
});

void Ask(std::string_view what, const std::string& unit, HttpReply onResponse) {
    const Json body = Json::Object{{"key", sdk->key}, {"user", sdk->userId}, {"unit", unit}};
    Http::Send({.method = HttpMethod::Post,
                .url = Format("{0}/{1}", SettingsOf("ads")["address"].Or(""), what),
                .body = body.Dump(),
                .timeoutSeconds = kTimeOutSeconds},
               std::move(onResponse));
}

const HouseAds::Tip& NextTip() {
    const std::vector<HouseAds::Tip>& tips = HouseAds::Get().tips;
    const std::size_t index = static_cast<unsigned>(Preferences::GetInt(kNextTipKey)) % tips.size();
    Preferences::SetInt(kNextTipKey, static_cast<int>(index + 1));
    return tips[index];
}

void UpdateBanner() {
    const bool isDue = sdk->isBannerWanted && !sdk->banners.ready.empty();
    if (std::exchange(sdk->isBannerUp, isDue) != isDue) AdWindows::setBanner(isDue ? &NextTip() : nullptr);
}

void Load(Shelf& shelf, const std::string& unit, const MaxSdkCallbacks::UnitEvent& loaded,
          const MaxSdkCallbacks::FailureEvent& failed) {
    if (!shelf.loading.insert(unit).second) return;
    const auto onResponse = [&shelf, unit, &loaded, &failed](const HttpResponse& response) {
        shelf.loading.erase(unit);
        if (response.status != 200)
            return failed.InvokeGuarded("an ad's failure", unit, response.status ? response.status : int(kNoAnswer));
        shelf.ready.insert(unit);
        UpdateBanner();
        loaded.InvokeGuarded("an ad's arrival", unit);
    };
    const auto send = [unit, onResponse] { Ask("load", unit, onResponse); };
    if (sdk->isStarted) return send();
    sdk->onStarted.Add(nullptr, send);
}

void Show(Shelf& shelf, const std::string& unit, const MaxSdkCallbacks::UnitEvent& displayed,
          const MaxSdkCallbacks::FailureEvent& failed, std::function<void(bool)> closed) {
    if (sdk->isCardUp || shelf.ready.erase(unit) == 0) {
        Timers::After(nullptr, kNextFrame,
                      [unit, &failed] { failed.InvokeGuarded("an ad's failure", unit, kNotReady); });
        return;
    }
    sdk->isCardUp = true;
    AdWindows::showCard(NextTip(), &shelf == &sdk->videos, [closed = std::move(closed)](bool ranToItsEnd) {
        sdk->isCardUp = false;
        closed(ranToItsEnd);
    });
    Timers::After(nullptr, kNextFrame, [unit, &displayed] { displayed.InvokeGuarded("an ad's start", unit); });
}

}  // namespace

MaxSdkCallbacks& MaxSdkCallbacks::All() { return *callbacks; }

void MaxSdk::SetSdkKey(std::string key) { sdk->key = std::move(key); }
void MaxSdk::SetUserId(std::string id) { sdk->userId = std::move(id); }

void MaxSdk::InitializeSdk() {
    Ask("start", {}, [](const HttpResponse& response) {
        if (response.status != 200) {
            Timers::After(nullptr, kSecondsBetweenStarts, InitializeSdk);
            return;
        }
        if (std::exchange(sdk->isStarted, true)) return;
        const std::string state = Json::TryParse(response.body).value_or(Json())["consentState"].ToText();
        const SdkConfiguration configuration{
            ParseEnum<ConsentDialogState>(state).value_or(ConsentDialogState::Unknown)};
        callbacks->OnSdkInitializedEvent.InvokeGuarded("the ad service's start", configuration);
        sdk->onStarted.InvokeOnce();
    });
}

void MaxSdk::LoadInterstitial(const std::string& unit) {
    Load(sdk->interstitials, unit, callbacks->OnInterstitialLoadedEvent, callbacks->OnInterstitialLoadFailedEvent);
}

bool MaxSdk::IsInterstitialReady(const std::string& unit) { return sdk->interstitials.ready.contains(unit); }

void MaxSdk::ShowInterstitial(const std::string& unit) {
    Show(sdk->interstitials, unit, callbacks->OnInterstitialDisplayedEvent,
         callbacks->OnInterstitialAdFailedToDisplayEvent,
         [unit](bool) { callbacks->OnInterstitialHiddenEvent.InvokeGuarded("an ad's end", unit); });
}

void MaxSdk::LoadRewardedAd(const std::string& unit) {
    Load(sdk->videos, unit, callbacks->OnRewardedAdLoadedEvent, callbacks->OnRewardedAdLoadFailedEvent);
}

bool MaxSdk::IsRewardedAdReady(const std::string& unit) { return sdk->videos.ready.contains(unit); }

void MaxSdk::ShowRewardedAd(const std::string& unit) {
    Show(sdk->videos, unit, callbacks->OnRewardedAdDisplayedEvent, callbacks->OnRewardedAdFailedToDisplayEvent,
         [unit](bool ranToItsEnd) {
             const AdReward reward{HouseAds::Get().rewardLabel, HouseAds::Get().rewardAmount};
             if (ranToItsEnd)
                 callbacks->OnRewardedAdReceivedRewardEvent.InvokeGuarded("a video's reward", unit, reward);
             callbacks->OnRewardedAdHiddenEvent.InvokeGuarded("a video's end", unit);
         });
}

void MaxSdk::CreateBanner(const std::string& unit, BannerPosition) {
    Load(sdk->banners, unit, callbacks->OnBannerAdLoadedEvent, callbacks->OnBannerAdLoadFailedEvent);
}

void MaxSdk::ShowBanner(const std::string& unit) {
    sdk->isBannerWanted = true;
    if (!sdk->banners.ready.contains(unit)) CreateBanner(unit, BannerPosition::TopCenter);
    UpdateBanner();
}

void MaxSdk::HideBanner(const std::string&) {
    sdk->isBannerWanted = false;
    UpdateBanner();
}

void MaxSdk::ShowMediationDebugger() {
    Log::Info(
        Format("The ad service shows house ads only. Started: {0}; ready: {1} interstitials, {2} videos, {3} banners",
               sdk->isStarted, sdk->interstitials.ready.size(), sdk->videos.ready.size(), sdk->banners.ready.size()));
}

}  // namespace services
