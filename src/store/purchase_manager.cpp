#include "store/purchase_manager.h"

#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"

void PurchaseManager::GetCatalogItem(const std::string& id, std::function<void(const CatalogItem*)> handler) {
    if (PlayFabManager::IsLoggedIn()) PlayFabManager::GetDefaultCatalogItem(id, std::move(handler));
}

int PurchaseManager::GetCurrencyCost(const std::string& currency, const CatalogItem* item) {
    return item ? static_cast<int>(item->VirtualCurrencyPrices.at(currency)) : 0;
}
