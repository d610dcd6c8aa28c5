/*
 * Builds the menu window for the lobby and the table, and wires its buttons to sound, account
 * sign-in and the ways out of a game. The views lay out the controls and keep references to them;
 * the presenter attaches the handlers in DoSetView and opens the window. Answers that arrive later
 * may find the window destroyed, so callbacks that touch it go through Bind or test _view. Account
 * changes bypass the presenter: the view observes them itself and lays its rows out again.
 */
#include "lobby/main_menu_window.h"

#include "backend/authorization_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "engine/system/unicode.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "lobby/lobby_utilities.h"
#include "lobby/resources_helper.h"
#include "services/device.h"
#include "table/game_hearts_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/probe_network.h"

using namespace house;

namespace {

constexpr float kMenuWidth = 760, kRowWidth = 560, kRowGap = 24, kRibbonWidth = 520;
// The window is as high as these two margins plus the scaled column, so it never grows past 105 +
// 690 + 124 = 919.
constexpr float kAboveRows = 105, kBelowRows = 124;
constexpr float kRowsAtMost = 690;  // a longer column shrinks

const Template lobbyMenu("idWindowMainMenuViewLobbyPrefab", MainMenuWindowView::Build);
const Template gameMenu("idWindowMainMenuViewGamePrefab", WindowMainMenuViewGame::Build);
const Template infoWindow("idWindowInfo", WindowInfoView::Build);

// Below the sound button and the rows added before, above the two account panels.
StockButton& AddGameRow(SceneObject& rows, ButtonKind kind, std::string text, Sprite symbol) {
    StockButton& button = AddButton(rows, kind, std::move(text), {{kRowWidth, kButton}});
    button.SetSymbol(std::move(symbol));
    // The new button is appended last and then moved up past the two account panels, which must
    // therefore stay the last children. With sound, Facebook and Apple in place, the first game
    // row makes four children and moves to index 1, the next makes five and moves to index 2, so
    // rows appear in the order of the calls.
    button.Object().SetSiblingIndex(rows.ChildCount() - 3);
    return button;
}

StockButton& AddAccountButton(SceneObject& accountPanel, std::string text) {
    // Fills the whole panel, so the sign-in and sign-out buttons of an account lie over one
    // another and only one of them should be active.
    return AddButton(accountPanel, ButtonKind::Paper, std::move(text), {accountPanel.Size()});
}

void AddSmallPrint(SceneObject& panel) {
    const TextStyle style = type::Body(28).Colored(color::OnPaperSoft);
    const auto addLine = [&](std::string text, float x, float width) -> SceneObject& {
        // Anchored to the bottom edge, so both lines keep their distance from it when ArrangeRows
        // changes the window's height.
        return AddText(panel, std::move(text), style, {{width, 36}, {x, kBelowRows - 8}, anchor::Bottom}).Object();
    };
    addLine("Version " + services::Device::BundleVersion(), -215, 200);
    addLine("", 105, 420).Add<PlayFabIdLabel>();
}

// Under the spinner, which `link` dismisses; offline, the player is told so instead.
void LinkAccount(std::function<void(Callback dismissSpinner)> link) {
    // ShowActivity runs only after an online answer. From then on `link` must call what it is
    // given on failure as well as on success, or the spinner stays.
    ProbeNetwork([link = std::move(link)](bool online) {
        if (online) return link(ShowActivity());
        ErrorCanvas::ShowOfflineConnection();
    });
}

void ShowFacebookOutcome(const AuthorizationResultData& result) {
    // A sign-in the player broke off, "ByUser", ends without a message unless the state itself is
    // an error. Any other error text counts as a failure, even beside a success state.
    const std::string error = result.error.value_or("");
    if (result.state == EnumAuthorizationResultState::error || (!error.empty() && error != "ByUser")) {
        ErrorCanvas::ShowSynchronizeFail();
    } else if (result.state == EnumAuthorizationResultState::success && error.empty()) {
        SuccessfulCanvas::ShowSuccessfulFbLogin({});
    }
}

// The lambda keeps a reference to the template, so only templates that live as long as the program
// may be passed. Those used here are defined above the samples and are thus constructed before
// Names() is read.
Sample MenuSample(const Template& menu) {
    return {menu.Names().front(), [&menu](SceneObject& screen) {
                SoundSaver::Initialize(ResourcesHelper::soundList());
                auto model = std::make_shared<MainMenuWindowModel>();
                model->soundData = SoundSaver::GetSoundData();
                model->parent = screen;
                MainMenuWindowPresenter("", "").Setup(model,
                                                      Templates::Instantiate<MainMenuWindowView>(menu.Names().front()));
            }};
}

const Sample lobbyMenuSample = MenuSample(lobbyMenu), gameMenuSample = MenuSample(gameMenu);
const Sample infoSample("idWindowInfo", [](SceneObject& screen) {
    auto model = std::make_shared<InfoWindowModel>();
    model->parent = screen;
    model->bodyStr = "THE LOWEST SCORE WINS THE GAME";
    WindowInfoPresenter().Setup(model, Templates::Instantiate<WindowInfoView>("idWindowInfo"));
});

}  // namespace

