/*
 * Starts the AppsFlyer client on the manager's first frame and reports store purchases to it.
 * AddTo builds the manager and a separate callbacks object and fills in the keys, which have to be
 * there before that frame. From then on, conversion data goes out through the callbacks' global
 * event, and purchase notifications come back in as "af_purchase" events.
 */
#include "analytics/providers/apps_flyer_manager.h"

#include "analytics/ombrix_analytics.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "services/purchase_record.h"
#include "services/service_settings.h"
#include "store/store_manager.h"

using services::AppsFlyerClient;

namespace {

constexpr int AppStoreDiscount = 70;  // percent of the price that the store leaves us

// Turns millionths into the shortest decimal text. The padding to six digits keeps leading zeros:
// 50'000 gives "0.050000", then "0.05". The point stops the trimming, so 10'000'000 becomes "10."
// and then "10", with the zero of the whole part kept.
std::string DecimalText(std::int64_t micros) {
    std::string text = Format("{0}.{1:D6}", micros / 1'000'000, micros % 1'000'000);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

}  // namespace

void AppsFlyerManager::AddTo(SceneObject& scene) {
    auto& manager = scene.AddChild("AppsFlyerManager").Add<AppsFlyerManager>();
    manager.DeveloperKey = services::SettingsOf("appsFlyer")["developerKey"].Or("");
    manager.AppleAppId = services::SettingsOf("appsFlyer")["appId"].Or("");
    manager._callbacks = scene.AddChild("AppsFlyerTrackerCallbacks").Add<AppsFlyerTrackerCallbacks>();
}

void AppsFlyerManager::TrackEvent(std::string_view eventName, const std::optional<Values>& values) {
    AppsFlyerClient::SendEvent(eventName, values);
}

std::optional<std::string> AppsFlyerManager::GetIdentifier() {
    std::optional<std::string> id;
    // The id is assigned only once the client call returns, so it stays empty if that call throws.
    Guard("AppsFlyerManager", [&] { id = AppsFlyerClient::AppsFlyerId(); });
    return id;
}

void AppsFlyerManager::OnFirstFrame() {
    // Init hands over the keys and the conversion callback, so it has to come before
    // StartTracking.
    AppsFlyerClient::Init(DeveloperKey, AppleAppId, Bind(_callbacks.Get(), [](const Values& data) {
                              AppsFlyerTrackerCallbacks::OnReceivedConversionData->Invoke(data);
                          }));
    StartTracking();
}

void AppsFlyerManager::StartTracking() {
    // Set before Start, so that tracking begins with the installation's id in place.
    AppsFlyerClient::SetCustomerUserId(Ombrix::Analytics::InstallationId());
    AppsFlyerClient::Start();
    if (AppController::IsDebug()) AppsFlyerClient::SetIsDebug(true);
    AppsFlyerClient::GetConversionData();
    NotificationManager::AddObserver(StoreManager::ProductPurchasedNotification, this,
                                     &AppsFlyerManager::OnProductPurchased);
}

void AppsFlyerManager::OnProductPurchased(const Notification& notification) {
    // The pointer form of any_cast gives null for data of another type, so such a notification is
    // ignored instead of throwing.
    const auto* purchase = std::any_cast<services::PurchaseEventArgs>(&notification.data);
    if (!purchase) return;
    Log::Info("AppsFlyer OnProductPurchased");
    const std::string price = DecimalText(purchase->priceMicros);
    const std::string line = Format(
        "AppsFlyerImpl:ProductPurchasedNotification\nproductId={0}, purchasePrice={1}, currencyCode={2}, "
        "TransactionId={3}",
        purchase->productId, price, purchase->isoCurrencyCode, purchase->transactionId);
    Log::Info(line);
    AppsFlyerLogCommand::Instance().AddLog("AFInAppEvents:", line);
    // Goes straight to TrackEvent, past the provider's whitelist. The revenue is the store's
    // remainder, multiplied before dividing to keep precision: a price of 9'990'000 micros gives
    // 6'993'000, sent as "6.993", while af_param_1 carries the full "9.99".
    TrackEvent("af_purchase", Values{{"af_currency", purchase->isoCurrencyCode},
                                     {"af_content_id", purchase->storeSpecificId},
                                     {"af_revenue", DecimalText(purchase->priceMicros * AppStoreDiscount / 100)},
                                     {"af_param_1", price},
                                     {"af_quantity", "1"}});
}
