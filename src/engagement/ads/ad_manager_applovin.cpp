#include "engagement/ads/ad_manager_applovin.h"

#include "analytics/analytics_manager.h"
#include "analytics/ombrix_analytics.h"
#include "analytics/system_info_manager.h"
#include "analytics/variable_manager.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/event_names.h"
#include "lobby/levels/level_manager.h"
#include "services/service_settings.h"

using Ombrix::SystemInfoManager;
using services::MaxSdk;
using services::MaxSdkCallbacks;
using State = AnalyticsManager::AdEventStateType;
using Variable = ABTestPredefinedVariable;

namespace {

constexpr float kLongestBackoff = 30;
constexpr float kReloadAfterStart = 5, kReloadAfterEnd = 2;  // of a video

const LogChannel& AdLog() { return AdLogCommand::Instance(); }

float SecondsSince(UtcTime time) { return std::chrono::duration<float>(Clock::UtcNow() - time).count(); }

bool IsPhonePlatform() {
    return SystemInfoManager::IsRuntimePlatform(RuntimePlatform::Android, RuntimePlatform::IPhonePlayer);
}

// Logs the line, with the platform, where there are no ads.
bool PlatformHasAds(std::string_view otherwise) {
    if (IsPhonePlatform()) return true;
    AdManager::Log(otherwise, SystemInfoManager::Platform());
    return false;
}

std::string FirstOf(const std::vector<std::string>& units) { return units.empty() ? "" : units.front(); }

}  // namespace

// Start-up and ad sessions

void AdManagerApplovin::Initialize(AdManager& adManager) {
    _adManager = adManager;
    adUnitConfiguration = AdUnitConfiguration(AdNetworkConfiguration::Get(configurationFileName));
    adSettings.SetDebugMode(true);

    NotificationManager::AddObserver(SystemEventsHolder::NoAdsPurchased, this, [this](const Notification&) {
        AdManager::Log("[DESTROY AD]");
        DestroyBanner();
    });
    NotificationManager::AddObserver(SystemEventsHolder::ApplicationPause, this,
                                     [this](const Notification& pause) { OnApplicationPause(pause.Data<bool>()); });
    NotificationManager::AddObserver(SystemEventsHolder::ApplicationQuit, this,
                                     [this](const Notification&) { SaveExitAdData(); });

    AdManager::Log("InitializeAdManager");
    MaxSdkCallbacks::All().OnSdkInitializedEvent.Add(this, &AdManagerApplovin::OnSdkInitialized);
    MaxSdk::SetSdkKey(services::SettingsOf("ads")["sdkKey"].Or(""));
    MaxSdk::SetUserId(Ombrix::Analytics::InstallationId());
    MaxSdk::InitializeSdk();

    Ombrix::Analytics::onVariablesUpdated->Add(this, [this] {
        AdLog().AddLog("[AD] IsAdSdkInitialized", _isAdSdkInitialized);
        // Also in the few frames that the start-up takes to finish, or a first run would keep the defaults.
        if (mediationInitializationComplete) InitializeAdSettings();
    });
}

void AdManagerApplovin::OnSdkInitialized(const services::SdkConfiguration& configuration) {
    GamePlayLogCommand::Instance().AddLog("GDPR APPLOVIN Consent Dialog State", configuration.ConsentDialogState);
    ListenToInterstitials();
    ListenToRewardedVideos();
    CreateBanner();
    AdManager::Log("OnSdkInitialized");
    InitializeAdSettings();
    RoutineHost::Instance().StartRoutine(FinishInitialization());
}

Routine AdManagerApplovin::FinishInitialization() {
    AdManager::Log("FinishInitialization");
    mediationInitializationComplete = true;
    co_await NextFrame{};
    if (!_adManager->AdsDisable()) {
        AdManager::Log("FinishInitialization: RequestInterstitialAd");
        RequestInterstitialAd();
        co_await NextFrame{};
    }
    AdManager::Log("FinishInitialization: PrepareRewardedVideos");
    PrepareRewardedVideos();
    co_await NextFrame{};
    AdManager::Log("APPLOVIN INITIALIZED!");
    _isAdSdkInitialized = true;
    AdManager::OnInitialized();
    GamePlayLogCommand::Instance().AddLog("GDPR APPLOVIN ConsentState", MaxSdk::HasUserConsent());
}

