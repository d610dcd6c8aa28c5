#include "services/analytics/provider_clients.h"

#include "engine/system/preferences.h"
#include "services/analytics/local_stream.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

constexpr const char *kAppEvents = "appEvents", *kFirebase = "firebase", *kAppsFlyer = "appsFlyer",
                     *kDeltaDNA = "deltaDNA";
constexpr const char *kEvents = "/events", *kConversion = "/conversion", *kEngage = "/engage";

using Answer = std::function<void(const Json&)>;  // null after a failure

std::shared_ptr<HttpCall> Post(const char* service, const char* path, const Json& body, Answer onAnswer = {}) {
    const HttpRequest request{
        .method = HttpMethod::Post, .url = SettingsOf(service)["address"].Or("") + path, .body = body.Dump()};
    if (!onAnswer) return Http::Send(request);
    return Http::Send(request, [onAnswer = std::move(onAnswer)](const HttpResponse& response) {
        onAnswer(response.error.empty() ? Json::TryParse(response.body).value_or(nullptr) : Json());
    });
}

Json Record(std::string_view name, Json parameters) {
    return Json::Object{{"time", IsoText(Clock::UtcNow())}, {"name", name}, {"parameters", std::move(parameters)}};
}

Global<bool> advertiserTracking;

struct AppsFlyerState {
    std::string developerKey, appId, customerUserId;
    std::function<void(const AppsFlyerClient::Values&)> onConversionData;
    bool isStarted = false, isDebug = false;
    Json::List waiting;
};
Global<AppsFlyerState> appsFlyer;

std::shared_ptr<HttpCall> PostToAppsFlyer(const char* path, Json::Object body, Answer onAnswer = {}) {
    body["developerKey"] = appsFlyer->developerKey;
    body["appId"] = appsFlyer->appId;
    return Post(kAppsFlyer, path, body, std::move(onAnswer));
}

void SendWaitingToAppsFlyer() {
    if (!appsFlyer->isStarted || appsFlyer->waiting.empty()) return;
    for (Json& record : appsFlyer->waiting) {
        record.Set("customerUserId", appsFlyer->customerUserId);
        if (appsFlyer->isDebug) Log::Info("AppsFlyer sends " + record["name"].ToText());
    }
    PostToAppsFlyer(kEvents, {{"events", std::exchange(appsFlyer->waiting, {})}});
}

struct DeltaDNAState {
    DeltaDNAClient::Configuration configuration;
    std::string userId;
    Json::List waiting;
    std::shared_ptr<HttpCall> upload;
};
Global<std::optional<DeltaDNAState>> deltaDNA;

DeltaDNAState& StartedDeltaDNA() {
    if (!*deltaDNA) throw std::logic_error("the DeltaDNA client hasn't been started");
    return **deltaDNA;
}

void QueueForDeltaDNA(std::string_view name, Json::Object parameters) {
    DeltaDNAState& state = StartedDeltaDNA();
    if (state.configuration.loggingLevel == DeltaDNAClient::LoggingLevel::Info)
        Log::Info(Format("DeltaDNA records {0}", name));
    Json record = Record(name, std::move(parameters));
    record.Set("userId", state.userId);
    record.Set("environment", SettingsOf(kDeltaDNA)["environmentKeys"][state.configuration.environmentKey]);
    state.waiting.push_back(std::move(record));
}

void RunTriggeredActions(const Json& answer) {
    const DeltaDNAClient::Configuration& configuration = StartedDeltaDNA().configuration;
    bool imageShown = false;
    for (const Json& action : answer["actions"].Items()) {
        if (!action.Contains("image")) {
            configuration.defaultGameParameterHandler(action["parameters"]);
        } else if (!std::exchange(imageShown, true) || configuration.multipleActionsForImageMessages) {
            configuration.defaultImageMessageHandler({.engagement = action});
        }
        if (!configuration.multipleActionsForEventTrigger) return;
    }
}

Global<bool> firebaseCollects;

// The local hosts.

HttpResponse Ok(const Json& answer = Json::Object()) { return {.status = 200, .body = answer.Dump()}; }

HttpResponse Keep(const char* stream, const HttpRequest& request) {
    if (!request.url.ends_with(kEvents)) return Ok();
    Json events = Json::Parse(request.body)["events"];
    for (Json& event : events.Items())
        for (const char* secret : {"transactionReceipt", "transactionReceiptSignature"})
            if (event["parameters"].Contains(secret)) event.Members()["parameters"].Set(secret, "***");
    return LocalStream::Append(stream, events.Items()) ? Ok() : HttpResponse{.status = 507};
}

const LocalHost localAppEvents(kAppEvents, [](const HttpRequest& request) { return Keep(kAppEvents, request); });
const LocalHost localFirebase(kFirebase, [](const HttpRequest& request) { return Keep(kFirebase, request); });

const LocalHost localAppsFlyer(kAppsFlyer, [](const HttpRequest& request) {
    return request.url.ends_with(kConversion) ? Ok(Json::Object{{"af_status", "Organic"}}) : Keep(kAppsFlyer, request);
});

const LocalHost localDeltaDNA(kDeltaDNA, [](const HttpRequest& request) {
    if (!request.url.ends_with(kEngage)) return Keep(kDeltaDNA, request);
    Json::Object parameters;
    if (Json::Parse(request.body)["decisionPoint"] == "isInitialized") parameters["initializationFinished"] = true;
    return Ok(Json::Object{{"parameters", std::move(parameters)}});
});

}  // namespace

