#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// Telemetry events for the back end.
namespace PlayFabEventLog {

// `args` alternates keys and values; a key "Error" among them throws.
void AddTournamentRequestErrorLog(const std::string& errorName, const Json::List& args = {});
void AddOfflineLog(UtcTime startedBeOnline, UtcTime startedBeOffline);

}  // namespace PlayFabEventLog
