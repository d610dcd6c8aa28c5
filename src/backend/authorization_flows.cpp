#include "backend/authorization_flows.h"

#include "backend/authorization_commands.h"
#include "backend/facebook_manager.h"
#include "backend/login_dialogs.h"
#include "backend/manager/outbox.h"
#include "foundation/core/storage_manager.h"
#include "services/social_sign_in.h"

namespace {

using State = EnumAuthorizationResultState;

class CompareFacebookAccountFlow : public CompareAccountFlow {
    void CommandCall(const std::string& token) override {
        LoginWithFaceBookIDCommand::Login(token, _infoRequestParams,
                                          Bind(this, &CompareFacebookAccountFlow::LoginResultListener),
                                          Bind(this, &CompareFacebookAccountFlow::LoginErrorLisnter));
    }
    void CheckForLoadAccount() override {
        if (!AuthorizationManager::Instance().AccountInfo().LoginedToFacebook()) FacebookManager::Signout();
    }
};

class CompareAppleAccountFlow : public CompareAccountFlow {
    void CommandCall(const std::string& token) override {
        LoginWithAppleCommand::Login(token, _infoRequestParams,
                                     Bind(this, &CompareAppleAccountFlow::LoginResultListener),
                                     Bind(this, &CompareAppleAccountFlow::LoginErrorLisnter));
    }
};

bool IsClaimedByAnother(PlayFabErrorCode code) {
    using enum PlayFabErrorCode;
    return code == LinkedAccountAlreadyClaimed || code == LinkedIdentifierAlreadyClaimed ||
           code == LinkedDeviceAlreadyClaimed;
}

// A pass takes only one queued reward along, so passes follow each other for as long as less is left.
void SendUntilNothingIsLeft(Callback sent, Callback stuck, std::size_t leftBefore = SIZE_MAX) {
    PlayFabManager::Sync([=] {
        const std::size_t left = play_fab::CountWhatTheCloudLacks();
        if (left == 0) return sent();
        left < leftBefore ? SendUntilNothingIsLeft(sent, stuck, left) : stuck();
    });
}

}  // namespace

void SendWhatIsPending(Callback sent, std::function<void(const std::string&)> failed) {
    SendUntilNothingIsLeft(std::move(sent), [failed] { failed("The account could not be synchronised"); });
}

// --- The comparison

void CompareAccountFlow::ChoosePlayer(const std::string& identityToken, Handler callBack) {
    _callBack = std::move(callBack);
    CommandCall(identityToken);
}

void CompareAccountFlow::LoginResultListener(const LoginResult& data) {
    const std::optional<UserDataMap>& userData = data.InfoResultPayload.UserData;
    if (!userData || userData->empty()) return _callBack({.choosenCurrent = true, .isEmptyAccount = true});
    const bool isBeginner = PlayFabManager::ExperienceLevel() <= 1;
    if (isBeginner && !AuthorizationManager::LoadDataPopupIsAvailable()) return _callBack({.choosenCurrent = false});
    LoginLoadDataDialog::Show(&data, Bind(this, [this](bool keep) { _callBack({.choosenCurrent = keep}); }));
}

void CompareAccountFlow::LoginErrorLisnter(const PlayFabError& loginErrorData) {
    AuthorizationLog().AddLog("Error in authorization of geting account data", loginErrorData.GenerateErrorReport());
    _callBack({.error = loginErrorData.ErrorMessage});
}

// --- What both flows share

AuthorizationFlow::AuthorizationFlow(std::unique_ptr<CompareAccountFlow> choosenFlow)
    : _choosenFlow(std::move(choosenFlow)) {}

void AuthorizationFlow::Note(std::string_view text, const Json& data) const {
    AuthorizationLog().AddLog(EnumName(AuthorizationType()).append(text), data);
}

void AuthorizationFlow::StartAuthorization(Handler callBack) {
    if (_callBack) return callBack({State::error, "A sign-in is under way"});
    _callBack = std::move(callBack);
    AuthorizationLog().AddLog("Start sync process with acoount", EnumName(AuthorizationType()));
    AuthorizationManager::Instance().LoginPlayer(Bind(this, &AuthorizationFlow::ConnectToAccountFramework),
                                                 Bind(this, &AuthorizationFlow::Fail));
}

void AuthorizationFlow::Report(const AuthorizationResultData& result) {
    PlayFabManager::EndVisit();
    if (const auto callBack = std::exchange(_callBack, std::nullopt)) (*callBack)(result);
}

void AuthorizationFlow::Fail(std::string error) {
    // Without a login the device may have moved to that person's account.
    if (PlayFabManager::IsLoggedIn()) _choosenFlow->CheckForLoad();
    Report({State::error, std::move(error)});
}

void AuthorizationFlow::Reconnect(std::string logText, Callback next) {
    AuthorizationManager::Instance().ReconnectionWithCurrentCustomID(
        Bind(this, [=, this](const PlayFabSigninResult& result) {
            Note(logText, result.ToJson());
            result.IsError() ? Fail(result.ErrorMessage()) : next();
        }));
}

