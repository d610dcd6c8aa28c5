/*
 * Forwards the four score events of each seat to the notification bus and takes the table to its
 * starting point. A seat is connected before its starting score is added, so even that first
 * addition is posted. An empty command log leads to the Game state through a command, while a
 * filled one is run silently and followed by the state checks.
 */
#include "game/model/local_hearts_game.h"

#include "analytics/variable_manager.h"
#include "game/engine/flow_commands.h"
#include "game/model/save_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"

using Bus = Hearts::NotificationManager;

void LocalHeartsGame::Initialize(HeartsDataModel model, ::LevelInfo& levelInfo, CardList cards,
                                 ::TransitionFactory& transitionFactory, HeartsRules& rules) {
    HeartsGame::Initialize(std::move(model), levelInfo, std::move(cards), transitionFactory, rules);

    const SaveManager& save = SaveManager::Current();
    for (int id = 0; id < PlayerCount(); ++id) {
        PlayerInfo& seat = AddSeat();
        seat.OnRoundScoreAdded.Add(this, &LocalHeartsGame::OnRoundScoreAdded);
        seat.OnRoundScoreSet.Add(this, &LocalHeartsGame::OnRoundScoreSet);
        seat.OnRoundScoreReset.Add(this, &LocalHeartsGame::OnRoundScoreReset);
        seat.OnGameScoreAdded.Add(this, &LocalHeartsGame::OnGameScoreAdded);
        // A new seat stands at 0, so a saved score of 26 is announced as 26 added, 26 in total.
        seat.AddToCurrentGameScore(save.GetIsGameLoadState() ? save.GetPlayerScoreOnGame(id)
                                                             : Model().GameStartScore());
    }

    if (Model().commands.empty()) {
        AddCommandGroup(PushStateCommand(eHeartsGameStates::Game));
    } else {
        Replay();
    }
}

void LocalHeartsGame::Replay() {
    StateMachine().SilentMode = true;
    const CommandGroups& log = Model().commands;
    // The list is walked from its end to its start: with three groups, the third is added first.
    for (auto group = log.rbegin(); group != log.rend(); ++group) AddCommandGroup(*group);

    PostHUDCheck(this);
    PostPassStateCheck(this);
    PostPlayStateCheck(this);
    PostRoundStartCheck(this);
    PostOverChecks(this);
    PostTutorialStartCheck(this);
    StateMachine().SilentMode = false;
}

// The forced variable wins over the other tests, even on redo or with empty hands. In the first
// game, trick 4 of round 1 answers true on player 0's turn and false on player 2's; from trick 5
// on, the turn no longer matters.
bool LocalHeartsGame::ShouldShowHUDUI(bool redo) const {
    if (VariableManager::GetVariable(ABTestPredefinedVariable::ForceShowScoreBoard, false)) return true;
    if (redo || AreHandsEmpty()) return false;
    if (!GameInstanceManager::IsActiveGameFirstGame()) return IsRoundBeingPlayed();
    return CurrentRound() != StartRound || CurrentTrick() > TutorialShowHUDTrick ||
           (CurrentTrick() == TutorialShowHUDTrick && CurrentPlayerIndex() == TutorialShowHUDPlayerIndex);
}

// Unlike the other three score events, this one also carries the game itself.
void LocalHeartsGame::OnRoundScoreAdded(int playerID, int addAmount, int total) {
    Bus::PostGuarded(HeartsGameEvents::OnPlayerRoundScoreAdded, this, {playerID, addAmount, total, this});
}

void LocalHeartsGame::OnRoundScoreSet(int playerID, int roundScore) {
    Bus::PostGuarded(HeartsGameEvents::OnPlayerRoundScoreSet, this, {playerID, roundScore});
}

void LocalHeartsGame::OnRoundScoreReset(int playerID, int roundScore) {
    Bus::PostGuarded(HeartsGameEvents::OnPlayerRoundScoreReset, this, {playerID, roundScore});
}

void LocalHeartsGame::OnGameScoreAdded(int playerID, int addAmount, int total) {
    Bus::PostGuarded(HeartsGameEvents::OnPlayerGameScoreAdded, this, {playerID, addAmount, total});
}
