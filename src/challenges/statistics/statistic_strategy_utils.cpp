/*
 * Answers questions about the human's seat from the current state of a game, with a fallback for
 * games that have no human.
 */
#include "challenges/statistics/statistic_strategy_utils.h"

#include "game/engine/hearts_game.h"
#include "game/model/local_player_controller.h"

// Placements count from 0, so the fallback for four players is 3.
int StatisticStrategyUtils::GetPlayerPlacement(const HeartsGame& game) {
    const PlayerInfo* human = game.GetHumanPlayerInfo();
    if (!human) return game.PlayerCount() - 1;
    return HeartsGame::GetPlacements(game.GetPlayerGamePoints()).at(human->ID()).Placement;
}

LocalPlayerController* StatisticStrategyUtils::GetHumanPlayerController(const HeartsGame& game) {
    const PlayerInfo* human = game.GetHumanPlayerInfo();
    // The cast gives null for a controller of another type, and HasController is asked before the
    // reference is taken.
    return human && human->HasController() ? dynamic_cast<LocalPlayerController*>(&human->PlayerController()) : nullptr;
}

int StatisticStrategyUtils::GetHumanPlayerRoundScore(const HeartsGame& game) {
    const PlayerInfo* human = game.GetHumanPlayerInfo();
    return human ? human->CurrentRoundScore() : 0;
}
