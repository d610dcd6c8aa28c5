#include "engagement/ads/interstitial_ads.h"

#include "analytics/analytics_manager.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"

using services::MaxSdk;
using AdState = AnalyticsManager::AdEventStateType;

std::string InterstitialAds::InterstitialUnit() const {
    return _units.GetValue(AdManager::InterstitialLocation::INTERSTITIAL_GAME);
}

void InterstitialAds::ListenToInterstitials() {
    auto& sdk = services::MaxSdkCallbacks::All();
    sdk.OnInterstitialLoadedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial loaded: {0}", unit);
        _loads.NoteLoaded(unit);
        AnalyticsManager::Log_AdInterstitialAttempted(AdState::Success);
    });
    sdk.OnInterstitialLoadFailedEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("InterstitialFailed: {0} error: {1}", unit, code);
        _loads.NoteGone(unit);
        AnalyticsManager::Log_AdInterstitialAttempted(AdState::Fail);
        _loads.IncrementAdLoadFailureCount(unit);
        RequestInterstitialAd();
    });
    sdk.OnInterstitialDisplayedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial shown: {0}", unit);
        _loads.NoteGone(unit);
        ++_interstitialsShownInSession;
        AnalyticsManager::Log_AdInterstitialConsumed(AdState::Shown);
        _session.OnInterstitialDisplayed();
        System::KeepScreenAwake(true);
    });
    sdk.OnInterstitialClickedEvent.Add(this, [](const Unit& unit) {
        AnalyticsManager::Log_AdInterstitialConsumed(AdState::Other);
        AdManager::Log("Interstitial clicked: {0}", unit);
    });
    sdk.OnInterstitialAdFailedToDisplayEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("OnInterstitialAdFailedToDisplayEvent: {0} error: {1}", unit, code);
        _loads.NoteGone(unit);
        AnalyticsManager::Log_AdInterstitialAttempted(AdState::FailedToDisplay);
        _loads.IncrementAdLoadFailureCount(unit);
        SignalInterstitialComplete(false);
    });
    sdk.OnInterstitialHiddenEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial dismissed: {0}", unit);
        Log::Info("Interstitial dismissed");
        _loads.NoteGone(unit);
        System::KeepScreenAwake(false);
        SignalInterstitialComplete(true);
    });
}

void InterstitialAds::PrepareInterstitial(bool force) {
    if (!PlatformHasAds("PrepareInterstitial: Interstitals disabled on current platform: {0}")) return;
    if (!_session.IsServiceStarted()) {
        AdManager::Log("PrepareInterstitial: Delaying for initialization");
        AdManager::onInitialized->Add(this, [this, force] { PrepareInterstitial(force); });
        return;
    }
    if (!force) {
        if (_adManager.AdsDisable())
            return AdManager::Log("PrepareInterstitial: Interstitials disabled by PlayerStateManager");
        if (!_session.AdSettingsData().skipSessionCheck && !_adManager.IsValidSessionForAds()) return;
    }
    AdManager::Log("PrepareInterstitial");
    RequestInterstitialAd();
}

// Every failure asks again, so each request that joined a waiting one would go on for as long as the outage.
void InterstitialAds::RequestInterstitialAd() {
    if (!_interstitialRequest) _interstitialRequest = RoutineHost::Instance().StartRoutine(_requestInterstitialAd());
}

Routine InterstitialAds::_requestInterstitialAd() {
    const Unit unit = InterstitialUnit();
    if (unit.empty()) co_return;
    const float delay = _loads.GetBackoffDelay(unit);
    const int failures = _loads.GetAdLoadFailureCount(unit);
    if (delay > 0) co_await Seconds{delay};

    const bool isLoaded = HasInterstitial();
    AnalyticsManager::LogEvent(isLoaded ? "ad_LoadInterstitial_alreadyLoaded" : "ad_LoadInterstitial",
                               {{"numFailures", failures}, {"adUnitId", unit}});
    const std::string line = "_requestInterstitialAd: " + (isLoaded ? "interstitial already loaded" : unit);
    AdManager::Log(line);
    AdLogCommand::Instance().AddLog(line);
    if (isLoaded) co_return;
    _loads.SetAdRequestTime(unit);
    MaxSdk::LoadInterstitial(unit);
}

