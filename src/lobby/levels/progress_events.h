#pragma once

#include <string>

// The data of "eng_gameOver".
struct EndGameEventData {
    int PlayerPlacement = 0;  // 0 is first
    int Difficulty = 0;
    bool WatchedRvForDoubleXP = false;
};

// The data of "mon_rvViewAttempt".
struct WatchRvAttemptEventData {
    bool Result = false;  // watched to the end
    std::string Reward;   // the name of the placement
};
