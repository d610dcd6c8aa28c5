#include "analytics/providers/ombrix_analytics_manager.h"

#include "analytics/providers/apps_flyer_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "services/analytics/registration.h"
#include "services/purchase_record.h"

using Ombrix::Analytics;

namespace {

constexpr const char* kOmbrixManager = "OmbrixAnalyticsManager";
constexpr std::chrono::minutes kNewSessionAfter{5};

}  // namespace

void OmbrixAnalyticsManager::AddTo(SceneObject& scene) {
    scene.AddChild(kOmbrixManager).Add<OmbrixAnalyticsManager>().ombrixAppIdentifier =
        services::Registration::ApplicationId();
}

void OmbrixAnalyticsManager::OnFirstFrame() {
    PlayFabManager::onLogin->Add(this, &OmbrixAnalyticsManager::PlayFabManager_onLogin);
    AccountKeys::OnSwitched->Add(this, &OmbrixAnalyticsManager::PlayFabManager_onLogin);
    AppsFlyerTrackerCallbacks::OnReceivedConversionData->Add(
        this, &OmbrixAnalyticsManager::AppsFlyerTrackerCallbacks_OnReceivedConversionData);
    Analytics::SetAttribute("appsFlyerId", Json::From(AppsFlyerManager::GetIdentifier()));
    Analytics::Initialize(ombrixAppIdentifier);
}

void OmbrixAnalyticsManager::PlayFabManager_onLogin() {
    Log::Info(Format("Setting PlayerID: {0}", PlayFabManager::PlayFabId()));
    Analytics::SetPlayerId(PlayFabManager::PlayFabId());
}

void OmbrixAnalyticsManager::AppsFlyerTrackerCallbacks_OnReceivedConversionData(
    const OrderedMap<std::string, std::string>& data) {
    const std::string* status = data.Find("af_status");
    if (!status) return;
    const bool isPaid = *status == "Non-organic";
    if (isPaid && !data.contains("media_source")) return;
    Analytics::LogEvent("InstallAttribution", {{"AttributionData", Json::From(data)},
                                               {"AttributionSource", isPaid ? data.at("media_source") : "Organic"}});
}

// By the calendar: no frame moves the other clocks while the window is minimised.
void OmbrixAnalyticsManager::OnPauseChanged(bool paused) {
    const UtcTime now = Clock::UtcNow();
    if (!paused && hasPaused && now - timeAtLastUpdate > kNewSessionAfter) StartRoutine(LogResumedSession());
    hasPaused = paused;
    timeAtLastUpdate = now;
}

Routine OmbrixAnalyticsManager::LogResumedSession() {
    co_await NextFrame{};  // which tells the true time since the launch
    LogSessionStart(Ombrix::SessionStartType::Resume);
}

void OmbrixAnalyticsManager::LogSessionStart(Ombrix::SessionStartType type) {
    Guard(kOmbrixManager, [&] { Analytics::LogSessionStart(type); });
}

void OmbrixAnalyticsManager::LogEvent(std::string_view eventName, const EventParameters& parameters) {
    Guard(kOmbrixManager, [&] { Analytics::LogEvent(eventName, parameters); });
}

void OmbrixAnalyticsManager::LogEvent(std::string_view eventName,
                                      const std::function<EventParameters()>& parameterFactory) {
    Guard(kOmbrixManager, [&] { Analytics::LogEvent(eventName, parameterFactory()); });
}

void OmbrixAnalyticsManager::LogRevenueEvent(Ombrix::RevenueEventType type, std::string_view currency, float value) {
    Guard(kOmbrixManager, [&] { Analytics::LogRevenueEvent(type, currency, value); });
}

void OmbrixAnalyticsManager::PurchaseManager_OnPurchaseComplete(const services::PurchaseEventArgs& purchase) {
    const Json record = Json::Object{{"productId", purchase.productId}, {"transactionId", purchase.transactionId}};
    Guard(kOmbrixManager, [&] {
        Analytics::LogPurchaseEvent(purchase.isoCurrencyCode, static_cast<float>(purchase.priceMicros / 1e6), record);
    });
}