SceneObject& MainMenuWindowView::BuildMenu(std::string closeText) {
    // Starts with no room for rows; ArrangeRows sets the height once it is known which rows are
    // active.
    DialogPanel window(Object(), {kMenuWidth, kAboveRows + kBelowRows}, {ModalKind::Window});
    window.Ribbon("MENU", kRibbonWidth);
    SceneObject& panel = window.Object();
    canvasGroup = panel.Get<CanvasGroup>();
    _rows = AddBox(panel, "Rows", {{}, {0, -kAboveRows}, anchor::Top});
    StockButton& sound = AddButton(*_rows, ButtonKind::Paper, "SOUND", {{kRowWidth, kButton}});
    soundImage = sound.SetSymbol("sound_2");
    // Silent, because the presenter plays the click itself after the level has changed.
    soundButton = sound.Silent();

    facebookPanel = AddBox(*_rows, "Facebook", {{kRowWidth, kTileButton}});
    fbLoginButton = AddAccountButton(*facebookPanel, "FACEBOOK SIGN IN");
    fbLogoutButton = AddAccountButton(*facebookPanel, "FACEBOOK SIGN OUT");
    applePanel = AddBox(*_rows, "Apple", {{kRowWidth, kTileButton}});
    appleLoginButton = AddAccountButton(*applePanel, "APPLE SIGN IN");
    appleLogoutButton = AddAccountButton(*applePanel, "APPLE SIGN OUT");
    // Stays inactive: ShowAccounts hides the whole Apple panel once that account is linked, so
    // there is no sign-out to offer.
    appleLogoutButton->Object().SetActive(false);

    AddSmallPrint(panel);
    closeButton = ButtonRow(panel).Primary(std::move(closeText));
    return *_rows;
}

void MainMenuWindowView::OnCreated() {
    // Needs the finished column: ShowAccounts uses the panels and buttons from BuildMenu, and the
    // height must count the game rows too.
    ShowAccounts();
    NotificationManager::AddObserver(AuthorizationManager::UPDATE_ACCOUNT_INFO, this,
                                     [this](const Notification&) { ShowAccounts(); });
}

void MainMenuWindowView::ShowAccounts() {
    const IAccountInfo& account = AuthorizationManager::Instance().AccountInfo();
    applePanel->SetActive(services::Device::IsIPhone() && !account.LoginedToApple());
    appleLoginButton->Object().SetActive(!account.LoginedToApple());
    fbLoginButton->Object().SetActive(!account.LoginedToFacebook());
    fbLogoutButton->Object().SetActive(account.LoginedToFacebook());
    // Hiding the Apple panel changes the number of rows, so the column has to close the gap and
    // the window has to shrink with it.
    ArrangeRows();
}

// Stacks the active rows downwards by their centers. Rows 100 and 80 high would sit at -50 and
// -164 and give a height of 228, as the gap after the last row counts too.
void MainMenuWindowView::ArrangeRows() {
    float height = 0;
    for (SceneObject* row : _rows->ChildSpan()) {
        if (!row->ActiveSelf()) continue;
        row->SetAnchoredPosition({0, -height - row->Size().y / 2});
        height += row->Size().y + kRowGap;
    }
    // The sound row is always active, so the height is above zero. A column of 750 is scaled by
    // 0.92 to fill exactly 690; a shorter one keeps its size.
    const float scale = std::min(1.0f, kRowsAtMost / height);
    _rows->SetScale(scale);
    canvasGroup->Object().SetSize(Vertical, kAboveRows + height * scale + kBelowRows);
}