void AdManagerApplovin::InitializeAdSettings() {
    _hasSettings = !_adManager->AdsDisable();
    if (!_hasSettings) return;
    AdLog().AddLog("[AD] InitializeAdSettings");
    adSettings.activeInterstitialPlacements = GetActiveInterstitialPlacements();
    UpdateParametresByLevel();
    CheckNewSession();
}

InterstitialPlacements AdManagerApplovin::GetActiveInterstitialPlacements() const {
    const auto bit = [this](Variable variable, InterstitialPlacements placement) {
        const bool isOn = InterstitialPlacementExtensions::Contains(adSettings.activeInterstitialPlacements, placement);
        return VariableManager::GetVariable(variable, isOn) ? static_cast<int>(placement) : 0;
    };
    const auto placements =
        InterstitialPlacements(bit(Variable::Ads_ShowPreRollAds, InterstitialPlacements::PreRoll) |
                               bit(Variable::Ads_ShowRoundOverAds, InterstitialPlacements::RoundOver));
    AdLog().AddLog(Format("[AD] GetActiveInterstitialPlacements:  {0}", placements));
    return placements;
}

void AdManagerApplovin::UpdateParametresByLevel() {
    float &first = adSettings.firstShowInterstitialTime, &recurring = adSettings.recurringInterstitialTimer;
    adSettings.timeOffline =
        VariableManager::GetVariable(Variable::Ads_NewSessionInactivityDelayInSeconds, adSettings.timeOffline);
    first = CurrentAdInterstitialParameters(Variable::Ads_FirstShowDelayListInSeconds, first);
    recurring = CurrentAdInterstitialParameters(Variable::Ads_NextShowDelayListInSeconds, recurring);
    adInterstitialTimer = firstInterstitialShown ? recurring : first;
    AdLog().AddLog("[AD] UpdateParametresByLevel");
    AdLog().AddLog("[AD] adInterstitialTimer", adInterstitialTimer);
}

float AdManagerApplovin::CurrentAdInterstitialParameters(Variable variable, float defaultValue) {
    const std::string text = VariableManager::GetVariable(variable, "");
    if (text.empty()) return defaultValue;
    try {
        const auto secondsByLevel = Json::Parse(text).As<std::vector<int>>();
        if (!secondsByLevel.empty()) return static_cast<float>(secondsByLevel[GetIndexByLevel(secondsByLevel.size())]);
    } catch (const JsonError& error) {
        Log::Error(Format("{0} is ignored: {1}", ABTestPredefinedVariableExtensions::Name(variable), error.what()));
    }
    return defaultValue;
}

std::size_t AdManagerApplovin::GetIndexByLevel(std::size_t length) {
    return std::min<std::size_t>(std::max(LevelManager::level(), 2) - 2, length - 1);
}

void AdManagerApplovin::CheckNewSession() {
    lastDisplayTime = Clock::UtcNow();
    const std::optional<UtcTime> exitTime = ParseIsoTime(Preferences::GetString(keyEndAppTime));
    SetAdInterstitialTime(!exitTime || SecondsSince(*exitTime) >= adSettings.timeOffline);
}

void AdManagerApplovin::SetAdInterstitialTime(bool isNewSession) {
    _sessionState = isNewSession;
    adInterstitialTimer = isNewSession
                              ? adSettings.firstShowInterstitialTime
                              : Preferences::GetFloat(keyTimeBeforeLastInt, adSettings.recurringInterstitialTimer);
}

void AdManagerApplovin::OnApplicationPause(bool paused) {
    if (_adManager->AdsDisable()) return;
    if (paused) {
        SaveExitAdData();
    } else if (hasPaused) {
        AdManager::Log("Back from a pause: reloading the ad");
        CheckNewSession();
        if (!HasInterstitial()) PrepareInterstitial(false);
    }
    hasPaused = paused;
}

void AdManagerApplovin::SaveExitAdData() const {
    Preferences::SetString(keyEndAppTime, IsoText(Clock::UtcNow()));
    if (!_hasSettings) return;  // the wait that an earlier run left is still the one to go by
    const float remaining = adInterstitialTimer - GetTimeBeforeLastInterShow();
    Preferences::SetFloat(keyTimeBeforeLastInt, remaining > 0 && remaining <= adInterstitialTimer ? remaining : 0);
}

float AdManagerApplovin::GetTimeBeforeLastInterShow() const { return SecondsSince(lastDisplayTime); }
bool AdManagerApplovin::FirstAdShown() const { return Preferences::GetInt(keyFirstAdShown) == 1; }
void AdManagerApplovin::SetFirstAdShown(bool value) { Preferences::SetInt(keyFirstAdShown, value); }

