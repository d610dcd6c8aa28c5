#pragma once

#include "engine/core.h"

// The application's root. There is one, kept across scene loads.
class AppController : public Component {
public:
    enum class ApplicationState { Loading, LoadingFinished, MainMenu, GameInProgress, ConfigSelection };

    static Ref<AppController> SharedController();  // none before it is created
    static ApplicationState State();               // Loading while there is no root
    // May change when a login completes.
    static bool IsDebug();
    // In real time, and can't be cancelled. Under a millisecond, the action runs inside the call.
    static void RunAfterDelay(float seconds, Callback action);

    void OnCreated() override;
    void UpdateCurrentState(ApplicationState state);

    ApplicationState previousState() const { return _previousState; }  // before the last real change
    ApplicationState currentState() const { return _currentState; }

private:
    ApplicationState _previousState = ApplicationState::Loading, _currentState = ApplicationState::Loading;
};
