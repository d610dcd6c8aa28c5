#include "engagement/ads/ad_manager_applovin.h"

#include "analytics/ombrix_analytics.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/event_names.h"
#include "services/service_settings.h"

using services::MaxSdk;

void AdManagerApplovin::Initialize() {
    adUnitConfiguration = AdUnitConfiguration(AdNetworkConfiguration::Get(configurationFileName));
    SetDebugAdState(true);

    NotificationManager::AddObserver(SystemEventsHolder::NoAdsPurchased, this, [this](const Notification&) {
        AdManager::Log("[DESTROY AD]");
        DestroyBanner();
    });
    NotificationManager::AddObserver(SystemEventsHolder::ApplicationPause, this,
                                     [this](const Notification& pause) { OnApplicationPause(pause.Data<bool>()); });
    NotificationManager::AddObserver(SystemEventsHolder::ApplicationQuit, this, [this](const Notification&) {
        if (!hasPaused) _session.SaveExitAdData();  // the pause has done that, and the time since doesn't count
    });

    AdManager::Log("InitializeAdManager");
    services::MaxSdkCallbacks::All().OnSdkInitializedEvent.Add(this, &AdManagerApplovin::OnSdkInitialized);
    MaxSdk::SetSdkKey(services::SettingsOf("ads")["sdkKey"].Or(""));
    MaxSdk::SetUserId(Ombrix::Analytics::InstallationId());
    MaxSdk::InitializeSdk();

    Ombrix::Analytics::onVariablesUpdated->Add(this, [this] {
        AdLogCommand::Instance().AddLog("[AD] IsAdSdkInitialized", _isAdSdkInitialized);
        // Also in the few frames that the start-up takes to finish, or a first run would keep the defaults.
        if (_session.IsServiceStarted()) _session.InitializeAdSettings();
    });
}

void AdManagerApplovin::OnSdkInitialized(const services::SdkConfiguration& configuration) {
    GamePlayLogCommand::Instance().AddLog("GDPR APPLOVIN Consent Dialog State", configuration.ConsentDialogState);
    _interstitials.ListenToInterstitials();
    _videos.ListenToRewardedVideos();
    _banner.CreateBanner(AdSettingsData().applovinBannerPosition);
    AdManager::Log("OnSdkInitialized");
    _session.OnServiceStarted();
    RoutineHost::Instance().StartRoutine(FinishInitialization());
}

Routine AdManagerApplovin::FinishInitialization() {
    AdManager::Log("FinishInitialization");
    co_await NextFrame{};
    if (!_adManager.AdsDisable()) {
        AdManager::Log("FinishInitialization: RequestInterstitialAd");
        _interstitials.RequestInterstitialAd();
        co_await NextFrame{};
    }
    AdManager::Log("FinishInitialization: PrepareRewardedVideos");
    _videos.PrepareRewardedVideos();
    co_await NextFrame{};
    AdManager::Log("APPLOVIN INITIALIZED!");
    _isAdSdkInitialized = true;
    AdManager::OnInitialized();
    GamePlayLogCommand::Instance().AddLog("GDPR APPLOVIN ConsentState", MaxSdk::HasUserConsent());
}

void AdManagerApplovin::OnApplicationPause(bool paused) {
    if (_adManager.AdsDisable()) return;
    if (paused) {
        _session.SaveExitAdData();
    } else if (hasPaused) {
        AdManager::Log("Back from a pause: reloading the ad");
        _session.CheckNewSession();
        if (!HasInterstitial()) PrepareInterstitial(false);
    }
    hasPaused = paused;
}
