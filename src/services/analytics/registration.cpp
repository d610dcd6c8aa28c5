#include "services/analytics/registration.h"

#include "engine/core.h"
#include "engine/system/assets.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

constexpr const char* kPath = "/dev/prod";

// A shipped variable keeps its type: a fraction may well be set to a whole number.
std::string TypeOf(const std::string& name, const Json& value, const Json& shipped) {
    for (const Json& variable : shipped.Items())
        if (variable["name"] == name) return variable["type"].ToText();
    if (value.IsBool()) return "Bool";
    if (value.IsInteger()) return "Int";
    return value.IsNumber() ? "Float" : "String";
}

HttpResponse Register(const HttpRequest& request) {
    if (!request.url.ends_with(kPath)) return {.status = 404};
    const Json installationId = Json::TryParse(request.body).value_or(nullptr)["installationId"];
    if (!installationId.IsText()) return {.status = 400};

    // Of two with one name, the later counts.
    const Json shipped = Assets::Load<Json>("variables")["variables"];
    Json variables = shipped;
    for (const auto& [name, value] : SettingsOf("analytics")["variables"].Members())
        variables.Add(Json::Object{{"name", name}, {"type", TypeOf(name, value, shipped)}, {"value", value}});
    const Json answer = Json::Object{{"userId", installationId}, {"variables", std::move(variables)}};
    return {.status = 200, .body = answer.Dump()};
}

const LocalHost localAnalytics("analytics", Register);

}  // namespace

std::string Registration::Address() { return SettingsOf("analytics")["address"].Or("") + kPath; }
std::string Registration::ApplicationId() { return SettingsOf("analytics")["applicationId"].Or(""); }

}  // namespace services
