/*
 * Keeps the player's data in memory as tables and writes the changed ones to the preferences. An
 * accessor returns a reference into its table, which is read from disk on first use; the caller
 * changes it and marks its address, and Save writes the tables whose addresses were marked. The
 * tables of an account are emptied when another account claims the device. Title data takes a path
 * of its own: it is written at once, and the one it replaces is kept. The default catalog is set
 * once and is not stored.
 */
#include "backend/play_fab_data_store.h"

#include "backend/catalog_records.h"
#include "backend/manager/outbox.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/statistics/dynamic_statistics_tracker.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_info.h"

namespace {

using Store = PlayFabDataStore;

// Title data is not one of the tables, so it stays when ClaimFor empties those of an account.
constexpr const char* kTitleDataKey = "pfm:titleData";

// The face of a table without its type, so that one list can hold tables of different types.
class AnyTable {
public:
    // Identifies the table in the dirty set: it must be the same address that callers get from the
    // accessor and hand to MarkDirty.
    virtual const void* Address() const = 0;
    virtual void Write() = 0;
    virtual void Empty() = 0;

protected:
    // Protected and not virtual, because nobody deletes a table through this class. The lists only
    // point to tables that are members of Mirror.
    ~AnyTable() = default;
};

using TableList = std::vector<AnyTable*>;

// One value under one preference key. It must not move or be copied: the list holds the table's
// own address, and callers and the dirty set hold that of its value.
template <class T>
class Table final : public AnyTable {
public:
    Table(TableList& list, const char* key) : _key(key) { list.push_back(this); }

    T& operator*() {
        // The stored text is read once at most; a second read would overwrite changes that are not
        // saved yet. If there is nothing stored, or it can't be read, the value stays as T{}.
        if (!std::exchange(_isRead, true))
            if (std::optional<T> stored = Store::Get<T>(_key)) _value = std::move(*stored);
        return _value;
    }
    void Replace(T value) {
        _value = std::move(value);
        // Without this, the first access after a Replace would read the old stored value over the
        // new one.
        _isRead = true;
        Store::MarkDirty(_value);
    }

    const void* Address() const override { return &_value; }
    void Write() override { Store::Set(_key, Json::From(_value)); }
    // Goes through Replace, so the table is marked and its emptiness reaches the disk as well.
    void Empty() override { Replace(T{}); }

private:
    const char* _key;
    T _value{};
    bool _isRead = false;
};

struct Mirror {
    // Ties Save to the commit of the preferences, so whoever marks a table need not call Save.
    Mirror() { Preferences::OnCommitting().Add(nullptr, Store::Save); }

    // These have to be declared before the tables: members are built in order, and each table adds
    // itself to a list in its constructor.
    TableList ofAccount, ofDevice;

