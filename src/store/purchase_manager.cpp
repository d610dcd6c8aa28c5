#include "store/purchase_manager.h"

#include "analytics/analytics_manager.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "challenges/statistics/statistics_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/extensions.h"
#include "store/check_purchase.h"
#include "store/store_manager.h"
#include "ui/widgets/activity_overlay.h"

namespace {

constexpr float kCatalogRetrySeconds = 20;
constexpr const char* kHealthEvent = "PurchaseManager_Purchase";

// A handler that throws must not keep the goods from the player.
template <class Handler, class Outcome>
void Tell(const Handler& handler, const Outcome& outcome) {
    if (handler) Guard("a purchase's handler", [&] { handler(outcome); });
}

void Trace(std::string_view text) { ServiceLogCommand::Instance().AddLog(text); }

}  // namespace

PurchaseManager::PurchaseManager() = default;
PurchaseManager::~PurchaseManager() = default;

void PurchaseManager::Initialize(AuthorizationService& authorization, IStatisticsManager& statistics,
                                 IUIPopupManager& popups) {
    Log::Info("Loading purchases...");
    _sharedManager = this;
    _checkPurchase = std::make_unique<CheckPurchase>(popups);
    _statisticsManager = &statistics;
    _authorizationService = &authorization;
    StoreManager& store = StoreManager::sharedManager();
    store.debugMode = debugMode;
    store.SetPurchaseCompletionAction(Bind(this, &PurchaseManager::OnPlatformResult));  // for what an earlier run left
    PlayFabManager::onLogin->Add(this, &PurchaseManager::RequestProducts);
    LogUtils::Log("Initialize Purchase Manager", "red");
}

void PurchaseManager::RequestProducts() {
    PlayFabManager::GetRealMoneyCatalogItems(Bind(this, [this](const std::vector<CatalogItem>& items) {
        if (!PlayFabDataStore::DefaultCatalogTableLoaded()) {
            Timers::After(this, kCatalogRetrySeconds, [this] { RequestProducts(); });
            return;
        }
        StoreManager::sharedManager().requestProductData(items, [](const auto& error, const StoreManager::Products&) {
            if (error) Log::Error("Error loading purchases: " + *error);
        });
    }));
}

void PurchaseManager::MakeInAppPurchase(const std::string& purchaseId, std::string_view source,
                                        std::string_view trigger, ResultHandler handler) {
    PurchaseManager& self = **_sharedManager;
    // Without a login the device may be on its way to another account.
    if (self._order || !PlayFabManager::IsLoggedIn() || !StoreManager::IsStoreAvailable())
        return Tell(handler, PurchaseResult::ItemUnavailable());
    const StoreProduct* product = StoreManager::GetStoreProduct(purchaseId);
    Log::Info("[SP] = " + (product ? product->ToString() : ""));
    if (!product) return Tell(handler, PurchaseResult::ItemUnavailable());

    StoreManager::lastPurchaseTransactionId->clear();
    self._activityOverlay = ActivityOverlay::Show();
    self._order = Order{purchaseId, std::string(source), std::string(trigger), std::move(handler)};
    StoreManager::sharedManager().purchaseConsumableProduct(purchaseId,
                                                            Bind(&self, &PurchaseManager::OnPlatformResult));
}

void PurchaseManager::OnPlatformResult(const StorePurchaseResult& result) {
    const std::string& transaction = *StoreManager::currentPurchaseTransactionId;
    if (result.purchaseEventArgs) {
        if (!transaction.empty() && transaction == *StoreManager::lastPurchaseTransactionId)
            return ServiceLogCommand::Instance().AddLog("Transaction duplicated", transaction);
        StoreManager::lastPurchaseTransactionId = transaction;
    }

    const bool isLateDelivery = result.purchaseEventArgs && !result.purchaseEventArgs->answersOrder;
    Order order;
    if (_order && !isLateDelivery) {
        order = *std::exchange(_order, std::nullopt);
        if (_activityOverlay) _activityOverlay->Dismiss();
    }

    if (result.isCancelled) {
        Trace("Purchase Is Canseled");
        Tell(order.handler, PurchaseResult::UserCancelled());
    } else if (result.isAsynchronous) {
        Trace("Purchase Inprogress");
        Tell(order.handler, PurchaseResult::InProgress());
    } else if (result.isSuccess && result.storeProduct) {
        AnnounceSuccess(result, order);
    } else {
        Trace("Purchase Error");
        LogHealthEvent(kHealthEvent, {"result", "failed", "error", result.ErrorMessage.value_or("")});
        Tell(order.handler, PurchaseResult{PurchaseResult::Error::InvalidIdentifier, result.ErrorMessage});
    }
}

