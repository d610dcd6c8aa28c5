#include "backend/catalog_records.h"
#include "backend/manager/requests.h"
#include "foundation/core/notification_manager.h"

using namespace play_fab;

namespace {

constexpr const char* kGoldenHand = "golden.hand";

// By its id: the inventory may have been replaced since the request.
void SetRemainingUses(const std::string& itemInstanceId, int uses) {
    PlayFabManager::Items& inventory = Change(Store::inventory());
    const auto found = std::ranges::find(inventory, itemInstanceId, &ItemInstance::ItemInstanceId);
    if (found == inventory.end()) return;
    found->RemainingUses = uses;
    if (uses == 0) inventory.erase(found);
}

}  // namespace

int PlayFabManager::GetItemBalance(std::string_view itemID) {
    const ItemInstance* item = Store::InventoryItemForId(itemID);
    return item ? item->RemainingUses.value_or(0) : 0;
}

int PlayFabManager::GoldenHandBalance() { return GetItemBalance(kGoldenHand); }
PlayFabManager::Ids& PlayFabManager::PurchasedItems() { return Store::PurchasedItems(); }

bool PlayFabManager::IsPurchased(std::string_view id) {
    return Has(PurchasedItems(), id) || Store::InventoryItemForId(id);
}

void PlayFabManager::UpdateInventory(const Items& inventory) {
    Change(Store::unlockedItems()).clear();
    Change(Store::PurchasedItems()).clear();
    Change(Store::offers()).clear();
    Store::SetInventory(inventory);
    NotificationManager::PostNotification(&sharedManager(), InventoryUpdatedNotification, inventory);
    for (const ItemInstance& item : inventory)
        if (item.ItemClass == "Unlockable") Change(Store::unlockedItems()).push_back(item.ItemId);
}

void PlayFabManager::GetUserInventory(Reply<GetUserInventoryResult> handler) {
    Send("GetUserInventory", {}, std::move(handler));
}

void PlayFabManager::ReloadInventory(ItemsHandler handler) {
    if (!IsLoggedIn()) return Inform(handler, Items(), "User is not logged in");
    GetUserInventory([handler](const GetUserInventoryResult* result, const PlayFabError* error) {
        if (error) {
            ReloadAfterNextPass();
            return Inform(handler, Items(), error->ErrorMessage);
        }
        UpdateInventory(result->Inventory);
        UpdateCurrencies(result->VirtualCurrency);
        Inform(handler, result->Inventory, std::nullopt);
    });
}

void PlayFabManager::GetItemFromUserInventory(const std::string& itemId, Handler<const ItemInstance*> handler) {
    const auto fail = [handler](const std::string& why) {
        Log::Error("PlayFabManager: " + why);
        Inform(handler, nullptr);
    };
    if (!IsLoggedIn()) return fail("User is not logged in");
    GetUserInventory([=](const GetUserInventoryResult* result, const PlayFabError* error) {
        if (error) return fail(error->ErrorMessage);
        Inform(handler, FindItem(result->Inventory, itemId));
    });
}

void PlayFabManager::ConsumeInventoryItem(int count, const std::string& itemInstanceId,
                                          Reply<ConsumeItemResult> handler) {
    Send("ConsumeItem", Json::Object{{"ItemInstanceId", itemInstanceId}, {"ConsumeCount", count}}, std::move(handler));
}

void PlayFabManager::ConsumeItem(std::string_view itemID, Handler<const Text&> handler) {
    const ItemInstance* item = Store::InventoryItemForId(itemID);
    if (!item) return Inform(handler, "Could not load requested item");
    const std::string instanceId = item->ItemInstanceId;
    ConsumeInventoryItem(1, instanceId, [=](const ConsumeItemResult* result, const PlayFabError* error) {
        if (error) {
            ReloadInventory();  // the answer may get lost after the work
            return Inform(handler, error->ErrorMessage);
        }
        SetRemainingUses(instanceId, result->RemainingUses);
        Inform(handler, std::nullopt);
    });
}

void PlayFabManager::ConsumeGoldenHand(Handler<const Text&> handler) { ConsumeItem(kGoldenHand, std::move(handler)); }
