#pragma once

#include "engine/core.h"

// What the lobby asks the table to start.
struct GameInfoForPlay {
    static constexpr const char* FirstLeagueId = "difficultyLevel01";

    bool isTutorialGame = false;
    bool isNewGame = false;    // otherwise the saved one goes on
    std::string gameModeName;  // the label of the lobby's button
    std::string gameModeCount;
    int maxScore = 0;
    std::string leagueId = FirstLeagueId;
};

// What the table tells the lobby afterwards.
struct GameInfoEndGame {
    bool haveInfoEndGame = false;
    std::string leagueId;
    int expBoost = 0;
    int place = 0;  // 1 is first
};

class GameData {
public:
    static void SetupTutorialGameValue();
    static void SetupDefaultValue();  // a new game of the first mode, in the first league
    static int EndScoreOfMode(std::string_view gameModeName);

    static inline Global<GameInfoForPlay> currentGameInfoForPlay;
    static inline Global<GameInfoEndGame> currentGameInfoEndGame;
};