void AppEventsClient::SetAdvertiserTrackingEnabled(bool enabled) { advertiserTracking = enabled; }
void AppEventsClient::ActivateApp() { LogAppEvent("appActivated", std::nullopt, std::nullopt); }

void AppEventsClient::LogAppEvent(std::string_view name, std::optional<float> value,
                                  const std::optional<Json::Object>& parameters) {
    Json record = Record(name, Json::From(parameters));
    if (value) record.Set("value", *value);
    record.Set("advertiserTracking", *advertiserTracking);
    Post(kAppEvents, kEvents, Json::Object{{"events", Json::List{std::move(record)}}});
}

void FirebaseClient::CheckAndFixDependencies(std::function<void(int)> onAnswer) {
    Http::Send({.url = SettingsOf(kFirebase)["address"].Or("") + "/dependencies"},
               [onAnswer = std::move(onAnswer)](const HttpResponse& response) {
                   onAnswer(response.IsHttpError() ? response.status : kAvailable);
               });
}

void FirebaseClient::SetAnalyticsCollectionEnabled(bool enabled) { firebaseCollects = enabled; }

void FirebaseClient::LogEvent(std::string_view name, const std::vector<Parameter>& parameters) {
    if (!*firebaseCollects) return;
    Json::Object values;
    for (const Parameter& parameter : parameters)
        values[parameter.name] = std::visit([](const auto& value) { return Json(value); }, parameter.value);
    Post(kFirebase, kEvents, Json::Object{{"events", Json::List{Record(name, std::move(values))}}});
}

void AppsFlyerClient::Init(std::string developerKey, std::string appId,
                           std::function<void(const Values&)> onConversionData) {
    appsFlyer->developerKey = std::move(developerKey);
    appsFlyer->appId = std::move(appId);
    appsFlyer->onConversionData = std::move(onConversionData);
}

void AppsFlyerClient::SetCustomerUserId(std::string id) { appsFlyer->customerUserId = std::move(id); }
void AppsFlyerClient::SetIsDebug(bool isDebug) { appsFlyer->isDebug = isDebug; }

void AppsFlyerClient::Start() {
    appsFlyer->isStarted = true;
    SendWaitingToAppsFlyer();
}

void AppsFlyerClient::GetConversionData() {
    PostToAppsFlyer(kConversion, {{"appsFlyerId", AppsFlyerId()}}, [](const Json& data) {
        if (data.IsObject()) appsFlyer->onConversionData(data.As<Values>());
    });
}

void AppsFlyerClient::SendEvent(std::string_view name, const std::optional<Values>& values) {
    appsFlyer->waiting.push_back(Record(name, Json::From(values)));
    SendWaitingToAppsFlyer();
}

std::string AppsFlyerClient::AppsFlyerId() {
    constexpr std::string_view kKey = "appsFlyer.id";
    if (!Preferences::HasKey(kKey))
        Preferences::SetString(
            kKey, Format("{0}-{1}", Clock::UtcNow().time_since_epoch().count(), Random::Cosmetic().Bits() >> 1));
    return Preferences::GetString(kKey);
}

void DeltaDNAClient::ImageMessage::Show() const {
    if (*imageMessagePresenter) return (*imageMessagePresenter)(*this);
    if (OnDismiss) OnDismiss();
}

void DeltaDNAClient::StartSDK(Configuration configuration, std::string userId) {
    deltaDNA = DeltaDNAState{std::move(configuration), std::move(userId)};
    QueueForDeltaDNA("gameStarted", {});
}

void DeltaDNAClient::Upload() {
    DeltaDNAState& state = StartedDeltaDNA();
    if (state.waiting.empty()) return;
    state.upload =
        Post(kDeltaDNA, kEvents, Json::Object{{"events", std::exchange(state.waiting, {})}}, RunTriggeredActions);
}

bool DeltaDNAClient::IsUploading() { return StartedDeltaDNA().upload && !StartedDeltaDNA().upload->isDone; }

void DeltaDNAClient::RequestSessionConfiguration() {
    RequestGameParameters("config", [](const Json&) {});
}

void DeltaDNAClient::RequestGameParameters(std::string_view decisionPoint, ParameterHandler handler) {
    Post(kDeltaDNA, kEngage, Json::Object{{"userId", StartedDeltaDNA().userId}, {"decisionPoint", decisionPoint}},
         [handler = std::move(handler)](const Json& answer) { handler(answer["parameters"]); });
}

void DeltaDNAClient::RecordEvent(std::string_view name, Json::Object parameters) {
    QueueForDeltaDNA(name, std::move(parameters));
    Upload();
}

std::int64_t DeltaDNAClient::ConvertCurrency(std::string_view isoCode, std::int64_t micros) {
    const auto among = [&](std::string_view codes) { return std::ranges::count(Split(codes, ' '), isoCode) > 0; };
    if (among("BIF CLP DJF GNF ISK JPY KMF KRW PYG RWF UGX VND VUV XAF XOF XPF")) return micros / 1'000'000;
    return micros / (among("BHD IQD JOD KWD LYD OMR TND") ? 1'000 : 10'000);
}

}  // namespace services
