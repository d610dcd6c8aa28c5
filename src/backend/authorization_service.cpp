#include "backend/authorization_service.h"

#include "backend/account_keys.h"
#include "backend/authorization_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "engine/ui/canvas.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "table/splash_load_screen.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tutorial_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

namespace {

constexpr float kLongestRestartDelay = 120;
constexpr float kLongestWaitForAccount = 3;

}  // namespace

void AuthorizationService::Initialization(TutorialManager& tutorialManager, WindowManager& windowManager,
                                          HeartsSceneManager& heartsSceneManager, NetCheckerManager& netCheckerManager,
                                          IStatisticsManager& statisticsManager) {
    _tutorialManager = tutorialManager;
    _windowManager = windowManager;
    _heartsSceneManager = heartsSceneManager;
    _netCheckerManager = netCheckerManager;
    _statisticsManager = statisticsManager;
    AuthorizationManager::Instance().onLoginLost.Add(this, &AuthorizationService::RestartLoginProcess);
    AccountKeys::OnSwitched->Add(this, [this] { RoutineHost::Instance().StartRoutine(ReturnToLobby()); });
    LogUtils::Log("Initialize Autorizaation", "red");
}

Routine AuthorizationService::Start() {
    AppController::SharedController()->UpdateCurrentState(AppController::ApplicationState::Loading);
    // A frame ahead of the login, so that no account is ever made for an id that isn't on disk.
    AuthorizationManager::Instance().CheckOnGenerateCustomID();
    co_await NextFrame{};
    Log::Info("[Hearts] authorizationService.Start1");

    if ((SessionManager::IsFirstSession() || !LocalUserSettings::LoginScreenDisplayed()) &&
        StatisticExtension::TotalStartedGameCount(*_statisticsManager) == 0 && !AccountKeys::AwaitsLoad()) {
        FtueManager::CanShowFtue();
        _windowManager->HideSplashScreen();
        AuthorizationManager::Instance().LoginPlayer({},
                                                     Bind(this, [this](const std::string&) { RestartLoginProcess(); }));
        Log::Info("[Hearts] authorizationService.LoginPlayer");
        LoginByGuest();
    } else if (!_tutorialManager->IsTutorialGame() ||
               StatisticExtension::TotalCompletedGameCounter(*_statisticsManager) != 0) {
        AuthorizationLog().AddLog("Start Crt with login process");
        _tutorialManager->SetEndTutorialGame();  // it may have been closed at its final scores
        _windowManager->ShowSplashScreen();
        _heartsSceneManager->LoadLobby(Bind(_windowManager.Get(), &WindowManager::HideSplashScreen));
        RoutineHost::Instance().StartRoutine(StartLoginProcess(0, {}));
    } else {
        AuthorizationLog().AddLog("Start Crt with login by AppManager.InProgressFirstGame ");
        RoutineHost::Instance().StartRoutine(StartLoginProcess(0, {}));
        if (NetCheckerManager::InternetConnectonIsAvalible())
            while (isLoggingIn) co_await NextFrame{};
        _heartsSceneManager->LoadTutorialGameScene();
    }
}

Routine AuthorizationService::StartLoginProcess(float delay, Callback handlerToRegister) {
    if (delay > 0) co_await Seconds{delay};
    if (handlerToRegister) loginHandlers.push_back(std::move(handlerToRegister));
    if (std::exchange(isLoggingIn, true)) co_return;
    AuthorizationManager::Instance().StartLoginProcess(Bind(this, &AuthorizationService::LoginHandler),
                                                       Bind(this, &AuthorizationService::ErrorInLoginProcess));
}

void AuthorizationService::LoginHandler() {
    isLoggingIn = false;
    InvokeLoginHandlers();
}

// Each leaves the list before it runs: a handler that asks for a login comes back in here.
void AuthorizationService::InvokeLoginHandlers() {
    while (!loginHandlers.empty()) {
        const Callback handler = std::move(loginHandlers.front());
        loginHandlers.erase(loginHandlers.begin());
        Guard("a handler of the login", handler);
    }
}