bool InterstitialAds::HasInterstitial() const {
    return _adManager.IsValidSessionForAds() && MaxSdk::IsInterstitialReady(InterstitialUnit());
}

void InterstitialAds::ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement,
                                         bool force) {
    _session.CatchUpOnSettings();
    if (_adManager.AdsDisable()) {
        AdLogCommand::Instance().AddLog("[AD] Disabled");
        AdManager::Log("[AD DISABLE]");
    } else if (!_session.IsActive(placement)) {
        AdLogCommand::Instance().AddLog("[AD] Wrong Placement : " + EnumName(placement));
    } else if (CanShowNewInterstitial(force)) {
        AdManager::Log("Showing Interstitial Ad");
        AdLogCommand::Instance().AddLog("[AD]  Showing Interstitial ");
        _session.RestartWait();
        return _ShowInterstitialAd(std::move(handler));
    } else {
        AdManager::Log("Skipping Interstitial Ad");
        AdLogCommand::Instance().AddLog("[AD] Skipping Interstitial Ad");
    }
    if (handler) handler(false);
}

bool InterstitialAds::CanShowNewInterstitial(bool force) {
    if (force) return true;
    if (_adManager.AdsDisable()) {
        AdManager::Log("Display ads disallowed");
        return false;
    }
    if (!HasInterstitial()) {
        ServiceLogCommand::Instance().AddLog("[AD] Has Intertitial ");
        PrepareInterstitial(false);
        return false;
    }
    return _session.IsTimeForInterstitial();
}

void InterstitialAds::_ShowInterstitialAd(AdManager::InterstitialHandler handler) {
    if (HasInterstitial() && PlatformHasAds()) {
        interstitialCompletionHandler = std::move(handler);
        return MaxSdk::ShowInterstitial(InterstitialUnit());
    }
    AdManager::Log("_ShowInterstitialAd: Skipping show");
    if (handler) handler(false);
}

bool InterstitialAds::FirstAdShown() { return Preferences::GetInt(keyFirstAdShown) == 1; }
void InterstitialAds::SetFirstAdShown(bool value) { Preferences::SetInt(keyFirstAdShown, value); }

void InterstitialAds::SignalInterstitialComplete(bool success) {
    const AdManager::InterstitialHandler handler = std::exchange(interstitialCompletionHandler, nullptr);
    AdManager::Log("SignalInterstitialComplete");
    ServiceLogCommand::Instance().AddLog("SignalInterstitialComplete", bool(handler));
    if (handler) Guard("the end of an interstitial", [&] { handler(success); });
    if (!success) return;
    SetFirstAdShown(true);
    NotificationManager::PostNotification(AdManager::InterstitialAdCompleted);
}

bool InterstitialAds::Test_LoadInterstitial(const std::string& id) {
    if (!_session.IsServiceStarted()) {
        AdManager::Log("Test_LoadInterstitial: mediation initialization is not complete");
        return false;
    }
    const Unit unit = FirstUnit(_units.AllInterstitialZones());
    if (_loads.IsLoaded(unit)) {
        AdManager::Log("Test_LoadInterstitial: already loaded {0}:{1}", id, unit);
        return true;
    }
    AdManager::Log("Test_LoadInterstitial: loading {0}:{1}", id, unit);
    _loads.SetAdRequestTime(unit);
    MaxSdk::LoadInterstitial(unit);
    return false;
}

void InterstitialAds::Test_ShowInterstitial() { MaxSdk::ShowInterstitial(FirstUnit(_units.AllInterstitialZones())); }
