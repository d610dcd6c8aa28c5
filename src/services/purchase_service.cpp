#include "services/purchase_service.h"

#include "engine/system/files.h"
#include "services/cloud/content.h"
#include "services/cloud/secrets.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {

struct PurchaseService::Payment {
    using List = std::vector<Payment>;

    static Files::Path File() { return Files::PathOf(Folder::Persistent, "purchases.json"); }

    // A file that can't be read throws, so that it is never written over. A damaged one is set aside.
    static List Unconfirmed() {
        if (!Files::Exists(File())) return {};
        const std::optional<std::string> text = Files::Read(File());
        if (!text) throw std::runtime_error("the unconfirmed purchases can't be read");
        List payments;
        if (Guard("reading the unconfirmed purchases", [&] { Json::Parse(*text).ReadInto(payments); })) return payments;
        Files::Write(File().concat(".damaged"), *text);
        Files::Delete(File());
        return {};
    }
    static void Keep(const List& payments) { Files::Write(File(), Json::From(payments).Dump(true)); }

    std::string transactionId, productId, account;
    UtcTime paid{}, due{};
    JSON_FIELDS(transactionId, productId, account, paid, due)
};

namespace {

constexpr std::int64_t kMicrosInCent = 10'000;

PurchaseService::PayWindow payWindow = nullptr;

// Whatever it is asked, it answers with its price list.
HttpResponse AnswerWithPrices(const HttpRequest&) {
    Json prices = Json::Object();
    for (const Json& item : cloud::Catalog::Main().served.Items())
        if (const Json* cents = item["VirtualCurrencyPrices"].Find(cloud::kRealMoney))
            prices.Set(
                item["ItemId"].ToText(),
                Json::Object{{"title", item["DisplayName"]}, {"description", item["Description"]}, {"cents", *cents}});
    return {.status = 200, .body = prices.Dump()};
}
const LocalHost localShop(PurchaseService::kHost, AnswerWithPrices);

void Ask(const std::string& what, HttpReply reply) {
    Http::Send({.url = SettingsOf("purchases")["address"].Or("") + "/" + what,
                .timeoutSeconds = PurchaseService::kTimeoutSeconds},
               std::move(reply));
}

// Empty if all went well.
std::string ErrorOf(const HttpResponse& response) {
    if (response.IsNetworkError()) return response.error;
    return response.IsHttpError() ? Format("HTTP {0}", response.status) : "";
}

ProductMetadata MetadataOf(const Json& entry) {
    const int cents = entry["cents"].As<int>();
    return {entry["title"].ToText(), entry["description"].ToText(), Format("${0}.{1:D2}", cents / 100, cents % 100),
            "USD", cents * kMicrosInCent};
}

}  // namespace

PurchaseService::WindowMaker::WindowMaker(PayWindow show) { payWindow = show; }

std::size_t PurchaseService::CountUndelivered(const std::string& account) {
    std::size_t count = 1;  // there may be one, unless the file says otherwise
    Guard("counting the undelivered purchases", [&] {
        const Payment::List payments = Payment::Unconfirmed();
        count = static_cast<std::size_t>(std::ranges::count(payments, account, &Payment::account));
    });
    return count;
}

void PurchaseService::StartGameServices(const std::string& environment,
                                        std::function<void(const std::string&)> failed) {
    Ask("start/" + Http::Escape(environment), [failed = std::move(failed)](const HttpResponse& response) {
        if (const std::string error = ErrorOf(response); !error.empty()) failed(error);
    });
}

PurchaseService::PurchaseService(Configuration configuration, PurchaseListener& listener)
    : _configuration(std::move(configuration)), _listener(listener) {
    AskForProducts(true);
}

void PurchaseService::AskForProducts(bool isFirstTry) {
    const auto onAnswer = [this, isFirstTry](const HttpResponse& response) {
        const Json prices = Json::TryParse(response.body).value_or(Json());
        for (const ProductDefinition& definition : _configuration.products)
            if (const Json* entry = prices.Find(definition.id)) _products.push_back({definition, MetadataOf(*entry)});
        if (!_products.empty()) {
            _listener.OnInitialized();
            return DeliverWhatIsDue();
        }
        Timers::After(this, kRetrySeconds, [this] { AskForProducts(false); });
        using enum InitializationFailureReason;
        const std::string error = ErrorOf(response);
        if (isFirstTry)
            _listener.OnInitializeFailed(error.empty() ? NoProductsAvailable : PurchasingUnavailable, error);
    };
    Ask("products/" + EnumName(_configuration.module), Bind(this, onAnswer));
}

Product* PurchaseService::Find(std::string_view productId) {
    for (Product& product : _products)
        if (product.definition.id == productId) return &product;
    return nullptr;
}

