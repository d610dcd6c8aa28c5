#include "backend/back_end_stage.h"

#include "backend/authorization_manager.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "services/cloud/cloud_session.h"

namespace {

constexpr std::string_view kWire = "https://cloud.test/";

}  // namespace

BackEndStage::BackEndStage() {
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"),
                 R"({"backEnd": {"address": "https://cloud.test"}})");
    Kill();
}

void BackEndStage::Kill() {
    RestartWithoutQuit();
    _underWay = 0;
    Http::SetTransport([this](const HttpRequest& request, const HttpReply& reply) { Carry(request, reply); });
}

void BackEndStage::Carry(const HttpRequest& request, const HttpReply& reply) {
    const Json body = Json::Parse(request.body);
    const bool isScript = body.Contains("FunctionName");
    const std::string path = request.url.substr(kWire.size()), name = body["FunctionName"].Or(path);
    _sent.emplace_back(name, isScript ? body["FunctionParameter"] : body);
    if (lostRequests.erase(name) > 0) return reply({.error = "Connection refused"});

    HttpRequest onward = request;
    onward.url = "local://cloud/" + path;
    ++_underWay;
    Http::Send(onward, [=, this](HttpResponse response) {
        --_underWay;
        if (lostAnswers.contains(name)) response = {.error = "Connection reset"};
        if (const auto forged = forgedAnswers.find(name); forged != forgedAnswers.end()) {
            const Json data = isScript ? Json(Json::Object{{"FunctionResult", forged->second}}) : forged->second;
            response = {.status = 200, .body = Json(Json::Object{{"data", data}}).Dump()};
        }
        reply(response);
    });
}

void BackEndStage::Settle() {
    for (int quietFrames = 0, frames = 0; quietFrames < 5; ++frames) {
        ASSERT_LT(frames, 10'000) << "the line never gets quiet";
        Frames();
        quietFrames = _underWay == 0 ? quietFrames + 1 : 0;
    }
}

void BackEndStage::LogIn() {
    const auto login = Manager::Signin();
    Settle();
    EXPECT_TRUE(login->complete && !login->error);
}

void BackEndStage::SyncNow() {
    Manager::Sync();
    Settle();
}

Json::List BackEndStage::Sent(const std::string& name) const {
    Json::List bodies;
    for (const auto& [sentName, body] : _sent)
        if (sentName == name) bodies.push_back(body);
    return bodies;
}

Json BackEndStage::InCloud(std::string customId) {
    if (customId.empty()) customId = AuthorizationManager::CustomID();
    const Json::Object all{{"GetUserData", true},
                           {"GetUserInventory", true},
                           {"GetUserVirtualCurrency", true},
                           {"GetPlayerStatistics", true}};
    const Json body = Json::Object{
        {"TitleId", services::CloudSession::TitleId(false)}, {"CustomId", customId}, {"InfoRequestParameters", all}};
    const auto call =
        Http::Send({.method = HttpMethod::Post, .url = "local://cloud/LoginWithCustomID", .body = body.Dump()});
    EXPECT_TRUE(WaitUntil([&] { return call->isDone; }));
    return Json::Parse(call->response.body)["data"]["InfoResultPayload"];
}

int BackEndStage::StatisticIn(const Json& account, std::string_view name) {
    for (const Json& statistic : account["PlayerStatistics"].Items())
        if (statistic["StatisticName"] == name) return statistic["Value"].As<int>();
    return 0;
}
