#include "backend/face_book_sign_in_start.h"

#include "backend/authorization_commands.h"
#include "backend/authorization_flows.h"
#include "backend/facebook_manager.h"
#include "foundation/core/local_user_settings.h"

void FaceBookSignInStart::CheckOnOldFbLogin(Callback callBack, ErrorHandler errorHandler) {
    AuthorizationLog().AddLog("Check on OldFbLogin");
    _nextAuthorizationStep = std::move(callBack);
    _errorHandler = std::move(errorHandler);
    const bool onDevice = LocalUserSettings::HasLoggedInToFacebook(),
               onAccount = PlayFabManager::HasLoggedInWithFacebook();
    const Json flags = Json::Object{{"HasLoggedInToFacebook", onDevice}, {"HasLoggedInWithFacebook", onAccount}};
    if (!onDevice && !onAccount) {
        AuthorizationLog().AddLog("Don't have flag about fb autorization", flags);
        return GoOn();
    }
    AuthorizationLog().AddLog("Has flag about fb connection", flags);
    if (FacebookManager::SignIn(Bind(this, &FaceBookSignInStart::FaceBookSignInListener))) return GoOn();
    ShowLoginUI();
}

void FaceBookSignInStart::ResetDialogListener(bool reset) {
    if (reset) return AppController::ResetApplication();
    AuthorizationLog().AddLog("Retry FB authorization");
    ShowLoginUI();
}

void FaceBookSignInStart::ShowLoginUI() {
    FacebookManager::ShowLoginUI(Bind(this, &FaceBookSignInStart::ConnectedToFaceBookListneer));
}

// An invalid token is an error too, so it is asked about first.
void FaceBookSignInStart::FaceBookSignInListener(const FacebookSigninResult& result) {
    AuthorizationLog().AddLog("FaceBookSignInListener", result.ErrorMessage());
    if (result.IsInvalidToken()) {
        FacebookManager::Signout();
        ShowLoginUI();
    } else if (result.IsError()) {
        AuthorizationLog().ErrorInLogic("FaceBookSignIn with old account", result.ErrorMessage());
        Fail(result.ErrorMessage());
    } else {
        GetPlayerDataByFacebook();
    }
}

void FaceBookSignInStart::ConnectedToFaceBookListneer(const FacebookSigninResult& result) {
    AuthorizationLog().AddLog("ConnectedToFaceBookListneer", result.ErrorMessage());
    if (result.IsCancelled()) {
        AuthorizationLog().AddLog("Cancelled FB authorization");
        LocalUserSettings::SetHasLoggedInToFacebook(false);
        GoOn();
    } else if (result.IsError()) {
        Fail("FB connection: " + result.ErrorMessage());
    } else {
        GetPlayerDataByFacebook();
    }
}

void FaceBookSignInStart::GetPlayerDataByFacebook() {
    AuthorizationLog().ErrorInLogic("FaceBookSignIn done");
    if (AuthorizationManager::Instance().AccountInfo().LoginedToFacebook()) {
        AuthorizationLog().ErrorInLogic("Player already loginned");
        return GoOn();
    }
    AuthorizationLog().AddLog("Login with facebook id");
    LoginWithFaceBookIDCommand::Login(FacebookManager::AccessToken(), {},
                                      Bind(this, [this](const LoginResult&) { LoginResultListener(); }),
                                      Bind(this, [this](const PlayFabError& error) {
                                          PlayFabManager::EndVisit();
                                          AuthorizationLog().AddLog("ErrorLoginListener", error.GenerateErrorReport());
                                          if (error.Error == PlayFabErrorCode::AccountNotFound) return GoOn();
                                          Fail(error.ErrorMessage);
                                      }));
}

void FaceBookSignInStart::LoginResultListener() {
    AuthorizationLog().AddLog("Try to Link custom id to saved FB");
    const ErrorHandler fail = Bind(this, [this](const std::string& error) {
        PlayFabManager::EndVisit();
        AuthorizationLog().ErrorInLogic("Didn't Linke custom id to saved FB account", error);
        Fail(error);
    });
    const auto link = [this] {
        LinkCustomIDToAccountCommand::LinkCustomID(Bind(this, [this](const LinkCustomIDResult&) { LinkedListener(); }),
                                                   Bind(this, [this](const PlayFabError&) { LinkedListener(); }));
    };
    SendWhatIsPending(Bind(this, link), fail);
}

// The custom id leads to the other account now, perhaps also after an error, since the answer may get lost after the
// work. The game follows it before it plays on.
void FaceBookSignInStart::LinkedListener() {
    AuthorizationLog().AddLog("Linked custom id to saved FB account");
    AuthorizationManager::Instance().ReconnectionWithCurrentCustomID(
        Bind(this, [this](const PlayFabSigninResult& result) {
            if (result.IsError()) return Fail(result.ErrorMessage());
            if (AuthorizationManager::Instance().AccountInfo().LoginedToFacebook()) return GoOn();
            Fail("The device is still on its account");
        }));
}

// Each calls a copy: the handler may start the next check.
void FaceBookSignInStart::GoOn() const {
    if (const Callback step = _nextAuthorizationStep) step();
}

void FaceBookSignInStart::Fail(const std::string& error) const {
    if (const ErrorHandler handler = _errorHandler) handler(error);
}
