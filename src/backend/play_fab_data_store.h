#pragma once

#include <map>
#include <set>

#include "backend/play_fab_records.h"

struct CatalogItem;
struct DynamicStatisticsTracker;
struct LeagueInfo;
struct TitleData;

struct PlayerProfileModel {
    std::string DisplayName{};
    JSON_FIELDS(DisplayName)
};

struct SessionInfo {
    int count = 0;  // as confirmed
    UtcTime firstSession{}, lastSession{};
    int experienceLevel = 1;
    int experiencePoints = 0;  // within the level
    JSON_FIELDS(count, firstSession, lastSession, experienceLevel, experiencePoints)
};

struct Session {
    UtcTime date{};
    JSON_FIELDS(date)
};

// The device's copy of what the back end knows of the player, and the changes that have yet to reach it. A table is
// read from the preferences on first use, and stays at its address for as long as the program runs. Whoever changes one
// marks it, and it is on disk at the end of that frame:
//     PlayFabDataStore::PurchasedItems().push_back(id);
//     PlayFabDataStore::MarkDirty(PlayFabDataStore::PurchasedItems());
class PlayFabDataStore {
public:
    using Ids = std::vector<std::string>;
    using Flags = OrderedMap<std::string, bool>;

    // As the back end last confirmed them.
    static Json::Object& settings();
    static UserDataMap& userData();
    static std::optional<PlayerProfileModel>& playerProfile();
    static Flags& userFlags();
    static StatisticMap& statistics();
    static Ids& unlockedItems();
    static Ids& completedChallenges();
    static CurrencyMap& currencies();
    static Ids& PurchasedItems();
    static std::vector<ItemInstance>& offers();
    static std::vector<CatalogItem>& offersCatalog();
    static std::vector<ItemInstance>& inventory();
    static const Ids& PlayerTags();
    static TitleData& titleData();  // the built-in one, unless a login has brought one that is no older

    // Not yet confirmed.
    static Json::Object& settingsQueue();
    static std::vector<ExecuteCloudScriptRequest>& cloudRequestQueue();
    static Flags& userFlagQueue();
    static std::vector<Session>& sessionQueue();
    static StatisticMap& statisticsQueue();
    static StatisticMap& highScoreQueue();
    static Ids& unlockedItemQueue();
    static Ids& challengeQueue();
    static Ids& PendingPurchasedItems();

    // Here the device leads.
    static SessionInfo& sessionInfo();
    static LeagueInfo& leagueInfo();
    static std::map<std::string, DynamicStatisticsTracker>& dynamicStatistics();  // never sent

    // These replace a table, and need no mark.
    static void SetUserData(UserDataMap value);
    static void SetPlayerProfile(std::optional<PlayerProfileModel> value);
    static void SetLeagueInfo(const LeagueInfo& value);
    static void SetInventory(std::vector<ItemInstance> value);
    static void SetPlayerTags(Ids value);
    static void SetTitleData(TitleData value);  // posts "PlayFabManager.TitleDataUpdated"

    template <class Table>
    static void MarkDirty(const Table& table) {
        static_assert(!std::is_pointer_v<Table>);
        DirtyObjects().insert(&table);
    }
    // Writes the marked tables to the preferences, without a flush. False if there were none.
    static bool Save();

    // The account that all this belongs to; empty before the first login.
    static const std::string& Owner();
    // If the tables were another account's, they start again from nothing, and the answer is true.
    static bool ClaimFor(const std::string& playFabId);

    static ItemInstance* InventoryItemForId(std::string_view itemId);  // the first one
    // Of an item that is there already, only the remaining uses are taken.
    static void AddInventoryItems(const std::vector<ItemInstance>& items);
    static void RemoveInventoryItem(std::string_view itemId);

    // In memory only, and null until it has been fetched. Its items stay where they are.
    static const std::vector<CatalogItem>* defaultCatalog();
    static const std::map<std::string, CatalogItem, std::less<>>& defaultCatalogLookupTable();
    static void SetDefaultCatalog(std::vector<CatalogItem> catalog);
    static const CatalogItem* GetItemFromDefaultCatalog(std::string_view itemId);
    static bool DefaultCatalogTableLoaded();

    static TitleData GetDefaultTitleData();

    // A preference as JSON. What can't be read as a T is logged, and counts as absent.
    template <class T>
    static std::optional<T> Get(std::string_view id) {
        std::optional<T> value;
        if (!Guard(id, [&] { Read(id).ReadInto(value); })) value.reset();
        return value;
    }
    static void Set(std::string_view id, const Json& value);  // null deletes it

private:
    static std::set<const void*>& DirtyObjects();
    static Json Read(std::string_view id);
};