// Loads

int AdManagerApplovin::GetAdLoadFailureCount(const Unit& unit) const {
    if (adLoadFailureCount.contains(unit)) return adLoadFailureCount.at(unit);
    Log::Info(Format("Could not find '{0}' in adLoadFailureCount", unit));
    return 0;
}

float AdManagerApplovin::GetBackoffDelay(const Unit& unit) const {
    if (!adLoadFailureCount.contains(unit)) return 0;
    return std::min(std::exp2(static_cast<float>(adLoadFailureCount.at(unit))), kLongestBackoff);
}

void AdManagerApplovin::MathTimeAdFill(const Unit& unit) const {
    if (!adLoadTime.contains(unit)) Log::Error(Format("MathTimeAdFill: adLoadTime missing key '{0}'", unit));
}

void AdManagerApplovin::NoteLoaded(const Unit& unit) {
    loadedAds[unit] = true;
    ResetAdLoadFailureCount(unit);
    MathTimeAdFill(unit);
}

// Interstitials

std::string AdManagerApplovin::InterstitialUnit() const {
    return adUnitConfiguration.GetValue(AdManager::InterstitialLocation::INTERSTITIAL_GAME);
}

void AdManagerApplovin::ListenToInterstitials() {
    MaxSdkCallbacks& sdk = MaxSdkCallbacks::All();
    sdk.OnInterstitialLoadedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial loaded: {0}", unit);
        NoteLoaded(unit);
        AnalyticsManager::Log_AdInterstitialAttempted(State::Success);
    });
    sdk.OnInterstitialLoadFailedEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("InterstitialFailed: {0} error: {1}", unit, code);
        loadedAds[unit] = false;
        AnalyticsManager::Log_AdInterstitialAttempted(State::Fail);
        IncrementAdLoadFailureCount(unit);
        RequestInterstitialAd();
    });
    sdk.OnInterstitialDisplayedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial shown: {0}", unit);
        loadedAds[unit] = false;
        ++_interstitialsShownInSession;
        AnalyticsManager::Log_AdInterstitialConsumed(State::Shown);
        AdManager::Log("Setting lastDisplayTime");
        firstInterstitialShown = true;
        adInterstitialTimer = adSettings.recurringInterstitialTimer;
        lastDisplayTime = Clock::UtcNow();
        System::KeepScreenAwake(true);
    });
    sdk.OnInterstitialClickedEvent.Add(this, [](const Unit& unit) {
        AnalyticsManager::Log_AdInterstitialConsumed(State::Other);
        AdManager::Log("Interstitial clicked: {0}", unit);
    });
    sdk.OnInterstitialAdFailedToDisplayEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("OnInterstitialAdFailedToDisplayEvent: {0} error: {1}", unit, code);
        loadedAds[unit] = false;
        AnalyticsManager::Log_AdInterstitialAttempted(State::FailedToDisplay);
        IncrementAdLoadFailureCount(unit);
        SignalInterstitialComplete(false);
    });
    sdk.OnInterstitialHiddenEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("Interstitial dismissed: {0}", unit);
        Log::Info("Interstitial dismissed");
        loadedAds[unit] = false;
        System::KeepScreenAwake(false);
        SignalInterstitialComplete(true);
    });
}

void AdManagerApplovin::PrepareInterstitial(bool force) {
    if (!PlatformHasAds("PrepareInterstitial: Interstitals disabled on current platform: {0}")) return;
    if (!mediationInitializationComplete) {
        AdManager::Log("PrepareInterstitial: Delaying for initialization");
        AdManager::onInitialized->Add(this, [this, force] { PrepareInterstitial(force); });
        return;
    }
    if (!force) {
        if (_adManager->AdsDisable())
            return AdManager::Log("PrepareInterstitial: Interstitials disabled by PlayerStateManager");
        if (!adSettings.skipSessionCheck && !_adManager->IsValidSessionForAds()) return;
    }
    AdManager::Log("PrepareInterstitial");
    RequestInterstitialAd();
}

// Every failure asks again, so each request that joined a waiting one would go on for as long as the outage.
void AdManagerApplovin::RequestInterstitialAd() {
    if (!_interstitialRequest) _interstitialRequest = RoutineHost::Instance().StartRoutine(_requestInterstitialAd());
}

