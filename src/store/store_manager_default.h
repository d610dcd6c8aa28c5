/*
 * Declares the store manager that runs on the purchase service: game code calls the overrides of
 * StoreManager, the service calls the listener methods, and both meet in the state kept here.
 */
#pragma once

#include "services/purchase_service.h"
#include "store/store_manager.h"

// Sells through the platform's purchase service.
class StoreManagerDefault : public StoreManager, public services::PurchaseListener {
public:
    void requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) override;
    void purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion) override;
    void restoreCompletedTransactions(PurchaseHandler completion) override;
    bool IsAvailable() const override { return IsInitialized(); }
    // False from construction until OnInitialized sets both references; restoring checks it first.
    bool IsInitialized() const { return m_StoreController && m_StoreExtensionProvider; }

    void OnInitialized() override;
    void OnInitializeFailed(services::InitializationFailureReason reason, const std::string& message) override;
    services::PurchaseProcessingResult ProcessPurchase(const services::PurchaseEventArgs& purchase) override;
    void OnPurchaseFailed(const services::Product* product, services::PurchaseFailureReason reason) override;
    void OnDeferredPurchase(const services::Product& product) override;

private:
    // The second half of ProcessPurchase, run when the user data has loaded.
    void CompletePurchase(const services::PurchaseEventArgs& purchase);

    // Owns the service; the two references below only point to it.
    std::unique_ptr<services::PurchaseService> _service;
    Ref<services::PurchaseService> m_StoreController, m_StoreExtensionProvider;  // once it has answered
};
