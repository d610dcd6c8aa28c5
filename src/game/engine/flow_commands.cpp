/*
 * Carries a game of Hearts through its rounds: the commands change the state, the turn, the scores
 * and the place of the cards, and store the game at the points where it can be resumed. A first
 * run (`redo` false) reads what it needs from the game and notes it in the command; redo and undo
 * work from those notes. A trick's points are added by TrickEndCommand, TrickCollectCommand then
 * looks for a shot moon, and RoundEndCommand moves the round's points into the game scores, so the
 * three depend on running in that order.
 */
#include "game/engine/flow_commands.h"

#include "analytics/analytics_data.h"
#include "challenges/game_result.h"
#include "challenges/statistics/statistic_strategy_utils.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/card_moves.h"
#include "game/model/save_manager.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/hearts_game_events.h"

namespace {

using Bus = Hearts::NotificationManager;

// The cards, the scores and the turn as they stand before the pass, or before the first trick.
void SaveRoundStart(HeartsGame& game, SaveStateGame phase) {
    SaveManager& save = SaveManager::Current();
    save.SaveAsOne([&] {
        // The record may know nothing of a start score, or be that of a game given up at this table.
        if (phase == SaveStateGame::passState) save.ClearRoundInfo(game.GetPlayerGamePoints());
        save.SetSaveStateGame(phase);
        save.SetRound(game.CurrentRound());
        save.SetTrick(game.CurrentTrick());
        save.SetPassDirection(game.CurrentPassDirection());
        save.UpdateTurnPlayerIndex(game.GetRoundStartPlayerID());
        game.LevelInfo().SaveData();
    });
}

// CurrentTrick must have been raised already: what is stored is the trick to play next, with the
// winner to lead it.
void SaveTrickEnd(HeartsGame& game, int winner) {
    SaveManager& save = SaveManager::Current();
    save.SetTrick(game.CurrentTrick());
    save.UpdateTurnPlayerIndex(winner);
    game.LevelInfo().SaveData();

    // The trick hasn't reached the winner's pile yet, but that is where a resumed game must find it.
    const PlayerPawn& pawn = game.Pawn(winner);
    std::vector<std::string> won = pawn.TricksContainer().CardsId();
    std::ranges::copy(pawn.CollectContainer().CardsId(), std::back_inserter(won));
    save.UpdatePlayerCardsInHandOnEndLvl(pawn.placePlayer, TypeContainer::tricksContainer, std::move(won));
}

// Nothing has been stored since the last trick began; from here on a resumed game starts the next round.
void SaveRoundEnd(HeartsGame& game) {
    game.SetCurrentTrick(0);
    SaveManager& save = SaveManager::Current();
    save.SaveAsOne([&] {
        save.SetTrick(0);
        // The round to come is stored, not the one just played: after round 3 the save says 4.
        // AdvanceToRoundCommand doesn't raise the number of a loaded game, so it starts at 4 and
        // not at 5.
        save.SetRound(game.CurrentRound() + 1);
    });
}

void ClearTableForScores() {
    const auto root = GameHeartsManager::Instance();
    if (!root) return;
    root->ClosePopUpsModals();
    root->SetActiveMenuBtn(false);
    root->mainMenuIsOpen = false;
}

// Works on its own copy, because the caller's scores are by seat and must stay so: 5, 0, 20, 1 is
// returned as 0, 1, 5, 20.
std::vector<int> Sorted(std::vector<int> scores) {
    std::ranges::sort(scores);
    return scores;
}

void AnnounceGameEnd(Sender sender, HeartsGame& game, const GameEndEventArgs& result) {
    if (const Callback ended = *RoundEndCommand::eventEndGame) ended();
    AdManager::DestroyBanner();
    NotificationManager::PostNotification(sender, StatisticEventsHolder::GameEndedNotification, &game);
    Bus::PostGuarded(HeartsGameEvents::GameEndEvent, sender, result);
    // Without a human player nobody's placement is posted, but the other notices still go out.
    if (const PlayerInfo* human = game.GetHumanPlayerInfo())
        NotificationManager::PostNotification(sender, GamePlayEventsHolder::GameEnded,
                                              GameResult{result.Placements[human->ID()]});
    NotificationManager::PostNotification(
        sender, StatisticEventsHolder::FtueStepNotification,
        FtueAnalyticData{0, FtueStatisticEventNameHolder::SourceGameOver, FtueStatisticEventNameHolder::Common});
}

}  // namespace

