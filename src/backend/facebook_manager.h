#pragma once

#include "engine/core.h"
#include "services/analytics/provider_clients.h"

class FacebookSigninResult {
public:
    static FacebookSigninResult ResultWithSuccess() { return {std::nullopt, false}; }
    static FacebookSigninResult ResultWithCancelled() { return {std::nullopt, true}; }
    static FacebookSigninResult ResultWithError(std::string message) { return {std::move(message), false}; }

    bool IsCancelled() const { return _cancelled; }
    bool IsError() const { return error.has_value(); }
    bool IsInvalidToken() const { return false; }
    std::string ErrorMessage() const { return error.value_or(""); }

private:
    FacebookSigninResult(std::optional<std::string> error, bool cancelled)
        : error(std::move(error)), _cancelled(cancelled) {}

    std::optional<std::string> error;
    bool _cancelled;
};

struct FacebookUser {
    std::string first_name;
};

// The sign-in with Facebook. Nobody is signed in.
class FacebookManager {
public:
    using SigninHandler = std::function<void(const FacebookSigninResult&)>;

    // Whoever can show Facebook's login. Without one, every sign-in fails.
    static inline Global<std::function<void(SigninHandler)>> loginProvider;

    static inline Global<std::string> accessToken;  // which that one leaves here

    static bool IsSignedIn() { return false; }
    static std::string AccessToken() { return *accessToken; }
    // Without a dialog, if there is a session still. False if there is none, and then the handler isn't called.
    static bool SignIn(const SigninHandler&) { return false; }
    static void Signout() { LogOutOfSdk(); }
    static void LogOutOfSdk() { accessToken->clear(); }  // also when the sign-in didn't complete
    static FacebookUser CurrentUser() { return {}; }
    static void LogAppEvent(std::string_view eventName, std::optional<float> value,
                            const std::optional<Json::Object>& parameters) {
        services::AppEventsClient::LogAppEvent(eventName, value, parameters);
    }
    static void ShowLoginUI(SigninHandler handler) {
        if (*loginProvider) return (*loginProvider)(std::move(handler));
        handler(FacebookSigninResult::ResultWithError("Facebook is not available on this device."));
    }
};
