#include "store/store_manager.h"

#include "analytics/system_info_manager.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "store/club/club_subscription_manager.h"
#include "store/platform_stores.h"

using Ombrix::SystemInfoManager;

namespace {

constexpr const char* kCachedPricesKey = "sm:cachedPrices";
constexpr const char* kMissingProduct = "Missing product";

std::string WithTwoDecimals(float price) { return Format("{0:F2}", price); }

void TellTheClub(const services::Product& product) {
    if (const auto club = ClubSubscriptionManager::Instance()) club->CheckItemOnPurchasedSubscriptionItem(product);
}

}  // namespace

StoreProduct::StoreProduct(CatalogItem item, services::Product platformProduct)
    : storeId(SystemInfoManager::IsGooglePlay() ? "goog" : "amzn"),
      productId(platformProduct.definition.id),
      title(platformProduct.metadata.localizedTitle),
      description(platformProduct.metadata.localizedDescription),
      price(static_cast<float>(platformProduct.metadata.priceMicros / 1e6)),
      priceString(platformProduct.metadata.localizedPriceString),
      currencyCode(platformProduct.metadata.isoCurrencyCode),
      catalogItem(std::move(item)),
      product(std::move(platformProduct)) {}

StoreProduct::StoreProduct(CatalogItem item)
    : storeId("test"),
      productId(item.ItemId),
      title(item.DisplayName),
      description(item.Description),
      price(item.VirtualCurrencyPrices.at("RM") / 100.0f),
      priceString(WithTwoDecimals(price)),
      currencyCode("USD"),
      catalogItem(std::move(item)) {}

StoreProduct::StoreProduct(const FacebookRecord& record)
    : storeId("face"),
      productId(record.id),
      title(record.title),
      description(record.description),
      price(record.prices.at(0).amount),
      priceString(WithTwoDecimals(price)),
      currencyCode(record.prices[0].currency),
      catalogItem(record.catalogItem) {}

bool StoreProduct::isSpecialOffer() const { return Contains(storeId, "specialoffer"); }

std::string StoreProduct::ToString() const {
    return Format("[StoreProduct[: productId: {0}, title: {1}, price: {2}, description: {3}, priceCurrencyCode: {4}]",
                  productId, title, price, description, currencyCode);
}

StoreManager& StoreManager::sharedManager() {
    if (!*s_sharedManager) {
        StoreManager& made = SceneObject::Create("StoreManager").Add<StoreManagerDefault>();
        s_sharedManager = made;
        Log::Info("Store Manager initialized: " + made.ClassName());
    }
    return **s_sharedManager;
}

bool StoreManager::IsReady() { return *s_sharedManager && CurrentState() == State::Ready; }

const StoreProduct* StoreManager::GetStoreProduct(std::string_view itemId) {
    return *s_sharedManager ? sharedManager().StoreProductWithItemId(itemId) : nullptr;
}

const StringMap& StoreManager::cachedPrices() {
    std::optional<StringMap>& prices = *s_cachedPrices;
    if (!prices) {
        const std::string text = Preferences::GetString(kCachedPricesKey, "{}");
        if (!Guard(kCachedPricesKey, [&] { prices = Json::Parse(text).As<StringMap>(); })) prices.emplace();
    }
    return *prices;
}

void StoreManager::SetCachedPrices(StringMap prices) {
    Preferences::SetString(kCachedPricesKey, Json::From(prices).Dump());
    *s_cachedPrices = std::move(prices);
}

std::string StoreManager::GetCachedPrice(std::string_view itemId) {
    const std::string* price = cachedPrices().Find(itemId);
    return price ? *price : "?";
}

std::string StoreManager::PriceText(std::string_view itemId) {
    const StoreProduct* product = IsReady() ? GetStoreProduct(itemId) : nullptr;
    return product ? product->priceString : GetCachedPrice(itemId);
}

void StoreManager::OnCreated() {
    s_sharedManager = this;
    Object().KeepAcrossLoads();
}

void StoreManager::OnFirstFrame() {
    services::PurchaseService::StartGameServices(environment, Bind(this, &StoreManager::DebugLog));
}

void StoreManager::requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) {
    productListReceivedAction = std::move(completion);
    catalogItems.insert(catalogItems.end(), items.begin(), items.end());
}

void StoreManager::purchaseConsumableProduct(const std::string&, PurchaseHandler completion) {
    SetPurchaseCompletionAction(std::move(completion));
}

const StoreProduct* StoreManager::StoreProductWithItemId(std::string_view itemId) const {
    for (const StoreProduct& product : storeProducts)
        if (product.catalogItem.ItemId == itemId) return &product;
    Log::Error(Format("StoreManager.StoreProductWithItemId: Could not find product with itemId = {0}", itemId));
    return nullptr;
}

const CatalogItem* StoreManager::GetCatalogItemWithItemId(std::string_view itemId) const {
    for (const CatalogItem& item : catalogItems)
        if (item.ItemId == itemId) return &item;
    Log::Error(Format("Could not find catalog item: {0}", itemId));
    return nullptr;
}

void StoreManager::SignalProductDataUpdated(const std::optional<std::string>& error) {
    if (productListReceivedAction) productListReceivedAction(error, storeProducts);
    if (!storeProducts.empty()) {
        StringMap prices = cachedPrices();
        for (const StoreProduct& product : storeProducts) prices[product.catalogItem.ItemId] = product.priceString;
        SetCachedPrices(std::move(prices));
    }
    NotificationManager::PostNotification(this, StoreManagerProductsUpdatedNotification);
    productListReceivedAction = nullptr;
    currentState = State::Ready;
}

