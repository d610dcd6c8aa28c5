/*
 * Builds and runs three sign-in dialogs: a choice between this game and a saved one, a prompt that
 * invites a guest, and the login screen. For each, a static Build lays out the template and stores
 * refs to its controls, and Show loads that template by id and stores the handlers. SetupDialog
 * then connects the buttons, so it needs the refs from Build. The prompt keeps the date and count
 * of its displays in local storage, and its next Show decides from them whether it is due. The
 * prompt signs in through AuthorizationService, while the login screen only runs the actions it
 * was given.
 */
#include "backend/login_dialogs.h"

#include "analytics/analytics_data.h"
#include "analytics/ftue_analytics.h"
#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/authorization_service.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engagement/consent_service_manager.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/util/event_names.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/resources_helper.h"
#include "services/device.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kLoadDataId = "idLoadDataDialog";
constexpr const char* kPromptId = "idLoginPromptDialog";
constexpr const char* kScreenId = "idLoginScreenDialog";

constexpr const char* kDisplayedKey = "fbloginprompt-displayed";
constexpr const char* kDisplayCountKey = "fbloginprompt-display-count";

// The id given here has to be the one that Show passes to LoadTemplate, which is why both use the
// constant.
const Template loadData(kLoadDataId, LoginLoadDataDialog::Build);
const Template prompt(kPromptId, LoginPromptDialog::Build);
const Template screen(kScreenId, LoginScreenDialog::Build);

const Sample loadDataSample(kLoadDataId, [](SceneObject&) {
    SceneObject::Create("LeagueManager").Add<LeagueManager>();
    // A local is enough, because Show copies what it needs into the labels and pictures before it
    // returns. The LeagueManager comes first, as the league icons are looked up through it.
    LoginResult other;
    other.InfoResultPayload = {.UserData = UserDataMap{{"leagueType", {"difficultyLevel11"}}},
                               .UserVirtualCurrency = CurrencyMap{{"GM", 1'001'240}},
                               .PlayerStatistics = {{"experienceLevel", 127}}};
    LoginLoadDataDialog::Show(&other);
});

const IAccountInfo& Account() { return AuthorizationManager::Instance().AccountInfo(); }

void PostFirstTimeStep(PresentableCanvas* dialog, std::string source) {
    NotificationManager::PostNotification(dialog, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, std::move(source), "Common"});
}

UserAuthorizationAccountData AddAccountPanel(SceneObject& board, std::string title, float x) {
    SceneObject& row = AddRow(board, {{454, 456}, {x, -424}, anchor::Top}).Object();
    AddPicture(row, "window_wide_dusk", {{418, 220}, {0, -138}, anchor::Top}).mode = Image::Mode::Stretched;
    // The level and gem texts start empty and the icon without a picture. SetUserData fills them
    // in later through the refs returned here.
    UserAuthorizationAccountData account;
    account.leagueIconImage = AddPicture(row, nullptr, {{220, 220}, {0, -156}, anchor::Top});
    AddPlaque(row, std::move(title), {{280, 56}, {0, -6}, anchor::Top});
    AddText(row, "LEVEL", type::Caption(), {{140, 36}, {-124, -310}, anchor::Top});
    AddText(row, "GEMS", type::Caption().Aligned(anchor::Left), {{140, 36}, {26, -310}, anchor::Top});
    SceneObject& badge = AddPicture(row, "badge_level", {{100, 100}, {-124, -384}, anchor::Top}).Object();
    account.userLevelText = AddText(badge, "", type::Number(46).Colored(color::OnGold), {{68, 56}});
    AddPicture(row, "gem", {{64, 64}, {-16, -384}, anchor::Top});
    account.gemsCountText =
        AddText(row, "", type::Number(52).Aligned(anchor::Left), {{184, 64}, {118, -384}, anchor::Top});
    return account;
}

// A null league is allowed: LeagueManager then supplies one to take the icon from.
Sprite IconOf(const League* league) {
    return ResourcesHelper::GetSpriteInfoByName((league ? *league : LeagueManager::LeagueOrCurrent("")).IconDif());
}

const League* LeagueIn(const std::optional<UserDataMap>& userData) {
    // This stands when there is no user data, no leagueType record in it, or a value on which
    // ParseLeagueType throws, since type is assigned only once the parse has returned.
    LeagueType type = LeagueType::difficultyLevel01;
    if (const UserDataRecord* record = userData ? userData->Find("leagueType") : nullptr)
        Guard("reading the other account's league", [&] { type = LeagueManager::ParseLeagueType(record->Value); });
    return LeagueManager::GetLeagueByType(type);
}

