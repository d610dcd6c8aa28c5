#pragma once

#include "engine/core.h"

class PlayerController;

struct PlacementInfo {
    int PlayerID = 0;
    int Score = 0;
    int Placement = 0;  // 0 is first; equal scores share a place
    bool IsHuman = false;
};

// One seat of the running game, with its scores.
class PlayerInfo {
public:
    PlayerInfo(int id, Ref<::PlayerController> playerController, bool isHuman)
        : id(id), playerController(std::move(playerController)), isHuman(isHuman) {}

    int ID() const { return id; }
    ::PlayerController& PlayerController() const { return *playerController; }
    bool HasController() const { return bool(playerController); }  // not once the table has gone
    bool IsHuman() const { return isHuman; }
    int CurrentRoundScore() const { return currentRoundScore; }
    int CurrentGameScore() const { return currentGameScore; }  // without the round being played

    void AddToCurrentRoundScore(int addAmount);  // also in the saved game
    void SetCurrentRoundScore(int newRoundScore);
    void ResetCurrentRoundScore(int newRoundScore);
    void AddToCurrentGameScore(int addAmount);
    void RestoreScores(int roundScore, int gameScore);  // raises no event

    // A wave of light over the hand, from its last card to its first; all cards fade out together.
    void SetCardsGlowing(float fadeInDelay, float fadeOutDelay, float stepDelay, float fadeDuration) const;

    Event<int, int, int> OnRoundScoreAdded, OnGameScoreAdded;  // seat, amount, total
    Event<int, int> OnRoundScoreSet, OnRoundScoreReset;        // seat, round score

private:
    int id;
    Ref<::PlayerController> playerController;
    bool isHuman;
    int currentRoundScore = 0, currentGameScore = 0;
};
