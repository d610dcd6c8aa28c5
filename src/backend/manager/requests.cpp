#include "backend/manager/requests.h"

#include "analytics/analytics_manager.h"
#include "backend/account_records.h"
#include "foundation/core/app_controller.h"

using namespace play_fab;

void play_fab::DebugLog(const std::string& message, Log::Place place) {
    Log::Info("PlayFabManager: " + message, place);
}

std::optional<PlayFabError> play_fab::TryReading(const Callback& read) {
    try {
        read();
        return std::nullopt;
    } catch (const JsonError& error) {
        PlayFabError failure{PlayFabErrorCode::JsonParseError, Format("Unreadable answer: {0}", error.what())};
        Log::Error(failure.ErrorMessage);
        return failure;
    }
}

void play_fab::SendOn(const services::CloudSession& session, const std::string& request, const Json& body,
                      Reply<Json> reply) {
    session.Send(request, body, [reply = std::move(reply)](const services::CloudAnswer& answer) {
        Inform(reply, answer.error ? nullptr : &answer.data, answer.error ? &*answer.error : nullptr);
    });
}

void play_fab::SendJson(const std::string& request, const Json& body, Reply<Json> reply) {
    SendOn(connection->session, request, body,
           [reply = std::move(reply), owner = Store::Owner()](const Json* data, const PlayFabError* error) {
               if (error || owner == Store::Owner()) return Inform(reply, data, error);
               const PlayFabError changed{PlayFabErrorCode::NotAuthenticated, "The account has changed"};
               Inform(reply, nullptr, &changed);
           });
}

ExecuteCloudScriptRequest play_fab::NamedScript(const std::string& action, Json parameters) {
    return {action, std::move(parameters), AppController::IsDebug()};
}

void play_fab::RunScript(const ExecuteCloudScriptRequest& request, Reply<Json> reply) {
    PlayFabManager::ExecuteCloudScript(request,
                                       [reply](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
                                           InformOfOutcome(result, error, reply);
                                       });
}

void play_fab::InformOfOutcome(const ExecuteCloudScriptResult* result, const PlayFabError* error,
                               const Reply<Json>& reply) {
    if (error) return Inform(reply, nullptr, error);
    if (!result->Error) return Inform(reply, &result->FunctionResult, nullptr);
    const PlayFabError failure{PlayFabErrorCode::Unknown, result->Error->Message};
    Inform(reply, nullptr, &failure);
}

PlayFabError PlayFabManager::NotLoggedInError() {
    return {PlayFabErrorCode::NotAuthenticated, "Not logged in to playfab"};
}

void PlayFabManager::ExecuteCloudScript(const std::string& action, Json parameters, ScriptHandler handler) {
    ExecuteCloudScript(NamedScript(action, std::move(parameters)), std::move(handler));
}

void PlayFabManager::ExecuteCloudScript(const ExecuteCloudScriptRequest& request, ScriptHandler handler) {
    ExecuteCloudScript(
        request, [handler = std::move(handler)](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
            if (result) return Inform(handler, *result);
            const ScriptExecutionError failure{ScriptExecutionError::kRequestFailed, error->ErrorMessage};
            Inform(handler, ExecuteCloudScriptResult{.Error = failure});
        });
}

void PlayFabManager::ExecuteCloudScript(const ExecuteCloudScriptRequest& request, ScriptReply handler) {
    if (IsLoggedIn()) return Send("ExecuteCloudScript", Json::From(request, {.omitNulls = true}), std::move(handler));
    const ExecuteCloudScriptResult result{
        .Error = ScriptExecutionError{ScriptExecutionError::kNotLoggedIn, NotLoggedInError().ErrorMessage}};
    Inform(handler, &result, nullptr);
}

Json::Object PlayFabManager::Parameters(const Json::List& args) {
    if (args.size() % 2 != 0) {
        Log::Error(Format("AnalyticsManager Error: Parameters requires an even number of arguments: {0}", args.size()));
        return {};
    }
    return *AnalyticsManager::Parameters(args);
}

StringMap PlayFabManager::StringParameters(const std::vector<std::string>& args) {
    if (args.size() % 2 == 0) return Json(Parameters({args.begin(), args.end()})).As<StringMap>();
    Log::Error("Error: StringParameters requires an even number of arguments!");
    return {};
}

void PlayFabManager::GetUserCombinedInfo(const GetPlayerCombinedInfoRequestParams& request,
                                         Reply<GetPlayerCombinedInfoResult> handler) {
    SendIfLoggedIn("GetPlayerCombinedInfo", Json::Object{{"InfoRequestParameters", Json::From(request)}},
                   std::move(handler));
}

void PlayFabManager::GetUserCombinedInfo(Reply<GetPlayerCombinedInfoResult> handler) {
    GetUserCombinedInfo({}, std::move(handler));
}

void PlayFabManager::GetUserStatistics(Reply<GetPlayerStatisticsResult> handler) {
    SendIfLoggedIn("GetPlayerStatistics", {}, std::move(handler));
}

void PlayFabManager::UpdateUserStatistics(const std::vector<StatisticUpdate>& stats, Reply<EmptyResult> handler) {
    SendIfLoggedIn("UpdatePlayerStatistics", Json::Object{{"Statistics", Json::From(stats)}}, std::move(handler));
}
