#include "backend/account_keys.h"
#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/manager/outbox.h"
#include "backend/manager/requests.h"
#include "backend/title_data.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "lobby/levels/level_manager.h"

using namespace play_fab;
using services::CloudSession;

namespace {

using State = PlayFabManager::State;
using SigninHandler = PlayFabManager::SigninHandler;

constexpr const char* kLoggedInWithFacebook = "pfm:loggedInWithFacebook";

Global<Ref<PlayFabManager>> shared;

const std::string& TitleId() {
    PlayFabManager::sharedManager();  // chooses it
    return connection->titleId;
}

void UpdateCurrentState(State state) {
    if (std::exchange(connection->currentState, state) != state)
        NotificationManager::PostNotification(PlayFabManager::StateChangedNotification);
}

// Whoever shows something of the former account lets go of it, even if the load that follows fails.
void AnnounceEmptiedMirror() {
    AccountKeys::OnSwitched->InvokeGuarded("AccountKeys.OnSwitched");
    PlayFabManager::UpdateInventory({});
    PlayFabManager::UpdateCurrencies(CurrencyMap{});
    NotificationManager::PostNotification(LevelManager::LevelUpdatedNotificaton);
    NotificationManager::PostNotification(LevelManager::ExperienceUpdatedNotifiation);
}

void TakeAccountInfo(const UserAccountInfo& info) {
    PlayFabManager::SetHasLoggedInWithFacebook(info.FacebookInfo && !info.FacebookInfo->FacebookId.empty());
    if (info.TitleInfo && !info.TitleInfo->DisplayName.empty())
        Store::SetPlayerProfile(PlayerProfileModel{info.TitleInfo->DisplayName});
}

bool IsMadeFrom(const TitleData& titleData, const StringMap& raw) {
    const StringMap own = titleData.ToJson().As<StringMap>();
    const auto isIn = [](const StringMap& map) {
        return [&map](const StringMap::Entry& entry) {
            const std::string* text = map.Find(entry.first);
            return text ? *text == entry.second : entry.second.empty();
        };
    };
    return std::ranges::all_of(own, isIn(raw)) && std::ranges::all_of(raw, isIn(own));
}

bool DiffersOnlyIn(const char* key, const TitleData& titleData, StringMap raw) {
    if (!raw.contains(key)) return false;
    raw[key] = titleData.ToJson()[key].ToText();
    return IsMadeFrom(titleData, raw);
}

// As a rule nothing but the seasons has changed, and reading it all would be most of what a login costs.
void TakeTitleData(const StringMap& raw) {
    if (IsMadeFrom(Store::titleData(), raw)) return Store::SetTitleData(Store::titleData());
    if (const char* seasons = "tournamentCrownsSeasonsConfig"; DiffersOnlyIn(seasons, Store::titleData(), raw))
        return Store::SetTitleData(Store::titleData().With(seasons, raw.at(seasons)));
    TitleData titleData(Json::From(raw).Dump());
    titleData.InitializeRawTitleData(raw);
    Store::SetTitleData(std::move(titleData));
}

void CompleteLogin(int loginCount, const SigninHandler& handler) {
    if (handler) AuthorizationLog().AddLog("Login CallBack");
    Inform(handler, PlayFabSigninResult::ResultWithSuccess());
    DeliverAllRewards();  // those of the last quit would look lost until the passes bring them
    // After another login the data that the subscribers wait for is still to come.
    if (loginCount != connection->loginCount || PlayFabManager::onLogin->IsEmpty()) return;
    std::exchange(*PlayFabManager::onLogin, {}).InvokeGuarded("PlayFabManager.onLogin");
    NotificationManager::PostNotification(PlayFabManager::LoginNotification);
}

// One part of the answer that can't be used doesn't cost the login.
void TakeIn(const Callback& step) {
    if (!Guard("PlayFabManager.HandleLogin", step)) AuthorizationLog().ErrorInLogic("Error in parsing");
}

void EnterAccount(const CloudSession& session, const LoginResult& login, const SigninHandler& handler) {
    const GetPlayerCombinedInfoResultPayload& payload = login.InfoResultPayload;
    AuthorizationLog().AddLog("Logined");
    connection->session = session;
    connection->isNewAccount = login.NewlyCreated;
    connection->hasHeardStatistics = false;
    const std::string formerAccount = Store::Owner();
    const bool isAnotherAccount = Store::ClaimFor(login.PlayFabId);
    if (isAnotherAccount) {
        ForgetPendingEvents();
        AccountKeys::Exchange(formerAccount, login.PlayFabId);
    }
    SendPushTokenAgain();

    TakeIn([&] { UpdateUserData(payload.UserData); });
    if (payload.AccountInfo) TakeAccountInfo(*payload.AccountInfo);
    DebugLog(login.NewlyCreated ? "(new account)" : "(existing account)");
    UpdateCurrentState(State::LoggedIn);
    if (isAnotherAccount) AnnounceEmptiedMirror();
    if (payload.AccountInfo) TakeIn([&] { AuthorizationManager::Instance().UpdateAccountInfo(*payload.AccountInfo); });
    if (payload.TitleData && !payload.TitleData->empty()) TakeIn([&] { TakeTitleData(*payload.TitleData); });

    PlayFabManager::StartLoadUserData([count = connection->loginCount, handler] { CompleteLogin(count, handler); });
    StartSyncLoop();
    LogPendingEvents();
    AuthorizationLog().AddLog("Out HandleLogin");
}

void FailLogin(const PlayFabError& error, const SigninHandler& handler) {
    const std::string text = "Error logging in player: " + error.ErrorMessage;
    error.Error == PlayFabErrorCode::JsonParseError ? Log::Error(text) : Log::Warning(text);
    AuthorizationLog().ErrorInLogic("Custom id Login error", error.GenerateErrorReport());
    connection->currentState = State::Idle;
    Inform(handler, PlayFabSigninResult::ResultWithError(error));
}

void HandleLogin(const CloudSession& session, const LoginResult* loginResult, const PlayFabError* error,
                 const SigninHandler& handler) {
    ++connection->loginCount;
    StopSyncLoop();
    PlayFabManager::EndVisit();
    if (error) return FailLogin(*error, handler);
    if (!session.IsLoggedIn() || loginResult->PlayFabId.empty())
        return FailLogin({PlayFabErrorCode::JsonParseError, "The answer names no account"}, handler);
    EnterAccount(session, *loginResult, handler);
}

// The visit begins with the request, so that a link that follows a failed one can't reach the game's own account.
void Visit(const std::string& request, const std::string& tokenName, const std::string& token,
           const GetPlayerCombinedInfoRequestParams& wanted, Reply<LoginResult> reply) {
    const Json::Object body{{tokenName, token},
                            {"TitleId", TitleId()},
                            {"CreateAccount", false},
                            {"InfoRequestParameters", Json::From(wanted)}};
    SendOn(connection->visit.emplace(), request, body, Reading(std::move(reply)));
}

}  // namespace

