/*
 * Registers the installation with the service and turns logged events into records for
 * AnalyticsEventQueue. Initialize creates the one service object, and until then events wait as
 * handlers of OnServiceAvailable, which replays them through the same log methods. The
 * installation id, player id and attributes live in Preferences, so they outlast a run; attributes
 * are also cached in a global. Registration ends in OnInitializationRequestComplete, which reports
 * either completion or failure.
 */
#include "analytics/client/analytics_service.h"

#include "analytics/client/analytics_event_queue.h"
#include "analytics/client/client_utilities.h"
#include "analytics/client/data_logger.h"
#include "analytics/system_info_manager.h"
#include "engine/system/preferences.h"
#include "foundation/util/date_utils.h"
#include "foundation/util/guid.h"
#include "foundation/util/json_logger.h"
#include "services/analytics/registration.h"
#include "services/device.h"

namespace Ombrix::Internal::Analytics {
namespace {

constexpr std::string_view kInstallationIdKey = "Ombrix.AnalyticsService.storedUid";
constexpr std::string_view kPlayerIdKey = "Ombrix.AnalyticsService.storedPlayerId";
constexpr std::string_view kAttributesKey = "ombrix.internal.analytics.savedAttributes";

Global<std::unique_ptr<AnalyticsService>> service;
Global<std::optional<Json::Object>> _attributes;

}  // namespace

AnalyticsService::AnalyticsService(std::string appId)
    : applicationIdentifier(std::move(appId)), installationId(storedInstallationId()) {}

// A second call keeps the existing service, ignores appId and only repeats the registration, so it
// can serve as a retry after a failure.
void AnalyticsService::Initialize(const std::string& appId) {
    if (*service) return (*service)->MakeInitializationRequest();
    Create(appId);
    DataLogger::Create(PartitionKey());
}

void AnalyticsService::Create(const std::string& appId) {
    service = std::make_unique<AnalyticsService>(appId);
    // service must be set by now, or the replayed events would find none and wait again. This also
    // releases the NewInstall event that the constructor may have logged while service was still
    // empty.
    InvokeOnServiceAvailable();
    (*service)->MakeInitializationRequest();
}

void AnalyticsService::MakeInitializationRequest() {
    const bool isHandheld = SystemInfoManager::IsPhone() || SystemInfoManager::IsTablet();
    // The inner braces fill the AnalyticsRequest base. Player id and attributes are read afresh,
    // so a repeated request carries their current values, while the installation id is the one
    // fixed at construction.
    const RegisterRequest request{{
        .applicationId = applicationIdentifier,
        .installationId = installationId,
        .bundleId = SystemInfoManager::BundleIdentifier(),
        .bundleVersion = SystemInfoManager::BundleVersion(),
        .device = isHandheld ? "Handheld" : "Desktop",
        .deviceType = EnumName(SystemInfoManager::deviceType()),
        .platform = platform,
        .isDebug = isDebug,
        .playerId = storedPlayerId(),
        .advertisingId = SystemInfoManager::AdvertisingIdentifier(),
        .vendorId = SystemInfoManager::VendorIdentifier(),
        .attributes = GetAttributesForRequest(),
    }};
    RestRequestHandler::MakePostRequest(services::Registration::Address(), Extensions::ToJson(request),
                                        Bind(this, &AnalyticsService::OnInitializationRequestComplete));
}

// Failures come in three layers: the request itself, then HTTP or the network, then an error
// inside the service's answer. response is read only once error is known to be null.
void AnalyticsService::OnInitializationRequestComplete(const RestRequestHandler::RestResponse* response,
                                                       const RestRequestHandler::RequestError* error) {
    if (error) {
        Log::Error(Format("Analytics Initialization failed with internal error: {0}", error->message));
        return InvokeOnInitializationFailed({AnalyticsError::kInternal, error->message + ": " + error->exception});
    }
    if (response->isError()) {
        const AnalyticsError failure{response->isHttpError ? response->code : AnalyticsError::kNetwork,
                                     response->error};
        Log::Error(Format("Analytics Initialization failed with request error: {0}", Extensions::ToJson(failure)));
        return InvokeOnInitializationFailed(failure);
    }
    const AnalyticsResponse answer = Extensions::FromJson<std::optional<AnalyticsResponse>>(response->json).value();
    if (answer.IsError()) {
        Log::Error(Format("Analytics Initialization failed with envelope error: {0}", Extensions::ToJson(answer)));
        return InvokeOnInitializationFailed(*answer.error);
    }
    DataLogger::InitializationComplete();
    InvokeOnInitializationComplete(answer);
}

void AnalyticsService::InvokeOnServiceAvailable() { RaiseAndDrop(*OnServiceAvailable, "OnServiceAvailable"); }

void AnalyticsService::InvokeOnInitializationComplete(const AnalyticsResponse& response) {
    RaiseAndDrop(*OnInitializationComplete, "OnInitializationComplete", response);
}

void AnalyticsService::InvokeOnInitializationFailed(const AnalyticsError& error) {
    OnInitializationFailed->InvokeGuarded("OnInitializationFailed", error);
}

void AnalyticsService::LogEvent(std::string_view eventName, const EventParameters& parameters) {
    if (*service) {
        AnalyticsEventQueue::Add(
            AnalyticsEvent{(*service)->MakeRecord(eventName, parameters), storedPlayerId(), GetAttributesForRequest()});
    } else {
        // Name and parameters are copied because the originals may not outlive this call. The
        // replay builds the record anew, so its timestamp, player id and attributes are those of
        // the replay.
        OnServiceAvailable->Add(nullptr, [name = std::string(eventName), parameters] { LogEvent(name, parameters); });
    }
}

void AnalyticsService::LogPerformanceEvent(std::string_view eventName, float value, const EventParameters& parameters) {
    if (*service) {
        AnalyticsEventQueue::Add(PerformanceEvent{(*service)->MakeRecord(eventName, parameters), value});
    } else {
        OnServiceAvailable->Add(nullptr, [name = std::string(eventName), value, parameters] {
            LogPerformanceEvent(name, value, parameters);
        });
    }
}

// device is the model here, whereas the registration sends only Handheld or Desktop.
EventRecord AnalyticsService::MakeRecord(std::string_view eventName, const EventParameters& parameters) const {
    return {
        .eventName = std::string(eventName),
        .eventDate = GetEventTimestamp(),
        .eventData = parameters,
        .applicationId = applicationIdentifier,
        .installationId = installationId,
        .bundleId = SystemInfoManager::BundleIdentifier(),
        .bundleVersion = SystemInfoManager::BundleVersion(),
        .device = services::Device::Model(),
        .platform = platform,
        .isDebug = isDebug,
    };
}

void AnalyticsService::FlushQueue() { AnalyticsEventQueue::FlushToDisk(); }

std::string AnalyticsService::GetEventTimestamp() {
    return FormatDate(Clock::UtcNow(), "yyyy-MM-dd'T'HH:mm:ss.fff'Z'");
}

// Creates the id on first use and returns the stored one from then on, so NewInstall is logged
// once for as long as the key exists.
std::string AnalyticsService::storedInstallationId() {
    if (!Preferences::HasKey(kInstallationIdKey)) {
        Preferences::SetString(kInstallationIdKey, NewGuid());
        LogPerformanceEvent("NewInstall", 1, {});
    }
    return Preferences::GetString(kInstallationIdKey);
}

std::optional<std::string> AnalyticsService::storedPlayerId() {
    if (!Preferences::HasKey(kPlayerIdKey)) return std::nullopt;
    return Preferences::GetString(kPlayerIdKey);
}

// The new id is stored first, because both PartitionKey and LogEvent read it back from
// Preferences. An unchanged id returns early and logs nothing.
void AnalyticsService::SetPlayerId(const std::optional<std::string>& playerId) {
    if (playerId == storedPlayerId()) return;
    if (playerId) {
        Preferences::SetString(kPlayerIdKey, *playerId);
    } else {
        Preferences::DeleteKey(kPlayerIdKey);
    }
    if (*service) DataLogger::SetPartitionKey(PartitionKey());
    LogEvent("PlayerId_Updated", {{"playerId", Json::From(playerId)}});
}

// value_or evaluates its argument even when a player id is present, so this call can create the
// installation id.
std::string AnalyticsService::PartitionKey() { return storedPlayerId().value_or(storedInstallationId()); }

// Loads on first use. Nothing saved, or text that can't be parsed, gives an empty object, which is
// cached like any other.
const Json::Object& AnalyticsService::Attributes() {
    if (!*_attributes) _attributes = GetSavedAttributes().value_or(Json::Object());
    return **_attributes;
}

// A null value removes the attribute, and removing one that isn't there saves nothing. The change
// is made on a copy and reaches the cache only after it has been saved.
void AnalyticsService::SetAttribute(const std::string& name, const Json& value) {
    Json::Object attributes = Attributes();
    if (!value.IsNull()) {
        attributes[name] = value;
    } else if (!attributes.erase(name)) {
        return;
    }
    SaveAttributes(attributes);
    _attributes = std::move(attributes);
}

std::optional<Json::Object> AnalyticsService::GetSavedAttributes() {
    std::optional<Json::Object> attributes;
    if (Preferences::HasKey(kAttributesKey))
        Guard(kAttributesKey, [&] { attributes = Json::Parse(Preferences::GetString(kAttributesKey)).Members(); });
    return attributes;
}

void AnalyticsService::SaveAttributes(const std::optional<Json::Object>& attributes) {
    if (!attributes) return Preferences::DeleteKey(kAttributesKey);
    Preferences::SetString(kAttributesKey, Extensions::ToJson(*attributes));
}

// An empty set becomes nullopt, which the records' OmitNull rule leaves out of the JSON.
std::optional<Json::Object> AnalyticsService::GetAttributesForRequest() {
    return Attributes().empty() ? std::nullopt : std::optional(Attributes());
}

}  // namespace Ombrix::Internal::Analytics
