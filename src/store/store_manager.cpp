/*
 * Keeps the products the platform sells, remembers their price texts between runs, and passes on
 * how product requests and purchases end. requestProductData stores the catalog items and a
 * handler; a subclass fills storeProducts and calls SignalProductDataUpdated, which hands them
 * out, caches the prices and makes the state Ready. Purchases end in SignalPurchaseComplete, which
 * calls the handler set last. The static methods work on one shared manager, which sharedManager
 * makes when there is none.
 */
#include "store/store_manager.h"

#include "analytics/system_info_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "store/store_manager_default.h"

using Ombrix::SystemInfoManager;

namespace {

constexpr const char* kCachedPricesKey = "sm:cachedPrices";

std::string WithTwoDecimals(float price) { return Format("{0:F2}", price); }

}  // namespace

// The platform gives prices in millionths: 4990000 becomes 4.99. platformProduct is moved from
// last, as product is the last member declared, so the fields above still read it whole.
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

// The "RM" price is in hundredths: 499 becomes 4.99 and the text "4.99". price is declared before
// priceString, so it is set by the time the text is made from it.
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

// The pointer is tested first because CurrentState would make a manager, and asking whether the
// store is ready must not do that.
bool StoreManager::IsReady() { return *s_sharedManager && CurrentState() == State::Ready; }

const StoreProduct* StoreManager::GetStoreProduct(std::string_view itemId) {
    return *s_sharedManager ? sharedManager().StoreProductWithItemId(itemId) : nullptr;
}

const StringMap& StoreManager::cachedPrices() {
    std::optional<StringMap>& prices = *s_cachedPrices;
    if (!prices) {
        const std::string text = Preferences::GetString(kCachedPricesKey, "{}");
        // Text that can't be read counts as an empty map, so it is not parsed again on the next
        // call.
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
    // Before Ready the lookup is skipped, as it would log an error for a product that has merely
    // not arrived.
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

// The pointer is into a deque, where adding at the end moves no element, so it holds while more
// products arrive.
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
        // The new prices are laid over the old ones, so items absent from this answer keep theirs:
        // with a at 1.99 and b at 2.99 cached, an answer with just b at 3.49 leaves a at 1.99.
        // This precedes the notification, whose listeners may still get cached texts, as the state
        // turns Ready last.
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
    // A deferred or cancelled result has isSuccess false and leaves the flag alone.
    if (result.isSuccess) StorageManager::SetLocalFlag("PAID_USER", true);
    // The handler is copied because it may set another while it runs, which would destroy the
    // function being executed.
    if (const PurchaseHandler completion = purchaseCompletionAction)
        Guard("the end of a purchase", [&] { completion(result); });
}

void StoreManager::DebugLog(std::string_view text) const {
    if (debugMode) Log::Info(Format("SM: {0}", text));
}
