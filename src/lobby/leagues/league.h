#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// In the order of difficulty.
NAMED_ENUM(LeagueType, difficultyLevel01 = 1, difficultyLevel02, difficultyLevel03, difficultyLevel04,
           difficultyLevel05, difficultyLevel06, difficultyLevel07, difficultyLevel08, difficultyLevel09,
           difficultyLevel10, difficultyLevel11, difficultyLevel12);

// One tier of difficulty. The title data owns it, and a login replaces that: keep its id or a copy, not a pointer.
struct League {
    std::string id;  // the name of its type
    LeagueType type = LeagueType::difficultyLevel01;
    int difficulty = 1;  // of the computer players
    int expBoost = 0;    // percent
    std::string name;
    int power = 0;
    std::string purchaseItemID, iconDif;
    JSON_FIELDS(id, type, difficulty, expBoost, name, power, purchaseItemID, iconDif)

    // These four come from the reskin, if there is one for this league. All five are empty without a league manager.
    std::string Name() const;
    int Power() const;  // shown beside the name, unless 0
    std::string PurchaseItemID() const;
    std::string IconDif() const;
    int medals() const;  // that open it

    // The price of one missing medal, in gems; 0 until the catalog has told it.
    int currencyCost() const { return _currencyCost; }
    void SetCurrencyCost(int cost) const;

    mutable int _currencyCost = 0;
    mutable Event<int> actionCurrencyCost = {};
};

// The ladder, from the bottom.
struct LeagueDefinition {
    std::vector<League> leagues;
    JSON_FIELDS(leagues)

    const std::vector<League>& Leagues() const { return leagues; }
};

struct DataLeague {
    LeagueType leagueType = LeagueType::difficultyLevel01;
    int leagueCost = 0;
    JSON_FIELDS(leagueType, leagueCost)
};

struct DataDifficultyLeague {
    std::string difficultyType;  // the name of this set of prices
    std::vector<DataLeague> dataLeague;
    JSON_FIELDS(difficultyType, dataLeague)
};

// The leagues' prices in medals.
struct LeaguesConfigId {
    std::vector<DataDifficultyLeague> dataDifficultyLeague;
    JSON_FIELDS(dataDifficultyLeague)
};

struct LeagueSkinInfo {
    std::string id, name;
    int power = 0;
    std::string purchaseItemID, iconDif;
    JSON_FIELDS(id, name, power, purchaseItemID, iconDif)
};

struct LeagueSkinsInfo {
    std::string skinId;
    std::vector<LeagueSkinInfo> listLeagueSkinInfo;
    JSON_FIELDS(skinId, listLeagueSkinInfo)
};

// Other names and icons for the leagues.
struct LeaguesSkinsInfo {
    std::vector<LeagueSkinsInfo> listLeagueSkinsInfo;
    JSON_FIELDS(listLeagueSkinsInfo)
};