PlayFabManager& PlayFabManager::sharedManager() {
    if (!*shared) SceneObject::Create("PlayFabManager").Add<PlayFabManager>();
    return **shared;
}

void PlayFabManager::OnCreated() {
    if (*shared) return Object().Destroy();
    shared = this;
    connection->titleId = CloudSession::TitleId(AppController::IsDebug());
    Log::Info(" PlayFabSettings.TitleId = " + connection->titleId);
    Object().KeepAcrossLoads();
    Outbox::Shared();  // sorts out what the last run left
}

void PlayFabManager::OnPauseChanged(bool paused) {
    if (paused && IsLoggedIn()) Sync();
}

void PlayFabManager::SaveStoreForce() {
    if (Store::Save()) Preferences::Flush();
}

TitleData& PlayFabManager::TitleData() { return Store::titleData(); }

bool PlayFabManager::IsLoggedIn() { return connection->currentState == State::LoggedIn; }
std::string PlayFabManager::PlayFabId() { return connection->session.PlayerId(); }
const CloudSession& PlayFabManager::Session() { return connection->session; }
bool PlayFabManager::IsNewAccount() { return connection->isNewAccount && !connection->isLinkedAccount; }
void PlayFabManager::LinkedToAlreadyCreatedAccount() { connection->isLinkedAccount = true; }
bool PlayFabManager::HasLoginIdentifier() { return Preferences::HasKey("pfm:loginIdentifier"); }
bool PlayFabManager::HasLoggedInWithFacebook() { return Preferences::GetInt(kLoggedInWithFacebook) != 0; }
void PlayFabManager::SetHasLoggedInWithFacebook(bool value) { Preferences::SetInt(kLoggedInWithFacebook, value); }

GetPlayerCombinedInfoRequestParams PlayFabManager::StandardInfoRequestParams() {
    return {.GetUserAccountInfo = true, .GetUserData = true, .GetTitleData = true};
}

