#pragma once

#include "foundation/logging/log_utils.h"

class AuthorizationService;
struct CatalogItem;
class IStatisticsManager;
class IUIPopupManager;

// Purchases, for money or gems. Nothing is for sale.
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

    void Initialize(AuthorizationService&, IStatisticsManager&, IUIPopupManager&) {
        LogUtils::Log("Initialize Purchase Manager", "red");
    }
};
