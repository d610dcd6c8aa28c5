/*
 * Plain records for what the back end answers about an account, with the members that take part in
 * JSON listed in each. A login and a query for combined information carry the same payload, and
 * GetPlayerCombinedInfoRequestParams selects its parts. The members' names are also the names in
 * the JSON, so they can't be changed on this side alone.
 */
#pragma once

#include "backend/play_fab_records.h"

// What the back end tells about an account.

struct UserFacebookInfo {
    std::string FacebookId{}, FullName{};
    JSON_FIELDS(FacebookId, FullName)
};

struct UserAppleIdInfo {
    std::string AppleSubjectId{};
    JSON_FIELDS(AppleSubjectId)
};

struct UserTitleInfo {
    std::string DisplayName{};
    JSON_FIELDS(DisplayName)
};

struct UserAccountInfo {
    std::string PlayFabId{};
    // Left without a value when the answer has no such part, which differs from a record with
    // blank fields.
    std::optional<UserFacebookInfo> FacebookInfo{};
    std::optional<UserAppleIdInfo> AppleAccountInfo{};
    std::optional<UserTitleInfo> TitleInfo{};
    JSON_FIELDS(PlayFabId, FacebookInfo, AppleAccountInfo, TitleInfo)
};

struct GetAccountInfoResult {
    UserAccountInfo AccountInfo{};
    JSON_FIELDS(AccountInfo)
};

// Serves for reading and, under the name StatisticUpdate, for writing.
struct StatisticValue {
    std::string StatisticName{};
    int Value = 0;
    JSON_FIELDS(StatisticName, Value)
};
using StatisticUpdate = StatisticValue;

struct GetPlayerStatisticsResult {
    std::vector<StatisticValue> Statistics{};
    JSON_FIELDS(Statistics)
};

// Which parts of the payload below are wanted.
struct GetPlayerCombinedInfoRequestParams {
    // Everything is off at first, so a request has to switch on each part that it needs.
    bool GetUserAccountInfo = false, GetUserInventory = false, GetUserVirtualCurrency = false, GetUserData = false,
         GetUserReadOnlyData = false, GetTitleData = false, GetPlayerStatistics = false;
    JSON_FIELDS(GetUserAccountInfo, GetUserInventory, GetUserVirtualCurrency, GetUserData, GetUserReadOnlyData,
                GetTitleData, GetPlayerStatistics)
};

struct GetPlayerCombinedInfoResultPayload {
    std::optional<UserAccountInfo> AccountInfo{};
    std::optional<UserDataMap> UserData{};
    std::optional<StringMap> TitleData{};
    std::optional<CurrencyMap> UserVirtualCurrency{};
    // Unlike the optional parts above, an empty list here doesn't tell whether there are no
    // entries or they weren't asked for.
    std::vector<StatisticValue> PlayerStatistics{};
    std::vector<ItemInstance> UserInventory{};
    JSON_FIELDS(AccountInfo, UserData, TitleData, UserVirtualCurrency, PlayerStatistics, UserInventory)
};

struct GetPlayerCombinedInfoResult {
    GetPlayerCombinedInfoResultPayload InfoResultPayload{};
    JSON_FIELDS(InfoResultPayload)
};

// The session's ticket is no part of it, so it may be logged.
struct LoginResult {
    std::string PlayFabId{};
    bool NewlyCreated = false;
    GetPlayerCombinedInfoResultPayload InfoResultPayload{};
    JSON_FIELDS(PlayFabId, NewlyCreated, InfoResultPayload)
};

using LinkCustomIDResult = EmptyResult;
using LinkFacebookAccountResult = EmptyResult;

struct GetUserDataResult {
    // Not optional, unlike UserData in the payload, so missing data looks the same as empty data.
    UserDataMap Data{};
    JSON_FIELDS(Data)
};

struct UpdateUserTitleDisplayNameResult {
    std::string DisplayName{};
    JSON_FIELDS(DisplayName)
};

struct GetPlayerTagsResult {
    std::vector<std::string> Tags{};
    JSON_FIELDS(Tags)
};

struct JoinedABTests {
    int bucket = 0;
    std::string cohort{};
    JSON_FIELDS(bucket, cohort)
};
