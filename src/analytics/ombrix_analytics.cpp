#include "analytics/ombrix_analytics.h"

#include "engine/system/preferences.h"
#include "services/analytics_service.h"

namespace Ombrix {
namespace {

constexpr std::string_view kStoredVariables = "ombrix.internal.analytics.storedVariables";

struct Cache {
    Json variables = Json::TryParse(Preferences::GetString(kStoredVariables)).value_or(nullptr);
};
Global<Cache> cache;

const char* TypeOf(const Json& value) {
    if (value.IsBool()) return "Bool";
    if (value.IsInteger()) return "Int";
    return value.IsNumber() ? "Float" : "String";
}

}  // namespace

void Analytics::Initialize() {
    services::AnalyticsService::FetchVariables([](const std::optional<Json::Object>& values) {
        if (!values || values->empty()) return;
        cache->variables = nullptr;
        for (const auto& [name, value] : *values)
            cache->variables.Set(name, Json::Object{{"name", name}, {"type", TypeOf(value)}, {"value", value}});
        Preferences::SetString(kStoredVariables, cache->variables.Dump());
        onVariablesUpdated->Invoke();
    });
}

const Json& Analytics::GetVariable(std::string_view name) { return cache->variables[name]["value"]; }

}  // namespace Ombrix