void PushStateCommand::Do(HeartsGame& game, bool) { game.StateMachine().PushState(game.GetState(PushState)); }
void PushStateCommand::Undo(HeartsGame& game) { game.StateMachine().UnpushState(); }

void PopStateCommand::Do(HeartsGame& game, bool) { game.StateMachine().PopState(); }
// UnpopState has to be given the state, so the PopState field must name the one that Do takes off.
void PopStateCommand::Undo(HeartsGame& game) { game.StateMachine().UnpopState(game.GetState(PopState)); }

void AdvanceStateCommand::Do(HeartsGame& game, bool) { game.StateMachine().AdvanceState(game.GetState(NextState)); }

// The reverse of advancing, in two steps: for a command from Deal to Pass, Pass is taken off and
// then Deal is put back. PreviousState is used only here; Do doesn't check that the game was
// really in it.
void AdvanceStateCommand::Undo(HeartsGame& game) {
    game.StateMachine().UnpushState();
    game.StateMachine().UnpopState(game.GetState(PreviousState));
}

void TutorialStartCommand::Do(HeartsGame& game, bool redo) { game.PostTutorialStartCheck(this, redo); }

void AdvanceToRoundCommand::Do(HeartsGame& game, bool redo) {
    // Read before the flag is cleared below. A redo keeps the value of the first run, which Undo
    // gives back.
    if (!redo) WasMoonShot = game.HasMoonBeenShot();
    const SaveManager& save = SaveManager::Current();
    if (!save.GetIsGameLoadState()) game.SetCurrentRound(game.CurrentRound() + 1);
    // Kept for a round resumed partway, which would otherwise count its tricks from the start
    // again.
    if (!save.GetIsRoundLoadStateAndHaveSaveGame()) game.SetCurrentTrick(0);
    game.SetIsHeartsBroken(false);
    game.SetHasMoonBeenShot(false);
}

void AdvanceToRoundCommand::Undo(HeartsGame& game) {
    game.SetHasMoonBeenShot(WasMoonShot);
    game.SetIsHeartsBroken(true);
    game.SetCurrentRound(game.CurrentRound() - 1);
}

void RoundStartCommand::Do(HeartsGame& game, bool redo) { game.PostRoundStartCheck(this, redo); }

void AdvanceToPassCommand::Do(HeartsGame& game, bool redo) {
    AdvanceStateCommand.Do(game, redo);
    // A resumed round must not be stored as a new one: with passState, SaveRoundStart would clear
    // the round info.
    if (!SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame()) SaveRoundStart(game, SaveStateGame::passState);
    game.PostPassStateCheck(this, redo);
}

void AdvanceToPassCommand::Undo(HeartsGame& game) {
    AdvanceStateCommand.Undo(game);
    game.PostHUDCheck(this);
    game.PostPassStateCheck(this);
}

// The cards change hands first, so the leader is looked up, and the round stored, with the hands
// as they are after the pass.
void PassToTrickCommand::Do(HeartsGame& game, bool redo) {
    PassCommand.Do(game, redo);
    if (!redo) {
        const SaveManager& save = SaveManager::Current();
        const bool resumed = save.GetIsRoundLoadStateAndHaveSaveGame();
        PreviousCurrentPlayerIndex = game.CurrentPlayerIndex();
        // A round resumed after some tricks is led by the seat in the save, which SaveTrickEnd set
        // to the last trick's winner. The round's first leader would be wrong there.
        NewCurrentPlayerIndex = resumed ? save.GetCurrentPlayerIndex() : game.GetRoundStartPlayerID();
        if (!resumed) SaveRoundStart(game, SaveStateGame::gameState);
    }
    game.SetCurrentPlayerIndex(NewCurrentPlayerIndex);
}

// In reverse order of Do: the turn goes back first, then the passed cards.
void PassToTrickCommand::Undo(HeartsGame& game) {
    game.SetCurrentPlayerIndex(PreviousCurrentPlayerIndex);
    PassCommand.Undo(game);
}

