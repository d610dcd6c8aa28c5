#pragma once

#include "analytics/event_parameters.h"

namespace Ombrix {
namespace Internal {

NAMED_ENUM(VariableType, Int, Float, String, Bool);

// A remote variable as the service sends it. A reader throws if the value doesn't convert.
struct TestVariable {
    std::string name;
    VariableType type = VariableType::String;
    Json value;
    JSON_FIELDS(name, type, value)

    int IntValue() const;
    float FloatValue() const;
    bool BoolValue() const;
    std::string StringValue() const;
    Json TypedValue() const;  // through the reader of its type
};

namespace Analytics {
struct AnalyticsError;
struct AnalyticsResponse;
}  // namespace Analytics

}  // namespace Internal

struct ABTestDetails {
    std::string testName, cohortName;
    bool isNewUser = false;
    JSON_FIELDS(testName, cohortName, isNewUser)
};

NAMED_ENUM(SessionStartType, Launch, Resume);
NAMED_ENUM(RevenueEventType, Unknown, Purchase, Interstitial, Banner, RewardedVideo);

// The client of our own analytics service. It registers the installation, which brings the remote variables, and keeps
// those from run to run: they can be read at any time. Events that come before Initialize are held.
class Analytics : public Component {
public:
    using VariableMap = OrderedMap<std::string, Internal::TestVariable>;

    static inline Global<bool> isReady;  // a registration of this run has succeeded
    static inline Global<Event<>> onVariablesUpdated, onInitializationComplete;
    static inline Global<Event<const ABTestDetails&>> onJoinedABTest;
    // A subscriber hears these two once.
    static inline Global<Event<>> onInitializationStarted, onFailInitializationComplete;

    static void Initialize(const std::string& appIdentifier);
    static bool IsReady() { return *isReady; }
    static std::string InstallationId();

    // A variable that is missing gives the default; so does one of another type, which is logged.
    static int GetVariable(std::string_view name, int defaultValue);
    static float GetVariable(std::string_view name, float defaultValue);
    static bool GetVariable(std::string_view name, bool defaultValue);
    static std::string GetVariable(std::string_view name, std::string_view defaultValue);
    static std::string GetVariable(std::string_view name, const char* defaultValue);
    static bool GetVariable(std::string_view name, Internal::VariableType type, Json& value);
    static bool ForceDefaultValues();
    static void SetForceDefaultValues(bool force);
    // Puts a value before the service's, until the program ends.
    static void Pin(const std::string& name, Json value);

    static const VariableMap& Variables();
    static std::vector<std::string> GetVariableList();  // "name | type | value"
    static std::optional<VariableMap> GetSavedVariables();
    static void SaveVariables(const std::optional<VariableMap>& variables);

    static void SetAttribute(const std::string& name, const Json& value);  // null removes it
    static void SetPlayerId(const std::optional<std::string>& playerId);

    static void LogEvent(std::string_view eventName, const EventParameters& parameters = {});
    static void LogPerformanceEvent(std::string_view eventName, float value, const EventParameters& parameters = {});
    static void LogSessionStart(SessionStartType type);
    static void LogLaunchEvent();
    static void LogRevenueEvent(RevenueEventType type, std::string_view currency, float value);
    static void LogPurchaseEvent(std::string_view currency, float value, const Json& purchase);
    static void SetAttributionSource(std::string_view source, float cost);
    // From keys and values in turn. An odd count is logged, and gives none; a repeated key throws.
    static EventParameters Parameters(const Json::List& args);

    void OnCreated() override;
    void OnFirstFrame() override;

    std::string ombrixAppIdentifier;
    float timeToLoadInSeconds = 0, timeToInitializeInSeconds = 0;

private:
    void StartInitialization(float delay);
    Routine Register(float delay);
    void OnRegistered(const Internal::Analytics::AnalyticsResponse& response);
    void OnRegistrationFailed(const Internal::Analytics::AnalyticsError& error);

    int initializationFailureCount = 0;
    double initializationTimeStamp = 0;
};

}  // namespace Ombrix
