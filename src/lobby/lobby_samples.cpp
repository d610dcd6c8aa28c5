#include "analytics/variable_getters.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "lobby/cards/item_game_mode.h"
#include "lobby/cards/item_promo.h"
#include "lobby/leagues/difficulty_list.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/levels/player_progression_manager.h"
#include "lobby/levels/user_info.h"
#include "lobby/lobby_view.h"
#include "lobby/player_panel.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "ui/house/sample.h"

// The lobby's pages of the gallery.
namespace {

struct SamplePlayer {
    SamplePlayer() { userInfo.Initialize(statistics); }

    PlayerProgressionManager progression;
    StatisticsManager statistics;
    HeartsUserInfo::UserInfo userInfo{progression};
};

Global<SamplePlayer> player;

void AddModeCard(SceneObject& parent, std::string mode, int savedScore = -1) {
    SceneObject::Create("LeagueManager").Add<LeagueManager>();
    ItemGameModeModel model;
    model.shortGameModeName = AB_gameModeCount::GetShortNameGameModeByABvar(mode);
    model.cardInfoGameMode = ResourcesHelper::GetCardInfoGameModeByTypeGame(mode).value();
    model.gameModeName = std::move(mode);
    model.currentPlayerScore = savedScore;
    model.maxScore = model.gameModeName == AB_gameModeCount::quick_game ? 25 : 50;
    const auto card = Templates::Instantiate<ItemGameModeView>(ItemGameModeView::TemplateId, parent);
    savedScore < 0 ? card->ShowOpen(model) : card->ShowCanContinue(model);
}

LobbyView& ShowLobby(std::string name, int level, int gems, LeagueType league, int medals) {
    PlayFabManager::LeagueInfo() = LeagueInfo(league, medals);
    PlayFabManager::UpdateExperience(level, level > 1 ? 560 : 0);
    PlayFabManager::UpdateCurrency("GM", gems);
    LobbyView& view = *Templates::Instantiate<LobbyView>(LobbyView::TemplateId);
    AddModeCard(view.GetGameModeParentView().Object(), AB_gameModeCount::quick_game);
    AddModeCard(view.GetGameModeParentView().Object(), AB_gameModeCount::full_game, level > 1 ? 12 : 0);
    for (const char* card : {"idItemPromoView", "idItemPromoSubscriptionView"})
        Templates::Instantiate(card, view.GetGamePromoParentView().Object());
    view.ScrollRectSnapCs->Init({});
    // After its first frame, on which it shows the profile's.
    Timers::After(&view, 0.1f, [&view, name] { view.GetPlayerPanelView().SetPlayerName(name); });
    view._itemUnlockProgressBlock->Setup();
    view._itemDifficultyStatusBlock->Setup(player->userInfo, nullptr);
    view.ShowPlayBtn(true);
    view.Enter();
    return view;
}

const house::Sample samples[] = {
    {LobbyView::TemplateId, [](SceneObject&) { ShowLobby("Rowan", 12, 240, LeagueType::difficultyLevel05, 5); }},
    {"idLobbyView/largest",
     [](SceneObject&) { ShowLobby("WWWWWWWWWWWWWW", 101, 1'000'000, LeagueType::difficultyLevel11, 13); }},
    {"idLobbyView/top", [](SceneObject&) { ShowLobby("Player", 1, 0, LeagueType::difficultyLevel12, 0); }},
    {"idLobbyView/paging", [](SceneObject&) { ShowLobby("Rowan", 12, 240, LeagueType::difficultyLevel05, 5); }, 4.1f},
    {"idLobbyView/leagues",
     [](SceneObject&) {
         LobbyView& view = ShowLobby("Rowan", 12, 240, LeagueType::difficultyLevel05, 5);
         view.ShowDifficulties();
         view._itemDifficultyStatusBlock->MoveToCurrentStatus();
     }},
    {ItemGameModeView::TemplateId, [](SceneObject& screen) { AddModeCard(screen, AB_gameModeCount::play_hearts); }},
};

}  // namespace
