/*
 * Reads the custom data of store items and of stores, and uses it to pick items from a store. Read
 * parses an item at the first question about it and keeps the outcome under its ItemId; the other
 * StoreItemCustomDataManager methods answer from that entry. GetBestStoreItems combines those
 * answers with the unlock manager to choose by segment.
 */
#include "store/store_item_custom_data.h"

#include "analytics/system_info_manager.h"
#include "analytics/variable_getters.h"
#include "backend/play_fab_manager.h"
#include "engine/input/input.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/provider_manager.h"
#include "lobby/levels/unlock_manager.h"

namespace {

// Custom data comes as a value, or as a text that holds one.
Json ValueOf(const Json& customData) {
    if (!customData.IsText()) return customData;
    return customData.ToText().empty() ? Json() : Json::Parse(customData.ToText());
}

}  // namespace

// The key is ItemId alone, so an item of the same id in another store gets the data that was read
// first. The entry goes in before parsing, which settles null or malformed data once as well. Map
// entries stay in place when others are added, so the reference, and the pointer GetCustomData
// makes of it, stay valid through later reads.
const StoreItemCustomDataManager::Parsed& StoreItemCustomDataManager::Read(const StoreItem& item) {
    const auto [entry, isNew] = _sCachedStoreCustomData->try_emplace(item.ItemId);
    Parsed& parsed = entry->second;
    if (!isNew) return parsed;
    Log::Info("storeItem.ItemId " + item.ItemId);
    if (item.CustomData.IsNull()) return parsed;
    Log::Info(" StoreItemCustomDataManager storeItem.CustomData json value " + item.CustomData.ToText());
    try {
        const Json value = ValueOf(item.CustomData);
        value.ReadInto(parsed.data);
        value.ReadInto(parsed.bundleData);
        parsed.namesSegment = !value["segment"].IsNull();
    } catch (const JsonError& error) {
        Log::Error(Format("Store Item : {0} has malformed custom data: {1}", item.ItemId, error.what()));
        // Starting afresh drops what was read before the error, so a malformed item has no data
        // and no bundle data, and its segment reads as empty.
        parsed = {.malformed = true};
    }
    return parsed;
}

const StoreItemCustomData* StoreItemCustomDataManager::GetCustomData(const StoreItem& item) {
    const auto& data = Read(item).data;
    return data ? &*data : nullptr;
}

std::optional<BundleStoreItemCustomData> StoreItemCustomDataManager::GetBundleData(const StoreItem& item) {
    return Read(item).bundleData;
}

bool StoreItemCustomDataManager::IsMalformed(const StoreItem& item) { return Read(item).malformed; }

bool StoreItemCustomDataManager::CheckItemVersion(const StoreItem& item) {
    const StoreItemCustomData* data = GetCustomData(item);
    return !data || data->minVersion.empty() || Ombrix::SystemInfoManager::CheckMinimumBundleVersion(data->minVersion);
}

std::optional<std::string> StoreItemCustomDataManager::Segment(const StoreItem& item) {
    const Parsed& parsed = Read(item);
    if (!parsed.data) return "";
    return parsed.namesSegment ? std::optional(parsed.data->segment) : std::nullopt;
}

std::vector<UnlockType> StoreItemCustomDataManager::WhichItemTypesMustBeUnlocked(const StoreItem& item) {
    const StoreItemCustomData* data = GetCustomData(item);
    return data ? data->mustBeUnlocked : std::vector<UnlockType>();
}

bool BundleStoreExpandedMethods::IsSubscriptionItem(const StoreItem* item) {
    const auto data = item ? StoreItemCustomDataManager::GetBundleData(*item) : std::nullopt;
    return data && data->subscriptionFlag;
}

bool BundleStoreExpandedMethods::IsConsised(const PlayfabStore& store) {
    if (!ABTestExpandedBundleStore::CheckOnABTest()) return false;
    const auto [entry, isNew] = _s_cachedStoresCustomData->try_emplace(store.storeId());
    BundleStoreCustomData& data = entry->second;
    if (isNew) Guard(store.storeId(), [&] { data = ValueOf(store.storeDefinition.CustomData).Or(data); });
    return data.condensed;
}

std::vector<StoreItem> BundleStoreExpandedMethods::GetBestStoreItems(const PlayfabStore& store) {
    using Data = StoreItemCustomDataManager;
    std::vector<StoreItem> best;
    for (const StoreItem& item : store.items()) {
        // This must come first: a malformed item has an empty segment and would otherwise be taken
        // for one without custom data.
        if (Data::IsMalformed(item)) continue;
        const std::optional<std::string> segment = Data::Segment(item);
        // An item with an empty segment competes with no other and goes in without a look at its
        // unlocks. A missing segment differs from an empty one and takes the path below.
        if (segment == "") {
            best.push_back(item);
            continue;
        }
        const std::vector<UnlockType> required = Data::WhichItemTypesMustBeUnlocked(item);
        if (!CheckOnUnlockStore(required)) continue;
        // The rival is the item held for the same segment; two missing segments are equal. Only a
        // longer list replaces it, in its place: with unlocked lists of 1, 2 and 2 features, the
        // second item wins and the third does not.
        const auto rival = std::ranges::find(best, segment, Data::Segment);
        if (rival == best.end()) {
            best.push_back(item);
        } else if (Data::WhichItemTypesMustBeUnlocked(*rival).size() < required.size()) {
            *rival = item;
        }
    }
    return best;
}

bool BundleStoreExpandedMethods::CheckOnUnlockStore(const std::vector<UnlockType>& features) {
    const auto unlocks = ProviderManager::GetManager<IUnlockManager>();
    // An empty list passes even with no unlock manager; any other list fails without one.
    return std::ranges::all_of(features, [&](UnlockType feature) { return unlocks && unlocks->IsUnlocked(feature); });
}

std::vector<StoreItem> BundleStoreExpandedMethods::RealMoneyItems(const PlayfabStore& store) {
    std::vector<StoreItem> items = store.items();
    std::erase_if(items, [](const StoreItem& item) { return !item.VirtualCurrencyPrices.contains("RM"); });
    return items;
}

void CheckStoreBundleLoader::OnFrame() {
    if (!AppController::IsDebug() || !Input::WasPressed(Key::Q)) return;
    PlayFabManager::GetStore(storeID, [](const PlayfabStore* store) {
        if (store) BundleStoreExpandedMethods::GetBestStoreItems(*store);
    });
}