void StoreManager::SignalPurchaseComplete(const StorePurchaseResult& result) {
    const StoreProduct* product = result.storeProduct;
    if (result.isError()) {
        Log::Error(product ? Format("SignalPurchaseComplete: {0} ==> {1}", product->productId, *result.ErrorMessage)
                           : Format("SignalPurchaseComplete: {0}", *result.ErrorMessage));
    } else if (product) {
        Log::Info(Format("SignalPurchaseComplete: {0}", product->productId));
    }
    if (result.isSuccess) StorageManager::SetLocalFlag("PAID_USER", true);
    if (const PurchaseHandler completion = purchaseCompletionAction)
        Guard("the end of a purchase", [&] { completion(result); });
}

void StoreManager::DebugLog(std::string_view text) const {
    if (debugMode) Log::Info(Format("SM: {0}", text));
}

void StoreManagerDefault::requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) {
    using namespace services;
    StoreManager::requestProductData(items, std::move(completion));
    const StoreModule module = SystemInfoManager::IsRunTimeGooglePlay() ? StoreModule::GooglePlay
                               : SystemInfoManager::IsRuntimeAmazon()   ? StoreModule::AmazonAppStore
                                                                        : StoreModule::Default;
    PurchaseService::Configuration configuration{module, {}, PlayFabManager::Session};
    for (const CatalogItem& item : items) {
        const bool renews = SubscriptionUtils::IsTrueSubscriptionItem(item);
        configuration.products.push_back(
            {item.ItemId, item.ItemId, renews ? ProductType::Subscription : ProductType::Consumable});
    }
    _service = std::make_unique<PurchaseService>(std::move(configuration), *this);
}

void StoreManagerDefault::OnInitialized() {
    Log::Info("OnInitialized: PASS");
    m_StoreController = m_StoreExtensionProvider = _service.get();
    Json list = Json::List();
    for (const services::Product& product : m_StoreController->products()) {
        TellTheClub(product);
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
    if (!product) return completion(StorePurchaseResult::GetErrorResult(kMissingProduct, nullptr));
    StoreManager::purchaseConsumableProduct(productId, std::move(completion));
    m_StoreController->InitiatePurchase(product->productId);
}

services::PurchaseProcessingResult StoreManagerDefault::ProcessPurchase(const services::PurchaseEventArgs& purchase) {
    currentPurchaseTransactionId = purchase.transactionId;
    PlayFabManager::StartLoadUserData(Bind(this, [this, purchase] { CompletePurchase(purchase); }));
    return services::PurchaseProcessingResult::Pending;
}

void StoreManagerDefault::CompletePurchase(const services::PurchaseEventArgs& purchase) {
    currentPurchaseTransactionId = purchase.transactionId;  // another may have been delivered meanwhile
    m_StoreController->ConfirmPendingPurchase(purchase.transactionId);
    for (const services::Product& product : m_StoreController->products())
        if (product.definition.id == purchase.productId) TellTheClub(product);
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
    SignalPurchaseComplete(reason == UserCancelled || reason == Unknown
                               ? StorePurchaseResult::GetUserCancelledResult(known)
                               : StorePurchaseResult::GetErrorResult(EnumName(reason), known));
}

void StoreManagerDefault::OnDeferredPurchase(const services::Product& product) {
    SignalPurchaseComplete({.storeProduct = GetStoreProduct(product.definition.id), .isAsynchronous = true});
}

void StoreManagerDefault::restoreCompletedTransactions(PurchaseHandler completion) {
    if (!IsInitialized()) {
        constexpr const char* text = "RestorePurchases FAIL. Not initialized.";
        Log::Info(text);
        return completion(StorePurchaseResult::GetErrorResult(text, nullptr));
    }
    SetPurchaseCompletionAction(std::move(completion));
    if (!SystemInfoManager::IsRuntimeIOS())
        return Log::Info("RestorePurchases FAIL. Not supported on this platform. Current = Android");
    Log::Info("RestorePurchases started ...");
    m_StoreExtensionProvider->RestoreTransactions([](bool answer) {
        Log::Info(Format("RestorePurchases continuing: {0}. If no further messages, no purchases available to restore.",
                         answer));
    });
}

void StoreManagerTest::requestProductData(const std::vector<CatalogItem>& items, ProductsHandler completion) {
    StoreManager::requestProductData(items, std::move(completion));
    SignalProductDataUpdated(std::nullopt);
}

void StoreManagerTest::purchaseConsumableProduct(const std::string& productId, PurchaseHandler completion) {
    const StoreProduct* product = GetStoreProduct(productId);
    if (!product) return completion(StorePurchaseResult::GetErrorResult(kMissingProduct, nullptr));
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

AmazonSkuInfo::AmazonSkuInfo(const Json& map) {
    if (!map.IsObject()) map.Reject("an object");
    const auto text = [&map](const char* key) { return map[key].IsText() ? map[key].ToText() : ""; };
    title = text("title");
    price = text("price");
    type = text("type");
    description = text("description");
    productId = text("productId");
    priceCurrencyCode = text("price_currency_code");
    if (const Json& micros = map["price_amount_micros"]; micros.IsInteger()) micros.ReadInto(priceAmountMicros);
}

std::vector<AmazonSkuInfo> AmazonSkuInfo::fromList(const Json::List& maps) {
    return std::vector<AmazonSkuInfo>(maps.begin(), maps.end());
}

std::string AmazonSkuInfo::ToString() const {
    return Format(
        "<GoogleSkuInfo> title: {0}, price: {1}, type: {2}, description: {3}, productId: {4}, priceCurrencyCode: {5}",
        title, price, type, description, productId, priceCurrencyCode);
}
