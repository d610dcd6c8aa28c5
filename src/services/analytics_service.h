#pragma once

#include "engine/system/json.h"

namespace services {

// Hands out the remote variables and takes events. The local one, the host "analytics", serves the "variables" of its
// settings.
class AnalyticsService {
public:
    // Answers once, in a later frame: with the values by name, or with none after a failure.
    static void FetchVariables(std::function<void(std::optional<engine::Json::Object>)> onAnswer);
    // An event that doesn't get through is dropped.
    static void LogEvent(std::string_view name, engine::Json::Object parameters);

    // What the local one has taken in this run, each with its "name" and "parameters".
    static const engine::Json::List& LocalEvents();
};

}  // namespace services
