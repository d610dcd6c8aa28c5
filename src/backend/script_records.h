/*
 * Gives the answers of cloud scripts a typed form, read and written as JSON by field name. The
 * larger answers consist of optional parts, so a receiver has to test each part before using it.
 * An empty table is news, a missing one isn't: an empty UserInventory means that the player owns
 * nothing.
 */
#pragma once

#include "backend/catalog_records.h"

// What cloud scripts answer.

// Also the data of "pfm:onClientLogin". The tables are whole, and one that is absent says nothing.
struct OnClientLoginResult {
    std::optional<StatisticMap> Statistics{};
    std::optional<UserDataMap> UserData{};
    std::optional<std::vector<ItemInstance>> UserInventory{};
    std::optional<std::vector<CatalogItem>> OffersCatalog{};
    std::optional<CurrencyMap> UserVirtualCurrency{};
    JSON_FIELDS(Statistics, UserData, UserInventory, OffersCatalog, UserVirtualCurrency)
};

struct LeagueProgress {
    std::string leagueType{};
    int leagueMedals = 0;
    std::vector<std::string> completedChallenges{};
    JSON_FIELDS(leagueType, leagueMedals, completedChallenges)
};

struct Sessions {
    int count = 0;
    // Both are without a value until a session is known, which goes with a count of 0.
    std::optional<UtcTime> firstSession{}, lastSession{};
    JSON_FIELDS(count, firstSession, lastSession)
};

struct OnSyncClientResult {
    std::optional<StatisticMap> Statistics{};
    // Left as raw JSON because the settings have values of different types.
    std::optional<Json::Object> settings{};
    std::optional<LeagueProgress> progress{};
    std::optional<Sessions> sessions{};
    JSON_FIELDS(Statistics, settings, progress, sessions)
};

using OnLogLevelUpResult = ModifyUserVirtualCurrencyResult;
using OnLogCoinReward = ModifyUserVirtualCurrencyResult;

struct CollectDailyGoalRewardResult {
    std::string grantedItemId{};
    JSON_FIELDS(grantedItemId)
};

struct DropTableResult {
    std::string ResultItemId{};
    JSON_FIELDS(ResultItemId)
};

struct Int2 {
    int MinValue() const { return minValue; }
    int MaxValue() const { return maxValue; }

    // Stored as given; nothing here puts the two in order.
    int minValue = 0, maxValue = 0;
    JSON_FIELDS(minValue, maxValue)
};
