#include <map>

#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/secrets.h"
#include "services/cloud/tables.h"
#include "services/local_network.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;

constexpr std::size_t kLargestRequest = 1 << 20;

struct Registry {
    std::map<std::string, Function> requests, scripts;
    std::map<std::string, Json (*)(const Json&)> logins;
};

Registry& Registered() {
    static Registry registry;
    return registry;
}

// A ticket lasts as long as the program, and is written nowhere.
Global<std::map<std::string, std::string>> accountOfTicket;

Json Committed(const std::function<Json()>& work) {
    Json answer;
    InTransaction([&] { answer = work(); });
    return answer;
}

Player HolderOfTicket(const HttpRequest& http) {
    const std::string* ticket = http.headers.Find("Authorization");
    if (!ticket || !accountOfTicket->contains(*ticket))
        throw Refusal(NotAuthenticated, "This request needs the ticket of a login");
    return Player(accountOfTicket->at(*ticket));
}

Json RunScript(Player& player, const Json& request) {
    const std::string name = Text(request, "FunctionName");
    Json answer = Json::Object{{"FunctionName", name}, {"Logs", Json::List()}};
    try {
        const auto script = Registered().scripts.find(name);
        if (script == Registered().scripts.end()) throw Refusal(UnknownRequest, "There is no function " + name);
        answer.Set("FunctionResult", Committed([&] { return script->second(player, request["FunctionParameter"]); }));
    } catch (const Refusal& refusal) {
        answer.Set("Error",
                   Json::Object{{"Error", EnumName(refusal.code)}, {"Message", refusal.what()}, {"StackTrace", ""}});
    }
    return answer;
}

Json Serve(const HttpRequest& http) {
    if (http.body.size() > kLargestRequest) throw Refusal(LimitExceeded, "The request is too large");
    const Json request = Json::TryParse(http.body).value_or(Json());
    if (!request.IsObject()) RefuseValue("the request", "an object");
    const std::string name = http.url.substr(http.url.rfind('/') + 1);

    if (const auto login = Registered().logins.find(name); login != Registered().logins.end()) {
        Json answer = Committed([&] { return login->second(request); });
        const std::string ticket = RandomHex(32);
        (*accountOfTicket)[ticket] = answer["PlayFabId"].ToText();
        answer.Set("SessionTicket", ticket);
        return answer;
    }
    Player player = HolderOfTicket(http);
    if (name == "ExecuteCloudScript") return RunScript(player, request);
    const auto function = Registered().requests.find(name);
    if (function == Registered().requests.end()) throw Refusal(UnknownRequest, "There is no request " + name);
    Json answer = Committed([&] { return function->second(player, request); });
    return answer.IsNull() ? Json(Json::Object()) : std::move(answer);
}

HttpResponse Answer(const HttpRequest& http) {
    try {
        Json body;
        body.Set("data", Serve(http));
        return {.status = 200, .body = body.Dump()};
    } catch (const Refusal& refusal) {
        const Json body = Json::Object{{"error", EnumName(refusal.code)},
                                       {"errorCode", static_cast<int>(refusal.code)},
                                       {"errorMessage", refusal.what()}};
        return {.status = refusal.code == NotAuthenticated ? 401 : 400, .body = body.Dump()};
    } catch (const std::exception& failure) {
        Log::Error(Format("{0} failed: {1}", http.url, failure.what()));
        return {.status = 500};
    }
}

const LocalHost host("cloud", Answer);

}  // namespace

Request::Request(const std::string& name, Function function) { Registered().requests[name] = function; }
Script::Script(const std::string& name, Function function) { Registered().scripts[name] = function; }
Login::Login(const std::string& name, Json (*function)(const Json&)) { Registered().logins[name] = function; }

}  // namespace services::cloud