void MainMenuWindowView::SetFbLogoutButtonInteractable(bool state) { fbLogoutButton->SetInteractable(state); }

void MainMenuWindowView::Build(SceneObject& root) { root.Add<MainMenuWindowView>().BuildMenu("CLOSE"); }

void MainMenuWindowView::VirtualStart() {
    // Goes through the button, so the key takes the same path to the presenter's CloseMenu as a
    // press does.
    TakeBackKey([this] { closeButton->Click(); });
}

void WindowMainMenuViewGame::Build(SceneObject& root) {
    auto& view = root.Add<WindowMainMenuViewGame>();
    SceneObject& rows = view.BuildMenu("RESUME");
    view.scaleParent = view.canvasGroup->Object().Parent();
    view.btnChallenges = AddGameRow(rows, ButtonKind::Paper, "CHALLENGES", "check");
    view.btnLobby = AddGameRow(rows, ButtonKind::Paper, "LOBBY", "home");
    view.btnForfeit = AddGameRow(rows, ButtonKind::Danger, "FORFEIT", "flag_forfeit");
}

void WindowMainMenuViewGame::VirtualStart() {
    MainMenuWindowView::VirtualStart();
    // Applies to the panel's parent and multiplies with the scale ArrangeRows gives the rows: a
    // column at 0.92 ends up at 0.828.
    if (Constants::isLowAspectRatio()) scaleParent->SetScale(0.9f);
}

void WindowInfoView::Build(SceneObject& root) {
    auto& view = root.Add<WindowInfoView>();
    DialogPanel panel(root, {920, 400}, {ModalKind::Window});
    panel.Ribbon("INFO", kRibbonWidth);
    view.bodyLabel = panel.Text();
    view.okButton = panel.Buttons().Primary("OK");
    view.TakeBackKey([&view] { view.okButton->Click(); });
}

void WindowInfoPresenter::DoSetView() {
    _view->okButton->onClick.Add(this, [this] {
        // Closes before the action runs, so that the action finds this window already dismissed.
        Close();
        if (_model->action) _model->action();
    });
    _view->bodyLabel->SetPlainText(_model->bodyStr);
    BaseWindowView::OpenInCenter(_view->Object(), *_model->parent);
}

// Does nothing without a window, which lets ShowInfoWindow call it before the first Setup.
void WindowInfoPresenter::Close() {
    if (_view) _view->Object().Destroy();
}

void MainMenuWindowPresenter::DoSetView() {
    ShowSoundLevel();
    _view->soundButton->onClick.Add(this, [this] {
        _model->soundData.SetNextSoundValue();
        ShowSoundLevel();
        SoundManager::PlaySound("GeneralUiClick");  // at the new level
    });
    // The lobby's view returns null from these three getters, so one presenter serves both menus.
    if (const Ref<Button> challenges = _view->GetBtnChallenges())
        challenges->onClick.Add(this, [this] { AfterProbe([this] { ShowChallengeWindow(); }); });
    if (const Ref<Button> forfeit = _view->GetBtnForfeit())
        forfeit->onClick.Add(this, &MainMenuWindowPresenter::AskToForfeit);
    if (const Ref<Button> lobby = _view->GetBtnLobby())
        lobby->onClick.Add(this, [this] { Leave(_model->actionGoLobby); });
    _view->closeButton->onClick.Add(this, &MainMenuWindowPresenter::CloseMenu);
    BaseWindowView::OpenInCenter(_view->Object(), *_model->parent);
    _view->fbLoginButton->onClick.Add(this, &MainMenuWindowPresenter::FbLoginPress);
    _view->fbLogoutButton->onClick.Add(this, &MainMenuWindowPresenter::FbLogoutPress);
    _view->appleLoginButton->onClick.Add(this, &MainMenuWindowPresenter::SiwaPress);
}