// Sits on the animator's Shown state, so the consent flow is asked for when the screen has reached
// that state and not while it is being set up.
class LoginScreenIdleEnterDialog : public StateBehaviour {
    void OnStateEnter(Animator& animator, const AnimatorState&) override {
        if (const auto dialog = animator.Object().GetAbove<LoginScreenDialog>()) dialog->PopupShown();
    }
};

}  // namespace

// Const although it changes what is displayed, because only the objects behind the refs change.
// The const SetupAccountsData depends on that.
void UserAuthorizationAccountData::SetUserData(int userLevel, const Sprite& leagueIconSprite, int gemsCount) const {
    userLevelText->SetText(std::to_string(userLevel));
    leagueIconImage->sprite = leagueIconSprite;
    // An empty sprite switches the image off, and a later call with a real one switches it on
    // again.
    leagueIconImage->SetEnabled(bool(leagueIconSprite));
    gemsCountText->SetText(std::to_string(gemsCount));
}

// --- Which account

void LoginLoadDataDialog::Show(const LoginResult* data, Handler handler) {
    LoginLoadDataDialog& dialog = *LoadTemplate<LoginLoadDataDialog>(kLoadDataId);
    dialog.userChoiceResultHandler = std::move(handler);
    dialog.SetupDialog();
    // Without data the saved side comes from a default LoginResult, which gives level 0, 0 gems
    // and the icon for difficultyLevel01.
    dialog.SetupAccountsData(data ? *data : LoginResult());
}

void LoginLoadDataDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<LoginLoadDataDialog>();
    DialogPanel panel(root, {1060, 760});
    SceneObject& board = panel.Object();
    panel.Ribbon("SAVED GAME FOUND", 900);
    AddText(board, "LOAD gives up this game for good. CANCEL keeps it.", type::Body(), Box::Band(56, 120, 80));
    dialog.currentUserData = AddAccountPanel(board, "THIS GAME", -243);
    dialog.loadUserData = AddAccountPanel(board, "SAVED GAME", 243);
    dialog.cancelBtn = AddButton(board, ButtonKind::Paper, "CANCEL", {{404, kButton}, {-243, 4}, anchor::Bottom});
    dialog.loadGameBtn = AddButton(board, ButtonKind::Go, "LOAD", {{404, kButton}, {243, 4}, anchor::Bottom});
}

void LoginLoadDataDialog::SetupDialog() {
    Object().KeepAcrossLoads();  // a sign-in waits for its answer
    loadGameBtn->onClick.Add(this, &LoginLoadDataDialog::LoadDataFromSavedAccountButtonPress);
    cancelBtn->onClick.Add(this, &LoginLoadDataDialog::CanselButtonPress);
    // Back counts as CANCEL, so leaving this way answers the handler too.
    TakeBackKey([this] { CanselButtonPress(); });
}

void LoginLoadDataDialog::SetupAccountsData(const LoginResult& data) const {
    // This side comes from the running session, the other one from the login result alone. Loading
    // nothing here keeps the current game untouched until the player has answered.
    currentUserData.SetUserData(PlayFabDataStore::sessionInfo().experienceLevel,
                                IconOf(PlayFabDataStore::leagueInfo().current()), PlayFabManager::CoinBalance());

    const GetPlayerCombinedInfoResultPayload& other = data.InfoResultPayload;
    const auto level = std::ranges::find(other.PlayerStatistics, "experienceLevel", &StatisticValue::StatisticName);
    const int* gems = other.UserVirtualCurrency ? other.UserVirtualCurrency->Find("GM") : nullptr;
    // A missing statistic or currency is shown as 0. The sample's experienceLevel of 127 and GM of
    // 1'001'240 appear as 127 and 1001240, without separators.
    loadUserData.SetUserData(level == other.PlayerStatistics.end() ? 0 : level->Value, IconOf(LeagueIn(other.UserData)),
                             gems ? *gems : 0);
}

void LoginLoadDataDialog::LoadDataFromSavedAccountButtonPress() {
    // The handler moves out of the dialog into the lambda, so it outlives the dialog, which closes
    // below while the confirmation is still open. The member is left empty, so a cancel during the
    // closing animation can't answer as well.
    const auto answer = [handler = std::exchange(userChoiceResultHandler, {})](bool keepCurrent) {
        if (handler) handler(keepCurrent);
    };
    // The first callback answers false, which gives up the current game, and the second answers
    // true, which keeps it.
    ConfirmationCanvas::ShowConfirmationLoadAccData([answer] { answer(false); }, [answer] { answer(true); }, {});
    CloseDialog();
}

