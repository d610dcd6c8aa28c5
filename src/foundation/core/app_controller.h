#pragma once

#include "engine/core.h"

class IService;
class ProviderManager;

// The application's root. There is one, kept across scene loads. Creating it starts every manager, and with them the
// way to the first scene.
class AppController : public Component {
public:
    enum class ApplicationState { Loading, LoadingFinished, MainMenu, GameInProgress, ConfigSelection };

    AppController();
    ~AppController() override;

    static Ref<AppController> SharedController();  // none before it is created
    static ApplicationState State();               // Loading while there is no root
    // May change when a login completes.
    static bool IsDebug();
    // In real time, and can't be cancelled. Under a millisecond, the action runs inside the call.
    static void RunAfterDelay(float seconds, Callback action);
    // Deletes all preferences, and quits.
    static void ResetApplication();

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnPauseChanged(bool paused) override;
    void OnQuit() override;

    // It is updated once a frame, after those registered before it, for as long as it lives.
    void RegisterService(Ref<IService> service);

    void UpdateCurrentState(ApplicationState state);
    ApplicationState previousState() const { return _previousState; }  // before the last real change
    ApplicationState currentState() const { return _currentState; }

    std::unique_ptr<ProviderManager> providerManager;

private:
    Routine InitDeltaDNA();
    static void OnPlayFabLogin();

    std::vector<Ref<IService>> _services;
    ApplicationState _previousState = ApplicationState::Loading, _currentState = ApplicationState::Loading;
};
