#pragma once

#include "game/model/game_data.h"

NAMED_ENUM(LeagueType, difficultyLevel01 = 1, difficultyLevel02, difficultyLevel03, difficultyLevel04,
           difficultyLevel05, difficultyLevel06, difficultyLevel07, difficultyLevel08, difficultyLevel09,
           difficultyLevel10, difficultyLevel11, difficultyLevel12);

// The data of "leagueProgressUpdated".
struct LeagueProgressNotification {
    LeagueType leagueType = LeagueType::difficultyLevel01;
    int medalCount = 0;
    int medalsRemaining = 0;
    bool needOpenChallengesDialog = false;
};

// One tier of difficulty.
struct League {
    std::string id;
    int difficulty = 1;  // of the computer players
    int expBoost = 0;    // percent
    std::string name, iconDif;
    int power = 0;  // shown beside the name, unless 0

    const std::string& Name() const { return name; }
    const std::string& IconDif() const { return iconDif; }
    int Power() const { return power; }
};

// The leagues, of which there is only the first.
class LeagueManager {
public:
    // Null for an id that names none.
    static const League* GetLeagueById(std::string_view id) {
        static const League first{GameInfoForPlay::FirstLeagueId};
        return id == first.id ? &first : nullptr;
    }
    // The last league is followed by itself.
    static const League* GetNextLeagueById(std::string_view id) { return GetLeagueById(id); }
    static bool IsNextLeagueAvailable() { return false; }
};