void AuthorizationFlow::LinkIDErrorListener(const PlayFabError& linkAccountError) {
    _currenctPlayFabID = PlayFabManager::PlayFabId();
    const std::string code = EnumName(linkAccountError.Error);
    if (!IsClaimedByAnother(linkAccountError.Error)) {
        Note(" Check link error ", code);
        return FailUnlessLinked(code);
    }
    Note(" Already used by another account");
    PlayFabManager::LogEvent("already_linked", {{"account", EnumName(AuthorizationType())}, {"error", code}});
    _choosenFlow->ChoosePlayer(IdentityToken(), Bind(this, &AuthorizationFlow::ChosenFlowIsFinished));
}

void AuthorizationFlow::ChosenFlowIsFinished(const ChoosenResultData& choosenResultData) {
    const Json data = Json::From(choosenResultData);
    Note(" Chosen account is Finished", data);
    if (choosenResultData.error) return Fail(*choosenResultData.error);

    const std::string type = EnumName(AuthorizationType());
    if (!choosenResultData.choosenCurrent) {
        PlayFabManager::LogEvent("link_player_to_account",
                                 {{"old_pf_id", _currenctPlayFabID}, {"type", type}, {"data", data.Dump()}});
        return SendWhatIsPending(Bind(this, &AuthorizationFlow::LinkCurrentPlayerToLoaded),
                                 Bind(this, &AuthorizationFlow::Fail));
    }
    PlayFabManager::LogEvent("link_account_to_player", {{"type", type}, {"data", data.Dump()}});
    if (choosenResultData.isEmptyAccount) return LinkLoadedAccountToCurrentCustomID();
    _choosenFlow->CheckForLoad();
    AuthorizationManager::Instance().ReconnectionWithCurrentCustomID({});
    Report({State::cancel, "ByUser"});
}

void AuthorizationFlow::LinkLoadedAccountToCurrentCustomID() {
    Note(" Back Reconnection to customID");
    Reconnect(" Account returned back", [this] { AttachLoadedAccountToCurrentCustomID(); });
}

void AuthorizationFlow::LinkedSuccess(const EmptyResult&) {
    Note(" account is linked to current custom ID");
    Report({State::success});
}

void AuthorizationFlow::PlayFabErrorListener(const PlayFabError& data) {
    AuthorizationLog().ErrorInLogic(EnumName(AuthorizationType()) + " is not linked to current custom ID",
                                    data.GenerateErrorReport());
    FailUnlessLinked(data.ErrorMessage);
}

// The answer to a link may get lost after the work.
void AuthorizationFlow::FailUnlessLinked(std::string error) {
    const auto onAnswer = [this, error](const GetAccountInfoResult& result) {
        IsLinkedTo(result.AccountInfo) ? Report({State::success}) : Fail(error);
    };
    PlayFabManager::GetAccountInfo(Bind(this, onAnswer),
                                   Bind(this, [this, error](const PlayFabError&) { Fail(error); }));
}

void AuthorizationFlow::LinkCurrentPlayerToLoaded() {
    Note(" Link current custom ID to another account");
    LinkCustomIDToAccountCommand::LinkCustomID(Bind(this, &AuthorizationFlow::SuccessLinkedListener),
                                               Bind(this, &AuthorizationFlow::ErrorLinkedListener));
}

void AuthorizationFlow::SuccessLinkedListener(const LinkCustomIDResult&) {
    Note(" Current Custom id is linked to another account");
    FollowCustomID("The device is still on its account");  // another login may have ended the visit
}

void AuthorizationFlow::ErrorLinkedListener(const PlayFabError& playFabError) {
    Note(" error linked", playFabError.ErrorMessage);
    FollowCustomID(playFabError.ErrorMessage);
}

// Only a login tells for sure where the id leads.
void AuthorizationFlow::FollowCustomID(std::string errorIfItStayed) {
    PlayFabManager::LinkedToAlreadyCreatedAccount();
    Reconnect(" reconected to get data from new account", [this, errorIfItStayed] {
        PlayFabManager::PlayFabId() == _currenctPlayFabID ? Fail(errorIfItStayed) : Report({State::success});
    });
}

// --- Facebook

FacebookAuthorizationFlow::FacebookAuthorizationFlow()
    : AuthorizationFlow(std::make_unique<CompareFacebookAccountFlow>()) {}

std::string FacebookAuthorizationFlow::IdentityToken() const { return FacebookManager::AccessToken(); }

bool FacebookAuthorizationFlow::IsLinkedTo(const UserAccountInfo& account) const {
    return account.FacebookInfo && account.FacebookInfo->FacebookId == services::FacebookClient::UserId();
}

void FacebookAuthorizationFlow::ConnectToAccountFramework() {
    if (!FacebookManager::SignIn(Bind(this, &FacebookAuthorizationFlow::FaceBookSignInListener))) ShowLoginUI();
}

