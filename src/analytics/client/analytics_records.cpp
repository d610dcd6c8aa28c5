/*
 * Lists the JSON fields of the requests and events in order, with the rule by which some are left
 * out. Debug flags and advertising and vendor ids go when they hold their default, optional fields
 * when they are absent.
 */
#include "analytics/client/analytics_records.h"

namespace Ombrix::Internal::Analytics {

using enum JsonFields::Rule;

void AnalyticsRequest::Describe(JsonFields& fields) {
    fields("applicationId", applicationId)("installationId", installationId);
    fields("bundleId", bundleId)("bundleVersion", bundleVersion);
    fields("device", device)("deviceType", deviceType)("platform", platform)("isDebug", isDebug, OmitDefault);
    fields("playerId", playerId, OmitNull);
    fields("advertisingId", advertisingId, OmitDefault)("vendorId", vendorId, OmitDefault);
    fields("attributes", attributes, OmitNull);
}

// The part both kinds of event share. Each event's Describe calls it after the name and date, so a
// field added here reaches both.
void EventRecord::DescribeDataAndOrigin(JsonFields& fields) {
    fields("eventData", eventData, OmitNull);
    fields("applicationId", applicationId)("installationId", installationId);
    fields("bundleId", bundleId)("bundleVersion", bundleVersion);
    fields("device", device)("platform", platform)("isDebug", isDebug, OmitDefault);
}

void AnalyticsEvent::Describe(JsonFields& fields) {
    fields("eventName", eventName)("eventDate", eventDate);
    DescribeDataAndOrigin(fields);
    fields("playerId", playerId, OmitNull)("attributes", attributes, OmitNull);
}

void PerformanceEvent::Describe(JsonFields& fields) {
    fields("eventName", eventName)("eventDate", eventDate)("value", value);
    DescribeDataAndOrigin(fields);
}

}  // namespace Ombrix::Internal::Analytics
