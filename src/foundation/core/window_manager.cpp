/*
 * Opens and closes the screens around a game: main menu, lobby, login dialogs and popups.
 * Initialize stores the managers that the other methods use and fills a table from popup data
 * classes to popups. Both ways out of a game, ForfeitGame and HardGoLobby, end in GoToLobby, which
 * loads the scene and has ShowLobby build a fresh presenter, model and view. Building that model
 * also settles which game modes are offered and whether the saved game is still usable.
 */
#include "foundation/core/window_manager.h"

#include "analytics/variable_getters.h"
#include "analytics/variable_manager.h"
#include "backend/login_dialogs.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "challenges/goals_system_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engagement/consent_service_manager.h"
#include "engagement/review_manager.h"
#include "engagement/rvoffer/rv_offer_popup_controller.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"
#include "lobby/levels/user_info.h"
#include "lobby/lobby_model.h"
#include "lobby/lobby_presenter.h"
#include "lobby/lobby_view.h"
#include "lobby/main_menu_window.h"
#include "round/powerups/unlock_power_up_popup.h"
#include "store/club/club_popups.h"
#include "store/free_store_manager.h"
#include "table/splash_load_screen.h"
#include "tournament/tournament_popup_manager.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/widgets/probe_network.h"

namespace {

constexpr const char* kInfoWindow = "idWindowInfo";

// The modes on offer, and the saved game if it is of one of them; any other saved game is discarded.
void OfferGameModes(LobbyModel& model) {
    model.GameModeCount =
        VariableManager::GetVariable(ABTestPredefinedVariable::GameModeCount, AB_gameModeCount::full_hearts_only);
    // Checked before use, because this count both picks the modes and is compared with the one in
    // the saved game.
    AB_gameModeCount::CheckForCorrect(model.GameModeCount);
    const std::vector<std::string> modes = AB_gameModeCount::GetNameGameModeByABvar(model.GameModeCount);

    SaveGameShortInfo& saved = model.SaveGameShortInfo;
    saved = SaveManager::GetSaveGameShortInfo();
    // Both must match: a game saved under another mode count is dropped even if its own mode is
    // still on offer.
    const bool fits = saved.gameModeCount == model.GameModeCount && std::ranges::count(modes, saved.gameModeName) > 0;
    if (saved.haveSaveData && !fits) {
        SaveManager::ClearGameInfoStatic();
        // Since this is a reference into the model, the reset also keeps the loop below, and the
        // lobby, from showing progress that has just been deleted.
        saved = {};
    }

    for (const std::string& mode : modes) {
        ItemGameModeModel& item = *model.listItemGameModeModel.emplace_back(std::make_shared<ItemGameModeModel>());
        item.gameModeName = mode;
        item.shortGameModeName = AB_gameModeCount::GetShortNameGameModeByABvar(mode);
        item.cardInfoGameMode = ResourcesHelper::GetCardInfoGameModeByTypeGame(mode).value();
        item.maxScore = GameData::EndScoreOfMode(mode);
        item.haveSaveProgress = saved.haveSaveData && saved.gameModeName == mode;
        // Score and league are filled in only for the mode of the saved game; the other items keep
        // their defaults.
        if (!item.haveSaveProgress) continue;
        item.currentPlayerScore = saved.playerScore;
        item.leagueId = saved.leagueId;
    }
}

}  // namespace

WindowManager::WindowManager() = default;
WindowManager::~WindowManager() = default;

// Has to run before popups, menu or lobby are shown, as they use the references stored here. The
// power-up manager isn't kept; it only goes to the unlock popup.
void WindowManager::Initialize(ISceneManager& sceneManager, IUIPopupManager& popupManager,
                               IPowerupManager& powerupManager, IUserInfo& userInfo,
                               GoalsSystemManager& goalsSystemManager, TutorialManager& tutorialManager,
                               NetCheckerManager& netCheckerManager, IStatisticsManager& statisticsManager) {
    _sceneManager = sceneManager;
    _popupManager = popupManager;
    _userInfo = userInfo;
    _goalsSystemManager = goalsSystemManager;
    _tutorialManager = tutorialManager;
    _netCheckerManager = netCheckerManager;
    _statisticsManager = statisticsManager;
    RegisterPopups(powerupManager);
    LogUtils::Log("Initialize WindowManager", "red");
    NotificationManager::AddObserver(PlayFabManager::LoginNotification, this,
                                     [this](const Notification&) { havePlayFabManagerData = true; });
}