void PurchaseManager::AnnounceSuccess(const StorePurchaseResult& result, const Order& order) {
    const StoreProduct& product = *result.storeProduct;
    if (!AppController::IsDebug())
        FacebookManager::LogAppEvent("Purchase", product.price,
                                     Json::Object{{"Currency", product.currencyCode},
                                                  {"PurchaseName", product.storeId},
                                                  {"Location", order.source},
                                                  {"Trigger", order.trigger}});
    LogHealthEvent(kHealthEvent, {"result", "success", "success", product.productId});
    NotificationManager::PostNotification(this, PurchaseCompletedNotification, product.catalogItem);
    _statisticsManager->IncrementStatisticByKey(StatisticsKeysHolder::RMPURCHASE_COUNT, 1);
    Tell(order.handler, PurchaseResult::Success());
    EventExtensions::SafeInvoke(*OnPurchaseComplete, product.catalogItem,
                                result.purchaseEventArgs.value_or(services::PurchaseEventArgs()));
}

void PurchaseManager::RestorePurchase() {
    StoreManager::sharedManager().restoreCompletedTransactions([](const StorePurchaseResult& result) {
        Log::Info(result.isError()
                      ? "Restore Purchaise Failed by " + *result.ErrorMessage
                      : "Restore Purchaise success " + (result.storeProduct ? result.storeProduct->productId : ""));
        // This completion has taken the place of the manager's own.
        if (result.storeProduct && IsManagerReady()) (*_sharedManager)->OnPlatformResult(result);
    });
}

void PurchaseManager::PurchaseItemByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                         std::string_view source, std::string_view, BoolHandler handler, Ref<Camera>,
                                         bool) {
    PurchaseManager& self = **_sharedManager;
    const CatalogItem* item = PlayFabDataStore::GetItemFromDefaultCatalog(itemId);
    if (int cost = 0; self._checkPurchase->CheckForAvailablePurchase(item, quantity, cost, source))
        self.PayWithGems(storeId, itemId, quantity, cost, std::move(handler), nullptr);
}

void PurchaseManager::PurchaseItemInStoreByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                                BoolHandler handler, Ref<Camera> camera) {
    PurchaseManager* self = &**_sharedManager;
    // The spinner is up from the start, or a second tap could buy again while the store is being fetched.
    const auto onStore = [=, overlay = ActivityOverlay::Show(camera)](const PlayfabStore* store) {
        if (overlay) overlay->Dismiss();
        const StoreItem* item = nullptr;
        if (store) {
            const auto found = std::ranges::find(store->items(), itemId, &StoreItem::ItemId);
            if (found != store->items().end()) item = &*found;
        }
        if (int cost = 0; self->_checkPurchase->CheckForAvailablePurchase(item, quantity, cost, ""))
            self->PayWithGems(storeId, itemId, quantity, cost, handler, camera);
    };
    PlayFabManager::GetStore(storeId, Bind(self, onStore));
}

void PurchaseManager::PayWithGems(const std::string& storeId, const std::string& itemId, int quantity, int totalCost,
                                  BoolHandler handler, Ref<Camera> camera) {
    const auto onAnswer = [this, handler = std::move(handler), overlay = ActivityOverlay::Show(std::move(camera))](
                              const PlayFabManager::Items& items, const PlayFabManager::Text& error) {
        if (overlay) overlay->Dismiss();
        OnPurchaseItemResult(items, error, handler);
    };
    PlayFabManager::PurchaseItem(storeId, itemId, GemsCurrencyID, quantity, totalCost, Bind(this, onAnswer));
}

void PurchaseManager::OnPurchaseItemResult(const std::vector<ItemInstance>& items,
                                           const std::optional<std::string>& errorText, const BoolHandler& handler) {
    Tell(handler, !errorText);
    if (errorText) return _checkPurchase->HandleError("");
    PlayFabDataStore::AddInventoryItems(items);
    if (items.empty()) return;

    CurrencySpent spent;
    for (const ItemInstance& item : items) {
        if (!item.UnitCurrency.empty()) {
            PlayFabDataStore::PurchasedItems().push_back(item.ItemId);
            spent[item.UnitCurrency] += item.UnitPrice;
        }
        NotificationManager::PostNotification(this, PurchaseCompletedNotification, item);
        NotificationManager::PostNotification(this, PurchaseItemNotification, item.ItemId);
    }
    PlayFabDataStore::MarkDirty(PlayFabDataStore::PurchasedItems());
    NotificationManager::PostNotification(this, CurrencySpentNotification, spent);
}

void PurchaseManager::GetCatalogItem(const std::string& id, std::function<void(const CatalogItem*)> handler) {
    if (const CatalogItem* item = PlayFabDataStore::GetItemFromDefaultCatalog(id)) return handler(item);
    if (PlayFabManager::IsLoggedIn()) PlayFabManager::GetDefaultCatalogItem(id, std::move(handler));
}

int PurchaseManager::GetCurrencyCost(const std::string& currency, const CatalogItem* item) {
    return item ? static_cast<int>(item->VirtualCurrencyPrices.at(currency)) : 0;
}

std::string PurchaseManager::GetReadMoneyCost(const CatalogItem& item) { return StoreManager::PriceText(item.ItemId); }

bool PurchaseManager::IsPurchased(std::string_view itemId) { return PlayFabManager::IsPurchased(itemId); }

void PurchaseManager::LogHealthEvent(const std::string& name, const Json::List& keysAndValues) {
    AnalyticsManager::LogEvent("Health_" + name, 1.0f, AnalyticsManager::Parameters(keysAndValues));
}