std::shared_ptr<WaitForPlayFabCompletion> PlayFabManager::Signin() {
    AuthorizationManager::Instance().CheckOnGenerateCustomID();
    auto wait = std::make_shared<WaitForPlayFabCompletion>();
    if (IsLoggedIn()) {
        wait->Complete();
        return wait;
    }
    DebugLog("_Signin");
    sharedManager().StartRoutine(Login([wait](const PlayFabSigninResult& result) {
        wait->error = result.error;
        wait->Complete();
    }));
    return wait;
}

Routine PlayFabManager::Login(SigninHandler handler) {
    DebugLog("Login");
    while (connection->currentState == State::LoggingIn) co_await NextFrame{};
    if (IsLoggedIn()) {
        Inform(handler, PlayFabSigninResult::ResultWithSuccess());
        co_return;
    }
    connection->currentState = State::LoggingIn;
    DebugLog("titleId: " + TitleId());
    AuthorizationLog().AddLog("Login");
    LoginWithCustomID(TitleId(), true, AuthorizationManager::CustomID(), handler);
}

// On a new session, which takes the old one's place only together with the mirror.
void PlayFabManager::LoginWithCustomID(const std::string& titleId, bool createAccount, const std::string& identifier,
                                       SigninHandler handler) {
    AuthorizationLog().AddLog("LoginWithCustomID");
    const Json::Object body{{"TitleId", titleId},
                            {"CreateAccount", createAccount},
                            {"CustomId", identifier},
                            {"InfoRequestParameters", Json::From(StandardInfoRequestParams())}};
    const CloudSession session;
    SendOn(session, "LoginWithCustomID", body,
           Reading<LoginResult>([session, handler](const LoginResult* result, const PlayFabError* error) {
               HandleLogin(session, result, error, handler);
           }));
}

void PlayFabManager::ReloginLoginWithCustomID(const std::string& customID, bool createAccount, SigninHandler handler) {
    AuthorizationLog().AddLog("ReloginLoginWithCustomID");
    LoginWithCustomID(TitleId(), createAccount, customID, std::move(handler));
}

void PlayFabManager::GetAccountInfo(Handler<const GetAccountInfoResult&> resultCallback, ErrorHandler errorCallback) {
    Send("GetAccountInfo", {}, Either(resultCallback, errorCallback));
}

void PlayFabManager::LinkFacebookID(const std::string& accessToken, bool forceLink,
                                    Handler<const EmptyResult&> resultCallback, ErrorHandler errorCallback) {
    Send("LinkFacebookAccount", Json::Object{{"AccessToken", accessToken}, {"ForceLink", forceLink}},
         Either(resultCallback, errorCallback));
}

void PlayFabManager::LinkApple(const std::string& accessToken, bool forceLink,
                               Handler<const EmptyResult&> resultCallback, ErrorHandler errorCallback) {
    Send("LinkApple", Json::Object{{"IdentityToken", accessToken}, {"ForceLink", forceLink}},
         Either(resultCallback, errorCallback));
}

void PlayFabManager::UnlinkFacebookAccount(Handler<const EmptyResult&> resultCallback, ErrorHandler errorCallback) {
    Send("UnlinkFacebookAccount", {}, Either(resultCallback, errorCallback));
}

void PlayFabManager::LoginWithFacebookID(const std::string& accessToken,
                                         const GetPlayerCombinedInfoRequestParams& infoRequestParameters,
                                         Handler<const LoginResult&> resultCallback, ErrorHandler errorCallback) {
    Visit("LoginWithFacebook", "AccessToken", accessToken, infoRequestParameters,
          Either(resultCallback, errorCallback));
}

void PlayFabManager::LoginWithApple(const std::string& appleIdentityToken,
                                    const GetPlayerCombinedInfoRequestParams& infoRequestParameters,
                                    Handler<const LoginResult&> resultCallback, ErrorHandler errorCallback) {
    Visit("LoginWithApple", "IdentityToken", appleIdentityToken, infoRequestParameters,
          Either(resultCallback, errorCallback));
}

void PlayFabManager::EndVisit() { connection->visit.reset(); }

void PlayFabManager::LinkCustomID(const std::string& customID, Handler<const EmptyResult&> resultCallback,
                                  ErrorHandler errorCallback) {
    SendOn(connection->visit.value_or(connection->session), "LinkCustomID",
           Json::Object{{"CustomId", customID}, {"ForceLink", true}}, Reading(Either(resultCallback, errorCallback)));
}
