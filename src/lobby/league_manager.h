#pragma once

#include "game/model/game_data.h"

// One tier of difficulty.
struct League {
    std::string id;
    int difficulty = 1;  // of the computer players
    int expBoost = 0;    // percent
};

// The leagues, of which there is only the first.
class LeagueManager {
public:
    // Null for an id that names none.
    static const League* GetLeagueById(std::string_view id) {
        static const League first{GameInfoForPlay::FirstLeagueId};
        return id == first.id ? &first : nullptr;
    }
};
