#pragma once

#include "game/model/save_manager.h"
#include "lobby/sound_data.h"

class GoalsSystemManager;
class ISceneManager;
class IStatisticsManager;
class IUIPopupManager;
class IUserInfo;
class IWindowManager;
class TutorialManager;
namespace engine {
class Canvas;
}

// The card of one game mode.
struct ItemGameModeModel {
    std::string gameModeName, shortGameModeName;
    int maxScore = 0;
    bool haveSaveProgress = false;  // the saved game is of this mode; the two below are from it
    int currentPlayerScore = 0;
    std::string leagueId;
};

// The window manager fills it in for each visit.
struct LobbyModel {
    std::string TypeNewGameConfirm, TypeWindowInfoView;  // templates
    Ref<IUserInfo> UserInfo;
    Ref<::TutorialManager> TutorialManager;
    Ref<IWindowManager> WindowManager;
    Ref<IUIPopupManager> PopupManager;
    Ref<ISceneManager> SceneManager;
    Ref<::GoalsSystemManager> GoalsSystemManager;
    Ref<IStatisticsManager> statisticsManager;
    ::SoundData SoundData;

    ::SaveGameShortInfo SaveGameShortInfo;
    std::string GameModeCount;
    std::vector<ItemGameModeModel> listItemGameModeModel;  // never empty

    Ref<Canvas> ParentCanvas;
    Ref<SceneObject> ParentForLobby;
};
