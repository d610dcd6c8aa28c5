/*
 * Plain structs that describe their own JSON fields: requests share one base and so do events,
 * while the response carries its outcome inside itself. Optional members tell a missing value from
 * an empty one.
 */
#pragma once

#include "analytics/ombrix_analytics.h"

// What goes to our own analytics service, and what comes back.
namespace Ombrix::Internal::Analytics {

struct AnalyticsRequest {
    std::string applicationId, installationId, bundleId, bundleVersion, device, deviceType, platform;
    bool isDebug = false;
    std::optional<std::string> playerId;
    std::string advertisingId, vendorId;
    std::optional<Json::Object> attributes;

    void Describe(JsonFields& fields);
};
// Adds nothing to the base, whose Describe it inherits, but keeps the two requests apart as types.
struct RegisterRequest : AnalyticsRequest {};
struct UpdateRequest : AnalyticsRequest {};

struct AnalyticsError {
    static constexpr std::int64_t kNetwork = 999, kInternal = 1000001;

    std::int64_t code = 0;  // one of those two, an HTTP status, or the service's own
    std::string error;
    std::optional<std::string> innerError;
    JSON_FIELDS(code, error, innerError)
};

struct AnalyticsResponse {
    std::string userId;
    std::vector<TestVariable> variables;
    std::optional<std::vector<ABTestDetails>> joinedABTests;
    // An answer that arrives without a transport error can still hold a failure here, so callers
    // must ask IsError before using the rest.
    std::optional<AnalyticsError> error;
    JSON_FIELDS(userId, variables, joinedABTests, error)

    bool IsError() const { return error.has_value(); }
};

// What both kinds of event have.
struct EventRecord {
    std::string eventName, eventDate;
    std::optional<Json::Object> eventData;
    std::string applicationId, installationId, bundleId, bundleVersion, device, platform;
    bool isDebug = false;

protected:
    // Protected, since only the derived events know their full list of fields.
    void DescribeDataAndOrigin(JsonFields& fields);
};

struct AnalyticsEvent : EventRecord {
    std::optional<std::string> playerId;
    std::optional<Json::Object> attributes;

    void Describe(JsonFields& fields);
};

struct PerformanceEvent : EventRecord {
    float value = 0;

    void Describe(JsonFields& fields);
};

}  // namespace Ombrix::Internal::Analytics