    Table<Json::Object> settings{ofAccount, "pfm:settings"};
    Table<UserDataMap> userData{ofAccount, "pfm:userData"};
    Table<std::optional<PlayerProfileModel>> playerProfile{ofAccount, "pfm:playerProfile"};
    Table<Json::Object> settingsQueue{ofAccount, "pfm:settingsQueue"};
    Table<std::vector<ExecuteCloudScriptRequest>> cloudRequestQueue{ofAccount, "pfm:cloudRequestQueue"};
    Table<Store::Flags> userFlags{ofAccount, "pfm:userFlags"};
    Table<Store::Flags> userFlagQueue{ofAccount, "pfm:userFlagQueue"};
    Table<SessionInfo> sessionInfo{ofAccount, "pfm:sessionInfo"};
    Table<std::vector<Session>> sessionQueue{ofAccount, "pfm:sessionQueue"};
    Table<StatisticMap> statisticsQueue{ofAccount, "pfm:statisticsQueue"};
    Table<StatisticMap> highScoreQueue{ofAccount, "pfm:highScoreQueue"};
    Table<StatisticMap> statistics{ofAccount, "pfm:statistics"};
    Table<Store::Ids> unlockedItemQueue{ofAccount, "pfm:pendingUnlocks"};
    Table<Store::Ids> unlockedItems{ofAccount, "pfm:unlockedItems"};
    Table<Store::Ids> challengeQueue{ofAccount, "pfm:challengeQueue"};
    Table<Store::Ids> completedChallenges{ofAccount, "pfm:completedChallenges"};
    Table<LeagueInfo> leagueInfo{ofAccount, "pfm:leagueInfo"};
    Table<CurrencyMap> currencies{ofAccount, "pfm:currencies"};
    Table<Store::Ids> pendingPurchases{ofAccount, "pfm:pendingPurchases"};
    Table<Store::Ids> purchases{ofAccount, "pfm:purchases"};
    Table<std::vector<ItemInstance>> offers{ofAccount, "pfm:offers"};
    Table<std::vector<CatalogItem>> offersCatalog{ofAccount, "pfm:offersCatalog"};
    Table<std::vector<ItemInstance>> inventory{ofAccount, "pfm:inventory"};
    Table<Store::Ids> tags{ofAccount, "pfm:tags"};
    Table<play_fab::Outbox> outbox{ofAccount, "pfm:outbox"};

    // These two outlast a change of account. The owner has to, since ClaimFor compares the new
    // account with it.
    Table<std::string> owner{ofDevice, "pfm:owner"};
    Table<std::map<std::string, DynamicStatisticsTracker>> dynamicStatistics{ofDevice, "pfm:dynamicStatistics"};

    // Addresses of the values marked since the last Save.
    std::set<const void*> dirty;

    TitleData titleData;
    // Tells title data that was adopted from the default object above.
    bool hasTitleData = false;
    // A login comes at any moment, and a game under way still points into what it began with.
    std::vector<TitleData> formerTitleData;

    std::optional<std::vector<CatalogItem>> defaultCatalog;
    // The comparator lets a string_view be looked up without making a string of it.
    std::map<std::string, CatalogItem, std::less<>> defaultCatalogLookupTable;
};

Global<Mirror> mirror;

void AdoptTitleData(TitleData value) {
    // On the first call there is nothing to keep; after that, the current data is put aside before
    // it is overwritten.
    if (std::exchange(mirror->hasTitleData, true)) mirror->formerTitleData.push_back(std::move(mirror->titleData));
    mirror->titleData = std::move(value);
    // Posted last, so that a listener which asks for the title data gets the new one and does not
    // start another load.
    NotificationManager::PostNotification(PlayFabManager::TitleDataUpdatedNotification);
}

TitleData LoadTitleData() {
    const std::optional<TitleData> stored = Store::Get<TitleData>(kTitleDataKey);
    TitleData builtIn = Store::GetDefaultTitleData();
    // Stored data wins unless the program has brought a newer version: stored 7 beats built-in 7,
    // but loses to built-in 8. Keys that are empty in the stored data are filled from the built-in
    // one.
    if (stored && builtIn.version <= stored->version) return stored->OverrideEmptyKeysWithFallbackData(builtIn);
    return builtIn;
}

}  // namespace