void LoginLoadDataDialog::CanselButtonPress() {
    // Emptied before the call, so that the button and the back key together give one answer at
    // most.
    if (const Handler handler = std::exchange(userChoiceResultHandler, {})) handler(true);
    CloseDialog();
}

// --- The prompt

void LoginPromptDialog::Show(Callback handler) {
    // When no prompt is due the handler still runs, so a caller can put its next step there
    // without asking whether anything was shown.
    if (SkipDisplayPromptDialog()) {
        if (handler) Guard("the handler of the login prompt", handler);
        return;
    }
    // SetupDialog isn't called here as in the other two dialogs, because OnCreated does it and
    // counts the display.
    LoadTemplate<LoginPromptDialog>(kPromptId)->completionHandler = std::move(handler);
    FtueAnalytics::Send_login_popup_2();
}

bool LoginPromptDialog::SkipDisplayPromptDialog() {
    // Only Facebook is checked, so a player signed in with Apple alone can still be invited. A
    // prompt that has no stored date is due at once.
    return Account().LoginedToFacebook() ||
           (HasBeenDisplayed() && SecondsSinceLastDisplayed() < DisplayTimeThreshold());
}

std::optional<UtcTime> LoginPromptDialog::LastDisplayedDate() {
    // SetLastDisplayDate stores a UtcTime under this key and it is read back as text, so the
    // stored form has to stay ISO. No value means never displayed.
    return ParseIsoTime(StorageManager::LocalValue<std::string>(kDisplayedKey));
}

int LoginPromptDialog::DisplayCount() { return StorageManager::LocalValue<int>(kDisplayCountKey); }

double LoginPromptDialog::SecondsSinceLastDisplayed() {
    // Without a date this counts from the default UtcTime, a very long time. A device clock set
    // back makes it negative, which is below the threshold, so the prompt waits.
    return std::chrono::duration<double>(Clock::UtcNow() - LastDisplayedDate().value_or(UtcTime())).count();
}

double LoginPromptDialog::DisplayTimeThreshold() {
    constexpr int kDaysAfterEveryThree[] = {1, 2, 7, 14};
    // The count already includes the last display. Counts 1 and 2 wait 1 day, 3 to 5 wait 2 days
    // (172800 seconds), 6 to 8 wait 7, and from 9 on it is 14. The clamp keeps counts of 12 and
    // more inside the table.
    return kDaysAfterEveryThree[std::clamp(DisplayCount() / 3, 0, 3)] * 86400.0;
}

bool LoginPromptDialog::AppleIsAvailable() { return services::Device::IsIPhone() && !Account().LoginedToApple(); }

// The date starts the wait and the count sets its length, so the two are written together.
void LoginPromptDialog::SetLastDisplayDate() {
    StorageManager::SetLocalValue(kDisplayedKey, Clock::UtcNow());
    StorageManager::SetLocalValue(kDisplayCountKey, DisplayCount() + 1);
}

void LoginPromptDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<LoginPromptDialog>();
    DialogPanel panel(root, {1060, 460});
    panel.Emblem("cloud_save");
    panel.Title("KEEP YOUR GAME");
    panel.Text("Sign in, and your level, league and gems are kept with your account.");
    auto buttons = panel.Buttons();
    dialog.appleSignInBtn = buttons.Secondary("APPLE SIGN IN");
    dialog.fbSignInBtn = buttons.Primary("SIGN IN");
    dialog.closeBtn = panel.CloseButton();
}

// Build must have run, since SetupDialog dereferences the button refs. The display is counted
// here, whatever the player does next.
void LoginPromptDialog::OnCreated() {
    SetupDialog();
    PresentableCanvas::OnCreated();
    SetLastDisplayDate();
}

void LoginPromptDialog::SetupDialog() {
    appleSignInBtn->onClick.Add(this, &LoginPromptDialog::AppleSignInBtnPress);
    fbSignInBtn->onClick.Add(this, &LoginPromptDialog::FbLoginInBtnPress);
    closeBtn->onClick.Add(this, &LoginPromptDialog::CloseBtnPress);
    TakeBackKey([this] { CloseBtnPress(); });
    // Buttons that don't apply are hidden rather than left out, so the refs connected above are
    // valid on every device.
    appleSignInBtn->Object().SetActive(AppleIsAvailable());
    fbSignInBtn->Object().SetActive(!Account().LoginedToFacebook());
}

