#pragma once

#include <set>

#include "engine/core.h"
#include "services/cloud/cloud_session.h"
#include "services/purchase_record.h"

namespace services {

NAMED_ENUM(StoreModule, Default, GooglePlay, AmazonAppStore);
NAMED_ENUM(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable);
NAMED_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, UserCancelled,
           PaymentDeclined, Unknown);
enum class PurchaseProcessingResult { Complete, Pending };

// All in a later frame than the call that leads to them. A purchase ends in exactly one of the last three; one that
// was deferred is delivered later still, perhaps in another run.
class PurchaseListener {
public:
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason, const std::string& message) = 0;
    // The account has the goods. What is left pending is delivered again in the next run, unless it is confirmed.
    virtual PurchaseProcessingResult ProcessPurchase(const PurchaseEventArgs& purchase) = 0;
    virtual void OnPurchaseFailed(const Product* product, PurchaseFailureReason reason) = 0;
    virtual void OnDeferredPurchase(const Product& product) = 0;

protected:
    ~PurchaseListener() = default;
};

// Sells the catalog's real-money items, and charges nothing. A payment is written to disk before anything else happens;
// it stays there until the cloud has granted its item to the account that paid, and the game has confirmed that.
class PurchaseService : public Trackable {
public:
    struct Configuration {
        StoreModule module = StoreModule::Default;
        std::vector<ProductDefinition> products;
        std::function<CloudSession()> buyer;  // the account that is being played
    };

    enum class Choice { Pay, Cancel, Fail, PayLater };
    using PayWindow = void (*)(const Product& product, std::function<void(Choice)> answerOnce);
    // Registers the window in which the player decides.
    struct WindowMaker {
        explicit WindowMaker(PayWindow show);
    };

    static constexpr const char* kHost = "purchases";  // for LocalNetwork::SetCondition
    static constexpr float kTimeoutSeconds = 10, kRetrySeconds = 20;
    static constexpr std::chrono::seconds kPayLaterDelay{60};

    // The payments of that account whose goods have yet to arrive.
    static std::size_t CountUndelivered(const std::string& account);

    static void StartGameServices(const std::string& environment, std::function<void(const std::string& error)> failed);

    // Asks for the products' prices. A failure is reported once, and it goes on asking.
    PurchaseService(Configuration configuration, PurchaseListener& listener);

    const std::vector<Product>& products() const { return _products; }
    void InitiatePurchase(const std::string& productId);
    void ConfirmPendingPurchase(const std::string& transactionId);
    // Delivers now whatever is due.
    void RestoreTransactions(std::function<void(bool)> handler);

private:
    struct Payment;

    void AskForProducts(bool isFirstTry);
    Product* Find(std::string_view productId);
    void OnChoice(Choice choice);
    void Pay(Duration delay);
    void Fail(PurchaseFailureReason reason);
    void Defer();
    void PlanNextRound();
    void DeliverWhatIsDue();
    void Deliver(const Payment& payment);

    Configuration _configuration;
    PurchaseListener& _listener;
    std::vector<Product> _products;
    const Product* _onSale = nullptr;  // from InitiatePurchase until its outcome
    std::string _paymentOnSale;
    std::set<std::string> _underWay;  // transactions that this run is delivering, or has delivered
    TimerHandle _nextRound;
};

}  // namespace services
