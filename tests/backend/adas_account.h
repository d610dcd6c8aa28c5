#pragma once

#include "services/cloud/cloud_session.h"
#include "services/cloud/social_token.h"
#include "support/engine_test.h"

// An account of Ada's with 777 gems, at level 9. It takes her from any other. Returns its id.
inline std::string MakeAdasAccount(Program& running, const std::string& customId) {
    const services::CloudSession session;
    const auto send = [&](const std::string& request, Json::Object body) {
        bool answered = false;
        session.Send(request, body, [&](const services::CloudAnswer& answer) {
            EXPECT_FALSE(answer.error) << request;
            answered = true;
        });
        while (!answered) running.Step(1.0 / 60);
    };
    send("LoginWithCustomID",
         {{"TitleId", services::CloudSession::TitleId(false)}, {"CustomId", customId}, {"CreateAccount", true}});
    send("LinkFacebookAccount", {{"AccessToken", services::FacebookTokenOf("ada")}, {"ForceLink", true}});
    send("LinkApple", {{"IdentityToken", services::AppleTokenOf("ada")}, {"ForceLink", true}});
    send("AddUserVirtualCurrency", {{"VirtualCurrency", "GM"}, {"Amount", 757}});
    send("UpdateUserTitleDisplayName", {{"DisplayName", "Elder"}});
    send("UpdatePlayerStatistics",
         {{"Statistics", Json::List{Json::Object{{"StatisticName", "experienceLevel"}, {"Value", 9}}}}});
    return session.PlayerId();
}