// Doesn't close the dialog itself: CloseDialog is handed to AuthorizationService, which decides
// when to call it. The analytics lambda captures nothing, so it doesn't depend on the dialog.
void LoginPromptDialog::AppleSignInBtnPress() {
    AuthorizationService::SignIn(
        EnumAuthorizationType::SIWA, [] { FtueAnalytics::Send_login_popup_2_complete("SIWA"); },
        Bind(this, &LoginPromptDialog::CloseDialog));
}

void LoginPromptDialog::FbLoginInBtnPress() {
    AuthorizationService::SignIn(
        EnumAuthorizationType::FB, [] { FtueAnalytics::Send_login_popup_2_complete("FB"); },
        Bind(this, &LoginPromptDialog::CloseDialog));
}

// Also reached by the back key. Dismissing is reported as Guest, beside SIWA and FB for the
// sign-ins.
void LoginPromptDialog::CloseBtnPress() {
    PostFirstTimeStep(this, "DismissLoginScreen");
    FtueAnalytics::Send_login_popup_2_complete("Guest");
    AuthorizationManager::SetLoadDataPopupIsAvailable(true);
    CloseDialog();
}

// --- The login screen

Ref<LoginScreenDialog> LoginScreenDialog::Show(Callback guestLogin, Callback siwaLogin, Callback fbLogin,
                                               Callback callback) {
    const auto dialog = LoadTemplate<LoginScreenDialog>(kScreenId);
    dialog->_actionGuestLogin = std::move(guestLogin);
    dialog->_actionSiwaLogin = std::move(siwaLogin);
    dialog->_actionFbLogin = std::move(fbLogin);
    dialog->completionHandler = std::move(callback);
    SendAnalytics();
    dialog->SetupDialog();
    // The opener needs this ref to close the screen after a sign-in, as only the guest button does
    // so itself.
    return dialog;
}

void LoginScreenDialog::SendAnalytics(std::string_view result) {
    // An empty result reports that the screen was opened, any other what was chosen there.
    result.empty() ? FtueAnalytics::Send_login_popup() : FtueAnalytics::Send_login_popup_complete(result);
}

void LoginScreenDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<LoginScreenDialog>();
    SceneObject& content = ModalScreen(root).Object();
    AddPicture(content, "splash_back", Box::Fill()).mode = Image::Mode::Covering;
    AddPicture(content, "glow", {{1000, 1000}, {0, 120}}, color::GoldLight.WithAlpha(0.45f));
    AddPicture(content, "logo", {{640, 640}, {0, 140}});
    SceneObject& row = AddBox(content, "Buttons", Box::Band(kButton, 923));
    row.Add<HorizontalLayout>(32);
    // Three buttons of 404 with gaps of 32 take 1276 on an iPhone. Elsewhere two of 500 are
    // visible and take 1032.
    const Box button{{services::Device::IsIPhone() ? 404.0f : 500.0f, kButton}};
    dialog.appleSignInBtn = AddButton(row, ButtonKind::Paper, "APPLE SIGN IN", button);
    // Made on every device and only hidden, because SetupDialog connects it without asking.
    dialog.appleSignInBtn->Object().SetActive(services::Device::IsIPhone());
    dialog.fbSignInBtn = AddButton(row, ButtonKind::Paper, "SIGN IN", button);
    dialog.guestSignInBtn = AddButton(row, ButtonKind::Go, "PLAY AS GUEST", button);
}

void LoginScreenDialog::SetupDialog() {
    guestSignInBtn->onClick.Add(this, &LoginScreenDialog::GuestLoginBtnPress);
    appleSignInBtn->onClick.Add(this, &LoginScreenDialog::AppleSignInBtnPress);
    fbSignInBtn->onClick.Add(this, &LoginScreenDialog::FbLoginBtnPress);
    PostFirstTimeStep(this, "LoginScreen");
    // The object has to carry an Animator with a state of this name.
    Object().Get<Animator>()->State("Shown").Add<LoginScreenIdleEnterDialog>();
}

void LoginScreenDialog::PopupShown() { ConsentServiceManager::ShowConsentFlowByPlace("LoginScreen"); }

// A missing action is skipped but the choice is still reported. After the action only result is
// read, so the action may close the dialog.
void LoginScreenDialog::Run(const Callback& action, std::string_view result) {
    if (action) action();
    SendAnalytics(result);
}

void LoginScreenDialog::GuestLoginBtnPress() {
    Run(_actionGuestLogin, "Guest");
    CloseDialog();
}

void LoginScreenDialog::CloseDialog() {
    // Set on closing and not in Show, so a game that ends with the screen still open hasn't set it
    // here.
    LocalUserSettings::SetLoginScreenDisplayed(true);
    AnimateOut();
}
