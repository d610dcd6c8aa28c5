#include "backend/facebook_manager.h"

#include "analytics/system_info_manager.h"
#include "backend/facebook_avatar_manager.h"
#include "backend/facebook_purchase.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/cache_manager.h"
#include "foundation/util/event_names.h"
#include "services/analytics/provider_clients.h"
#include "services/social_sign_in.h"

using services::AppEventsClient;
using services::FacebookClient;
using services::SocialResult;

namespace {

using enum FacebookManager::ManagerState;
using Result = FacebookSigninResult;

constexpr const char* kProfileQuery = "/me?fields=id,first_name,name,currency,permissions&redirect=false";
constexpr const char* kPictureCategory = "facebook";
constexpr unsigned kPictureSeconds = 7 * 24 * 3600;
constexpr int kPictureSize = 128;

Global<Ref<FacebookManager>> shared;

struct WaitForSocialResult : WaitObject {
    bool KeepWaiting() const override { return !result; }
    std::optional<SocialResult> result;
};

FacebookClient::Handler Completing(const std::shared_ptr<WaitForSocialResult>& wait) {
    return [wait](const SocialResult& result) { wait->result = result; };
}

std::shared_ptr<WaitForSocialResult> Ask(const std::string& query) {
    const auto wait = std::make_shared<WaitForSocialResult>();
    FacebookClient::Api(query, Completing(wait));
    return wait;
}

Json BodyOf(const SocialResult& result) { return Json::TryParse(result.rawResult).value_or(nullptr); }

FacebookError ErrorOf(const SocialResult& result) {
    FacebookError error{result.error};
    if (const Json sent = BodyOf(result)["error"]; sent.IsObject())
        Guard("reading an error of Facebook", [&] { sent.ReadInto(error); });
    return error;
}

// None if the answer names nobody.
std::optional<FacebookManager::UserProfile> ProfileIn(const Json& answer) {
    FacebookManager::UserProfile user{answer["id"].ToText(), answer["name"].ToText(), answer["first_name"].ToText(),
                                      answer["email"].ToText()};
    const bool isSound = Guard("reading a Facebook profile", [&] {
        user.currency = answer["currency"].Or(user.currency);
        for (const Json& entry : answer["permissions"]["data"].Items())
            if (entry["status"].ToText() == "granted") user.permissions.push_back(entry["permission"].ToText());
    });
    return isSound && !user.id.empty() ? std::optional(user) : std::nullopt;
}

void AddMissing(FacebookManager::Permissions& list, const FacebookManager::Permissions& names) {
    for (const std::string& name : names)
        if (std::ranges::count(list, name) == 0) list.push_back(name);
}

void Answer(const FacebookManager::SigninHandler& handler, const Result& result) {
    if (handler) Guard("a handler of the Facebook sign-in", [&] { handler(result); });
}

}  // namespace

FacebookManager& FacebookManager::sharedManager() {
    if (!*shared) SceneObject::Create("FacebookManager").Add<FacebookManager>();
    return **shared;
}

void FacebookManager::OnCreated() {
    if (*shared) return Error("Facebook manager is being initialized more than once");
    shared = this;
    Object().KeepAcrossLoads();
    ChangeState(Initializing);
    if (FacebookClient::IsInitialized()) {
        Warning("Skipping facebook initialization");
        return OnFacebookInitComplete();
    }
    Info("FB.Init");
    FacebookClient::Init(Bind(this, &FacebookManager::OnFacebookInitComplete));
}

void FacebookManager::OnPauseChanged(bool paused) {
    if (paused || currentState == Started || currentState == Initializing) return;
    if (FacebookClient::IsInitialized()) return AppEventsClient::ActivateApp();
    FacebookClient::Init(Bind(this, &FacebookManager::OnFacebookInitComplete));
}

void FacebookManager::OnFacebookInitComplete() {
    Log::Info("OnFacebookInitComplete");
    AppEventsClient::SetAdvertiserTrackingEnabled(true);
    if (Ombrix::SystemInfoManager::IsRuntimePlatform(RuntimePlatform::Android, RuntimePlatform::IPhonePlayer))
        AppEventsClient::ActivateApp();
    if (currentState == Initializing) ChangeState(Initialized);  // a silent sign-in may have overtaken it
    Info("Not signed in");
}

void FacebookManager::ChangeState(ManagerState state) {
    if (state == currentState) return;
    Info("{0} -> {1}", currentState, state);
    currentState = state;
    NotificationManager::PostNotification(this, UserStateUpdatedNotification);
}

FacebookManager::ManagerState FacebookManager::State() { return *shared ? (*shared)->currentState : Started; }
std::string FacebookManager::AccessToken() { return FacebookClient::AccessToken(); }
Sprite FacebookManager::ProfileSprite() { return *shared ? (*shared)->loggedInUserProfileImage : Sprite(); }

const FacebookManager::UserProfile* FacebookManager::CurrentUser() {
    return *shared && (*shared)->loggedInUser ? &*(*shared)->loggedInUser : nullptr;
}