// Stores nothing itself, as PassToTrickCommand saves the start of play once the leader is known.
void AdvanceToTrickCommand::Do(HeartsGame& game, bool redo) {
    AdvanceStateCommand.Do(game, redo);
    game.PostPassStateCheck(this, redo);
}

void AdvanceToTrickCommand::Undo(HeartsGame& game) {
    AdvanceStateCommand.Undo(game);
    game.PostPassStateCheck(this);
}

// The state is pushed before the checks are posted, so whoever answers them finds the game in Play
// already. Undo likewise takes the state off before it posts.
void PushPlayCommand::Do(HeartsGame& game, bool redo) {
    PushStateCommand.Do(game, redo);
    game.PostHUDCheck(this, redo);
    game.PostPlayStateCheck(this, redo);
}

void PushPlayCommand::Undo(HeartsGame& game) {
    PushStateCommand.Undo(game);
    game.PostHUDCheck(this);
    game.PostPlayStateCheck(this);
}

void PlayEndCommand::Do(HeartsGame& game, bool redo) {
    if (!redo) {
        PreviousCurrentPlayerIndex = game.CurrentPlayerIndex();
        // Turns go round the table: with four seats, seat 3 is followed by (3 + 1) % 4 = 0. After
        // a trick's last card this is merely the next seat, until TrickEndCommand gives the turn
        // to the winner.
        CurrentPlayerIndex = (PreviousCurrentPlayerIndex + 1) % game.PlayerCount();
    }
    if (PlayCardCommand.PlayerID == HeartsGame::HumanPlayerIndex) SaveManager::Current().EndResume();
    game.SetCurrentPlayerIndex(CurrentPlayerIndex);
    PlayCardCommand.Do(game, redo);
}

void PlayEndCommand::Undo(HeartsGame& game) {
    PlayCardCommand.Undo(game);
    game.SetCurrentPlayerIndex(PreviousCurrentPlayerIndex);
}

void TrickEndCommand::Do(HeartsGame& game, bool redo) {
    SaveManager& save = SaveManager::Current();
    // Taken before anything here changes the save, and again on a redo, so that Undo rewinds to
    // what was stored just before the latest run.
    _savedGameBefore = save.Checkpoint();
    save.SaveAsOne([&] {
        CardContainer& gathered = game.Pawn(TrickWinner).CollectContainer();
        if (redo) {
            SnapTo(gathered, ScoreAgain(game));
        } else {
            // No single source can be named, as each card comes from the play container of a
            // different seat.
            gathered.AddCards(nullptr, Score(game), game.TransitionFactory().GetTrickCollectTransition());
        }
        game.SetCurrentPlayerIndex(TrickWinner);
        // Before SaveTrickEnd, which stores this number: with trick 4 just played, the save gets
        // 5.
        game.SetCurrentTrick(game.CurrentTrick() + 1);
        SaveTrickEnd(game, TrickWinner);
    });
    // Counted in the frame in which it is saved: a game that is resumed doesn't come back to collect it.
    NotificationManager::PostNotification(this, StatisticEventsHolder::TrickCollected, &game);
}

// Needs a card in front of every seat. The other piles stay empty, so the rules count this trick
// alone, and all for the winner. The cards are gathered from the winner onwards (for winner 2 of
// four: seats 2, 3, 0, 1), but Plays is filled by seat number, as Undo and ScoreAgain look things
// up by seat.
CardList TrickEndCommand::Score(HeartsGame& game) {
    const int seats = game.PlayerCount();
    std::vector<CardList> piles(seats);
    CardList& trick = piles[TrickWinner];
    Plays.resize(seats);
    for (int i = 0; i < seats; ++i) {
        const int seat = (TrickWinner + i) % seats;
        trick.push_back(game.Pawn(seat).PlayContainer().Cards().at(0));
        Plays[seat] = trick.back()->CardID();
    }
    Points = game.Rules().GetPointsForRound(piles);
    PreviousCurrentPlayerIndex = game.CurrentPlayerIndex();

    for (PlayerInfo& seat : game.PlayerInfos()) seat.AddToCurrentRoundScore(Points[seat.ID()]);
    if (std::ranges::count(Plays, kQueenOfSpades) > 0)
        Bus::PostGuarded(HeartsGameEvents::SpadeQueenTakeEvent, this, {TrickWinner});
    Bus::PostGuarded(HeartsGameEvents::TrickEndEvent, this, {TrickWinner, Points, trick});
    return trick;
}