// Whatever its answer. The spinner keeps the player from another button meanwhile.
void MainMenuWindowPresenter::AfterProbe(Callback action) {
    ProbeNetwork(Bind(this, [this, action = std::move(action)](bool) {
        // The window can go while the probe is running; the action is then dropped, since it would
        // act on a menu that is no longer there.
        if (_view) action();
    }));
}

void MainMenuWindowPresenter::ShowChallengeWindow() {
    // Closing first also gives the table its menu button back and runs CloseCallback before the
    // popup is requested.
    CloseMenu();
    PopupManager::ShowPopupWithPreviousClosing(std::make_shared<ChallengesPopupController>());
}

void MainMenuWindowPresenter::FbLoginPress() {
    // Bound here so that the nested lambdas hold no bare `this`. The login may answer after the
    // menu has gone, and the spinner and the outcome must be dealt with even then.
    const Callback closeMenu = Bind(this, &MainMenuWindowPresenter::CloseMenu);
    LinkAccount([closeMenu](const Callback& dismissSpinner) {
        AuthorizationManager::Instance().LoginToFacebook([=](const AuthorizationResultData& result) {
            // The menu closes whatever the result, and before the outcome is shown, so that the
            // message does not share the screen with it.
            dismissSpinner();
            closeMenu();
            ShowFacebookOutcome(result);
        });
    });
}

void MainMenuWindowPresenter::FbLogoutPress() {
    // Switched off at once, so that a second press cannot start another probe and another
    // confirmation.
    _view->SetFbLogoutButtonInteractable(false);
    AfterProbe([this] {
        const auto signOut = [] { AuthorizationManager::Instance().LogoutFacebook(); };
        ConfirmationCanvas::ShowConfirmationLogoutAccData(signOut, {}, Bind(this, &MainMenuWindowPresenter::CloseMenu));
    });
}

void MainMenuWindowPresenter::SiwaPress() {
    // Captures nothing of the presenter, so a late answer needs no Bind. The menu stays open here,
    // and an UPDATE_ACCOUNT_INFO notification lets ShowAccounts remove the Apple row.
    LinkAccount([](const Callback& dismissSpinner) {
        AuthorizationManager::Instance().LoginToApple([=](const std::optional<std::string>& error) {
            if (error) {
                ErrorCanvas::ShowSynchronizeFail();
            } else {
                SuccessfulCanvas::ShowSuccessfulAppleLogin({});
            }
            dismissSpinner();
        });
    });
}

void MainMenuWindowPresenter::ShowSoundLevel() const { _view->soundImage->sprite = _model->soundData.GetSprite(); }

void MainMenuWindowPresenter::AskToForfeit() {
    ConfirmationCanvas::ShowConfirmationForfeitDialog(Bind(this, [this] { Leave(_model->actionForfeit); }),
                                                      Bind(this, &MainMenuWindowPresenter::CloseMenu), {});
}

// The menu stays, and holds the game, until the scene changes.
void MainMenuWindowPresenter::Leave(const Callback& action) {
    // Tested before the buttons are switched off: without an action no scene change would follow,
    // and the menu would be left unresponsive.
    if (!_view || !action) return;
    _view->canvasGroup->interactable = false;
    action();
}

void MainMenuWindowPresenter::CloseMenu() {
    // A late callback may come after the player has closed the menu; returning here keeps
    // CloseCallback from running again for the same window.
    if (!_view) return;
    _view->Object().Destroy();
    if (const auto table = GameHeartsManager::Instance()) table->SetActiveMenuBtn(true);
    if (_model->CloseCallback) _model->CloseCallback();
}

void MainMenuWindowPresenter::ShowInfoWindow(std::string_view text) {
    auto model = std::make_shared<InfoWindowModel>();
    model->parent = _model->parent;
    model->bodyStr = Unicode::ToUpper(text);
    // Must come before Setup, which gives the presenter a new view; after that, Close could no
    // longer reach the earlier window.
    _infoPresenter.Close();
    _infoPresenter.Setup(model, TemplateRegistry::GetNewObjectByType<WindowInfoView>(_model->typeWindowInfoModel));
}
