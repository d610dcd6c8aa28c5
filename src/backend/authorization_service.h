#pragma once

#include "engine/core.h"

enum class EnumAuthorizationType;
class HeartsSceneManager;
class IStatisticsManager;
class NetCheckerManager;
class TutorialManager;
class WindowManager;

// Decides what the player sees first, and when the login runs. A failed one is tried again, ever later. After a change
// of account the game begins anew in the lobby.
class AuthorizationService : public Trackable {
public:
    void Initialization(TutorialManager& tutorialManager, WindowManager& windowManager,
                        HeartsSceneManager& heartsSceneManager, NetCheckerManager& netCheckerManager,
                        IStatisticsManager& statisticsManager);
    Routine Start();

    // The handler, if any, is called once, when a login has succeeded: this one, one under way, or a later one.
    void RetryLogin(Callback handler);

    // The login screen's buttons.
    void LoginByGuest();
    void UserSelectedFacebookLogin();
    void UserSelectedAppleLogin();
    // Links the account under a spinner, and tells the player how it went. After a success come `linked` and, when the
    // player has read of it, `acknowledged`.
    static void SignIn(EnumAuthorizationType type, Callback linked, Callback acknowledged);

private:
    Routine StartLoginProcess(float delay, Callback handlerToRegister);
    void LoginHandler();
    void InvokeLoginHandlers();
    void ErrorInLoginProcess(const std::string& error);
    void RestartLoginProcess();
    Routine ReturnToLobby();
    void LoadSceneAfterLogin();

    std::vector<Callback> loginHandlers;
    Ref<TutorialManager> _tutorialManager;
    Ref<HeartsSceneManager> _heartsSceneManager;
    Ref<WindowManager> _windowManager;
    Ref<NetCheckerManager> _netCheckerManager;
    Ref<IStatisticsManager> _statisticsManager;
    bool isLoggingIn = false;
    float restartDelay = 5;  // seconds of game time
};