Routine AdManagerApplovin::_requestInterstitialAd() {
    const Unit unit = InterstitialUnit();
    if (unit.empty()) co_return;
    const float delay = GetBackoffDelay(unit);
    const int failures = GetAdLoadFailureCount(unit);
    if (delay > 0) co_await Seconds{delay};

    const bool isLoaded = HasInterstitial();
    AnalyticsManager::LogEvent(isLoaded ? "ad_LoadInterstitial_alreadyLoaded" : "ad_LoadInterstitial",
                               {{"numFailures", failures}, {"adUnitId", unit}});
    const std::string line = "_requestInterstitialAd: " + (isLoaded ? "interstitial already loaded" : unit);
    AdManager::Log(line);
    AdLog().AddLog(line);
    if (isLoaded) co_return;
    SetAdRequestTime(unit);
    MaxSdk::LoadInterstitial(unit);
}

bool AdManagerApplovin::HasInterstitial() const {
    return _adManager->IsValidSessionForAds() && MaxSdk::IsInterstitialReady(InterstitialUnit());
}

void AdManagerApplovin::ShowInterstitialAd(AdManager::InterstitialHandler handler, InterstitialPlacements placement,
                                           bool force) {
    // A membership that has lapsed in this run kept the settings from being read.
    if (mediationInitializationComplete && !_hasSettings) InitializeAdSettings();

    if (_adManager->AdsDisable()) {
        AdLog().AddLog("[AD] Disabled");
        AdManager::Log("[AD DISABLE]");
    } else if (!InterstitialPlacementExtensions::Contains(placement, adSettings.activeInterstitialPlacements)) {
        AdLog().AddLog("[AD] Wrong Placement : " + EnumName(placement));
    } else if (CanShowNewInterstitial(force)) {
        AdManager::Log("Showing Interstitial Ad");
        AdLog().AddLog("[AD]  Showing Interstitial ");
        lastDisplayTime = Clock::UtcNow();
        return _ShowInterstitialAd(std::move(handler));
    } else {
        AdManager::Log("Skipping Interstitial Ad");
        AdLog().AddLog("[AD] Skipping Interstitial Ad");
    }
    if (handler) handler(false);
}

bool AdManagerApplovin::CanShowNewInterstitial(bool force) {
    if (force) return true;
    if (_adManager->AdsDisable()) {
        AdManager::Log("Display ads disallowed");
        return false;
    }
    if (!HasInterstitial()) {
        ServiceLogCommand::Instance().AddLog("[AD] Has Intertitial ");
        PrepareInterstitial(false);
        return false;
    }
    if (adSettings.useSwitchViewCountAdShow)
        return ++adViewSwitchCount <= static_cast<float>(adSettings.switchViewCountForShow);
    return GetTimeBeforeLastInterShow() >= adInterstitialTimer;
}

void AdManagerApplovin::_ShowInterstitialAd(AdManager::InterstitialHandler handler) {
    if (HasInterstitial() && IsPhonePlatform()) {
        interstitialCompletionHandler = std::move(handler);
        return MaxSdk::ShowInterstitial(InterstitialUnit());
    }
    AdManager::Log("_ShowInterstitialAd: Skipping show");
    if (handler) handler(false);
}

void AdManagerApplovin::SignalInterstitialComplete(bool success) {
    const AdManager::InterstitialHandler handler = std::exchange(interstitialCompletionHandler, nullptr);
    AdManager::Log("SignalInterstitialComplete");
    ServiceLogCommand::Instance().AddLog("SignalInterstitialComplete", bool(handler));
    if (handler) Guard("the end of an interstitial", [&] { handler(success); });
    if (!success) return;
    SetFirstAdShown(true);
    NotificationManager::PostNotification(AdManager::InterstitialAdCompleted);
}

bool AdManagerApplovin::Test_LoadInterstitial(const std::string& id) {
    if (!mediationInitializationComplete) {
        AdManager::Log("Test_LoadInterstitial: mediation initialization is not complete");
        return false;
    }
    const Unit unit = FirstOf(adUnitConfiguration.AllInterstitialZones());
    if (IsLoaded(unit)) {
        AdManager::Log("Test_LoadInterstitial: already loaded {0}:{1}", id, unit);
        return true;
    }
    AdManager::Log("Test_LoadInterstitial: loading {0}:{1}", id, unit);
    SetAdRequestTime(unit);
    MaxSdk::LoadInterstitial(unit);
    return false;
}