// Makes the popup and ties it to its data class. The shared pointer in _ownPopups keeps it alive
// for as long as this manager exists; the table is only for finding it.
template <class Data, class Popup, class... Args>
void WindowManager::RegisterPopup(Args&... args) {
    _ownPopups.push_back(std::make_shared<Popup>(args...));
    _popupsByUIPopupData.emplace_back(typeid(Data), *_ownPopups.back());
}

// The order of these calls is the order in which popups are asked on entering the lobby, so moving
// a line changes who comes first.
void WindowManager::RegisterPopups(IPowerupManager& powerupManager) {
    RegisterPopup<ConsentPopupData, ConsentPopupController>();
    RegisterPopup<TournamentUIPopupData, TournamentPopupManager>();
    RegisterPopup<ChallengesUIPopupData, ChallengesPopupController>();
    RegisterPopup<UnlockPowerUpUIPopupData, UnlockPowerUpUIPopup>(powerupManager);
    RegisterPopup<SubscriptionInterstitialUIPopupData, SubscriptionLobbyDialogueController>();
    RegisterPopup<ReSubscriptionUIPopupData, ResubscriptionDialogController>();
    RegisterPopup<RVOfferUIPopupData, RVOfferPopupController>();
    RegisterPopup<FreeStoreUIPopupData, FreeStorePopupController>();
    // Added to the table directly, because this popup isn't made here and _ownPopups has no share
    // in it.
    _popupsByUIPopupData.emplace_back(typeid(ReviewUIPopupData), ReviewManager::WorkAroundInitialization(*this));
}

IUIPopup& WindowManager::PreparePopup(const BaseUIPopupData& data) {
    for (const auto& [type, popup] : _popupsByUIPopupData) {
        // Compares exact classes: data of a class derived from a registered one finds no popup. If
        // a class were registered twice, the first entry would win.
        if (type != typeid(data)) continue;
        popup->SetPopupData(data);
        return *popup;
    }
    const std::string message = Format("Can't find {0} for {1}. Please register popup in {2} method", "IUIPopup",
                                       TypeName(typeid(data)), "RegisterPopups");
    // Logged before the throw, so the message is on record even if a caller catches the exception.
    ServiceLogCommand::Instance().AddLog(message);
    throw std::out_of_range(message);
}

void WindowManager::ShowPopup(const BaseUIPopupData& data) { _popupManager->ShowPopup(PreparePopup(data)); }

void WindowManager::CheckAndStartShowPopupsAfterEnteredInLobby() {
    _popupManager->Release();
    // The queue is stopped while the popups are asked in turn and started after the last one, so
    // what they queue is handled together.
    _popupManager->StopQueuePopup();
    for (const auto& [type, popup] : _popupsByUIPopupData) popup->CheckIsCanBeShown(*_popupManager);
    _popupManager->StartQueuePopup();
}

// A presenter whose view has gone counts as closed, so ShowMainMenu can replace it without a call
// to CloseMainMenu.
bool WindowManager::IsMainMenuOpened() const {
    return _mainMenuWindowPresenter && _mainMenuWindowPresenter->IsViewExist();
}

void WindowManager::ShowMainMenu(std::shared_ptr<MainMenuWindowModel> model) {
    if (IsMainMenuOpened()) return;
    // Completes the caller's model in place. This has to happen before Setup, which receives the
    // model together with the view.
    model->netCheckerManager = _netCheckerManager;
    model->typeWindowInfoModel = kInfoWindow;
    model->soundData = SoundSaver::GetSoundData();
    model->actionForfeit = Bind(this, &WindowManager::ForfeitGame);
    model->actionGoLobby = Bind(this, &WindowManager::HardGoLobby);
    _mainMenuWindowPresenter = std::make_shared<MainMenuWindowPresenter>("VER", "ID");
    _mainMenuWindowPresenter->Setup(model, TemplateRegistry::GetNewObjectByType<MainMenuWindowView>(model->typeView));
}

void WindowManager::CloseMainMenu() {
    // The member is emptied before CloseMenu runs. Code called during the closing already sees the
    // menu as closed, and a menu it opens isn't overwritten afterwards.
    if (IsMainMenuOpened()) std::exchange(_mainMenuWindowPresenter, nullptr)->CloseMenu();
}

