#include "store/purchase_manager.h"

#include "backend/catalog_records.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "ui/widgets/activity_overlay.h"

void PurchaseManager::GetCatalogItem(const std::string& id, std::function<void(const CatalogItem*)> handler) {
    if (const CatalogItem* item = PlayFabDataStore::GetItemFromDefaultCatalog(id)) return handler(item);
    if (PlayFabManager::IsLoggedIn()) PlayFabManager::GetDefaultCatalogItem(id, std::move(handler));
}

int PurchaseManager::GetCurrencyCost(const std::string& currency, const CatalogItem* item) {
    return item ? static_cast<int>(item->VirtualCurrencyPrices.at(currency)) : 0;
}

void PurchaseManager::PurchaseItemByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                         std::string_view, std::string_view, std::function<void(bool)> handler,
                                         Ref<Camera>, bool) {
    const int cost = quantity * GetCurrencyCost(GemsCurrencyID, PlayFabDataStore::GetItemFromDefaultCatalog(itemId));
    if (cost > PlayFabManager::CoinBalance()) return;
    PlayFabManager::PurchaseItem(storeId, itemId, GemsCurrencyID, quantity, cost,
                                 [handler, overlay = ActivityOverlay::Show()](const auto&, const auto& error) {
                                     if (overlay) overlay->Dismiss();
                                     handler(!error);
                                 });
}
