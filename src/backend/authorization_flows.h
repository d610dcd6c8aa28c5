#pragma once

#include "backend/authorization_data.h"
#include "backend/facebook_manager.h"

// Neither sign-in hands out a token on this device, so neither flow gets as far as a link.

class FacebookAuthorizationFlow : public IAuthorizationFrlow {
public:
    EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::FB; }
    void StartAuthorization(Handler callBack) override {
        FacebookManager::ShowLoginUI([callBack = std::move(callBack)](const FacebookSigninResult& result) {
            if (result.IsCancelled()) return callBack({EnumAuthorizationResultState::cancel});
            callBack(
                {EnumAuthorizationResultState::error, result.IsError() ? result.ErrorMessage() : "No access token"});
        });
    }
};

class AppleAuthorizationFlow : public IAuthorizationFrlow {
public:
    EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::SIWA; }
    void StartAuthorization(Handler callBack) override {
        callBack({EnumAuthorizationResultState::error, "Sign in with Apple is not available on this device."});
    }
};
