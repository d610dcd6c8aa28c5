#pragma once

#include "foundation/logging/log_utils.h"

class AuthorizationService;
struct CatalogItem;
class IStatisticsManager;
class IUIPopupManager;
namespace engine {
class Camera;
}

// Purchases with gems. Nothing is sold for money, and there is no store to open.
class PurchaseManager {
public:
    // With the CatalogItem if it was bought for money, else with the ItemInstance.
    static constexpr std::string_view PurchaseCompletedNotification = "purchaseCompleted";
    static constexpr std::string_view CurrencySpentNotification = "pfm:currencySpent";  // with a CurrencySpent
    static constexpr const char* GemsCurrencyID = "GM";
    using CurrencySpent = OrderedMap<std::string, unsigned>;  // by currency code

    // Null if the catalog hasn't got it. Without a login there is no answer.
    static void GetCatalogItem(const std::string& id, std::function<void(const CatalogItem*)> handler);
    static int GetCurrencyCost(const std::string& currency, const CatalogItem* item);  // 0 without an item
    // At the catalog's price if `storeId` is empty. With too few gems, the handler isn't called.
    static void PurchaseItemByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                   std::string_view source, std::string_view trigger, std::function<void(bool)> handler,
                                   Ref<Camera> camera, bool skipError);

    void Initialize(AuthorizationService&, IStatisticsManager&, IUIPopupManager&) {
        LogUtils::Log("Initialize Purchase Manager", "red");
    }
};
