// The manager's second half: how a game ends, and the ways out of its scene.

#include "analytics/analytics_manager.h"
#include "challenges/game_result.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/hearts_game.h"
#include "game/model/game_data.h"
#include "lobby/experience/earned_experience.h"
#include "lobby/leagues/league_manager.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "tutorial/ftue_manager.h"

using Bus = Hearts::NotificationManager;

// The callback holds its own copy of the window manager reference rather than this root, which
// belongs to the scene being left. Testing sceneManager is enough for both, since Initialize sets
// them together.
void GameHeartsManager::ShowLobby() {
    if (!sceneManager) return;
    sceneManager->LoadScene(Constants::nameLobbyScene, [windows = windowManager] { windows->ShowLobby(); });
}

// Reports the game mode, then resets the shared game info before the scene is loaded, because the
// new scene reads it when it requests its game.
void GameHeartsManager::RestartGame() {
    if (!sceneManager) return;
    GameInfoForPlay& info = *GameData::currentGameInfoForPlay;
    AnalyticsManager::SendAnalyticsGameMode(info.leagueId, info.gameModeName);
    GameData::currentGameInfoEndGame->haveInfoEndGame = false;
    // Makes RequestGame announce the new game as started without consulting the tutorial's count.
    info.isNewGame = true;
    sceneManager->LoadScene(Constants::nameGameHeartsScene,
                            [windows = windowManager, scenes = sceneManager, user = userInfo,
                             tutorial = tutorialManager, statistics = statisticsManager] {
                                // Instance() is asked inside the callback, to get the loaded
                                // scene's root and not this one. That root starts unbound, so it
                                // is handed the same five services.
                                if (const auto root = Instance())
                                    root->Initialize(*windows, *scenes, *user, *tutorial, *statistics);
                            });
}

void GameHeartsManager::ForfeitGame() {
    if (windowManager) windowManager->ForfeitGame();
}

void GameHeartsManager::HardGoLobby() {
    if (windowManager) windowManager->HardGoLobby();
}

// Posts by hand the notices of a game's end, with the points as they stand. Nothing here marks the
// game itself as over, and this is how OnGameEndScoresSet can tell such an end from a real one.
void GameHeartsManager::HardVeryBadEndGame() {
    HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) return;
    // Read once, so that the points and the placements in the event come from the same numbers.
    const std::vector<int> gamePoints = game->GetPlayerGamePoints();
    const GameEndEventArgs end{game->GetPlayerRoundPoints(), gamePoints, HeartsGame::GetPlacements(gamePoints), game};

    NotificationManager::PostNotification(this, StatisticEventsHolder::GameEndedNotification, game);
    // This is the event that OnGameEndScoresSet listens to, in spite of its name;
    // GameEndScoresSetEvent follows further down.
    Bus::PostGuarded(HeartsGameEvents::GameEndEvent, this, end);
    // The human's ID serves as the index into the placements, and without a human player no result
    // is posted.
    if (const PlayerInfo* human = game->GetHumanPlayerInfo())
        NotificationManager::PostNotification(this, GamePlayEventsHolder::GameEnded,
                                              GameResult{end.Placements.at(human->ID())});
    Bus::PostGuarded(HeartsGameEvents::OnTutorialMessage, this, {});
    Bus::PostGuarded(HeartsGameEvents::GameEndScoresSetEvent, this, end);
    game->PostHUDCheck(this);
    game->PostOverChecks(this);
}

// Fills the end-of-game info for every ended game, then goes on to the experience if the game is
// really over. A Placement of 0 is stored as place 1, but the reward is looked up with the 0. An
// unknown league gives a boost of 0.
void GameHeartsManager::OnGameEndScoresSet(Sender, const GameEndEventArgs& args) {
    const int place = args.Placements.at(HeartsGame::HumanPlayerIndex).Placement;
    const std::string& leagueId = GameData::currentGameInfoForPlay->leagueId;
    const League* league = LeagueManager::GetLeagueById(leagueId);
    *GameData::currentGameInfoEndGame = {
        .haveInfoEndGame = true, .leagueId = leagueId, .expBoost = league ? league->expBoost : 0, .place = place + 1};
    // A game that a developer has ended earns none.
    if (!args.HeartsGame || !args.HeartsGame->IsGameOver()) return;
    EarnedExperience::Grant();  // what is still owed for an earlier game would pass for this one's club bonus
    const int experience = GetExpRewardByPlace(place);
    // The reward and its club bonus are owed as one sum: with a reward of 100 and a bonus of 20 on
    // it, 120. Before the scene is bound the reward is 0.
    EarnedExperience::Owe(experience + EarnedExperience::ClubBonusOn(experience));
}

// Runs on the window manager's GameForfeited event. A game that is already over, or one played
// while IsFtueNow holds, sends nothing.
void GameHeartsManager::SendForfeitStatistic() {
    HeartsGame* game = GameInstanceManager::RunningGame();
    if (game && !game->IsGameOver() && !FtueManager::IsFtueNow())
        NotificationManager::PostNotification(this, StatisticEventsHolder::GameForfeitedNotification, game);
}
