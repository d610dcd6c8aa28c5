#include "lobby/lobby_presenter.h"

#include "engine/ui/canvas.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "ui/house/pieces.h"

namespace {

const Scene lobbyScene(Constants::nameLobbyScene, [](SceneObject&) {});

const Template lobbyView("idLobbyView", [](SceneObject& root) {
    auto& view = root.Add<LobbyView>();
    view.canvas = house::MakeScreen(root);
    house::AddGarden(root);
    view.parentForLobby = house::AddBox(root, "Content");
});

}  // namespace

void LobbyPresenter::OnSetup() {
    const auto& modes = _model->listItemGameModeModel;
    const auto saved = std::ranges::find_if(modes, &ItemGameModeModel::haveSaveProgress);
    const bool leftGame =
        AppController::SharedController()->previousState() == AppController::ApplicationState::GameInProgress;
    const bool resume = saved != modes.end() && !leftGame;
    if (!resume) SaveManager::ClearGameInfoStatic();

    const ItemGameModeModel& mode = resume ? *saved : modes.front();
    GameData::currentGameInfoEndGame->haveInfoEndGame = false;
    GameData::currentGameInfoForPlay = GameInfoForPlay{
        .isNewGame = !resume,
        .gameModeName = mode.gameModeName,
        .gameModeCount = _model->GameModeCount,
        .maxScore = mode.maxScore,
        .leagueId = resume ? mode.leagueId : GameInfoForPlay::FirstLeagueId,
    };
    _model->SceneManager.As<HeartsSceneManager>()->LoadGameScene();
}
