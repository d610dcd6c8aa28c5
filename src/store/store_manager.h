#pragma once

#include "backend/catalog_records.h"

struct StoreProduct {
    std::string productId;
    CatalogItem catalogItem;
};

// Between the game and the purchase service. It has no products.
class StoreManager {
public:
    // With the services::PurchaseEventArgs, by value.
    static constexpr const char* ProductPurchasedNotification = "StoreManagerProductPurchased";

    static const StoreProduct* GetStoreProduct(std::string_view /*itemId*/) { return nullptr; }
};
