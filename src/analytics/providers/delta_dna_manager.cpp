#include "analytics/providers/delta_dna_manager.h"

#include "analytics/ombrix_analytics.h"
#include "engine/system/unicode.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "services/purchase_record.h"
#include "store/store_manager.h"

using services::DeltaDNAClient;

namespace {

constexpr const char* kDeltaManager = "DeltaDNAManager";
constexpr const char* kTypeKey = "imageMessageType";
constexpr std::size_t kLongestTransactionName = 72;

std::optional<std::string> TypeOf(const DeltaDNAClient::ImageMessage& message) {
    const Json& type = message.engagement["parameters"][kTypeKey];
    return type.IsText() ? std::optional(type.ToText()) : std::nullopt;
}

Json ProductsIn(const CatalogItem* item) {
    Json::Object products;
    if (!item || !item->Bundle) return products;
    for (const auto& [code, amount] : item->Bundle->BundledVirtualCurrencies)
        products["virtualCurrencies"].Add(
            Json::Object{{"name", code}, {"type", "VIRTUAL_CURRENCY"}, {"amount", amount}});
    for (const std::string& id : item->Bundle->BundledItems)
        products["items"].Add(Json::Object{{"name", id}, {"type", "ITEM"}, {"amount", 1}});
    return products;
}

}  // namespace

Routine DeltaDNAManager::InitDeltaDNA() {
    if (_disabled) co_return;
    const bool isDebug = AppController::IsDebug();
    DeltaDNAClient::StartSDK(
        {
            .loggingLevel = isDebug ? DeltaDNAClient::LoggingLevel::Info : DeltaDNAClient::LoggingLevel::Warning,
            .environmentKey = isDebug ? 0 : 1,
            .debugMode = isDebug,
            .multipleActionsForEventTrigger = true,
            .multipleActionsForImageMessages = true,
            .defaultGameParameterHandler = Bind(this, &DeltaDNAManager::DefaultGameParameterHandler),
            .defaultImageMessageHandler = Bind(this, &DeltaDNAManager::ImageMessageDialogHandler),
        },
        Ombrix::Analytics::InstallationId());
    NotificationManager::AddObserver(
        StoreManager::ProductPurchasedNotification, this, [this](const Notification& notification) {
            if (const auto* purchase = std::any_cast<services::PurchaseEventArgs>(&notification.data))
                OnProductPurchased(*purchase);
        });
    Log::Info("DeltaDNA SDK has been initialized");
    co_await NextFrame{};

    DeltaDNAClient::Upload();
    while (DeltaDNAClient::IsUploading()) co_await NextFrame{};
    Log::Info("Default DeltaDNA events have been sent. DeltaDNAManager initialization finished");
    co_await CompleteInitialization(false);
    co_await CheckIfSegmentationIsReady();
}

Routine DeltaDNAManager::CompleteInitialization(bool reload) {
    if (reload) {
        Log::Info("DDNA segmentation seems to be ready! Reloading DDNA configuration...");
        DeltaDNAClient::RequestSessionConfiguration();
        co_await RealSeconds{0.5f};
    }
    CheckIOSNotificationEnableDefault();
    _complete = true;
    for (auto& [eventName, parameters] : std::exchange(_waiting, {})) Record(eventName, std::move(parameters));
}

Routine DeltaDNAManager::CheckIfSegmentationIsReady() {
    const float delay =
        std::min(k_backOffDelayMin * std::exp2(static_cast<float>(_numberOfRetries++)), k_backOffDelayMax);
    co_await RealSeconds{delay};
    DeltaDNAClient::RequestGameParameters("isInitialized", Bind(this, &DeltaDNAManager::OnIsInitializedHandler));
}

void DeltaDNAManager::OnIsInitializedHandler(const Json& parameters) {
    const Json& finished = parameters["initializationFinished"];
    if (finished.IsBool() && finished.As<bool>()) {
        StartRoutine(CompleteInitialization(true));
    } else {
        Log::Warning("DDNA segmentation is not ready yet...");
        StartRoutine(CheckIfSegmentationIsReady());
    }
}

void DeltaDNAManager::CheckIOSNotificationEnableDefault() {
    DeltaDNAClient::RequestGameParameters("notificationEnabledOnStartGame",
                                          Bind(this, &DeltaDNAManager::DefaultGameParameterHandler));
}

