#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/system/json.h"
#include "services/cloud/cloud_error.h"

namespace services {

struct CloudAnswer {
    engine::Json data;  // an object, or null after an error
    std::optional<CloudError> error;
};

// A line to the cloud back end, for one account at a time: the one of its last successful "LoginWith..." request.
// A copy is the same line; a new session is another, so one account can be looked at while another is played.
//     session.Send("ConsumeItem", Json::Object{{"ItemInstanceId", id}, {"ConsumeCount", 1}}, OnConsumed);
// A script that fails is no error of the request: "ExecuteCloudScript" then answers with an "Error" in its data.
class CloudSession {
public:
    using Handler = std::function<void(const CloudAnswer&)>;
    static constexpr const char* kHost = "cloud";  // for LocalNetwork::SetCondition
    static constexpr float kTimeoutSeconds = 15;

    CloudSession();

    // What logins send as "TitleId". Both reach the same accounts.
    static std::string TitleId(bool debug);

    // Answers exactly once, at the start of a later frame, also when the session is gone by then. The local cloud does
    // the work only then, right before the handler: a request that failed on the way, or was never answered, did
    // nothing. A request is for the account that the session had when it was sent.
    void Send(const std::string& request, const engine::Json& body, Handler onAnswer = {}) const;

    bool IsLoggedIn() const;
    const std::string& PlayerId() const;  // empty without a login

private:
    struct Login {
        std::string ticket, playerId;
    };
    std::shared_ptr<Login> _login;
};

}  // namespace services
