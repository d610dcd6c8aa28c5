/*
 * Sits between the game and the analytics service: it registers the installation, keeps the test
 * variables the service delivers and passes events on. Initialize creates one persistent object,
 * which subscribes to the service's outcome and starts registering on its first frame. A response
 * replaces the variables in memory and in Preferences, then tells the listeners; a network or
 * server error starts another attempt after a delay. Reads look at pinned values first, then at
 * the delivered or saved ones, and otherwise give the caller's default. They work before
 * registration has finished, using what an earlier run saved.
 */
#include "analytics/ombrix_analytics.h"

#include "analytics/client/analytics_service.h"
#include "analytics/client/client_utilities.h"
#include "engine/system/preferences.h"
#include "foundation/util/json_logger.h"

namespace Ombrix {
namespace {

using Internal::TestVariable;
using Internal::VariableType;
using namespace Internal::Analytics;
namespace Extensions = Internal::Extensions;

constexpr const char* kClassName = "Ombrix.Analytics";
constexpr std::string_view kVariablesKey = "ombrix.internal.analytics.storedVariables";
constexpr std::string_view kForceDefaultsKey = "QV.A.FDV";

Global<Ref<Analytics>> sharedManager;
// Empty until the first read or the first response. Variables() tells by this whether the saved
// set still has to be loaded.
Global<std::optional<Analytics::VariableMap>> _variables;
// Values that take precedence over delivered ones. They live in memory only and aren't cleared
// when a response arrives.
Global<Analytics::VariableMap> pinned;

float SecondsSinceStart() { return static_cast<float>(Clock::RealTime()); }

template <class T>
T Read(std::string_view name, VariableType type, T defaultValue) {
    Json value;
    // Forced defaults are checked first and so beat pinned values too. A missing variable, a wrong
    // type or a failed conversion all end in defaultValue.
    return !Analytics::ForceDefaultValues() && Analytics::GetVariable(name, type, value) ? value.As<T>() : defaultValue;
}

void UpdateVariables(const AnalyticsResponse& response) {
    // An empty list leaves the known variables in place and calls no listener.
    if (response.variables.empty()) return Log::Info("Analytics: no variables found.");
    // Starts from a new map, so a variable the service no longer sends disappears. If a name comes
    // twice, the later entry wins.
    Analytics::VariableMap& variables = _variables->emplace();
    for (const TestVariable& variable : response.variables) variables[variable.name] = variable;
    // Saved before the listeners are called, so the new set is already stored and readable while
    // they run.
    Analytics::SaveVariables(variables);
    Analytics::onVariablesUpdated->Invoke();

    if (Analytics::onJoinedABTest->IsEmpty() || !response.joinedABTests) return Log::Info("No AB tests found");
    for (const ABTestDetails& test : *response.joinedABTests) Analytics::onJoinedABTest->Invoke(test);
}

}  // namespace

// Numbers are rounded rather than cut off, halves going to the even neighbour in the default
// rounding mode: 2.6 gives 3, 2.5 gives 2 and 3.5 gives 4.
int TestVariable::IntValue() const {
    return (value.IsNumber() ? Json(std::nearbyint(value.As<double>())) : value).As<int>();
}

float TestVariable::FloatValue() const { return value.As<float>(); }
bool TestVariable::BoolValue() const { return value.As<bool>(); }

std::string TestVariable::StringValue() const {
    if (!value.IsText() && !value.IsNull()) value.Reject("a text");
    return value.ToText();
}

// Converts by the declared type and not by the form of the value. An unknown type throws, which
// GetVariable turns into a false result through Guard.
Json TestVariable::TypedValue() const {
    switch (type) {
        case VariableType::Int: return IntValue();
        case VariableType::Float: return FloatValue();
        case VariableType::String: return StringValue();
        case VariableType::Bool: return BoolValue();
    }
    throw std::invalid_argument(Format("Unsupported test variable type: '{0}'", type));
}

void Analytics::Initialize(const std::string& appIdentifier) {
    if (*sharedManager)
        return Log::Error(Format("Multiple {0} objects detected. Skipping dup initialization", kClassName));
    if (appIdentifier.empty()) return Log::Error(Format("{0} is missing appIdentifier", kClassName));
    // The identifier is set only after Add, so OnCreated must not depend on it. It is first needed
    // in Register, which starts from the first frame.
    sharedManager = SceneObject::Create("OmbrixAnalytics").Add<Analytics>();
    (*sharedManager)->ombrixAppIdentifier = appIdentifier;
}

void Analytics::OnCreated() {
    Object().KeepAcrossLoads();
    // Taken once and not renewed for a retry, so the duration reported on success includes failed
    // attempts and their delays. Both subscriptions are made here, before any registration can
    // answer.
    initializationTimeStamp = Clock::RealTime();
    AnalyticsService::OnInitializationComplete->Add(this, &Analytics::OnRegistered);
    AnalyticsService::OnInitializationFailed->Add(this, &Analytics::OnRegistrationFailed);
}

void Analytics::OnFirstFrame() {
    timeToLoadInSeconds = SecondsSinceStart();
    StartInitialization(0);
    // Doesn't wait for the registration started just above.
    LogSessionStart(SessionStartType::Launch);
}

void Analytics::StartInitialization(float delay) {
    Extensions::StartSafeRoutine(*this, Register(delay), [](const std::exception&) { Log::Exception(kClassName); });
    RaiseAndDrop(*onInitializationStarted, "onInitializationStarted");
}

Routine Analytics::Register(float delay) {
    if (delay > 0) {
        Log::Info(Format("Reattempting initialization after delay of {0}s", delay));
        co_await Seconds{delay};
    }
    AnalyticsService::Initialize(ombrixAppIdentifier);
}

// isReady is set only once the whole response has been processed. An exception on the way is
// logged and ends the method, without isReady and without onInitializationComplete.
void Analytics::OnRegistered(const AnalyticsResponse& response) {
    try {
        timeToInitializeInSeconds = SecondsSinceStart();
        UpdateVariables(response);
        LogPerformanceEvent("AnalyticsServiceInitialization",
                            static_cast<float>(Clock::RealTime() - initializationTimeStamp));
    } catch (const std::exception& error) {
        Log::Error(Format("Failed processing analytic service response: {0}", error.what()));
        return Log::Exception(kClassName);
    }
    // Set before the listeners are called, so that they already find the object ready.
    isReady = true;
    if (!Guard(kClassName, [] { onInitializationComplete->Invoke(); }))
        Log::Error("onInitializationComplete: exception on notification");
}

void Analytics::OnRegistrationFailed(const AnalyticsError& error) {
    // Only errors that may pass are tried again: a 503 is, a 404 isn't. The count goes up after
    // use, so the first failure asks BackOffSeconds for 0 and the second for 1.
    if (error.code == AnalyticsError::kNetwork || (error.code >= 500 && error.code <= 599)) {
        StartInitialization(Internal::BackOffSeconds(initializationFailureCount++));
    } else {
        Log::Error(Format("Initialization Failed with unrecoverable error: {0}", Extensions::ToJson(error)));
    }
    // Raised for both kinds of failure, so it doesn't mean that the attempts are over.
    RaiseAndDrop(*onFailInitializationComplete, "onFailInitializationComplete");
}

std::string Analytics::InstallationId() { return AnalyticsService::storedInstallationId(); }
void Analytics::SetAttribute(const std::string& name, const Json& value) {
    AnalyticsService::SetAttribute(name, value);
}
void Analytics::SetPlayerId(const std::optional<std::string>& playerId) { AnalyticsService::SetPlayerId(playerId); }

// The type of the default picks the overload and thereby the type asked for. Passing 1 for a Float
// variable is a mismatch and gives 1 back; pass 1.0f.
int Analytics::GetVariable(std::string_view name, int defaultValue) {
    return Read(name, VariableType::Int, defaultValue);
}

float Analytics::GetVariable(std::string_view name, float defaultValue) {
    return Read(name, VariableType::Float, defaultValue);
}

bool Analytics::GetVariable(std::string_view name, bool defaultValue) {
    return Read(name, VariableType::Bool, defaultValue);
}

std::string Analytics::GetVariable(std::string_view name, std::string_view defaultValue) {
    return Read(name, VariableType::String, std::string(defaultValue));
}

// Without this overload a string literal would choose the bool one, since a pointer converts to
// bool by a standard conversion, which is preferred to making a string_view.
std::string Analytics::GetVariable(std::string_view name, const char* defaultValue) {
    return GetVariable(name, std::string_view(defaultValue));
}

bool Analytics::GetVariable(std::string_view name, VariableType type, Json& value) {
    value = nullptr;
    // A pinned value hides the stored one entirely: if its type doesn't match, the stored one
    // isn't tried. Whenever false is returned, value is null.
    const TestVariable* variable = pinned->Find(name);
    if (!variable) variable = Variables().Find(name);
    if (!variable) return false;
    if (variable->type != type) {
        Log::Error(Format("Test variable type mismatch for {0}. Requested type '{1}' does not match actual type '{2}'",
                          name, type, variable->type));
        return false;
    }
    return Guard(name, [&] { value = variable->TypedValue(); });
}

bool Analytics::ForceDefaultValues() { return Preferences::GetInt(kForceDefaultsKey) == 1; }
void Analytics::SetForceDefaultValues(bool force) { Preferences::SetInt(kForceDefaultsKey, force); }

void Analytics::Pin(const std::string& name, Json value) {
    using enum VariableType;
    // Worked out first, because the next line moves value away. A pinned 1 is an Int, so reading
    // it as a float fails. Whatever is neither bool nor number counts as String.
    const VariableType type = value.IsBool() ? Bool : value.IsInteger() ? Int : value.IsNumber() ? Float : String;
    (*pinned)[name] = {name, type, std::move(value)};
}

const Analytics::VariableMap& Analytics::Variables() {
    // Missing or unreadable saved data becomes an empty map, so Preferences are read only once. A
    // response that comes first fills the map, and the saved set is then never loaded.
    if (!*_variables) _variables = GetSavedVariables().value_or(VariableMap());
    return **_variables;
}

// Lists the raw stored values, without pinned ones and without conversion.
std::vector<std::string> Analytics::GetVariableList() {
    std::vector<std::string> lines;
    for (const auto& [name, variable] : Variables())
        lines.push_back(Format("{0} | {1} | {2}", name, variable.type, variable.value.ToText()));
    return lines;
}

// Gives nullopt both when nothing is saved and when the saved text can't be parsed.
std::optional<Analytics::VariableMap> Analytics::GetSavedVariables() {
    std::optional<VariableMap> variables;
    if (Preferences::HasKey(kVariablesKey))
        Guard(kVariablesKey,
              [&] { variables = Extensions::FromJson<VariableMap>(Preferences::GetString(kVariablesKey)); });
    return variables;
}

void Analytics::SaveVariables(const std::optional<VariableMap>& variables) {
    // No map removes the saved set, while an empty map is saved as such.
    if (!variables) return Preferences::DeleteKey(kVariablesKey);
    Preferences::SetString(kVariablesKey, Extensions::ToJson(*variables));
}

void Analytics::LogEvent(std::string_view eventName, const EventParameters& parameters) {
    AnalyticsService::LogEvent(eventName, parameters);
}

void Analytics::LogPerformanceEvent(std::string_view eventName, float value, const EventParameters& parameters) {
    AnalyticsService::LogPerformanceEvent(eventName, value, parameters);
}

void Analytics::LogSessionStart(SessionStartType type) {
    LogEvent("SessionStart", {{"SessionType", EnumName(type)}, {"TimeSinceLaunch", SecondsSinceStart()}});
}

void Analytics::LogLaunchEvent() { LogEvent("Launch", {{"TimeSinceLaunch", SecondsSinceStart()}}); }

void Analytics::LogRevenueEvent(RevenueEventType type, std::string_view currency, float value) {
    LogEvent("Revenue", {{"Type", EnumName(type)}, {"Currency", currency}, {"Value", value}});
}

// Goes out under the same event name as LogRevenueEvent, with the type fixed and the purchase
// details added.
void Analytics::LogPurchaseEvent(std::string_view currency, float value, const Json& purchase) {
    LogEvent("Revenue", {{"Type", "Purchase"}, {"Currency", currency}, {"Value", value}, {"PurchaseEvent", purchase}});
}

void Analytics::SetAttributionSource(std::string_view source, float cost) {
    LogEvent("Attribution", {{"Source", source}, {"Cost", cost}});
}

// Pairs up a flat list: {"rank", 1, "score", 20} becomes rank = 1 and score = 20. An odd number of
// entries is logged and gives no parameters at all, rather than a shifted pairing.
EventParameters Analytics::Parameters(const Json::List& args) {
    if (args.size() % 2 != 0) {
        Log::Error("AnalyticsManager Error: Parameters requires an even number of arguments!");
        return {};
    }
    Json::Object parameters;
    for (std::size_t i = 0; i < args.size(); i += 2) {
        // A key has to be a text not used before in the list, so a repeated key is rejected
        // instead of overwriting the earlier value.
        if (!args[i].IsText() || parameters.contains(args[i].ToText())) args[i].Reject("a new key");
        parameters[args[i].ToText()] = args[i + 1];
    }
    return parameters;
}

}  // namespace Ombrix
