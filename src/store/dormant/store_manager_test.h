#pragma once

#include "store/store_manager.h"

// For a build without a platform: buys from the back end, for nothing.
class StoreManagerTest : public StoreManager {
public:
    void requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) override;
    void purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion) override;
    void restoreCompletedTransactions(PurchaseHandler completion) override;
};