void AuthorizationService::ErrorInLoginProcess(const std::string& error) {
    isLoggingIn = false;
    AuthorizationLog().AddLog("Error in authorization", error);
    Log::Error(Format("AppController.Start: Login process failed. Restarting. error: {0}", error));
    RestartLoginProcess();
}

void AuthorizationService::RestartLoginProcess() {
    AuthorizationLog().AddLog("Start Crt with login RestartLoginProcess");
    RoutineHost::Instance().StartRoutine(StartLoginProcess(restartDelay, {}));
    restartDelay = std::min(2 * restartDelay, kLongestRestartDelay);
}

void AuthorizationService::RetryLogin(Callback handler) {
    AuthorizationLog().AddLog("Start Crt with login RetryLogin");
    RoutineHost::Instance().StartRoutine(StartLoginProcess(0, std::move(handler)));
}

void AuthorizationService::LoginByGuest() {
    const Ref<ActivityOverlay> overlay = ActivityOverlay::Show();
    // The splash screen has a beating heart of its own.
    if (*SplashLoadScreen::inst) overlay->Object().Get<Canvas>()->sortingOrder = SplashLoadScreen::kSortingOrder - 1;
    Log::Info("[Hearts] authorizationService.LoginByGuest");
    _heartsSceneManager->LoadTutorialGameScene([overlay] {
        Log::Info("[Hearts] LoadTutorialGameScene end");
        if (overlay) overlay->Dismiss();
    });
}

void AuthorizationService::SignIn(EnumAuthorizationType type, Callback linked, Callback acknowledged) {
    if (!PlayFabManager::IsLoggedIn()) return ErrorCanvas::ShowOfflineConnection();
    const bool isFacebook = type == EnumAuthorizationType::FB;
    const Callback done = ShowActivity();
    const auto tell = [=](bool success) {
        if (success && linked) linked();
        if (!success) {
            ErrorCanvas::ShowSynchronizeFail();
        } else if (isFacebook) {
            SuccessfulCanvas::ShowSuccessfulFbLogin(acknowledged);
        } else {
            SuccessfulCanvas::ShowSuccessfulAppleLogin(acknowledged);
        }
        done();
    };
    NetCheckerManager::CheckNetUpdateWithCallbackStatic([=](bool online) {
        if (!online || !PlayFabManager::IsLoggedIn()) {
            ErrorCanvas::ShowOfflineConnection();
            done();
        } else if (isFacebook) {
            AuthorizationManager::Instance().LoginToFacebook(
                [=](const auto& result) { tell(result.state == EnumAuthorizationResultState::success); });
        } else {
            AuthorizationManager::Instance().LoginToApple([=](const auto& error) { tell(!error); });
        }
    });
}

void AuthorizationService::UserSelectedFacebookLogin() {
    SignIn(EnumAuthorizationType::FB, {}, Bind(this, &AuthorizationService::LoadSceneAfterLogin));
}

void AuthorizationService::UserSelectedAppleLogin() {
    SignIn(EnumAuthorizationType::SIWA, {}, Bind(this, &AuthorizationService::LoadSceneAfterLogin));
}

// Whatever is on screen, a game under way too, is the former account's.
Routine AuthorizationService::ReturnToLobby() {
    const std::string scene = Scenes::CurrentName();
    if (scene != Constants::nameLobbyScene && scene != Constants::nameGameHeartsScene) co_return;
    ActivityOverlay::Show();  // goes with the scene
    const double deadline = Clock::RealTime() + kLongestWaitForAccount;
    while (AccountKeys::AwaitsLoad() && !Clock::HasReached(deadline, TimeBase::Real)) co_await NextFrame{};
    _heartsSceneManager->LoadLobby(Bind(_windowManager.Get(), &WindowManager::HideSplashScreen));
}

void AuthorizationService::LoadSceneAfterLogin() {
    LocalUserSettings::SetLoginScreenDisplayed(false);
    if (_tutorialManager->IsTutorialGame()) {
        _heartsSceneManager->LoadTutorialGameScene();
    } else {
        _heartsSceneManager->LoadLobby(Bind(_windowManager.Get(), &WindowManager::HideSplashScreen));
    }
    _windowManager->HideLoginScreenDialog();
}
