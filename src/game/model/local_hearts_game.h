#pragma once

#include "game/engine/hearts_game.h"

// A game with a human at the table: new, resumed from the saved game, or replayed from its definition's command log.
class LocalHeartsGame : public HeartsGame {
public:
    void Initialize(HeartsDataModel model, ::LevelInfo& levelInfo, CardList cards,
                    ::TransitionFactory& transitionFactory, HeartsRules& rules) override;

    bool ShouldShowHUDUI(bool redo) const override;
    bool ShouldShowRoundOverUI(bool redo) const override { return !redo && IsRoundPlayedOut() && !IsGameOver(); }
    bool ShouldShowGameOverUI(bool redo) const override { return !redo && IsRoundPlayedOut() && IsGameOver(); }

private:
    // The first scripted game shows the scores from the human's turn in this trick on.
    static constexpr int StartRound = 1, TutorialShowHUDTrick = 4, TutorialShowHUDPlayerIndex = 0;

    void Replay();
    bool IsRoundPlayedOut() const { return IsRoundActiveState() && AreHandsEmpty() && HasDealt(); }

    void OnRoundScoreAdded(int playerID, int addAmount, int total);
    void OnRoundScoreSet(int playerID, int roundScore);
    void OnRoundScoreReset(int playerID, int roundScore);
    void OnGameScoreAdded(int playerID, int addAmount, int total);
};
