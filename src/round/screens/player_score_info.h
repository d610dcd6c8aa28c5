#pragma once

#include <string>

#include "engine/draw/sprite.h"

// How one seat ended the game.
struct PlayerScoreInfo {
    std::string namePlayer;
    int scorePlayer = 0;
    int place = 0;  // 0 is first; no two rows have the same
    bool isHuman = false;
    engine::Sprite avatar = {}, backFrame = {};
    int index = 0;      // the seat
    int expReward = 0;  // the human's only
};
