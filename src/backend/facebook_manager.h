#pragma once

#include "engine/core.h"

class FacebookSigninResult {
public:
    static FacebookSigninResult ResultWithSuccess() { return {std::nullopt, false}; }
    static FacebookSigninResult ResultWithCancelled() { return {std::nullopt, true}; }
    static FacebookSigninResult ResultWithError(std::string message) { return {std::move(message), false}; }

    bool IsCancelled() const { return _cancelled; }
    bool IsError() const { return error.has_value(); }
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

    static bool IsSignedIn() { return false; }
    static FacebookUser CurrentUser() { return {}; }
    static void ShowLoginUI(SigninHandler handler) {
        if (*loginProvider) return (*loginProvider)(std::move(handler));
        handler(FacebookSigninResult::ResultWithError("Facebook is not available on this device."));
    }
};