// Adds the points noted by Score without asking the rules again, and without posting the queen and
// trick events a second time.
CardList TrickEndCommand::ScoreAgain(HeartsGame& game) const {
    for (PlayerInfo& seat : game.PlayerInfos()) seat.SetCurrentRoundScore(seat.CurrentRoundScore() + Points[seat.ID()]);
    return game.CardsOf(Plays);
}

void TrickEndCommand::Undo(HeartsGame& game) {
    game.SetCurrentTrick(game.CurrentTrick() - 1);
    SaveManager::Current().Rewind(_savedGameBefore);
    game.SetCurrentPlayerIndex(PreviousCurrentPlayerIndex);
    for (PlayerInfo& seat : game.PlayerInfos()) {
        seat.SetCurrentRoundScore(seat.CurrentRoundScore() - Points[seat.ID()]);
        // One card at a time, since each goes to its own seat's container.
        SnapTo(game.Pawn(seat.ID()).PlayContainer(), {game.Deck().at(Plays[seat.ID()])});
    }
}

void TrickCollectCommand::Do(HeartsGame& game, bool redo) {
    const PlayerPawn& winner = game.Pawn(TrickWinner);
    const CardList trick = winner.CollectContainer().Cards();
    if (!redo) {
        Cards = CardIDs(trick);
        // TrickEndCommand has added this trick's points by now. The flag matters after a moon: the
        // other seats then stand at the very score that is looked for, and the next trick would
        // find a new shooter among them.
        if (!game.HasMoonBeenShot() && game.AnyPlayerAtShootTheMoonScore()) ShootTheMoon(game);
    } else if (WasMoonShotThisTrick) {
        game.SetHasMoonBeenShot(true);
        SetRoundScores(game, 0, HeartsRules::ShootTheMoonScore);
    }
    winner.TricksContainer().AddCards(
        winner.CollectContainer(), trick,
        redo ? TransitionFactory::GetSnapTransition() : game.TransitionFactory().GetTrickWonTransition());
}

// The shooter has won this trick, unless the game was cut off between the deciding trick and its collection.
void TrickCollectCommand::ShootTheMoon(HeartsGame& game) {
    const auto shooter =
        std::ranges::find(game.PlayerInfos(), HeartsRules::ShootTheMoonScore, &PlayerInfo::CurrentRoundScore);
    _shooter = shooter->ID();
    // Noted before the score is set to 0 below, for Undo to restore.
    ShootTheMoonWinnerPrevScore = shooter->CurrentRoundScore();
    WasMoonShotThisTrick = true;
    game.SetHasMoonBeenShot(true);

    SaveManager::Current().SaveAsOne([&] {
        for (PlayerInfo& seat : game.PlayerInfos()) {
            if (seat.ID() == _shooter) {
                seat.SetCurrentRoundScore(0);
            } else {
                seat.AddToCurrentRoundScore(HeartsRules::GetShootTheMoonScore());
            }
        }
        NotificationManager::PostNotification(this, StatisticEventsHolder::ShootTheMoonNotification,
                                              shooter->IsHuman());
        Bus::PostGuarded(HeartsGameEvents::OnShootTheMoon, this, {_shooter, game.CurrentRound(), game});
    });
}

// Serves both ways: a redo gives the shooter 0 and the others the moon score, an undo gives the
// shooter the old score and the others 0. That 0 is exact, since a seat that has taken all the
// points leaves none to the rest.
void TrickCollectCommand::SetRoundScores(HeartsGame& game, int ofShooter, int ofOthers) const {
    for (PlayerInfo& seat : game.PlayerInfos()) seat.SetCurrentRoundScore(seat.ID() == _shooter ? ofShooter : ofOthers);
}

void TrickCollectCommand::Undo(HeartsGame& game) {
    if (WasMoonShotThisTrick) {
        game.SetHasMoonBeenShot(false);
        SetRoundScores(game, ShootTheMoonWinnerPrevScore, 0);
    }
    SnapTo(game.Pawn(TrickWinner).CollectContainer(), game.CardsOf(Cards));
}

