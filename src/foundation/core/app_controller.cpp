/*
 * Acts as the application's root: it starts the managers on creation, passes on frames, pauses and
 * the quit, and records the application's state. OnCreated publishes the controller before
 * anything else, so code that it starts can already reach it. Registered services are updated
 * directly in OnFrame, while pause and quit go out as notifications. The state is a plain record:
 * changing it notifies nobody.
 */
#include "foundation/core/app_controller.h"

#include "analytics/ftue_analytics.h"
#include "analytics/providers/delta_dna_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "debug/debug_listener.h"
#include "engagement/consent_service_manager.h"
#include "engagement/one_signal_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/core/service.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/event_names.h"

namespace {

Global<Ref<AppController>> sharedController;

}  // namespace

// Both are defined here because the header only declares ProviderManager, and the unique_ptr needs
// the complete type to delete it.
AppController::AppController() = default;
AppController::~AppController() = default;

Ref<AppController> AppController::SharedController() { return *sharedController; }

AppController::ApplicationState AppController::State() {
    const Ref<AppController> root = SharedController();
    return root ? root->currentState() : ApplicationState::Loading;
}

bool AppController::IsDebug() {
    return Preferences::GetInt("IsTestFlightBuildOverride") != 0 || PlayFabManager::HasPlayerTag("Debug");
}

void AppController::RunAfterDelay(float seconds, Callback action) {
    // Cuts the delay to whole milliseconds: 1.2345 becomes 1.234, and 0.0004 becomes 0.
    Timers::After(nullptr, std::trunc(seconds * 1000) / 1000, std::move(action));
}

void AppController::ResetApplication() {
    Preferences::Wipe();
    StorageManager::Reload();
    Program::Quit();
}

void AppController::OnCreated() {
    sharedController = this;
    Object().KeepAcrossLoads();
    FtueAnalytics::Send_launch_scene();
    ChallengeUpdater::CheckForClearLegacyData();
    DebugListener::Start();
    NetCheckerManager::StartCheckNetConnection();
    StartRoutine(InitDeltaDNA());
    NotificationManager::AddObserver(PlayFabManager::LoginNotification, this,
                                     [](const Notification&) { OnPlayFabLogin(); });

    LogUtils::Log("AppController Init", "red");
    providerManager = std::make_unique<ProviderManager>();
    LogUtils::Log("AppController Init providerManager", "red");
    // Starts only after the member is set, so that code which runs during the initialization finds
    // providerManager filled.
    providerManager->InitializeAsync();
    NotificationManager::PostNotification(SystemEventsHolder::ApplicationStarted);
}

Routine AppController::InitDeltaDNA() {
    // Holds this back until the rest of OnCreated has run.
    co_await EndOfFrame{};
    co_await DeltaDNAManager::Instance().InitDeltaDNA();
}

void AppController::OnPlayFabLogin() { OneSignalManager::TagUser(); }

void AppController::OnFirstFrame() {
    ConsentServiceManager::ShowConsentFlowByPlace("LoginScreen");
    UpdateCurrentState(ApplicationState::Loading);
}

// The size is read again on each pass, so a service that is added during the loop gets its first
// update in the same frame. An empty reference is skipped but keeps its slot, so the order of the
// others stays as it was.
void AppController::OnFrame() {
    // By index: an update may register another service.
    for (std::size_t i = 0; i < _services.size(); ++i)
        if (IService* service = _services[i].Get()) service->Update();
}

void AppController::OnPauseChanged(bool paused) {
    NotificationManager::PostNotification(this, SystemEventsHolder::ApplicationPause, paused);
}

void AppController::OnQuit() { NotificationManager::PostNotification(SystemEventsHolder::ApplicationQuit); }

// Registering a service again changes nothing; it keeps its first place in the order.
void AppController::RegisterService(Ref<IService> service) {
    if (std::ranges::find(_services, service) == _services.end()) _services.push_back(std::move(service));
}

// Setting the current state again must not touch the previous one: after Loading, MainMenu,
// MainMenu the previous state is still Loading.
void AppController::UpdateCurrentState(ApplicationState state) {
    if (state != _currentState) _previousState = std::exchange(_currentState, state);
}