void AdManagerApplovin::Test_ShowInterstitial(const std::string&) {
    MaxSdk::ShowInterstitial(FirstOf(adUnitConfiguration.AllInterstitialZones()));
}

// Rewarded videos

void AdManagerApplovin::ListenToRewardedVideos() {
    MaxSdkCallbacks& sdk = MaxSdkCallbacks::All();
    sdk.OnRewardedAdLoadedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoLoadedEvent: {0} LoadTime: {1} seconds", unit, Clock::RealTime() - adRequestTime);
        AnalyticsManager::Log_AdRewardedAttempted(State::Success);
        NoteLoaded(unit);
        NotificationManager::PostNotification(this, AdManager::RewardedVideoAvailable, unit);
    });
    sdk.OnRewardedAdLoadFailedEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("RewardedVideoFailedEvent: {0}; {1}", unit, code);
        AdManager::Log("RewardedVideoFailedEvent: {0} failed after {1} seconds", unit,
                       Clock::RealTime() - adRequestTime);
        loadedAds[unit] = false;
        AnalyticsManager::Log_AdRewardedAttempted(State::Fail);
        IncrementAdLoadFailureCount(unit);
    });
    sdk.OnRewardedAdDisplayedEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoShownEvent: {0}", unit);
        AdManager::Log("Requesting replacement for ad unit {0}", unit);
        AnalyticsManager::Log_AdRewardedConsumed(State::Shown);
        loadedAds[unit] = false;
        ++_rewardedShownInSession;
        NotificationManager::PostNotification(AdManager::RewardedVideoDisplayed);
        LoadRewardedVideo(unit, kReloadAfterStart);
        Clock::SetTimeScale(1);
    });
    sdk.OnRewardedAdFailedToDisplayEvent.Add(this, [this](const Unit& unit, int code) {
        AdManager::Log("RewardedVideoFailedToPlayEvent: {0}", code);
        AnalyticsManager::Log_AdRewardedAttempted(State::Unknown);
        loadedAds[unit] = false;
        SignalRewardedVideoComplete(nullptr);
    });
    sdk.OnRewardedAdReceivedRewardEvent.Add(this, [this](const Unit& unit, const services::AdReward& reward) {
        AdManager::Log("RewardedVideoReceivedRewardEvent: {0}: {2} {1}", unit, reward.Label, reward.Amount);
        loadedAds[unit] = false;
        NotificationManager::PostNotification(AdManager::RewardedVideoCompleted);
        AnalyticsManager::Log_AdRewardedConsumed(State::Other);
        SignalRewardedVideoComplete(&reward);
    });
    sdk.OnRewardedAdHiddenEvent.Add(this, [this](const Unit& unit) {
        AdManager::Log("RewardedVideoClosedEvent: {0}", unit);
        loadedAds[unit] = false;
        NotificationManager::PostNotification(AdManager::RewardedVideoDismissed);
        AnalyticsManager::Log_AdRewardedConsumed(State::Other);
        LoadRewardedVideo(unit, kReloadAfterEnd);
        SignalRewardedVideoComplete(nullptr);
    });
}

// Only the first unit; the others are loaded when their locations are asked for.
void AdManagerApplovin::PrepareRewardedVideos() {
    const Unit unit = FirstOf(adUnitConfiguration.AllRewardedZones());
    if (unit.empty()) return AdManager::Log("All rewarded videos finished initialization");
    adRequestTime = Clock::RealTime();
    AdManager::Log("PrepareRewardedVideos: " + unit);
    LoadRewardedVideo(unit, GetBackoffDelay(unit));
}

void AdManagerApplovin::LoadRewardedVideos(const std::vector<Location>& locations) {
    if (!PlatformHasAds("LoadRewardedVideos: RVAs disabled on current platform: {0}")) return;
    for (const Location location : locations) {
        if (const Unit unit = adUnitConfiguration.GetValue(location); !unit.empty()) {
            RequestRewardedVideo(unit);
        } else {
            Log::Error(Format("Could not find rewarded video identifier for location: {0}", location));
        }
    }
}

void AdManagerApplovin::LoadRewardedVideo(const Unit& unit, float delay) {
    if (PlatformHasAds("LoadRewardedVideo: RVAs disabled on current platform: {0}"))
        Timers::After(
            this, delay, [this, unit] { RequestRewardedVideo(unit); }, TimeBase::Game);
}

void AdManagerApplovin::RequestRewardedVideo(const Unit& unit) {
    SetAdRequestTime(unit);
    MaxSdk::LoadRewardedAd(unit);
}