void RoundEndCommand::Do(HeartsGame& game, bool redo) {
    ClearTableForScores();
    SaveManager& save = SaveManager::Current();
    save.ClearRoundInfo(game.GetPlayerTotalPoints());
    save.SetSaveStateGame(SaveStateGame::roundScoreState);
    // Posted while the round's points still stand on the seats; the loop below moves them away.
    NotificationManager::PostNotification(this, StatisticEventsHolder::RoundCompletedNotification, &game);

    // Must come before the loop resets the round scores. Undo needs these points to split the game
    // scores again.
    if (!redo) PointsForRound = game.GetPlayerRoundPoints();
    for (PlayerInfo& seat : game.PlayerInfos()) {
        // A seat with 40 in the game and 13 in the round comes out with 53 and 0.
        seat.AddToCurrentGameScore(PointsForRound[seat.ID()]);
        seat.ResetCurrentRoundScore(0);
    }
    // With a stored game the direction is taken from the save first, so the step below goes on
    // from the stored one.
    if (save.GetHaveSaveGame()) game.SetCurrentPassDirection(save.GetPassDirection());
    game.IncrementPassDirection();

    // Read after the loop, so placements and the end of the game are judged with this round
    // counted in.
    const std::vector<int> scores = game.GetPlayerGamePoints();
    const GameEndEventArgs result{PointsForRound, scores, HeartsGame::GetPlacements(scores), game};
    const bool gameOver = game.IsGameOver();
    // In the frame in which the result is counted: resumed after a kill, the round would end a second time.
    if (gameOver) {
        save.EraseStoredGame();
    } else {
        SaveRoundEnd(game);
    }
    NotificationManager::PostNotification(
        this, RoundAndGameOverAnalyticsData::NotificationName,
        RoundAndGameOverAnalyticsData{Sorted(PointsForRound), Sorted(scores), gameOver,
                                      StatisticStrategyUtils::GetPlayerPlacement(game)});
    if (!redo) {
        if (gameOver) {
            AnnounceGameEnd(this, game, result);
        } else {
            Bus::PostGuarded(HeartsGameEvents::RoundEndEvent, this, {PointsForRound, scores, result.Placements});
        }
        Bus::PostGuarded(HeartsGameEvents::OnTutorialMessage, this, {});
    }
    // Unlike the announcements above, this goes out on a redo too, as do the two checks after it.
    Bus::PostGuarded(HeartsGameEvents::GameEndScoresSetEvent, this, result);
    game.PostHUDCheck(this, redo);
    game.PostOverChecks(this, redo);
}

void RoundEndCommand::Undo(HeartsGame& game) {
    // Do may have set the trick to 0. With the round fully played it stood at one per card in a
    // hand, so with 13 cards it returns to 13, and TrickEndCommand's Undo then steps back to 12.
    game.SetCurrentTrick(game.Model().CardsPerPlayer());
    game.DecrementPassDirection();
    for (PlayerInfo& seat : game.PlayerInfos()) {
        seat.AddToCurrentGameScore(-PointsForRound[seat.ID()]);
        seat.SetCurrentRoundScore(PointsForRound[seat.ID()]);
    }
    game.PostHUDCheck(this);
    // On the way back to an earlier turn the scores must not open.
    game.PostOverChecks(this, game.StateMachine().SilentMode);
}

void ResetDeckCommand::Do(HeartsGame& game, bool redo) {
    for (int seat = 0; seat < game.PlayerCount(); ++seat) {
        CardContainer& won = game.Pawn(seat).TricksContainer();
        // Noted before SnapTo takes all cards to the deck, after which nothing tells who had won
        // what.
        if (!redo) PlayedCards[seat] = CardIDs(won.Cards());
        won.ResetCardPositions();
    }
    SnapTo(game.LevelInfo().DeckContainer(), game.Cards());
    game.SetHasDealt(false);
}

void ResetDeckCommand::Undo(HeartsGame& game) {
    game.SetHasDealt(true);
    // A seat that won no trick has an empty list, which SnapTo passes over.
    for (const auto& [seat, cardIDs] : PlayedCards) SnapTo(game.Pawn(seat).TricksContainer(), game.CardsOf(cardIDs));
}
