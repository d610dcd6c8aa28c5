#pragma once

#include "backend/authorization_data.h"
#include "backend/face_book_sign_in_start.h"
#include "foundation/core/singletons.h"

struct PlayFabSigninResult;
struct UserAccountInfo;

// The device's identity, the wait for its login, and the account's links. Any handler may be empty.
class AuthorizationManager : public SingleToneClass<AuthorizationManager>, public Trackable {
public:
    using ErrorHandler = std::function<void(const std::string&)>;
    static constexpr std::string_view UPDATE_ACCOUNT_INFO = "ath:updateAccountInfo";  // the links may have changed

    AuthorizationManager();

    static std::string CustomID() { return Instance()._authorizationData.CustomID(); }
    // Afterwards there is one, and it is on disk by the end of the frame.
    void CheckOnGenerateCustomID();

    // Calls one of the two: at once if the player is logged in, else when the one login for all who wait has ended.
    void LoginPlayer(Callback loginHandlers, ErrorHandler handlerError);
    // The same, and then the check for an earlier Facebook sign-in, at whose end one of the two is called again.
    void StartLoginProcess(Callback loginHandlers, ErrorHandler handlerError);
    // Logs in anew, to whichever account the custom id leads to by now.
    void ReconnectionWithCurrentCustomID(std::function<void(const PlayFabSigninResult&)> callBack);
    Event<> onLoginLost;  // that has failed, and nobody is logged in now

    const IAccountInfo& AccountInfo() const { return _authorizationData; }
    void UpdateAccountInfo(const UserAccountInfo& accountInfo);
    // Whether the player is asked before another account's progress takes the place of this one's.
    static bool LoadDataPopupIsAvailable();
    static void SetLoadDataPopupIsAvailable(bool value);

    // Each answers once.
    void LoginToFacebook(IAuthorizationFrlow::Handler autorizationDataHandler);
    void LoginToApple(std::function<void(const std::optional<std::string>& error)> handler);
    void LogoutFacebook();  // tells the player how it went

private:
    struct QueueInitializationData {
        void SuccessCallBack() const;
        void ErrorCallBack(const std::string& error) const;

        Callback _successCallBack;
        ErrorHandler _errorCallBack;
    };

    IAuthorizationFrlow* Item(EnumAuthorizationType type) const;
    Routine PlayFabWaitingCrt();
    void DispatchSuccess();
    void DispatchError(const std::string& error);
    std::vector<QueueInitializationData> TakeWaiters();
    void CheckOnLoginedUpdate(const AuthorizationResultData& result, EnumAuthorizationType type);

    std::vector<std::unique_ptr<IAuthorizationFrlow>> _authorizationFlows;
    FaceBookSignInStart _faceBookSignInStart;
    AuthorizationData _authorizationData;
    std::vector<QueueInitializationData> _aueueInitialization;
    bool _initialziationCrtn = false;  // the waiting routine runs
};