// The accessors give out the table's own value. Marking a copy of it would have no effect, as Save
// would find no table at that address.
Json::Object& PlayFabDataStore::settings() { return *mirror->settings; }
UserDataMap& PlayFabDataStore::userData() { return *mirror->userData; }
std::optional<PlayerProfileModel>& PlayFabDataStore::playerProfile() { return *mirror->playerProfile; }
Store::Flags& PlayFabDataStore::userFlags() { return *mirror->userFlags; }
StatisticMap& PlayFabDataStore::statistics() { return *mirror->statistics; }
Store::Ids& PlayFabDataStore::unlockedItems() { return *mirror->unlockedItems; }
Store::Ids& PlayFabDataStore::completedChallenges() { return *mirror->completedChallenges; }
CurrencyMap& PlayFabDataStore::currencies() { return *mirror->currencies; }
Store::Ids& PlayFabDataStore::PurchasedItems() { return *mirror->purchases; }
std::vector<ItemInstance>& PlayFabDataStore::offers() { return *mirror->offers; }
std::vector<CatalogItem>& PlayFabDataStore::offersCatalog() { return *mirror->offersCatalog; }
std::vector<ItemInstance>& PlayFabDataStore::inventory() { return *mirror->inventory; }
const Store::Ids& PlayFabDataStore::PlayerTags() { return *mirror->tags; }
Json::Object& PlayFabDataStore::settingsQueue() { return *mirror->settingsQueue; }
std::vector<ExecuteCloudScriptRequest>& PlayFabDataStore::cloudRequestQueue() { return *mirror->cloudRequestQueue; }
Store::Flags& PlayFabDataStore::userFlagQueue() { return *mirror->userFlagQueue; }
std::vector<Session>& PlayFabDataStore::sessionQueue() { return *mirror->sessionQueue; }
StatisticMap& PlayFabDataStore::statisticsQueue() { return *mirror->statisticsQueue; }
StatisticMap& PlayFabDataStore::highScoreQueue() { return *mirror->highScoreQueue; }
Store::Ids& PlayFabDataStore::unlockedItemQueue() { return *mirror->unlockedItemQueue; }
Store::Ids& PlayFabDataStore::challengeQueue() { return *mirror->challengeQueue; }
Store::Ids& PlayFabDataStore::PendingPurchasedItems() { return *mirror->pendingPurchases; }
SessionInfo& PlayFabDataStore::sessionInfo() { return *mirror->sessionInfo; }
LeagueInfo& PlayFabDataStore::leagueInfo() { return *mirror->leagueInfo; }
const std::string& PlayFabDataStore::Owner() { return *mirror->owner; }
// The outbox is a table of the account, so ClaimFor empties it along with the others.
play_fab::Outbox& play_fab::Outbox::Stored() { return *mirror->outbox; }

std::map<std::string, DynamicStatisticsTracker>& PlayFabDataStore::dynamicStatistics() {
    return *mirror->dynamicStatistics;
}

void PlayFabDataStore::SetUserData(UserDataMap value) { mirror->userData.Replace(std::move(value)); }
void PlayFabDataStore::SetLeagueInfo(const LeagueInfo& value) { mirror->leagueInfo.Replace(value); }
void PlayFabDataStore::SetInventory(std::vector<ItemInstance> value) { mirror->inventory.Replace(std::move(value)); }
void PlayFabDataStore::SetPlayerTags(Ids value) { mirror->tags.Replace(std::move(value)); }

void PlayFabDataStore::SetPlayerProfile(std::optional<PlayerProfileModel> value) {
    mirror->playerProfile.Replace(std::move(value));
}

std::set<const void*>& PlayFabDataStore::DirtyObjects() { return mirror->dirty; }

bool PlayFabDataStore::Save() {
    if (DirtyObjects().empty()) return false;
    // The set is emptied before anything is written, so a mark made during the writing is kept for
    // the next Save.
    const std::set<const void*> marked = std::exchange(DirtyObjects(), {});
    for (const TableList* list : {&mirror->ofAccount, &mirror->ofDevice})
        for (AnyTable* table : *list)
            if (marked.contains(table->Address())) table->Write();
    return true;
}

Json PlayFabDataStore::Read(std::string_view id) {
    // An absent key becomes null JSON, so the parser is not given an empty text.
    return Preferences::HasKey(id) ? Json::Parse(Preferences::GetString(id)) : Json();
}

void PlayFabDataStore::Set(std::string_view id, const Json& value) {
    // Deleting the key keeps the round trip intact, because Read gives null for a key that is
    // absent.
    if (value.IsNull()) return Preferences::DeleteKey(id);
    Preferences::SetString(id, value.Dump());
}

