/*
 * Passes requests from the sign-in flows on to PlayFabManager. The calls by custom ID fill in the
 * ID from AuthorizationManager, the Facebook and Apple ones are the manager's functions under
 * another name, and the account query adds log entries.
 */
#pragma once

#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/logging/log_channels.h"

// The back end's calls for logins and links, as the sign-in flows use them.

struct ReloginWithCustomIDCommand {
    static void ReloginLoginWithCustomID(bool createAccount, PlayFabManager::SigninHandler callBack) {
        // The ID is read at the moment of the call, so it must be in place by then.
        PlayFabManager::ReloginLoginWithCustomID(AuthorizationManager::CustomID(), createAccount, std::move(callBack));
    }
};

struct LinkCustomIDToAccountCommand {
    static void LinkCustomID(PlayFabManager::Handler<const LinkCustomIDResult&> resultCallback,
                             PlayFabManager::ErrorHandler errorCallback) {
        PlayFabManager::LinkCustomID(AuthorizationManager::CustomID(), std::move(resultCallback),
                                     std::move(errorCallback));
    }
};

struct LinkFacebookToAccountCommand {
    // A pointer to the function itself, so it takes the same arguments. With auto, this compiles
    // only while LinkFacebookID has no overloads.
    static constexpr auto Link = PlayFabManager::LinkFacebookID;
};

struct LinkAppleToAccountCommand {
    static constexpr auto Link = PlayFabManager::LinkApple;
};

struct LoginWithFaceBookIDCommand {
    static constexpr auto Login = PlayFabManager::LoginWithFacebookID;
};

struct LoginWithAppleCommand {
    static constexpr auto Login = PlayFabManager::LoginWithApple;
};

struct AccountInfoCommand {
    static void GetAccountInfo(PlayFabManager::Handler<const GetAccountInfoResult&> callBack) {
        AuthorizationLogCommponent::Instance().AddLog("GetAccountinfo");
        // This handler only writes to the log, so it doesn't tell the caller of a failure.
        PlayFabManager::GetAccountInfo(std::move(callBack), [](const PlayFabError& error) {
            AuthorizationLogCommponent::Instance().AddLog("GetInfoErrorListener", error.GenerateErrorReport());
        });
    }
};
