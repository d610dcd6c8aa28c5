#pragma once

#include <deque>

#include "backend/catalog_records.h"
#include "services/purchase_record.h"

// A catalog item as the platform sells it.
struct StoreProduct {
    struct FacebookRecord {
        struct Price {
            float amount = 0;
            std::string currency;
        };
        std::string id, title, description;
        CatalogItem catalogItem;
        std::vector<Price> prices;  // the first one counts
    };

    StoreProduct(CatalogItem item, services::Product platformProduct);
    explicit StoreProduct(CatalogItem item);  // at its "RM" price, for tests
    explicit StoreProduct(const FacebookRecord& record);

    bool isSpecialOffer() const;
    std::string ToString() const;

    std::string storeId, productId, title, description;
    float price = 0;
    std::string priceString, currencyCode;
    CatalogItem catalogItem;
    services::Product product;
};

struct StorePurchaseResult {
    static StorePurchaseResult GetErrorResult(std::string message, const StoreProduct* product) {
        return {.storeProduct = product, .ErrorMessage = std::move(message)};
    }
    static StorePurchaseResult GetMissingProductResult() { return GetErrorResult("Missing product", nullptr); }
    static StorePurchaseResult GetUserCancelledResult(const StoreProduct* product) {
        return {.storeProduct = product, .isCancelled = true};
    }
    static StorePurchaseResult GetSuccessResult(const StoreProduct* product) {
        return {.storeProduct = product, .isSuccess = true};
    }
    static StorePurchaseResult GetAsyncSuccessResult(const StoreProduct* product) {
        return {.storeProduct = product, .isAsynchronous = true, .isSuccess = true};
    }
    bool isError() const { return ErrorMessage.has_value(); }

    const StoreProduct* storeProduct = nullptr;
    std::optional<std::string> ErrorMessage{};
    std::optional<services::PurchaseEventArgs> purchaseEventArgs{};  // of a success
    bool isAsynchronous = false, isSuccess = false, isCancelled = false;
};

// Between the game and the platform's purchase service: its products, their prices, and how purchases end. There is
// one, which stays through scene changes, and so do its products.
class StoreManager : public Component {
public:
    enum class State { Initialized, Loading, Ready, Purchasing };
    using Products = std::deque<StoreProduct>;
    using ProductsHandler = std::function<void(const std::optional<std::string>& error, const Products&)>;
    using PurchaseHandler = std::function<void(const StorePurchaseResult&)>;

    static constexpr const char* StoreManagerProductsUpdatedNotification = "StoreManagerProductsUpdated";
    // With the services::PurchaseEventArgs, by value.
    static constexpr const char* ProductPurchasedNotification = "StoreManagerProductPurchased";

    static inline Global<std::string> currentPurchaseTransactionId, lastPurchaseTransactionId;

    static StoreManager& sharedManager();  // a StoreManagerDefault, unless another was made first
    static State CurrentState() { return sharedManager().currentState; }
    static bool IsStoreAvailable() { return sharedManager().IsAvailable(); }
    static bool IsReady();
    static const StoreProduct* GetStoreProduct(std::string_view itemId);  // an unknown one is a logged error

    // The price texts as the platform last gave them, by item id. They are there before it answers, and offline.
    static const StringMap& cachedPrices();
    static void SetCachedPrices(StringMap prices);
    static std::string GetCachedPrice(std::string_view itemId);  // "?" if there is none
    static std::string PriceText(std::string_view itemId);       // the product's, or else the cached one

    void OnCreated() override;
    void OnFirstFrame() override;

    virtual void requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion);
    virtual void purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion);
    virtual void restoreCompletedTransactions(PurchaseHandler completion) = 0;
    virtual bool IsAvailable() const { return true; }

    const Products& products() const { return storeProducts; }
    const StoreProduct* StoreProductWithItemId(std::string_view itemId) const;
    const CatalogItem* GetCatalogItemWithItemId(std::string_view itemId) const;
    // It hears every outcome from now on, until another takes its place.
    void SetPurchaseCompletionAction(PurchaseHandler completion) { purchaseCompletionAction = std::move(completion); }

    std::string environment = "production";
    bool debugMode = false;

protected:
    void SignalProductDataUpdated(const std::optional<std::string>& error);
    void SignalPurchaseComplete(const StorePurchaseResult& result);
    void DebugLog(std::string_view text) const;

    Products storeProducts;

private:
    static inline Global<Ref<StoreManager>> s_sharedManager;
    static inline Global<std::optional<StringMap>> s_cachedPrices;

    State currentState = State::Initialized;
    ProductsHandler productListReceivedAction;
    PurchaseHandler purchaseCompletionAction;
    std::deque<CatalogItem> catalogItems;
};
