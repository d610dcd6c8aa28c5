#include "services/cloud/cloud_session.h"

#include "engine/core.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

CloudAnswer Failure(CloudErrorCode code, std::string message) { return {{}, CloudError{code, std::move(message)}}; }

CloudAnswer ReadAnswer(const HttpResponse& response) {
    if (response.IsNetworkError()) return Failure(CloudErrorCode::ConnectionError, response.error);
    const Json body = Json::TryParse(response.body).value_or(Json());
    if (body["errorCode"].IsInteger())
        return Failure(body["errorCode"].As<CloudErrorCode>(), body["errorMessage"].ToText());
    if (response.IsHttpError()) return Failure(CloudErrorCode::ServiceUnavailable, Format("HTTP {0}", response.status));
    if (!body["data"].IsObject()) return Failure(CloudErrorCode::JsonParseError, "The answer could not be read");
    return {body["data"]};
}

}  // namespace

CloudSession::CloudSession() : _login(std::make_shared<Login>()) {}

std::string CloudSession::TitleId(bool debug) {
    return SettingsOf("backEnd")[debug ? "debugTitleId" : "titleId"].Or("");
}

void CloudSession::Send(const std::string& request, const Json& body, Handler onAnswer) const {
    HttpRequest http{.method = HttpMethod::Post,
                     .url = SettingsOf("backEnd")["address"].Or("") + "/" + Http::Escape(request),
                     .body = body.IsNull() ? "{}" : body.Dump(),
                     .timeoutSeconds = kTimeoutSeconds};
    http.headers["Content-Type"] = "application/json";
    if (IsLoggedIn()) http.headers["Authorization"] = _login->ticket;
    LocalNetwork::SendForLateWork(http, [login = _login, onAnswer = std::move(onAnswer)](const HttpResponse& response) {
        const CloudAnswer answer = ReadAnswer(response);
        if (const Json& ticket = answer.data["SessionTicket"]; ticket.IsText())
            *login = {ticket.ToText(), answer.data["PlayFabId"].ToText()};
        if (onAnswer) onAnswer(answer);
    });
}

bool CloudSession::IsLoggedIn() const { return !_login->ticket.empty(); }
const std::string& CloudSession::PlayerId() const { return _login->playerId; }

}  // namespace services
