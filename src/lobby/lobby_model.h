#pragma once

#include "foundation/audio/sound_data.h"
#include "game/model/save_manager.h"
#include "lobby/cards/item_game_mode.h"

class GoalsSystemManager;
class ISceneManager;
class IStatisticsManager;
class IUIPopupManager;
class IUserInfo;
class IWindowManager;
class TutorialManager;

// The window manager fills it in for each visit.
struct LobbyModel {
    std::string TypeNewGameConfirm, TypeWindowInfoView;  // templates
    std::string TypeMainMenu = "idWindowMainMenuViewLobbyPrefab";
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
    std::vector<std::shared_ptr<ItemGameModeModel>> listItemGameModeModel;  // never empty

    Ref<Canvas> ParentCanvas;
    Ref<SceneObject> ParentForLobby;
};
