#include "backend/authorization_manager.h"

#include "backend/authorization_commands.h"
#include "backend/authorization_flows.h"
#include "backend/facebook_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/core/storage_manager.h"
#include "services/cloud/secrets.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/activity_overlay.h"

namespace {

constexpr const char* kOldIdentifierKey = "pfm:loginIdentifier";
constexpr const char* kLoadDataPopupFlag = "LoadDataPopupIsAvailable";

std::string NewCustomID() {
    using services::RandomHex;
    return Join({RandomHex(8), RandomHex(4), RandomHex(4), RandomHex(4), RandomHex(12)}, "-");
}

}  // namespace

AuthorizationManager::AuthorizationManager() {
    _authorizationFlows.push_back(std::make_unique<FacebookAuthorizationFlow>());
    _authorizationFlows.push_back(std::make_unique<AppleAuthorizationFlow>());
}

void AuthorizationManager::CheckOnGenerateCustomID() {
    if (!_authorizationData.CustomID().empty()) return;
    const std::string old = Preferences::GetString(kOldIdentifierKey);
    _authorizationData.SetCustomID(old.empty() ? NewCustomID() : old);
    AuthorizationLog().AddLog(old.empty() ? "GenerateCustomID" : "Set old customID",
                              _authorizationData.MaskedCustomID());
}

void AuthorizationManager::LoginPlayer(Callback loginHandlers, ErrorHandler handlerError) {
    if (PlayFabManager::IsLoggedIn()) {
        AuthorizationLog().AddLog("Already logined go back");
        if (loginHandlers) loginHandlers();
        return;
    }
    AuthorizationLog().AddLog("Added to wating process");
    CheckOnGenerateCustomID();
    _aueueInitialization.push_back({std::move(loginHandlers), std::move(handlerError)});
    if (!_initialziationCrtn) RoutineHost::Instance().StartRoutine(PlayFabWaitingCrt());
}

Routine AuthorizationManager::PlayFabWaitingCrt() {
    AuthorizationLog().AddLog("Start Login process");
    _initialziationCrtn = true;
    const std::shared_ptr<WaitForPlayFabCompletion> signin = PlayFabManager::Signin();
    co_await signin;
    if (signin->error) {
        DispatchError("PlayeFab: " + signin->error->ErrorMessage);
        AuthorizationLog().AddLog("Authorization error");
    } else {
        DispatchSuccess();
    }
}

// A waiter that asks again from its callback waits for a login of its own.
std::vector<AuthorizationManager::QueueInitializationData> AuthorizationManager::TakeWaiters() {
    _initialziationCrtn = false;
    return std::exchange(_aueueInitialization, {});
}

void AuthorizationManager::DispatchSuccess() {
    AuthorizationLog().AddLog(Format("Sign DispatchSuccess {0}", _aueueInitialization.size()));
    for (const QueueInitializationData& waiter : TakeWaiters()) waiter.SuccessCallBack();
}

void AuthorizationManager::DispatchError(const std::string& error) {
    AuthorizationLog().AddLog(Format("Sign DispatchError - {0}", _aueueInitialization.size()));
    for (const QueueInitializationData& waiter : TakeWaiters()) waiter.ErrorCallBack(error);
}

void AuthorizationManager::QueueInitializationData::SuccessCallBack() const {
    if (_successCallBack) Guard("a waiter for the login", _successCallBack);
}

void AuthorizationManager::QueueInitializationData::ErrorCallBack(const std::string& error) const {
    if (_errorCallBack) Guard("a waiter for the login", [&] { _errorCallBack(error); });
}

void AuthorizationManager::StartLoginProcess(Callback loginHandlers, ErrorHandler handlerError) {
    AuthorizationLog().AddLog("Start login with checking on previous fb");
    const Callback checked = [=, this] { LoginPlayer(loginHandlers, handlerError); };
    LoginPlayer(
        [=, this] {
            if (loginHandlers) loginHandlers();
            _faceBookSignInStart.CheckOnOldFbLogin(checked, handlerError);
        },
        handlerError);
}

void AuthorizationManager::ReconnectionWithCurrentCustomID(std::function<void(const PlayFabSigninResult&)> callBack) {
    AuthorizationLog().AddLog("Start relogin with current custom ID");
    ReloginWithCustomIDCommand::ReloginLoginWithCustomID(true, [=, this](const PlayFabSigninResult& result) {
        if (callBack) callBack(result);
        if (result.IsError()) onLoginLost.Invoke();
    });
}