bool AdManagerApplovin::HasIncentivizedAd(Location location) const {
    return HasRewardedVideo(adUnitConfiguration.GetValue(location));
}

bool AdManagerApplovin::HasRewardedVideo(const Unit& unit) const {
    if (unit.empty()) Log::Error("Cannot resolve null ad identifier");
    const bool isReady = !unit.empty() && MaxSdk::IsRewardedAdReady(unit);
    AdManager::Log("HasRewardedVideo: {0}={1}", unit, isReady);
    return isReady;
}

void AdManagerApplovin::ShowIncentivizedAd(Location location, AdManager::RewardedHandler handler) {
    if (!handler) handler = [](bool, int) {};
    if (SystemInfoManager::IsRuntimeEditor()) return handler(true, 1);
    const Unit unit = adUnitConfiguration.GetValue(location);
    if (unit.empty()) {
        Log::Error(Format("Invalid ad location found: {0}", location));
    } else if (HasRewardedVideo(unit) && !incentivizedCompletionHandler) {  // a running video keeps its reward
        incentivizedCompletionHandler = std::move(handler);
        AdManager::Log("Showing Incentivized");
        return ShowRewardedVideo(unit);
    } else {
        AdManager::Log("No incentivizied ad available");
    }
    handler(false, 0);
}

void AdManagerApplovin::SignalRewardedVideoComplete(const services::AdReward* reward) {
    if (const AdManager::RewardedHandler handler = std::exchange(incentivizedCompletionHandler, nullptr))
        handler(reward != nullptr, reward ? reward->Amount : 0);
}

bool AdManagerApplovin::Test_LoadRewardedVideo(const std::string& id) {
    const Unit unit = FirstOf(adUnitConfiguration.AllRewardedZones());
    AdManager::Log("Test_LoadRewardedVideo: checking {0}:{1}", id, unit);
    if (MaxSdk::IsRewardedAdReady(unit)) return true;
    RequestRewardedVideo(unit);
    return false;
}

void AdManagerApplovin::Test_ShowRewardedVideo(const std::string&, AdManager::RewardedHandler handler) {
    incentivizedCompletionHandler = std::move(handler);
    ShowRewardedVideo(FirstOf(adUnitConfiguration.AllRewardedZones()));
}

// The banner

std::string AdManagerApplovin::BannerUnit() const { return FirstOf(adUnitConfiguration.AllBannerZones()); }

void AdManagerApplovin::CreateBanner() {
    if (!AdManager::BannersEnabled() || BannerUnit().empty()) return;
    if (!PlatformHasAds("CreateBanner: Banners disabled on current platform: {0}")) return;
    MaxSdkCallbacks& sdk = MaxSdkCallbacks::All();
    sdk.OnBannerAdLoadedEvent.Add(this, [](const Unit& unit) { AdManager::Log("Ad Loaded Successfully - {0}", unit); });
    sdk.OnBannerAdLoadFailedEvent.Add(
        this, [](const Unit& unit, int code) { AdManager::Log("Ad Failed to Load! - {0} Error: {1}", unit, code); });
    AdManager::Log("CreateBanner: {0}", BannerUnit());
    AdLog().AddLog("CreateBanner");
    MaxSdk::CreateBanner(BannerUnit(), adSettings.applovinBannerPosition);
}

void AdManagerApplovin::InvokeBanner() {
    const bool isEnabled = AdManager::BannersEnabled(), isDue = AdManager::IsValidSessionForBannerAds();
    AdLog().AddLog("InvokeBanner(Enabled and Valid Session)", isEnabled && isDue);
    AdLog().AddLog("BannersEnabled", isEnabled);
    AdLog().AddLog("IsValidSessionForAdsStatic", isDue);
    if (!isEnabled || !isDue || BannerUnit().empty()) return;
    MaxSdk::ShowBanner(BannerUnit());
    bannersActivated = true;
    NotificationManager::PostNotification(this, AdManager::BannerShownNotification);
}

void AdManagerApplovin::DestroyBanner() {
    if (!bannersActivated) return;
    MaxSdk::HideBanner(BannerUnit());
    NotificationManager::PostNotification(AdManager::BannerDestroyNotification);
    bannersActivated = false;
}

bool AdManagerApplovin::IsBannerAllowedOnDevice() const {
    return !SystemInfoManager::IsRuntimeIOS() || !SystemInfoManager::IsTablet();
}
