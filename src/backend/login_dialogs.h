#pragma once

#include "ui/dialogs/presentable_canvas.h"

struct LoginResult;
namespace engine {
class Button;
class Image;
class Label;
class Sprite;
}  // namespace engine

// One of the two accounts that are compared.
struct UserAuthorizationAccountData {
    void SetUserData(int userLevel, const Sprite& leagueIconSprite, int gemsCount) const;

    Ref<Label> userLevelText, gemsCountText;
    Ref<Image> leagueIconImage;
};

// Shows the device's account beside the one that a social identity belongs to, and asks which to go on with.
class LoginLoadDataDialog : public PresentableCanvas {
public:
    using Handler = std::function<void(bool keepCurrent)>;

    // The handler is called once. Without a login result the other account is shown as an empty one.
    static void Show(const LoginResult* data = nullptr, Handler handler = {});

    static void Build(SceneObject& root);
    void CloseDialog() override { AnimateOut(); }

private:
    void SetupDialog();
    void SetupAccountsData(const LoginResult& data) const;
    void LoadDataFromSavedAccountButtonPress();
    void CanselButtonPress();

    UserAuthorizationAccountData currentUserData, loadUserData;
    Ref<Button> loadGameBtn, cancelBtn;
    Handler userChoiceResultHandler;
};

// Invites a guest to sign in, ever more rarely.
class LoginPromptDialog : public PresentableCanvas {
public:
    // The handler is called when it has closed, or at once if it isn't due.
    static void Show(Callback handler);

    static bool SkipDisplayPromptDialog();
    static bool HasBeenDisplayed() { return LastDisplayedDate().has_value(); }
    static std::optional<UtcTime> LastDisplayedDate();
    static int DisplayCount();
    static double SecondsSinceLastDisplayed();
    static double DisplayTimeThreshold();  // seconds
    static bool AppleIsAvailable();
    static void SetLastDisplayDate();

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    void SetupDialog();
    void AppleSignInBtnPress();
    void FbLoginInBtnPress();
    void CloseBtnPress();

    Ref<Button> appleSignInBtn, fbSignInBtn, closeBtn;
};

// Sign in, or play as a guest. Only the guest's button closes it; after a sign-in, whoever opened it does.
class LoginScreenDialog : public PresentableCanvas {
public:
    static Ref<LoginScreenDialog> Show(Callback guestLogin, Callback siwaLogin, Callback fbLogin,
                                       Callback callback = {});
    static void SendAnalytics(std::string_view result = {});

    static void Build(SceneObject& root);
    void CloseDialog() override;
    static void PopupShown();

private:
    void SetupDialog();
    void GuestLoginBtnPress();
    void AppleSignInBtnPress() { Run(_actionSiwaLogin, "SIWA"); }
    void FbLoginBtnPress() { Run(_actionFbLogin, "FB"); }
    static void Run(const Callback& action, std::string_view result);

    Ref<Button> guestSignInBtn, appleSignInBtn, fbSignInBtn;
    Callback _actionGuestLogin, _actionSiwaLogin, _actionFbLogin;
};