bool FacebookManager::HasPermissions(const Permissions& scope) const {
    return currentState == Ready && std::ranges::all_of(scope, [this](const std::string& name) {
               return std::ranges::count(loggedInUser->permissions, name) > 0;
           });
}

// --- Signing in and out

bool FacebookManager::SignIn(SigninHandler handler) {
    if (!FacebookClient::IsLoggedIn()) return false;
    FacebookManager& manager = sharedManager();
    manager.ChangeState(SigningIn);
    manager.Info("Logged in, completing signin");
    manager.StartRoutine(manager.LoadUserData(std::move(handler)));
    return true;
}

void FacebookManager::ShowLoginUI(SigninHandler handler) {
    sharedManager().StartLoginToFacebook({"email"}, std::move(handler));
}

void FacebookManager::Signout() {
    FacebookClient::LogOut();
    if (State() != Ready && State() != LoadingUserData) return;
    ++(*shared)->_signOuts;
    (*shared)->ChangeState(Initialized);
}

void FacebookManager::StartLoginToFacebook(Permissions scope, SigninHandler handler) {
    Info("StartLoginToFacebook");
    StartRoutine(LoginToFacebook(std::move(scope), std::move(handler)));
}

Routine FacebookManager::LoginToFacebook(Permissions scope, SigninHandler handler) {
    Info("LoginToFacebook");
    Info("Waiting for initialization");
    while (currentState == Initializing) co_await NextFrame{};
    if (currentState == SigningIn) {
        Info("Waiting for sign-in to complete");
        co_await WaitForSigninToComplete(handler);
        co_return;
    }
    if (HasPermissions(scope)) {
        Info("Already logged in");
        co_return Answer(handler, Result::ResultWithSuccess());
    }

    if (currentState != Ready) AddMissing(scope, {"email", "public_profile"});
    Info("Logging in: {0}", Json::From(scope).Dump());
    ChangeState(SigningIn);
    const auto login = std::make_shared<WaitForSocialResult>();
    FacebookClient::LogInWithReadPermissions(scope, Completing(login));
    co_await login;

    const SocialResult& result = *login->result;
    Info("Login result: {0}", result.rawResult);
    if (result.cancelled) {
        Info("Facebook Login cancelled: {0}", result.rawResult);
        ChangeState(Initialized);
        Answer(handler, Result::ResultWithCancelled());
    } else if (!result.error.empty() || !FacebookClient::IsLoggedIn()) {
        ChangeState(Initialized);
        Error("Facebook Login Error: {0}", result.error);
        Answer(handler, Result::ResultWithError(ErrorOf(result)));
    } else {
        StartRoutine(LoadUserData({}));
        Answer(handler, Result::ResultWithSuccess());
    }
}

Routine FacebookManager::WaitForSigninToComplete(SigninHandler handler) {
    while (currentState == SigningIn) co_await NextFrame{};
    Info("Signin complete");
    if (currentState == LoadingUserData || currentState == Ready)
        co_return Answer(handler, Result::ResultWithSuccess());
    Answer(handler, currentState == Initialized ? Result::ResultWithCancelled()
                                                : Result::ResultWithError("Unknown login error"));
}

Routine FacebookManager::LoadUserData(SigninHandler handler) {
    Info("LoadUserData: ");
    ChangeState(LoadingUserData);
    Info("Loading user info");
    const unsigned signOuts = _signOuts;
    const auto answer = Ask(kProfileQuery);
    co_await answer;
    Log::Info("APICallback");
    if (signOuts != _signOuts) co_return Answer(handler, Result::ResultWithError("Signed out"));

    const SocialResult& result = *answer->result;
    const auto user = result.error.empty() ? ProfileIn(BodyOf(result)) : std::nullopt;
    if (!user) {
        Error("FacebookManager: {0}", result.rawResult.empty() ? result.error : result.rawResult);
        co_return Answer(handler, Result::ResultWithError(ErrorOf(result)));
    }
    loggedInUser = user;
    ChangeState(Ready);
    Answer(handler, Result::ResultWithSuccess());
    NotificationManager::PostNotification(this, SystemEventsHolder::UserProfileUpdated);
    NotificationManager::PostNotification(UserProfileUpdated);
    Info("Loading user profile picture");
    LoadProfilePicture();
    OnLoginCompleted->InvokeGuarded("FacebookManager.OnLoginCompleted", *user);
}

void FacebookManager::LoadProfilePicture() {
    const std::string id = loggedInUser->id, file = Format("fb-picture-{0}", id);
    if (auto cached = CacheManager::textureNamed(file, kPictureCategory, kPictureSeconds))
        return SetProfilePicture(Sprite::FromPixels(std::move(*cached), file));
    const std::string path =
        FacebookAvatarManager::GetPictureURL(id == FacebookClient::UserId() ? "me" : id, kPictureSize) +
        "&breaking_change=profile_picture";
    FacebookAvatarManager::FetchPicture(path, Bind(this, [this, id, file](std::optional<Pixels> picture) {
                                            if (!picture) return;
                                            Info("MyPictureCallback");
                                            CacheManager::setTextureNamed(*picture, file, kPictureCategory);
                                            if (id == loggedInUser->id)
                                                SetProfilePicture(Sprite::FromPixels(std::move(*picture), file));
                                        }));
}

