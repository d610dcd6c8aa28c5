#include "services/analytics/registration.h"

#include "engine/core.h"
#include "engine/system/assets.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

constexpr const char* kPath = "/dev/prod";

const char* TypeOf(const Json& value) {
    if (value.IsBool()) return "Bool";
    if (value.IsInteger()) return "Int";
    return value.IsNumber() ? "Float" : "String";
}

HttpResponse Register(const HttpRequest& request) {
    if (!request.url.ends_with(kPath)) return {.status = 404};
    const Json installationId = Json::TryParse(request.body).value_or(nullptr)["installationId"];
    if (!installationId.IsText()) return {.status = 400};

    // Of two with one name, the later counts.
    Json variables = Assets::Load<Json>("variables")["variables"];
    for (const auto& [name, value] : SettingsOf("analytics")["variables"].Members())
        variables.Add(Json::Object{{"name", name}, {"type", TypeOf(value)}, {"value", value}});
    const Json answer = Json::Object{{"userId", installationId}, {"variables", std::move(variables)}};
    return {.status = 200, .body = answer.Dump()};
}

const LocalHost localAnalytics("analytics", Register);

}  // namespace

std::string Registration::Address() { return SettingsOf("analytics")["address"].Or("") + kPath; }
std::string Registration::ApplicationId() { return SettingsOf("analytics")["applicationId"].Or(""); }

}  // namespace services
