#pragma once

#include "backend/catalog_records.h"
#include "store/purchase_result.h"

class IUIPopupManager;

// Whether the player has the gems for something; if not, the store opens. An Item is a CatalogItem or a StoreItem, and
// may be null.
class CheckPurchase {
public:
    explicit CheckPurchase(IUIPopupManager& popupManager) : _popupManager(popupManager) {}

    // -1 for what gems don't buy.
    static int CostForQuantity(const PriceMap* prices, int quantity);
    template <class Item>
    static int CostForQuantity(const Item* item, int quantity) {
        return CostForQuantity(item ? &item->VirtualCurrencyPrices : nullptr, quantity);
    }
    template <class Item>
    static PurchaseResult CheckForSufficientFunds(const Item* item, int quantity) {
        return CheckFunds(CostForQuantity(item, quantity));
    }
    template <class Item>
    bool CheckForAvailablePurchase(const Item* item, int quantity, int& totalCost, std::string_view source) {
        totalCost = CostForQuantity(item, quantity);
        if (CheckFunds(totalCost).isSuccess()) return true;
        HandleError(source);
        return false;
    }
    // Whatever went wrong, the answer is the store: in the popup queue, or during a game in place of the open dialogs.
    void HandleError(std::string_view source);

private:
    static PurchaseResult CheckFunds(int totalCost);

    IUIPopupManager& _popupManager;
};
