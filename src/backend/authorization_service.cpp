#include "backend/authorization_service.h"

#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/logging/log_utils.h"

void AuthorizationService::Initialization(TutorialManager&, WindowManager& windowManager,
                                          HeartsSceneManager& heartsSceneManager, NetCheckerManager&,
                                          IStatisticsManager&) {
    _windowManager = windowManager;
    _heartsSceneManager = heartsSceneManager;
    LogUtils::Log("Initialize Autorizaation", "red");
}

Routine AuthorizationService::Start() {
    AppController::SharedController()->UpdateCurrentState(AppController::ApplicationState::Loading);
    co_await NextFrame{};
    Log::Info("[Hearts] authorizationService.Start1");
    _windowManager->ShowSplashScreen();
    _heartsSceneManager->LoadScene(Constants::nameLobbyScene, Bind(_windowManager.Get(), &WindowManager::ShowLobby));
}
