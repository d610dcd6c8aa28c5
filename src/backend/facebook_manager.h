/*
 * Signs a player in with Facebook and answers who that is, mostly through static calls on one
 * shared component. An attempt ends in a FacebookSigninResult, handed to the caller's
 * SigninHandler as a success, a cancellation or an error. How far the manager has got is one
 * ManagerState, from which IsSignedIn and IsSigningIn are answered. Success can reach the handler
 * before the profile does, so code that needs the user has to wait for Ready.
 */
#pragma once

#include "engine/draw/sprite.h"
#include "engine/system/json.h"
#include "foundation/logging/log_utils.h"

// Declarations are enough for the signatures below. A caller of FetchPurchaseData needs the full
// types, which backend/facebook_purchase.h brings.
struct CatalogItem;
struct FacebookPurchase;

struct FacebookError {
    std::string message{}, type{};
    int code = 0, error_subcode = 0;
    std::string error_subtitle{}, error_user_msg{}, fbtrace_id{};
    JSON_FIELDS(message, type, code, error_subcode, error_subtitle, error_user_msg, fbtrace_id)
};

// The constructor is private and each factory sets at most one of error and _cancelled, so a
// result is exactly one of success, cancelled or error.
class FacebookSigninResult {
public:
    static FacebookSigninResult ResultWithSuccess() { return {std::nullopt, false}; }
    static FacebookSigninResult ResultWithCancelled() { return {std::nullopt, true}; }
    static FacebookSigninResult ResultWithError(FacebookError error) { return {std::move(error), false}; }
    // The braces fill the first member of FacebookError, so message has to stay first there. The
    // code stays 0, so such a result doesn't count as an invalid token.
    static FacebookSigninResult ResultWithError(std::string message) { return {FacebookError{message}, false}; }

    bool IsSuccess() const { return !error && !_cancelled; }
    bool IsCancelled() const { return _cancelled; }
    bool IsError() const { return error.has_value(); }
    // 190 is the Graph API's code for an access token that has expired or is no longer valid.
    bool IsInvalidToken() const { return error && error->code == 190; }
    // Also empty for a cancellation, so an empty text doesn't prove success.
    std::string ErrorMessage() const { return error ? error->message : ""; }

private:
    FacebookSigninResult(std::optional<FacebookError> error, bool cancelled)
        : error(std::move(error)), _cancelled(cancelled) {}

    std::optional<FacebookError> error;
    bool _cancelled;
};

// The sign-in with Facebook, and who is signed in. It is the launch scene's, or made on first use.
class FacebookManager : public DebuggableComponent {
public:
    NESTED_NAMED_ENUM(ManagerState, Started, Initializing, Initialized, SigningIn, LoadingUserData, Ready);
    using SigninHandler = std::function<void(const FacebookSigninResult&)>;
    using Permissions = std::vector<std::string>;

    struct Currency {
        int currency_offset = 0;
        float usd_exchange = 0, usd_exchange_inverse = 0;
        std::string user_currency;
        JSON_FIELDS(currency_offset, usd_exchange, usd_exchange_inverse, user_currency)
    };
    struct UserProfile {
        std::string id, name, first_name, email;
        Currency currency{};
        Permissions permissions{};  // those granted
    };

    static constexpr std::string_view UserStateUpdatedNotification = "FacebookUserStateUpdated";  // at every change
    // The same text as above, so an observer of it is called at the other changes of state too and
    // has to check the state itself.
    static constexpr std::string_view UserLoginCompletedNotification = UserStateUpdatedNotification;
    static constexpr std::string_view UserSwitchedNotification = "UserSwitchedNotification";
    static constexpr std::string_view UserProfileUpdated = "fm:UserProfileUpdated";
    static constexpr std::string_view UserProfilePictureUpdated = "fm:UserProfilePictureUpdated";

    static inline Global<Event<const UserProfile&>> OnLoginCompleted;

    static FacebookManager& sharedManager();
    void OnCreated() override;
    void OnPauseChanged(bool paused) override;

    static ManagerState State();
    static bool IsSignedIn() { return State() == ManagerState::Ready; }
    // False again during LoadingUserData, when IsSignedIn isn't true yet either. Testing these two
    // alone leaves that gap.
    static bool IsSigningIn() { return State() == ManagerState::SigningIn; }
    static bool HasAccessToken() { return !AccessToken().empty(); }
    static std::string AccessToken();  // a secret; empty without a session
    // Null before the first sign-in. It stays after signing out.
    static const UserProfile* CurrentUser();
    // The state is asked first because CurrentUser() may still give the last user after signing
    // out. The dereference relies on Ready implying a profile.
    static std::string SignedInUserId() { return IsSignedIn() ? CurrentUser()->id : ""; }
    static Sprite ProfileSprite();

    // Without a dialog, if there is a session still. False if there is none, and then the handler isn't called.
    static bool SignIn(SigninHandler handler);
    // The handler hears of success before the profile has arrived.
    static void ShowLoginUI(SigninHandler handler);
    static void Signout();  // also from a sign-in that hasn't completed

    // Waits for the initialisation if need be, and never throws.
    static void LogAppEvent(std::string_view eventName, std::optional<float> value,
                            const std::optional<Json::Object>& parameters);

    void RequestPermission(std::string permission, SigninHandler handler);
    void RequestPermissions(Permissions permissions, SigninHandler handler);
    static void ShareScreenShot(std::string message, const Pixels& texture, std::function<void(bool)> handler);
    using PurchasesHandler = std::function<void(const std::string& error, const std::vector<FacebookPurchase>&)>;
    static void FetchPurchaseData(std::vector<CatalogItem> catalogItems, PurchasesHandler handler);

private:
    void OnFacebookInitComplete();
    void ChangeState(ManagerState state);
    bool HasPermissions(const Permissions& scope) const;
    void StartLoginToFacebook(Permissions scope, SigninHandler handler);
    Routine LoginToFacebook(Permissions scope, SigninHandler handler);
    Routine WaitForSigninToComplete(SigninHandler handler);
    Routine LoadUserData(SigninHandler handler);
    void LoadProfilePicture();
    void SetProfilePicture(Sprite picture);
    // Takes copies, unlike LogAppEvent, whose view and reference may be gone by the time the
    // initialisation is over.
    Routine LogWhenInitialized(std::string name, std::optional<float> value, std::optional<Json::Object> parameters);
    Routine FetchPurchases(std::vector<CatalogItem> catalogItems, PurchasesHandler handler);

    std::optional<UserProfile> loggedInUser;
    Sprite loggedInUserProfileImage;
    ManagerState currentState = ManagerState::Started;
    unsigned _signOuts = 0;
};
