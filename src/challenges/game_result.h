#pragma once

#include "game/model/player_info.h"

// The data of "GameEnded": how the human did.
struct GameResult {
    PlacementInfo Placement;
};
