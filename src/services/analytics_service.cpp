#include "services/analytics_service.h"

#include "engine/core.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

Global<Json::List> localEvents;

const LocalHost localAnalytics("analytics", [](const HttpRequest& request) {
    if (request.url.ends_with("/variables"))
        return HttpResponse{.status = 200, .body = SettingsOf("analytics")["variables"].Dump()};
    localEvents->push_back(Json::Parse(request.body));
    return HttpResponse{.status = 200};
});

std::string Address(const char* path) { return SettingsOf("analytics")["address"].Or("") + path; }

}  // namespace

void AnalyticsService::FetchVariables(std::function<void(std::optional<Json::Object>)> onAnswer) {
    Http::Send({.url = Address("/variables")}, [onAnswer = std::move(onAnswer)](const HttpResponse& response) {
        const auto answer = response.status == 200 ? Json::TryParse(response.body) : std::nullopt;
        onAnswer(answer && answer->IsObject() ? std::optional(answer->Members()) : std::nullopt);
    });
}

void AnalyticsService::LogEvent(std::string_view name, Json::Object parameters) {
    const Json event = Json::Object{{"name", name}, {"parameters", std::move(parameters)}};
    Http::Send({.method = HttpMethod::Post, .url = Address("/events"), .body = event.Dump()});
}

const Json::List& AnalyticsService::LocalEvents() { return *localEvents; }

}  // namespace services
