#pragma once

#include "engine/core.h"

class FacebookSigninResult;

// At the start, takes a device that was signed in with Facebook before back to that user's account.
class FaceBookSignInStart : public Trackable {
public:
    using ErrorHandler = std::function<void(const std::string&)>;

    // Doesn't wait for a silent sign-in: `callBack` comes at once, and either handler again when that has ended.
    void CheckOnOldFbLogin(Callback callBack, ErrorHandler errorHandler);
    void ResetDialogListener(bool reset);

private:
    void ShowLoginUI();
    void FaceBookSignInListener(const FacebookSigninResult& result);
    void ConnectedToFaceBookListneer(const FacebookSigninResult& result);
    void GetPlayerDataByFacebook();
    void LoginResultListener();
    void LinkedListener();
    void GoOn() const;
    void Fail(const std::string& error) const;

    Callback _nextAuthorizationStep;
    ErrorHandler _errorHandler;
};
