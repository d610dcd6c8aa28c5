#pragma once

#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "services/cloud/cloud_session.h"

// What the source files of PlayFabManager share. Nobody else includes this.
namespace play_fab {

using Store = PlayFabDataStore;
template <class Result>
using Reply = PlayFabManager::Reply<Result>;

struct Connection {
    services::CloudSession session;  // always of the account that owns the mirror
    std::optional<services::CloudSession> visit;
    std::string titleId;
    PlayFabManager::State currentState = PlayFabManager::State::Initializing;
    int loginCount = 0;
    bool isNewAccount = false, isLinkedAccount = false;
    bool hasHeardStatistics = false;  // since the last login
};
inline Global<Connection> connection;

void DebugLog(const std::string& message, Log::Place place = Log::Place::current());

// Marks a table of the mirror that is about to be changed.
template <class Table>
Table& Change(Table& table) {
    Store::MarkDirty(table);
    return table;
}

inline bool Has(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

// The first with that item id, or null.
template <class Item>
const Item* FindItem(const std::vector<Item>& items, std::string_view itemId) {
    const auto found = std::ranges::find(items, itemId, &Item::ItemId);
    return found == items.end() ? nullptr : &*found;
}

inline int ValueOf(const OrderedMap<std::string, int>& table, std::string_view name) {
    const int* value = table.Find(name);
    return value ? *value : 0;
}

// Stops at the ends of the range.
inline int Sum(std::int64_t a, std::int64_t b) {
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<std::int64_t>(a + b, Limits::min(), Limits::max()));
}

// A caller's handler may be empty, and what it throws is its own affair.
template <class... Args, class... Given>
void Inform(const std::function<void(Args...)>& handler, Given&&... given) {
    if (handler) Guard("a handler of the back end", [&] { handler(std::forward<Given>(given)...); });
}

// The error, which has been logged, if the JSON was of another form.
std::optional<PlayFabError> TryReading(const Callback& read);

template <class Result>
void ReadAndInform(const Json& json, const Reply<Result>& reply) {
    Result result;
    const std::optional<PlayFabError> error = TryReading([&] { json.ReadInto(result); });
    Inform(reply, error ? nullptr : &result, error ? &*error : nullptr);
}

template <class Result>
Reply<Json> Reading(Reply<Result> reply) {
    return [reply = std::move(reply)](const Json* json, const PlayFabError* error) {
        if (error) return Inform(reply, nullptr, error);
        ReadAndInform(*json, reply);
    };
}

void SendOn(const services::CloudSession& session, const std::string& request, const Json& body, Reply<Json> reply);
// For the mirror's account. If that has changed by the time of the answer, the answer is an error.
void SendJson(const std::string& request, const Json& body, Reply<Json> reply);

template <class Result>
void Send(const std::string& request, const Json& body, Reply<Result> reply) {
    SendJson(request, body, Reading(std::move(reply)));
}

template <class Result>
void SendIfLoggedIn(const std::string& request, const Json& body, Reply<Result> reply) {
    if (PlayFabManager::IsLoggedIn()) return Send(request, body, std::move(reply));
    const PlayFabError error = PlayFabManager::NotLoggedInError();
    Inform(reply, nullptr, &error);
}

// Joins a handler for the result and one for the error.
template <class Result>
Reply<Result> Either(std::function<void(const Result&)> onResult, PlayFabManager::ErrorHandler onError) {
    return [onResult, onError](const Result* result, const PlayFabError* error) {
        result ? Inform(onResult, *result) : Inform(onError, *error);
    };
}

// Is a play-stream event in debug mode.
ExecuteCloudScriptRequest NamedScript(const std::string& action, Json parameters = {});
// The reply gets what the script returned; its failure, too, is an error.
void RunScript(const ExecuteCloudScriptRequest& request, Reply<Json> reply);
void InformOfOutcome(const ExecuteCloudScriptResult* result, const PlayFabError* error, const Reply<Json>& reply);

// What the login and the sync loop ask of the other topics.
void UpdateUserData(const std::optional<UserDataMap>& userData);
void UploadFlagsData();
void LogPendingEvents();
void ForgetPendingEvents();
void SyncCloudRequestQueue();  // the first reward that waits
void DeliverAllRewards();
void ReloadAfterNextPass();  // gems or goods have changed in the cloud, and couldn't be fetched
void StartSyncLoop();
void StopSyncLoop();
bool HasMissedPass();  // the last one brought no answer, so the league and the experience may not have arrived
void SendPushTokenAgain();

}  // namespace play_fab
