#include "store/dormant/store_manager_test.h"

#include "backend/play_fab_manager.h"

void StoreManagerTest::requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) {
    StoreManager::requestProductData(items, std::move(completion));
    SignalProductDataUpdated(std::nullopt);
}

void StoreManagerTest::purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion) {
    const StoreProduct* product = GetStoreProduct(productId);
    if (!product) return completion(StorePurchaseResult::GetMissingProductResult());
    StoreManager::purchaseConsumableProduct(productId, std::move(completion));
    const auto onAnswer = [this, product](const PurchaseItemResult*, const PlayFabError* error) {
        SignalPurchaseComplete(error ? StorePurchaseResult::GetErrorResult(error->ErrorMessage, product)
                                     : StorePurchaseResult::GetSuccessResult(product));
    };
    PlayFabManager::PurchaseItem("", product->catalogItem.ItemId, "UN", 0, Bind(this, onAnswer));
}

void StoreManagerTest::restoreCompletedTransactions(PurchaseHandler completion) {
    completion(StorePurchaseResult::GetUserCancelledResult(nullptr));
}
