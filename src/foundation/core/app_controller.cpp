#include "foundation/core/app_controller.h"

#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"

namespace {

Global<Ref<AppController>> sharedController;

}  // namespace

Ref<AppController> AppController::SharedController() { return *sharedController; }

AppController::ApplicationState AppController::State() {
    const Ref<AppController> root = SharedController();
    return root ? root->currentState() : ApplicationState::Loading;
}

bool AppController::IsDebug() {
    return Preferences::GetInt("IsTestFlightBuildOverride") != 0 || PlayFabManager::HasPlayerTag("Debug");
}

void AppController::RunAfterDelay(float seconds, Callback action) {
    Timers::After(nullptr, std::trunc(seconds * 1000) / 1000, std::move(action));
}

void AppController::OnCreated() {
    sharedController = this;
    Object().KeepAcrossLoads();
}

void AppController::UpdateCurrentState(ApplicationState state) {
    if (state != _currentState) _previousState = std::exchange(_currentState, state);
}