void WindowManager::ShowLobby() {
    HideSplashScreen();
    _lobbyPresenter = std::make_shared<::LobbyPresenter>();
    // Set before the model and the view are made, so whatever asks for the lobby's presenter
    // during Setup finds the new one, not its predecessor.
    LobbyPresenter = _lobbyPresenter.get();
    const std::shared_ptr<LobbyModel> model = GetLobbyModel();
    const Ref<LobbyView> view = TemplateRegistry::GetNewObjectByType<LobbyView>(LobbyView::TemplateId);
    // The model needs these two objects from the view, so the view has to exist before Setup joins
    // them.
    model->ParentCanvas = view->canvas;
    model->ParentForLobby = view->parentForLobby;
    AppController::SharedController()->UpdateCurrentState(AppController::ApplicationState::MainMenu);
    _lobbyPresenter->Setup(model, view);
}

std::shared_ptr<LobbyModel> WindowManager::GetLobbyModel() {
    auto model = std::make_shared<LobbyModel>();
    model->TypeNewGameConfirm = "idNewGameConfirmPrefab";
    model->TypeWindowInfoView = kInfoWindow;
    model->UserInfo = _userInfo;
    model->TutorialManager = _tutorialManager;
    model->WindowManager = this;
    model->PopupManager = _popupManager;
    model->SceneManager = _sceneManager;
    model->GoalsSystemManager = _goalsSystemManager;
    model->statisticsManager = _statisticsManager;
    model->SoundData = SoundSaver::GetSoundData();
    // Not a mere read: it may delete a saved game that no longer fits the modes on offer.
    OfferGameModes(*model);
    return model;
}

// The order matters: observers hear of the forfeit first, then the save is cleared and the
// tutorial ended, and only then does the network probe start. The game is therefore given up even
// if the probe takes long.
void WindowManager::ForfeitGame() {
    GameForfeited.Invoke();
    SaveManager::ClearGameInfoStatic();
    _tutorialManager->SetEndTutorialGame();
    // Outside the tutorial there may be no slides, hence the test.
    if (const auto slides = *TutorialOnGameScene::inst) slides->SetPlayerSeeSlides();

    ProbeNetwork(Bind(this, [this](bool online) {
        // Offline, the reload is skipped and the lobby loads at once.
        if (!online) return GoToLobby();
        ActivityOverlay::Show();  // the answer may be long in coming; it goes with the scene
        // The callback takes any arguments and ignores them, so the lobby loads whatever the
        // reload reports.
        PlayFabManager::ReloadInventory(Bind(this, [this](const auto&...) { GoToLobby(); }));
    }));
}

// Leaves the saved game alone and doesn't reload the inventory, so the lobby can offer to
// continue.
void WindowManager::HardGoLobby() {
    _tutorialManager->SetEndTutorialGame();
    GoToLobby();
}

void WindowManager::GoToLobby() {
    // ShowLobby is passed on as the callback, not called here, because its view belongs in the new
    // scene.
    _sceneManager->LoadScene(Constants::nameLobbyScene, Bind(this, &WindowManager::ShowLobby));
}

void WindowManager::ShowSplashScreen() { SplashLoadScreen::Show(); }

void WindowManager::HideSplashScreen() {
    // Without a splash screen this does nothing, so ShowLobby and the login dialog can call it
    // unconditionally.
    if (const auto splash = *SplashLoadScreen::inst) splash->HideSplashScreen({});
}

void WindowManager::ShowLoginScreenDialog(Callback guestLogin, Callback appleLogin, Callback facebookLogin) {
    HideSplashScreen();
    // Kept so that HideLoginScreenDialog can close it.
    _loginScreenDialog =
        LoginScreenDialog::Show(std::move(guestLogin), std::move(appleLogin), std::move(facebookLogin));
}

void WindowManager::HideLoginScreenDialog() {
    // Empties the member first, so a second call finds nothing to close.
    if (const auto dialog = std::exchange(_loginScreenDialog, nullptr)) dialog->CloseDialog();
}

// Keeps no reference to the dialog, so this class has no way to close it later.
void WindowManager::ShowLoadProfileDialog() { LoginLoadDataDialog::Show(); }
