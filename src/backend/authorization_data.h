#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

NAMED_ENUM(EnumAuthorizationType, FB, SIWA);
NAMED_ENUM(EnumAuthorizationResultState, success, cancel, error);

// The outcome of linking the account to a social one.
struct AuthorizationResultData {
    EnumAuthorizationResultState state = EnumAuthorizationResultState::success;
    std::optional<std::string> error = {};
    JSON_FIELDS(state, error)
};

// Links the account to one kind of social account.
class IAuthorizationFrlow {
public:
    using Handler = std::function<void(const AuthorizationResultData&)>;

    virtual ~IAuthorizationFrlow() = default;
    virtual EnumAuthorizationType AuthorizationType() const = 0;
    virtual void StartAuthorization(Handler callBack) = 0;  // answers once
};

class IAccountInfo {
public:
    virtual ~IAccountInfo() = default;
    virtual bool LoginedToFacebook() const = 0;
    virtual bool LoginedToApple() const = 0;
};

class AuthorizationData : public IAccountInfo {
public:
    static constexpr const char* kCustomIDKey = "authorizationCustomID";  // a preference

    AuthorizationData();

    bool LoginedToFacebook() const override { return loginedToFacebook; }
    bool LoginedToApple() const override { return loginedToApple; }

    // The device's only key to its account, so it is never logged. Empty for none.
    const std::string& CustomID() const { return _customID; }
    std::string MaskedCustomID() const { return _customID.empty() ? "" : "***"; }  // for logs
    void SetCustomID(std::string value);

    bool loginedToFacebook = false, loginedToApple = false;
    JSON_FIELDS(loginedToFacebook, loginedToApple)

private:
    std::string _customID;
};
