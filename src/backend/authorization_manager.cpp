#include "backend/authorization_manager.h"

#include "backend/facebook_manager.h"
#include "ui/dialogs/stock_dialogs.h"

namespace {

constexpr const char* kNotLoggedIn = "Not logged in";

}  // namespace

void AuthorizationManager::LoginToFacebook(std::function<void(const AuthorizationResultData&)> handler) {
    FacebookManager::ShowLoginUI([handler = std::move(handler)](const FacebookSigninResult& result) {
        if (result.IsCancelled()) return handler({EnumAuthorizationResultState::cancel, "ByUser"});
        handler({EnumAuthorizationResultState::error, result.IsError() ? result.ErrorMessage() : kNotLoggedIn});
    });
}

void AuthorizationManager::LoginToApple(const std::function<void(const std::optional<std::string>&)>& handler) {
    handler(kNotLoggedIn);
}

void AuthorizationManager::LogoutFacebook() { ErrorCanvas::Show("Error unlinking facebook id"); }
