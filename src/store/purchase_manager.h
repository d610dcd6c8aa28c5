#pragma once

#include "engine/system/json.h"
#include "store/purchase_result.h"

class ActivityOverlay;
class AuthorizationService;
struct CatalogItem;
class CheckPurchase;
class IStatisticsManager;
class IUIPopupManager;
struct ItemInstance;
struct StorePurchaseResult;
namespace engine {
class Camera;
}
namespace services {
struct PurchaseEventArgs;
}

// Where everything is bought, for money or for gems. A spinner covers the screen meanwhile. Any handler may be empty,
// and is called once at most; the goods arrive whether or not its owner is still there.
class PurchaseManager : public Trackable {
public:
    // With the CatalogItem if it was bought for money, else with each ItemInstance. Both by value.
    static constexpr std::string_view PurchaseCompletedNotification = "purchaseCompleted";
    static constexpr std::string_view CurrencySpentNotification = "pfm:currencySpent";  // with a CurrencySpent
    static constexpr std::string_view PurchaseItemNotification = "pfm:purchaseItem";    // with the item's id
    static constexpr const char* GemsCurrencyID = "GM";
    using CurrencySpent = OrderedMap<std::string, unsigned>;  // by currency code
    using ResultHandler = std::function<void(const PurchaseResult&)>;
    using BoolHandler = std::function<void(bool)>;

    static inline Global<Event<const CatalogItem&, const services::PurchaseEventArgs&>> OnPurchaseComplete;

    PurchaseManager();
    ~PurchaseManager() override;
    void Initialize(AuthorizationService& authorization, IStatisticsManager& statistics, IUIPopupManager& popups);
    static bool IsManagerReady() { return bool(*_sharedManager); }

    // On success the player's data has been loaded again. What is paid for later, or was left from an earlier run, is
    // announced like any other purchase, but reaches no handler.
    static void MakeInAppPurchase(const std::string& purchaseId, std::string_view source, std::string_view trigger,
                                  ResultHandler handler);
    static void RestorePurchase();

    // At the catalog's price if `storeId` is empty. With too few gems the store opens, and the handler isn't called.
    // After a failure it hears false, and the store opens too. It hears true just before the items reach the mirror.
    static void PurchaseItemByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                   std::string_view source, std::string_view trigger, BoolHandler handler,
                                   Ref<Camera> camera, bool skipError);
    static void PurchaseItemInStoreByGems(const std::string& storeId, const std::string& itemId, int quantity,
                                          BoolHandler handler, Ref<Camera> camera);

    // Null if the catalog hasn't got it. Without a login there is no answer.
    static void GetCatalogItem(const std::string& id, std::function<void(const CatalogItem*)> handler);
    static int GetCurrencyCost(const std::string& currency, const CatalogItem* item);  // 0 without an item
    static std::string GetReadMoneyCost(const CatalogItem& item);                      // as a text: "$1.99"
    static bool IsPurchased(std::string_view itemId);
    static void LogHealthEvent(const std::string& name, const Json::List& keysAndValues);

    bool debugMode = false;

private:
    struct Order {
        std::string purchaseId, source, trigger;
        ResultHandler handler;
    };

    void RequestProducts();
    void OnPlatformResult(const StorePurchaseResult& result);
    void AnnounceSuccess(const StorePurchaseResult& result, const Order& order);
    void PayWithGems(const std::string& storeId, const std::string& itemId, int quantity, int totalCost,
                     BoolHandler handler, Ref<Camera> camera);
    void OnPurchaseItemResult(const std::vector<ItemInstance>& items, const std::optional<std::string>& errorText,
                              const BoolHandler& handler);

    static inline Global<Ref<PurchaseManager>> _sharedManager;

    AuthorizationService* _authorizationService = nullptr;
    std::unique_ptr<CheckPurchase> _checkPurchase;
    Ref<ActivityOverlay> _activityOverlay;  // of the order
    IStatisticsManager* _statisticsManager = nullptr;
    std::optional<Order> _order;  // the one for which the platform's answer is due
};

// One of the platforms' stores, and an id in it.
struct StoreIdentifier {
    bool IsAmazon() const { return store == "amzn"; }
    bool IsGoogle() const { return store == "goog"; }
    bool IsIOS() const { return store == "aapl"; }
    bool IsMac() const { return IsIOS(); }
    bool IsWindows() const { return store == "wind"; }
    bool IsFacebook() const { return store == "face"; }

    std::string store, id;
};