void FacebookAuthorizationFlow::ShowLoginUI() {
    FacebookManager::ShowLoginUI(Bind(this, &FacebookAuthorizationFlow::LoginUIListener));
}

void FacebookAuthorizationFlow::FaceBookSignInListener(const FacebookSigninResult& facebookSigninResult) {
    AuthorizationLog().AddLog("FaceBookSignInListener", facebookSigninResult.ErrorMessage());
    if (facebookSigninResult.IsSuccess()) return CheckFacebookOnAccount();
    if (facebookSigninResult.IsInvalidToken()) {
        AuthorizationLog().ErrorInLogic("FB hasInvalidToken");
        return ShowLoginUI();
    }
    AuthorizationLog().ErrorInLogic("Error in FaceBookSignInListener", facebookSigninResult.ErrorMessage());
    Fail(facebookSigninResult.ErrorMessage());
}

void FacebookAuthorizationFlow::LoginUIListener(const FacebookSigninResult& facebookSigninResult) {
    if (facebookSigninResult.IsSuccess()) return CheckFacebookOnAccount();
    if (facebookSigninResult.IsCancelled()) {
        AuthorizationLog().AddLog("FB IsCancelled");
        return Report({State::cancel});
    }
    AuthorizationLog().ErrorInLogic("Error in FB", facebookSigninResult.ErrorMessage());
    Fail(facebookSigninResult.ErrorMessage());
}

void FacebookAuthorizationFlow::CheckFacebookOnAccount() {
    AuthorizationLog().AddLog("Check on facebook linkled");
    PlayFabManager::LogEvent("linked_free_facebook_account");
    LinkFacebookToAccountCommand::Link(IdentityToken(), false,
                                       Bind(this, &FacebookAuthorizationFlow::LinkFaceBookIDResultListener),
                                       Bind(this, &FacebookAuthorizationFlow::LinkIDErrorListener));
}

void FacebookAuthorizationFlow::LinkFaceBookIDResultListener(const LinkFacebookAccountResult&) {
    AuthorizationLog().AddLog("FB was free and now is linked to current Custom ID");
    Report({State::success});
}

void FacebookAuthorizationFlow::AttachLoadedAccountToCurrentCustomID() {
    AuthorizationLog().AddLog("FB link to current customID");
    LinkFacebookToAccountCommand::Link(IdentityToken(), true, Bind(this, &FacebookAuthorizationFlow::LinkedSuccess),
                                       Bind(this, &FacebookAuthorizationFlow::PlayFabErrorListener));
}

// --- Apple

AppleAuthorizationFlow::AppleAuthorizationFlow() : AuthorizationFlow(std::make_unique<CompareAppleAccountFlow>()) {}

void AppleAuthorizationFlow::ConnectToAccountFramework() {
    services::SignInWithApple::Login(Bind(this, [this](const services::SignInWithApple::CallbackArgs& answer) {
        if (!answer.error) return SignCallBack(answer.displayName, answer.idToken);
        AuthorizationLog().AddLog("SIWA Error", *answer.error);
        Fail(*answer.error);
    }));
}

bool AppleAuthorizationFlow::IsLinkedTo(const UserAccountInfo& account) const {
    return account.AppleAccountInfo.has_value();
}

void AppleAuthorizationFlow::SignCallBack(const std::string& displayName, const std::string& identityToken) {
    SaveAppleUserName(displayName);
    AuthorizationLog().AddLog("SIWA good", displayName);
    _identityToken = identityToken;
    AuthorizationLog().AddLog("Check on Apple linkled");
    if (AuthorizationManager::Instance().AccountInfo().LoginedToFacebook())
        return AttachLoadedAccountToCurrentCustomID();
    LinkAppleToAccountCommand::Link(_identityToken, false, Bind(this, &AppleAuthorizationFlow::LinkAppleResultListener),
                                    Bind(this, &AppleAuthorizationFlow::LinkIDErrorListener));
}

void AppleAuthorizationFlow::SaveAppleUserName(const std::string& displayName) {
    Log::Info(Format("Saving SIWA name: \"{0}\"", displayName));
    if (!displayName.empty()) StorageManager::SetLocalValue(std::string(StorageManager::AppleUserNameKey), displayName);
}

void AppleAuthorizationFlow::LinkAppleResultListener(const EmptyResult&) {
    AuthorizationLog().AddLog("Apple is linked to current customID");
    PlayFabManager::LogEvent("linked_free_apple_account");
    Report({State::success});
}

void AppleAuthorizationFlow::AttachLoadedAccountToCurrentCustomID() {
    Reconnect(" Apple link to current customID", [this] {
        LinkAppleToAccountCommand::Link(_identityToken, true, Bind(this, &AppleAuthorizationFlow::LinkedSuccess),
                                        Bind(this, &AppleAuthorizationFlow::PlayFabErrorListener));
    });
}
