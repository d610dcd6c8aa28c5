#pragma once

#include "backend/account_records.h"
#include "backend/authorization_data.h"

class FacebookSigninResult;

// Before the device moves to another account, the one that it leaves gets what is still pending for it. `failed` comes
// instead of `sent` if something stays behind, which the move would lose.
void SendWhatIsPending(Callback sent, std::function<void(const std::string& error)> failed);

struct ChoosenResultData {
    bool choosenCurrent = false;  // the device's account is kept
    std::optional<std::string> error{};
    bool isEmptyAccount = false;  // the other one holds nothing
    std::vector<std::string> currentAccount{}, loadedAccount{};
    JSON_FIELDS(choosenCurrent, error, isEmptyAccount, currentAccount, loadedAccount)
};

// Visits the account that a social identity belongs to, and finds out which of the two the player goes on with.
class CompareAccountFlow : public Trackable {
public:
    using Handler = std::function<void(const ChoosenResultData&)>;

    void ChoosePlayer(const std::string& identityToken, Handler callBack);
    void CheckForLoad() { CheckForLoadAccount(); }  // when the device's account is kept

protected:
    virtual void CommandCall(const std::string& identityToken) = 0;
    virtual void CheckForLoadAccount() {}
    void LoginResultListener(const LoginResult& data);
    void LoginErrorLisnter(const PlayFabError& loginErrorData);

    const GetPlayerCombinedInfoRequestParams _infoRequestParams{
        .GetUserVirtualCurrency = true, .GetUserData = true, .GetPlayerStatistics = true};

private:
    Handler _callBack;
};

// Links a social identity to the account. If it belongs to another, either it moves here or the device moves there.
// The game stays on its own account's session until it logs in anew, so nothing that it sends meanwhile reaches the
// other. A second start while one runs is an error.
class AuthorizationFlow : public Trackable, public IAuthorizationFrlow {
public:
    void StartAuthorization(Handler callBack) final;

protected:
    explicit AuthorizationFlow(std::unique_ptr<CompareAccountFlow> choosenFlow);

    virtual std::string IdentityToken() const = 0;
    virtual void ConnectToAccountFramework() = 0;
    virtual void AttachLoadedAccountToCurrentCustomID() = 0;

    void LinkIDErrorListener(const PlayFabError& linkAccountError);
    void LinkedSuccess(const EmptyResult&);
    void PlayFabErrorListener(const PlayFabError& data);
    virtual bool IsLinkedTo(const UserAccountInfo& account) const = 0;  // the identity that has signed in
    // Goes on once the device has logged in again; a failure ends the flow.
    void Reconnect(std::string logText, Callback next);
    void Report(const AuthorizationResultData& result);
    void Fail(std::string error);

private:
    void ChosenFlowIsFinished(const ChoosenResultData& choosenResultData);
    void LinkLoadedAccountToCurrentCustomID();
    void LinkCurrentPlayerToLoaded();
    void FailUnlessLinked(std::string error);
    void SuccessLinkedListener(const LinkCustomIDResult&);
    void ErrorLinkedListener(const PlayFabError& playFabError);
    void FollowCustomID(std::string errorIfItStayed);
    void Note(std::string_view text, const Json& data = {}) const;

    std::unique_ptr<CompareAccountFlow> _choosenFlow;
    std::optional<Handler> _callBack;  // while it runs
    std::string _currenctPlayFabID;
};

class FacebookAuthorizationFlow : public AuthorizationFlow {
public:
    FacebookAuthorizationFlow();
    EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::FB; }

private:
    std::string IdentityToken() const override;
    bool IsLinkedTo(const UserAccountInfo& account) const override;
    void ConnectToAccountFramework() override;
    void AttachLoadedAccountToCurrentCustomID() override;

    void ShowLoginUI();
    void FaceBookSignInListener(const FacebookSigninResult& facebookSigninResult);
    void LoginUIListener(const FacebookSigninResult& facebookSigninResult);
    void CheckFacebookOnAccount();
    void LinkFaceBookIDResultListener(const LinkFacebookAccountResult&);
};

class AppleAuthorizationFlow : public AuthorizationFlow {
public:
    AppleAuthorizationFlow();
    EnumAuthorizationType AuthorizationType() const override { return EnumAuthorizationType::SIWA; }

private:
    std::string IdentityToken() const override { return _identityToken; }
    bool IsLinkedTo(const UserAccountInfo& account) const override;
    void ConnectToAccountFramework() override;
    void AttachLoadedAccountToCurrentCustomID() override;

    void SignCallBack(const std::string& displayName, const std::string& identityToken);
    static void SaveAppleUserName(const std::string& displayName);
    void LinkAppleResultListener(const EmptyResult&);

    std::string _identityToken;
};