void FacebookManager::SetProfilePicture(Sprite picture) {
    loggedInUserProfileImage = std::move(picture);
    NotificationManager::PostNotification(UserProfilePictureUpdated);
}

// --- The other calls

void FacebookManager::LogAppEvent(std::string_view eventName, std::optional<float> value,
                                  const std::optional<Json::Object>& parameters) {
    FacebookManager& manager = sharedManager();
    manager.StartRoutine(manager.LogWhenInitialized(std::string(eventName), value, parameters));
}

Routine FacebookManager::LogWhenInitialized(std::string name, std::optional<float> value,
                                            std::optional<Json::Object> parameters) {
    while (!FacebookClient::IsInitialized()) co_await NextFrame{};
    AppEventsClient::LogAppEvent(name, value, parameters);
}

void FacebookManager::RequestPermission(std::string permission, SigninHandler handler) {
    RequestPermissions({std::move(permission)}, std::move(handler));
}

void FacebookManager::RequestPermissions(Permissions permissions, SigninHandler handler) {
    StartLoginToFacebook(permissions, [=, this](const Result& result) {
        if (result.IsError()) {
            Error("Could not get requested permissions: {0}\n{1}", Join(permissions, ","), result.ErrorMessage());
        } else if (result.IsCancelled()) {
            Warning("Facebook is disabled");
        } else if (loggedInUser) {
            AddMissing(loggedInUser->permissions, permissions);
        }
        Answer(handler, result);
    });
}

void FacebookManager::ShareScreenShot(std::string message, const Pixels& texture, std::function<void(bool)> handler) {
    const FacebookClient::Form form{{"image", texture.EncodePng()},
                                    {"filename", Format("Hearts{0}.png", Random::Cosmetic().Range(0, 1'000'000))},
                                    {"message", std::move(message)}};
    const auto onPosted = [handler](const SocialResult& result) {
        if (!result.error.empty())
            Log::Error(Format("Photo upload failed: {0}\n\nPermissions: {1}", result.rawResult,
                              CurrentUser() ? Join(CurrentUser()->permissions, ",") : ""));
        handler(result.error.empty());
    };
    sharedManager().RequestPermission("publish_actions", [=](const Result& result) {
        result.IsSuccess() ? FacebookClient::Api("/me/photos", onPosted, form) : handler(false);
    });
}

void FacebookManager::FetchPurchaseData(std::vector<CatalogItem> catalogItems, PurchasesHandler handler) {
    sharedManager().StartRoutine(sharedManager().FetchPurchases(std::move(catalogItems), std::move(handler)));
}

Routine FacebookManager::FetchPurchases(std::vector<CatalogItem> catalogItems, PurchasesHandler handler) {
    while (currentState == Initializing || currentState == SigningIn) co_await NextFrame{};
    std::vector<std::string> addresses, objectIds;
    for (const CatalogItem& item : catalogItems)
        addresses.push_back(Http::Escape(PlayFabManager::GetFacebookPurchaseItemURL(item)));
    const auto pages = Ask("?scrape=true&ids=" + Join(addresses, ","));
    co_await pages;
    if (const std::string& error = pages->result->error; !error.empty()) {
        Log::Error(error);
        co_return handler(error, {});
    }

    Log::Info("FM: Success: " + pages->result->rawResult);
    std::map<std::string, std::string> itemIdByObject;
    if (const Json found = BodyOf(*pages->result); found.IsObject())
        for (const auto& [address, page] : found.Members()) {
            const std::string pageId = page["id"].ToText(), objectId = page["og_object"]["id"].ToText();
            itemIdByObject[objectId] = Split(pageId, '/').back();
            objectIds.push_back(Http::Escape(objectId));
        }
    const std::string query = "?ids=" + Join(objectIds, ",");
    const auto objects = Ask(query);
    co_await objects;

    std::string error = objects->result->error;
    OrderedMap<std::string, FacebookPurchase> found;
    if (error.empty() && !Guard("reading purchases", [&] { Json::Parse(objects->result->rawResult).ReadInto(found); }))
        error = "The answer can't be read";
    if (!error.empty()) {
        Error("FetchPurchaseObjects: Call to api with {0}: {1}", query, error);
        co_return handler(error, {});
    }
    std::vector<FacebookPurchase> purchases;
    for (auto& [objectId, purchase] : found) {
        for (const CatalogItem& item : catalogItems)
            if (item.ItemId == itemIdByObject[objectId]) purchase.catalogItem = item;
        purchases.push_back(std::move(purchase));
    }
    handler("", purchases);
}