void PurchaseService::InitiatePurchase(const std::string& productId) {
    using enum PurchaseFailureReason;
    const auto onAnswer = [this, product = Find(productId)](const HttpResponse& response) {
        if (!product) return _listener.OnPurchaseFailed(nullptr, ProductUnavailable);
        if (_onSale) return _listener.OnPurchaseFailed(product, ExistingPurchasePending);
        _onSale = product;
        if (!ErrorOf(response).empty() || !payWindow) return Fail(PurchasingUnavailable);
        payWindow(*product, Bind(this, &PurchaseService::OnChoice));
    };
    Ask("order", Bind(this, onAnswer));
}

void PurchaseService::OnChoice(Choice choice) {
    switch (choice) {
        case Choice::Pay: return Pay({});
        case Choice::PayLater: return Pay(kPayLaterDelay);
        case Choice::Cancel: return Fail(PurchaseFailureReason::UserCancelled);
        case Choice::Fail: return Fail(PurchaseFailureReason::PaymentDeclined);
    }
}

void PurchaseService::Pay(Duration delay) {
    const UtcTime now = Clock::UtcNow();
    const Payment payment{RandomHex(16), _onSale->definition.id, _configuration.buyer().PlayerId(), now, now + delay};
    const auto writeDown = [&] {
        Payment::List payments = Payment::Unconfirmed();
        payments.push_back(payment);
        Payment::Keep(payments);
    };
    if (payment.account.empty() || !Guard("keeping a purchase", writeDown))
        return Fail(PurchaseFailureReason::PurchasingUnavailable);
    if (payment.due > now) return Defer();
    _paymentOnSale = payment.transactionId;
    Deliver(payment);
}

void PurchaseService::Fail(PurchaseFailureReason reason) {
    _listener.OnPurchaseFailed(std::exchange(_onSale, nullptr), reason);
}

void PurchaseService::Defer() {
    PlanNextRound();
    _listener.OnDeferredPurchase(*std::exchange(_onSale, nullptr));
}

void PurchaseService::PlanNextRound() {
    _nextRound.Cancel();
    _nextRound = Timers::After(this, kRetrySeconds, [this] { DeliverWhatIsDue(); });
}

void PurchaseService::DeliverWhatIsDue() {
    PlanNextRound();  // first, since reading may fail
    const Payment::List payments = Payment::Unconfirmed();
    if (payments.empty()) return _nextRound.Cancel();
    if (_onSale) return;  // the game would take it for the outcome that it is waiting for
    const UtcTime now = Clock::UtcNow();
    for (const Payment& payment : payments) {
        const bool isDue = now >= payment.due || now < payment.paid;  // or the clock has been set back
        if (isDue && payment.account == _configuration.buyer().PlayerId()) Deliver(payment);
    }
}

void PurchaseService::Deliver(const Payment& payment) {
    Product* product = Find(payment.productId);
    if (!product || !_underWay.insert(payment.transactionId).second) return;
    const auto onAnswer = [this, product, id = payment.transactionId](const CloudAnswer& answer) {
        const bool isAwaited = _onSale && id == _paymentOnSale;
        if (isAwaited) _paymentOnSale.clear();
        if (answer.error) {
            Log::Warning(Format("{0} is not delivered yet: {1}", product->definition.id, answer.error->ErrorMessage));
            _underWay.erase(id);
            if (isAwaited) Defer();
            return;
        }
        if (isAwaited) _onSale = nullptr;
        product->hasReceipt = true;
        const auto& [definition, metadata, hasReceipt] = *product;
        const PurchaseEventArgs purchase{definition.id,
                                         definition.storeSpecificId,
                                         metadata.localizedTitle,
                                         metadata.isoCurrencyCode,
                                         metadata.priceMicros,
                                         id,
                                         "",
                                         "",
                                         isAwaited};
        if (_listener.ProcessPurchase(purchase) == PurchaseProcessingResult::Complete) ConfirmPendingPurchase(id);
    };
    _configuration.buyer().Send("RedeemPurchase",
                                Json::Object{{"ItemId", payment.productId}, {"TransactionId", payment.transactionId}},
                                Bind(this, onAnswer));
}

void PurchaseService::ConfirmPendingPurchase(const std::string& transactionId) {
    Guard("confirming a purchase", [&] {
        Payment::List payments = Payment::Unconfirmed();
        std::erase_if(payments, [&](const Payment& payment) { return payment.transactionId == transactionId; });
        Payment::Keep(payments);
    });
}

void PurchaseService::RestoreTransactions(std::function<void(bool)> handler) {
    Ask("restore", Bind(this, [this, handler = std::move(handler)](const HttpResponse& response) {
            const bool answered = ErrorOf(response).empty();
            handler(answered);
            if (answered) DeliverWhatIsDue();
        }));
}

}  // namespace services
