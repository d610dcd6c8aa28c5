#include "backend/authorization_manager.h"

#include "backend/account_records.h"
#include "backend/facebook_manager.h"
#include "engine/system/preferences.h"
#include "foundation/util/guid.h"
#include "ui/dialogs/stock_dialogs.h"

namespace {

constexpr const char* kNotLoggedIn = "Not logged in";
constexpr const char* kCustomId = "authorizationCustomID";

}  // namespace

std::string AuthorizationManager::CustomID() { return Preferences::GetString(kCustomId); }

void AuthorizationManager::CheckOnGenerateCustomID() {
    if (CustomID().empty()) Preferences::SetString(kCustomId, NewGuid());
    Preferences::Flush();
}

void AuthorizationManager::UpdateAccountInfo(const UserAccountInfo& accountInfo) {
    authorizationData.loginedToFacebook = accountInfo.FacebookInfo.has_value();
    authorizationData.loginedToApple = accountInfo.AppleAccountInfo.has_value();
}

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