// There are three cases. The same owner changes nothing. With no owner yet, the account takes over
// what was gathered before the login, and the answer is false. With another owner, the account's
// tables are emptied first, and the answer is true.
bool PlayFabDataStore::ClaimFor(const std::string& playFabId) {
    if (Owner() == playFabId) return false;
    // Has to be worked out before the owner is replaced, since Owner() refers to the stored value
    // itself.
    const bool wasAnothers = !Owner().empty();
    if (wasAnothers)
        for (AnyTable* table : mirror->ofAccount) table->Empty();
    mirror->owner.Replace(playFabId);
    return wasAnothers;
}

// Loads on first use. If loading throws, hasTitleData stays false, so this call returns the
// default object and the next one tries again.
TitleData& PlayFabDataStore::titleData() {
    try {
        if (!mirror->hasTitleData) AdoptTitleData(LoadTitleData());
    } catch (const std::exception& error) {
        Log::Error(Format("Could not load title data: {0}", error.what()));
    }
    return mirror->titleData;
}

void PlayFabDataStore::SetTitleData(TitleData value) {
    // Written at once, without a mark, and before the move below takes the contents of the value.
    Set(kTitleDataKey, Json::From(value));
    AdoptTitleData(std::move(value));
}

TitleData PlayFabDataStore::GetDefaultTitleData() { return TitleData(TitleData::BuiltInText()); }

// Null if there is no such item. The pointer leads into the vector, so adding, removing or
// replacing items can make it invalid.
ItemInstance* PlayFabDataStore::InventoryItemForId(std::string_view itemId) {
    const auto found = std::ranges::find(inventory(), itemId, &ItemInstance::ItemId);
    return found == inventory().end() ? nullptr : &*found;
}

void PlayFabDataStore::AddInventoryItems(const std::vector<ItemInstance>& items) {
    for (const ItemInstance& item : items) {
        // The search includes items added earlier in this loop, so two entries with one id become
        // a single item.
        if (ItemInstance* owned = InventoryItemForId(item.ItemId)) {
            // The count is replaced, not added to: 2 owned and 5 coming in give 5.
            owned->RemainingUses = item.RemainingUses;
        } else {
            inventory().push_back(item);
        }
    }
    MarkDirty(inventory());
}

// Removes the first match only. An unknown id removes nothing, though the table is still marked.
void PlayFabDataStore::RemoveInventoryItem(std::string_view itemId) {
    const auto found = std::ranges::find(inventory(), itemId, &ItemInstance::ItemId);
    if (found != inventory().end()) inventory().erase(found);
    MarkDirty(inventory());
}

const std::vector<CatalogItem>* PlayFabDataStore::defaultCatalog() {
    return mirror->defaultCatalog ? &*mirror->defaultCatalog : nullptr;
}

const std::map<std::string, CatalogItem, std::less<>>& PlayFabDataStore::defaultCatalogLookupTable() {
    return mirror->defaultCatalogLookupTable;
}

void PlayFabDataStore::SetDefaultCatalog(std::vector<CatalogItem> catalog) {
    if (mirror->defaultCatalog) return;  // somebody may hold its items
    // The lookup table gets copies, so this has to come before the move. If an id occurs twice,
    // the later item wins here, while the list keeps both.
    for (const CatalogItem& item : catalog) mirror->defaultCatalogLookupTable[item.ItemId] = item;
    mirror->defaultCatalog = std::move(catalog);
}

// Null both for an unknown id and before the catalog has been set.
const CatalogItem* PlayFabDataStore::GetItemFromDefaultCatalog(std::string_view itemId) {
    const auto found = defaultCatalogLookupTable().find(itemId);
    return found == defaultCatalogLookupTable().end() ? nullptr : &found->second;
}

// A catalog that was set but has no items counts as not loaded here, although defaultCatalog() is
// then not null.
bool PlayFabDataStore::DefaultCatalogTableLoaded() { return !defaultCatalogLookupTable().empty(); }
