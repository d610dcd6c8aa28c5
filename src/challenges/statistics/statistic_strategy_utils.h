#pragma once

class HeartsGame;
class LocalPlayerController;

// How the human stands in a game.
struct StatisticStrategyUtils {
    // 0 is first; equal scores share a place. Last among computers only.
    static int GetPlayerPlacement(const HeartsGame& game);
    // Null if the seat is played by anything else.
    static LocalPlayerController* GetHumanPlayerController(const HeartsGame& game);
    static int GetHumanPlayerRoundScore(const HeartsGame& game);
};
