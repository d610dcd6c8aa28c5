#include "services/push_service.h"

#include "engine/core.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

Global<std::string> application;
Global<PushService::Tags> localTags;

const LocalHost localPush("push", [](const HttpRequest& request) {
    for (const auto& [name, value] : Json::Parse(request.body).As<PushService::Tags>()) (*localTags)[name] = value;
    return HttpResponse{.status = 200};
});

}  // namespace

void PushService::Initialize(std::string applicationId) { application = std::move(applicationId); }

void PushService::AddTags(const Tags& tags) {
    const std::string address = SettingsOf("push")["address"].Or("") + "/tags?app=" + Http::Escape(*application);
    Http::Send({.method = HttpMethod::Post, .url = address, .body = Json::From(tags).Dump()});
}

const PushService::Tags& PushService::LocalTags() { return *localTags; }

}  // namespace services
