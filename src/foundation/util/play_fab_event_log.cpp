/*
 * Builds the parameters of two telemetry events and passes them to PlayFabManager.
 */
#include "foundation/util/play_fab_event_log.h"

#include "backend/play_fab_manager.h"
#include "foundation/util/date_utils.h"

void PlayFabEventLog::AddTournamentRequestErrorLog(const std::string& errorName, const Json::List& args) {
    Json::Object parameters = PlayFabManager::Parameters(args);
    // Without this check the assignment below would silently replace the caller's value.
    if (parameters.contains("Error")) throw std::invalid_argument("the key \"Error\" is given twice");
    parameters["Error"] = errorName;
    PlayFabManager::LogEvent("client_tournament_error", std::move(parameters));
}

void PlayFabEventLog::AddOfflineLog(UtcTime startedBeOnline, UtcTime startedBeOffline) {
    // The offline time comes first here, but second in the parameter list.
    PlayFabManager::LogEvent("client_was_offline",
                             {{"Offline", FormatDate(startedBeOffline)}, {"Online", FormatDate(startedBeOnline)}});
}
