#pragma once

#include "analytics/client/analytics_records.h"
#include "analytics/client/rest_request_handler.h"

namespace Ombrix::Internal::Analytics {

// The installation's identity and attributes: registers with them, and turns events into records for the queue.
// Events that come before Initialize are held until then.
class AnalyticsService : public Trackable {
public:
    static constexpr const char* platform = "Android";
    static constexpr bool isDebug = false;

    // The first two drop their subscribers once they have been raised.
    static inline Global<Event<>> OnServiceAvailable;
    static inline Global<Event<const AnalyticsResponse&>> OnInitializationComplete;
    static inline Global<Event<const AnalyticsError&>> OnInitializationFailed;

    static void Initialize(const std::string& appId);  // again: repeats the registration

    static void LogEvent(std::string_view eventName, const EventParameters& parameters);
    static void LogPerformanceEvent(std::string_view eventName, float value, const EventParameters& parameters);
    static void FlushQueue();
    static std::string GetEventTimestamp();

    static std::string storedInstallationId();  // made when it is first asked for
    static std::optional<std::string> storedPlayerId();
    static void SetPlayerId(const std::optional<std::string>& playerId);
    static std::string PartitionKey();

    static const Json::Object& Attributes();
    static void SetAttribute(const std::string& name, const Json& value);
    static std::optional<Json::Object> GetSavedAttributes();
    static void SaveAttributes(const std::optional<Json::Object>& attributes);
    static std::optional<Json::Object> GetAttributesForRequest();

    explicit AnalyticsService(std::string appId);

private:
    static void Create(const std::string& appId);
    static void InvokeOnServiceAvailable();
    static void InvokeOnInitializationComplete(const AnalyticsResponse& response);
    static void InvokeOnInitializationFailed(const AnalyticsError& error);

    void MakeInitializationRequest();
    void OnInitializationRequestComplete(const RestRequestHandler::RestResponse* response,
                                         const RestRequestHandler::RequestError* error);
    EventRecord MakeRecord(std::string_view eventName, const EventParameters& parameters) const;

    const std::string applicationIdentifier, installationId;
};

// For events that each subscriber hears once. If one of them throws, that is logged and all stay.
template <class... Args>
void RaiseAndDrop(Event<Args...>& event, std::string_view name, std::type_identity_t<Args>... args) {
    if (Guard(name, [&] { event.Invoke(args...); })) event.Clear();
}

}  // namespace Ombrix::Internal::Analytics