bool AuthorizationManager::LoadDataPopupIsAvailable() { return StorageManager::LocalFlag(kLoadDataPopupFlag); }
void AuthorizationManager::SetLoadDataPopupIsAvailable(bool value) {
    StorageManager::SetLocalFlag(kLoadDataPopupFlag, value);
}

void AuthorizationManager::UpdateAccountInfo(const UserAccountInfo& accountInfo) {
    _authorizationData.loginedToFacebook = accountInfo.FacebookInfo.has_value();
    _authorizationData.loginedToApple = accountInfo.AppleAccountInfo.has_value();
    if (accountInfo.FacebookInfo || accountInfo.AppleAccountInfo) SetLoadDataPopupIsAvailable(true);
    NotificationManager::PostNotification(UPDATE_ACCOUNT_INFO);
    AuthorizationLog().AddLog("Update account INFO", _authorizationData);
}

void AuthorizationManager::CheckOnLoginedUpdate(const AuthorizationResultData& result, EnumAuthorizationType type) {
    if (result.state != EnumAuthorizationResultState::success) return;
    (type == EnumAuthorizationType::FB ? _authorizationData.loginedToFacebook : _authorizationData.loginedToApple) =
        true;
    NotificationManager::PostNotification(UPDATE_ACCOUNT_INFO);
}

IAuthorizationFrlow* AuthorizationManager::Item(EnumAuthorizationType type) const {
    for (const auto& flow : _authorizationFlows)
        if (flow->AuthorizationType() == type) return flow.get();
    AuthorizationLog().ErrorInLogic("Not found " + EnumName(type));
    return nullptr;
}

void AuthorizationManager::LoginToFacebook(IAuthorizationFrlow::Handler autorizationDataHandler) {
    AuthorizationLog().AddLog("Start Authorization fb");
    Item(EnumAuthorizationType::FB)->StartAuthorization([=, this](const AuthorizationResultData& result) {
        AuthorizationLog().AddLog("Finished Authorization fb", result);
        // Either mark takes the next start to the Facebook user's account without asking, so both wait for the link.
        const bool isLinked =
            result.state == EnumAuthorizationResultState::success || _authorizationData.loginedToFacebook;
        PlayFabManager::SetHasLoggedInWithFacebook(isLinked);
        LocalUserSettings::SetHasLoggedInToFacebook(isLinked);
        if (autorizationDataHandler) autorizationDataHandler(result);
        CheckOnLoginedUpdate(result, EnumAuthorizationType::FB);
    });
}

void AuthorizationManager::LoginToApple(std::function<void(const std::optional<std::string>&)> handler) {
    if (_authorizationData.loginedToApple) {
        AuthorizationLog().ErrorInLogic("Try login to already logined", true);
        if (handler) handler("Alredy done");
        return;
    }
    AuthorizationLog().AddLog("Start Authorization apple");
    Item(EnumAuthorizationType::SIWA)->StartAuthorization([=, this](const AuthorizationResultData& result) {
        AuthorizationLog().AddLog("Finished Authorization apple", result);
        if (handler) handler(result.error);
        CheckOnLoginedUpdate(result, EnumAuthorizationType::SIWA);
    });
}

void AuthorizationManager::LogoutFacebook() {
    const Ref<ActivityOverlay> overlay = ActivityOverlay::Show();
    if (!FacebookManager::IsSignedIn()) ErrorCanvas::Show("Facebook in not sign in");
    const Callback succeed = [=, this] {
        _authorizationData.loginedToFacebook = false;
        // Or the next start would ask to sign in again.
        LocalUserSettings::SetHasLoggedInToFacebook(false);
        PlayFabManager::ClearFacebookLogin();
        FacebookManager::Signout();
        if (overlay) overlay->Dismiss();
        NotificationManager::PostNotification(UPDATE_ACCOUNT_INFO);
        SuccessfulCanvas::ShowDisconncectedFbLogin({});
    };
    const auto fail = [=](const PlayFabError&) {
        if (overlay) overlay->Dismiss();
        ErrorCanvas::Show("Error unlinking facebook id");
    };
    // The answer may get lost after the work.
    const auto checkLink = [=](const PlayFabError& error) {
        const auto onAnswer = [=](const GetAccountInfoResult& result) {
            result.AccountInfo.FacebookInfo ? fail(error) : succeed();
        };
        PlayFabManager::GetAccountInfo(onAnswer, fail);
    };
    PlayFabManager::UnlinkFacebookAccount([=](const EmptyResult&) { succeed(); }, checkLink);
}
