/*
 * Starts the version check when the remote variables arrive or when five seconds have passed since
 * the first frame, whichever is first. Both ways lead into the same routine, and a flag lets only
 * the first one through. The routine waits for the splash screen, begins loading the main scene on
 * hold, and lets the version prompt's callback release it.
 */
#include "foundation/core/pre_launch_controller.h"

#include "analytics/analytics_manager.h"
#include "analytics/events/first_time_event_holders.h"
#include "analytics/ftue_analytics.h"
#include "analytics/ombrix_analytics.h"
#include "debug/debug_on_prelauch_scene.h"
#include "engine/system/system.h"
#include "foundation/core/new_version_popup.h"
#include "foundation/logging/log_channels.h"
#include "table/splash_load_screen.h"
#include "ui/views/splash_loading_bar.h"

void PreLaunchController::OnCreated() {
    _startTime = Clock::RealTime();
    VariableReceiveEventHolder::StartTrackTime();
    VariableReceiveEventHolder::InitVariableLoadEventTracking();
    FtueAnalytics::Send_app_launch();
    AnalyticsManager::Log_Launch();
    // Can lead to the check more than once, as can the timeout; CheckVersionsRoutine sorts out the
    // repeats.
    Ombrix::Analytics::onVariablesUpdated->Add(this, &PreLaunchController::CheckVersions);
    System::KeepScreenAwake(true);
}

void PreLaunchController::OnFirstFrame() { StartRoutine(CheckVersionsAfterDelay(5)); }

Routine PreLaunchController::CheckVersionsAfterDelay(float delay) {
    co_await RealSeconds{delay};
    // Keeps the timeout message out of the log when the variables came in time.
    if (_versionCheckCompleted) co_return;
    Log::Info("Variables loading time out. Checking versions with cached variables");
    CheckVersions();
}

Routine PreLaunchController::CheckVersionsRoutine() {
    const auto seconds = static_cast<float>(Clock::RealTime() - _startTime);
    Log::Info(Format("Checking versions after {0} seconds", seconds));
    ServiceLogCommand::Instance().AddLog(Format("[Hearts] Checking versions after {0} seconds", seconds));
    ServiceLogCommand::Instance().AddLog(Format("[Hearts] Second since the start {0} seconds", Clock::RealTime()));
    // Tested and set in one step, before the first wait, so two starts can't both pass. If the
    // variables arrive after 2 seconds, the flag is already set when the timeout looks at 5.
    if (std::exchange(_versionCheckCompleted, true)) co_return;
    Log::Info("[Hearts] Version Check CheckVersionsCoroutine1");

    const Ref<SplashLoadScreen> splash = *SplashLoadScreen::inst;
    splash->splashLoadingBar->UpdateView(0.8f, 8);
    while (!splash->heartOnScreen) co_await NextFrame{};
    Log::Info("[Hearts] Version Check CheckVersionsCoroutine2");
    while (CheckForDebugWaitLoad()) co_await NextFrame{};

    // Must come before the version check, which may call back at once and release this load. It
    // also lets loading proceed while the player reads the prompt.
    Scenes::LoadHeld(launchScene);
    Log::Info("[Hearts] Version Check Skip3");
    // If the prompt never calls back, the main scene stays on hold.
    newVersionPopup->CheckVersions([] {
        Log::Info("[Hearts] Version Check Skip4");
        Scenes::ReleaseHeldLoad();
    });
}

bool PreLaunchController::CheckForDebugWaitLoad() const {
    // Asked again every frame, so clearing the flag lets the launch go on. Outside debug builds
    // the debug object isn't touched.
    return AppController::IsDebug() && debugOnPrelauchScene->isDebugWaitFlagEnabled;
}
