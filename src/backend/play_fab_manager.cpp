/*
 * Provides built-in title data, a count of sessions kept in the preferences, and analytics events
 * that wait in a list.
 */
#include "backend/play_fab_manager.h"

#include "backend/title_data.h"
#include "engine/system/preferences.h"

namespace {

constexpr std::string_view kSessionCount = "queuedSessionCount";

Global<std::optional<TitleData>> titleData;

}  // namespace

TitleData& PlayFabManager::TitleData() {
    // Built on first use and then kept, so callers share one object. The :: is needed because the
    // method hides the type.
    if (!*titleData) titleData->emplace(::TitleData::BuiltInText());
    return **titleData;
}

void PlayFabManager::RecordSession(UtcTime) {
    Preferences::SetInt(kSessionCount, Preferences::GetInt(kSessionCount) + 1);
}

std::int64_t PlayFabManager::sessionCount() { return Preferences::GetInt(kSessionCount); }

// Takes keys and values in turn: "level", 3, "won", true becomes {"level": 3, "won": true}. An odd
// number of arguments is logged and gives an empty object, while a repeated key throws.
Json::Object PlayFabManager::Parameters(const Json::List& args) {
    if (args.size() % 2 != 0) {
        Log::Error(Format("AnalyticsManager Error: Parameters requires an even number of arguments: {0}", args.size()));
        return {};
    }
    Json::Object parameters;
    for (std::size_t i = 0; i < args.size(); i += 2) {
        const auto key = args[i].As<std::string>();
        if (parameters.contains(key)) throw std::invalid_argument(Format("the key \"{0}\" is given twice", key));
        parameters[key] = args[i + 1];
    }
    return parameters;
}

void PlayFabManager::LogEvent(const std::string& eventName, Json::Object args) {
    Log::Info(Format("Attempted to send event '{0}' when not logged in, saving pending event", eventName));
    _pendingEvents->push_back({eventName, std::move(args)});
}
