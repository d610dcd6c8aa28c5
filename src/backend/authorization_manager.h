#pragma once

#include "foundation/core/singletons.h"

struct UserAccountInfo;

enum class EnumAuthorizationResultState { success, cancel, error };

// The outcome of linking the account to a social one.
struct AuthorizationResultData {
    EnumAuthorizationResultState state = EnumAuthorizationResultState::success;
    std::optional<std::string> error = {};
};

class IAccountInfo {
public:
    virtual ~IAccountInfo() = default;
    virtual bool LoginedToFacebook() const = 0;
    virtual bool LoginedToApple() const = 0;
};

struct AuthorizationData : IAccountInfo {
    bool LoginedToFacebook() const override { return loginedToFacebook; }
    bool LoginedToApple() const override { return loginedToApple; }

    bool loginedToFacebook = false, loginedToApple = false;
};

// The player's account and its links. Nobody is logged in to the back end, so no link can be made.
class AuthorizationManager : public SingleToneClass<AuthorizationManager> {
public:
    static constexpr std::string_view UPDATE_ACCOUNT_INFO = "ath:updateAccountInfo";  // the links may have changed

    const IAccountInfo& AccountInfo() const { return authorizationData; }

    static std::string CustomID();
    void CheckOnGenerateCustomID();
    void UpdateAccountInfo(const UserAccountInfo& accountInfo);

    // Each answers once.
    void LoginToFacebook(std::function<void(const AuthorizationResultData&)> handler);
    void LoginToApple(const std::function<void(const std::optional<std::string>& error)>& handler);
    void LogoutFacebook();

    AuthorizationData authorizationData;
};
