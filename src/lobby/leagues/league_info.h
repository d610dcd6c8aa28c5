#pragma once

#include <string>

#include "engine/system/json.h"

enum class LeagueType;
struct League;

// Where the player stands on the ladder.
struct LeagueInfo {
    LeagueInfo() = default;
    LeagueInfo(std::string current, std::string next, int medals)
        : medalCount(medals), currentId(std::move(current)), nextId(std::move(next)) {}
    LeagueInfo(LeagueType lt, int medals);
    explicit LeagueInfo(std::string current);  // just promoted to it

    // Null where the id names no league.
    const League* current() const;
    const League* next() const;

    LeagueInfo Copy() const { return *this; }
    bool Equals(const LeagueInfo& other) const { return *this == other; }
    bool operator==(const LeagueInfo&) const = default;

    int medalCount = 0;  // towards the next league
    std::string currentId = "difficultyLevel01";
    std::string nextId = "difficultyLevel02";  // empty at the top
    JSON_FIELDS(medalCount, currentId, nextId)
};