void DeltaDNAManager::DefaultGameParameterHandler(const Json& parameters) {
    GameParametersReceived.InvokeGuarded(kDeltaManager, parameters);
}

void DeltaDNAManager::RecordEvent(std::string_view eventName, Json::Object eventParams) {
    if (!_disabled) Record(eventName, std::move(eventParams));
}

void DeltaDNAManager::Record(std::string_view eventName, Json::Object parameters) {
    if (_complete) {
        Guard(kDeltaManager, [&] { DeltaDNAClient::RecordEvent(eventName, std::move(parameters)); });
    } else {
        _waiting.emplace_back(eventName, std::move(parameters));
    }
}

void DeltaDNAManager::IOSPromptDialogTrigger(std::string_view location, int secondsSinceLastPrompt, int promptCount) {
    Record("localNotificationsPromptOpportunity",
           {{"UILocation", location}, {"timeSinceLastPrompt", secondsSinceLastPrompt}, {"promptsCount", promptCount}});
}

void DeltaDNAManager::OnProductPurchased(const services::PurchaseEventArgs& purchase) {
    if (_disabled) return;
    Log::Info("DeltaDNA:OnProductPurchased: " + purchase.productId);
    const StoreProduct* product = StoreManager::GetStoreProduct(purchase.productId);
    if (!product) Log::Error(Format("Could not fetch a StoreProduct for {0}!", purchase.productId));
    Record("transaction", Transaction(purchase, product ? &product->catalogItem : nullptr));
}

Json::Object DeltaDNAManager::Transaction(const services::PurchaseEventArgs& purchase, const CatalogItem* item) {
    const Json spent =
        Json::Object{{"type", purchase.isoCurrencyCode},
                     {"amount", DeltaDNAClient::ConvertCurrency(purchase.isoCurrencyCode, purchase.priceMicros)}};
    Json::Object transaction{
        {"transactionName", Unicode::Left("IAP - " + purchase.localizedTitle, kLongestTransactionName)},
        {"transactionType", "PURCHASE"},
        {"productsReceived", ProductsIn(item)},
        {"productsSpent", Json::Object{{"realCurrency", spent}}},
        {"productID", purchase.productId},
    };
    if (!purchase.receipt.empty()) transaction["transactionReceipt"] = purchase.receipt;
    if (!purchase.signature.empty()) transaction["transactionReceiptSignature"] = purchase.signature;
    transaction["transactionServer"] = "GOOGLE";
    transaction["userLevel"] = LevelManager::level();
    transaction["difficultyString"] = EnumName(LeagueManager::ParseLeagueType(LeagueManager::Info().currentId));
    transaction["purchaseLocation"] = GetPurchaseLocation();
    return transaction;
}

void DeltaDNAManager::AddImageMessageFilter(std::shared_ptr<IDeltaDNAImageMessageFilter> filter) {
    _imageMessageFilters.push_back(std::move(filter));
}

void DeltaDNAManager::ImageMessageDialogHandler(ImageMessage message) {
    if (message.engagement["parameters"].Contains(kTypeKey) && !ShouldShowImageMessage(TypeOf(message))) return;
    ListenTo(message);
    message.Show();
}

bool DeltaDNAManager::ShouldShowImageMessage(const std::optional<std::string>& type) const {
    return std::ranges::all_of(_imageMessageFilters, [&](const auto& filter) {
        return filter->ShouldDisplayImageMessageOfType(type).value_or(true);
    });
}

void DeltaDNAManager::ListenTo(ImageMessage& message) {
    message.OnAction = Bind(this, [this, message](const std::string& value) {
        ImageMessageActionReceived.InvokeGuarded(kDeltaManager, message, value);
    });
    message.OnDismiss =
        Bind(this, [this, type = TypeOf(message)] { ImageMessageDismissed.InvokeGuarded(kDeltaManager, type); });
}

DeltaDNAManager::ImageMessage DeltaDNAManager::RecreateImageMessage(const ImageMessage& dismissed) {
    ImageMessage message{.engagement = dismissed.engagement};
    for (const char* option : {"name", "depth"})
        if (const Json* value = dismissed.options.Find(option)) message.options[option] = *value;
    ListenTo(message);
    return message;
}
