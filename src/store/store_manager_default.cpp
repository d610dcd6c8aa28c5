/*
 * Turns catalog items into products of the purchase service and carries its callbacks back to
 * StoreManager. requestProductData builds the service with this object as its listener;
 * OnInitialized then fills storeProducts, and purchases can start from there. A purchase is held
 * as pending until the user data has loaded; then CompletePurchase confirms it, tells the club and
 * signals success. Failures and deferrals are signalled straight away.
 */
#include "store/store_manager_default.h"

#include "analytics/system_info_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "store/club/club_subscription_manager.h"

using Ombrix::SystemInfoManager;

namespace {

void TellTheClub(const services::Product& product) {
    if (const auto club = ClubSubscriptionManager::Instance()) club->CheckItemOnPurchasedSubscriptionItem(product);
}

}  // namespace

void StoreManagerDefault::requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) {
    using namespace services;
    // The base call comes before the service is made, since OnInitialized needs the stored catalog
    // items and the handler.
    StoreManager::requestProductData(items, std::move(completion));
    const StoreModule module = SystemInfoManager::IsRunTimeGooglePlay() ? StoreModule::GooglePlay
                               : SystemInfoManager::IsRuntimeAmazon()   ? StoreModule::AmazonAppStore
                                                                        : StoreModule::Default;
    PurchaseService::Configuration configuration{module, {}, PlayFabManager::Session};
    for (const CatalogItem& item : items) {
        const bool renews = SubscriptionUtils::IsTrueSubscriptionItem(item);
        // The item id is given for both ids, which lets the answer be matched to its catalog item
        // by definition.id.
        configuration.products.push_back(
            {item.ItemId, item.ItemId, renews ? ProductType::Subscription : ProductType::Consumable});
    }
    _service = std::make_unique<PurchaseService>(std::move(configuration), *this);
}

void StoreManagerDefault::OnInitialized() {
    Log::Info("OnInitialized: PASS");
    // IsInitialized, and so IsAvailable, turns true here. Both references are to the same service.
    m_StoreController = m_StoreExtensionProvider = _service.get();
    Json list = Json::List();
    for (const services::Product& product : m_StoreController->products()) {
        TellTheClub(product);
        // A product with no catalog item is left out of storeProducts, though the club has been
        // told of it by then.
        if (const CatalogItem* item = GetCatalogItemWithItemId(product.definition.id))
            list.Add(storeProducts.emplace_back(*item, product).ToString());
    }
    LogUtils::Log("STORE PRODUCT LIST : " + list.Dump(), "red");
    SignalProductDataUpdated(std::nullopt);
}

void StoreManagerDefault::OnInitializeFailed(services::InitializationFailureReason reason, const std::string& message) {
    Log::Error("OnInitializeFailed: " + EnumName(reason) + (message.empty() ? "" : ", " + message));
}

void StoreManagerDefault::purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion) {
    const StoreProduct* product = GetStoreProduct(productId);
    // An unknown product ends the purchase at once through the handler passed in, and the one set
    // earlier stays. A known one means OnInitialized has run and m_StoreController is set.
    if (!product) return completion(StorePurchaseResult::GetMissingProductResult());
    // The handler is set before the purchase starts, as the outcome reaches it through
    // SignalPurchaseComplete.
    StoreManager::purchaseConsumableProduct(productId, std::move(completion));
    m_StoreController->InitiatePurchase(product->productId);
}

services::PurchaseProcessingResult StoreManagerDefault::ProcessPurchase(const services::PurchaseEventArgs& purchase) {
    currentPurchaseTransactionId = purchase.transactionId;
    // The purchase is captured by value, because it may be needed after this call has returned its
    // pending answer.
    PlayFabManager::StartLoadUserData(Bind(this, [this, purchase] { CompletePurchase(purchase); }));
    return services::PurchaseProcessingResult::Pending;
}

void StoreManagerDefault::CompletePurchase(const services::PurchaseEventArgs& purchase) {
    currentPurchaseTransactionId = purchase.transactionId;  // another may have been delivered meanwhile
    m_StoreController->ConfirmPendingPurchase(purchase.transactionId);
    for (const services::Product& product : m_StoreController->products())
        if (product.definition.id == purchase.productId) TellTheClub(product);
    // The product is null if the id is unknown; the result is still a success and carries the
    // purchase arguments.
    StorePurchaseResult result = StorePurchaseResult::GetSuccessResult(GetStoreProduct(purchase.productId));
    result.purchaseEventArgs = purchase;
    SignalPurchaseComplete(result);
    NotificationManager::PostNotification(this, ProductPurchasedNotification, purchase);
}

void StoreManagerDefault::OnPurchaseFailed(const services::Product* product, services::PurchaseFailureReason reason) {
    using enum services::PurchaseFailureReason;
    const std::string text = Format("OnPurchaseFailed: FAIL. Product: '{0}', PurchaseFailureReason: {1}",
                                    product ? product->definition.storeSpecificId : "", EnumName(reason));
    SubscriptionLogicCommand::Instance().AddLog(text);
    if (reason != UserCancelled) Log::Error(text);
    // Also without a product: somebody may be waiting behind a spinner.
    const StoreProduct* known = product ? GetStoreProduct(product->definition.id) : nullptr;
    // An Unknown reason is reported as a cancel, with no ErrorMessage, although it was logged as
    // an error above. Reasons other than these two become errors.
    SignalPurchaseComplete(reason == UserCancelled || reason == Unknown
                               ? StorePurchaseResult::GetUserCancelledResult(known)
                               : StorePurchaseResult::GetErrorResult(EnumName(reason), known));
}

void StoreManagerDefault::OnDeferredPurchase(const services::Product& product) {
    // This is neither success, error nor cancel; isAsynchronous alone tells the handler that the
    // purchase is deferred.
    SignalPurchaseComplete({.storeProduct = GetStoreProduct(product.definition.id), .isAsynchronous = true});
}

void StoreManagerDefault::restoreCompletedTransactions(PurchaseHandler completion) {
    if (!IsInitialized()) {
        constexpr const char* text = "RestorePurchases FAIL. Not initialized.";
        Log::Info(text);
        return completion(StorePurchaseResult::GetErrorResult(text, nullptr));
    }
    // The handler is set ahead of the restore, whose own answer is just logged; it hears of
    // purchases through SignalPurchaseComplete.
    SetPurchaseCompletionAction(std::move(completion));
    if (!SystemInfoManager::IsRuntimeIOS())
        return Log::Info("RestorePurchases FAIL. Not supported on this platform. Current = Android");
    Log::Info("RestorePurchases started ...");
    m_StoreExtensionProvider->RestoreTransactions([](bool answer) {
        Log::Info(Format("RestorePurchases continuing: {0}. If no further messages, no purchases available to restore.",
                         answer));
    });
}
