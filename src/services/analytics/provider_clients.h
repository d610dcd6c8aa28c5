#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// The clients of the analytics providers. Each has a section of the settings, a local host and a LocalStream, all of
// one name. A record has a "name" and "parameters"; one that doesn't get through is dropped.
namespace services {

// "appEvents": those of the social network.
class AppEventsClient {
public:
    static void SetAdvertiserTrackingEnabled(bool enabled);  // every later record says so
    static void ActivateApp();                               // records "appActivated"
    static void LogAppEvent(std::string_view name, std::optional<float> value,
                            const std::optional<Json::Object>& parameters);
};

// "firebase"
class FirebaseClient {
public:
    struct Parameter {
        std::string name;
        std::variant<std::int64_t, double, std::string> value;
    };
    static constexpr int kAvailable = 0;

    // Answers in a later frame. It needs no network: only a host that answers with an error makes it fail.
    static void CheckAndFixDependencies(std::function<void(int status)> onAnswer);
    static void SetAnalyticsCollectionEnabled(bool enabled);  // off at first
    static void LogEvent(std::string_view name, const std::vector<Parameter>& parameters);
};

// "appsFlyer". The local one takes every installation for organic.
class AppsFlyerClient {
public:
    using Values = OrderedMap<std::string, std::string>;

    static void Init(std::string developerKey, std::string appId, std::function<void(const Values&)> onConversionData);
    static void SetCustomerUserId(std::string id);
    static void SetIsDebug(bool isDebug);
    static void Start();  // events are held until then
    static void GetConversionData();
    static void SendEvent(std::string_view name, const std::optional<Values>& values);
    static std::string AppsFlyerId();
};

// "deltaDNA". The local one runs no campaigns, and knows its players at once.
class DeltaDNAClient {
public:
    // A campaign's pop-up.
    struct ImageMessage {
        Json engagement;  // the answer that brought it, with its "parameters"
        Json::Object options;
        Callback OnDismiss;
        std::function<void(const std::string& value)> OnAction;

        void Show() const;
    };
    using ParameterHandler = std::function<void(const Json& parameters)>;  // null without an answer
    enum class LoggingLevel { Info, Warning };

    struct Configuration {
        LoggingLevel loggingLevel = LoggingLevel::Warning;
        int environmentKey = 1;  // of the settings' "environmentKeys"
        bool debugMode = false;
        bool multipleActionsForEventTrigger = false, multipleActionsForImageMessages = false;
        ParameterHandler defaultGameParameterHandler;
        std::function<void(ImageMessage)> defaultImageMessageHandler;
    };

    // Whoever can show one. Without it, an image message is dismissed at once.
    static inline Global<std::function<void(const ImageMessage&)>> imageMessagePresenter;

    static void StartSDK(Configuration configuration, std::string userId);
    static void Upload();
    static bool IsUploading();
    static void RequestSessionConfiguration();
    static void RequestGameParameters(std::string_view decisionPoint, ParameterHandler handler);
    // The actions that it triggers go to the default handlers. Throws before StartSDK.
    static void RecordEvent(std::string_view name, Json::Object parameters);

    static std::int64_t ConvertCurrency(std::string_view isoCode, std::int64_t micros);  // to its minor unit
};

}  // namespace services
