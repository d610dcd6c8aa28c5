#include "lobby/lobby_presenter.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/ftue_analytics.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/statistics/statistic_extension.h"
#include "engagement/ads/ad_manager.h"
#include "engagement/consent_service_manager.h"
#include "engine/system/unicode.h"
#include "engine/ui/button.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "foundation/util/event_names.h"
#include "foundation/util/lobby_background_store.h"
#include "lobby/cards/item_promo.h"
#include "lobby/experience/earned_experience.h"
#include "lobby/leagues/difficulty_list.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/levels/user_info.h"
#include "lobby/lobby_model.h"
#include "lobby/lobby_view.h"
#include "lobby/main_menu_window.h"
#include "lobby/new_game_confirm.h"
#include "lobby/player_panel.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "services/service_settings.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_manager_auxiliary_getters.h"
#include "store/free_store_manager.h"
#include "store/ui_store_controler.h"
#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/tournament_data.h"
#include "tournament/tournament_manager.h"
#include "tournament/tournament_popup_manager.h"
#include "tutorial/ftue_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/platform/local_page.h"
#include "ui/widgets/android_back_button.h"

namespace {

constexpr const char* kClubCard = "idItemPromoSubscriptionView";
constexpr std::string_view kClubNews[] = {ClubSubscriptionManager::SubscriptionUpdateEvent,
                                          AdManager::InterstitialAdCompleted};

template <class Model, class View, class Presenter>
void SetupList(ListElementsPresenter<Presenter, Model, View>& list, std::vector<std::shared_ptr<Model>> models,
               ListView& view) {
    auto model = std::make_shared<ListElementsModel<Model, View>>();
    model->model = std::move(models);
    list.Setup(model, view);
}

}  // namespace

struct LobbyPresenter::Children {
    ListElementsPresenter<ItemGameModePresenter, ItemGameModeModel, ItemGameModeView> _gameModsElementsPresenter;
    ListElementsPresenter<ItemPromoPresenter, ItemPromoModel, ItemPromoView> _promoElementsPresenter;
    Ref<SceneObject> clubCard;
    PlayerPanelPresenter _playerPanelPresenter;
    WindowNewGameConfirmPresenter confirmation;
    WindowInfoPresenter info;
};

LobbyPresenter::LobbyPresenter() : _children(std::make_unique<Children>()) {}
LobbyPresenter::~LobbyPresenter() = default;

void LobbyPresenter::DoSetView() {
    NotificationManager::AddObserver(LeagueManager::LeagueProgressUpdated, this, LeagueProgressUpdated);
    NotificationManager::AddObserver(LeagueManager::LeagueUpReadyNotification, this,
                                     &LobbyPresenter::OpenWindowWhenLeagueUp);
    NotificationManager::AddObserver(PopupManager::BeginShowPopups, this, [this](auto&) { HidePlayButton(); });
    NotificationManager::AddObserver(PopupManager::EndShowPopups, this, [this](auto&) { ShowPlayButton(); });
    if (const auto leagues = *LeagueManager::inst) leagues->MakeOverduePromotion();
    EarnedExperience::Grant();
    AccountKeys::OnSwitchLoaded->Add(_view.Get(), EarnedExperience::Grant);
    WireButtons();
    _view->ShowPlayBtn(true);
    CreatePromoBlock();
    CreateGameModeBlock();
    _view->_itemUnlockProgressBlock->Setup(_model->UserInfo.Get());
    _view->_itemDifficultyStatusBlock->clickToLobbyPresenter.Add(this, &LobbyPresenter::LoadGameScene);
    _view->_itemDifficultyStatusBlock->Setup(_model->UserInfo, this);
    CreatePlayerWidget();
    SetBackground();
    _view->Enter();
}

void LobbyPresenter::OnSetup() {
    TournamentLog::Instance().AddLog("LOBBY LOAD");
    SetAndroidBackBtn();
    CheckOpenPopaps();
    if (FtueManager::IsFtueNow()) {
        SetInteractableView(false);
        if (!FtueManager::NeedEnterName() && FtueManager::NeedShowStepNewGame()) RunFtueStep();
    }
    using News = Tournament::TournamentNotifications;
    NotificationManager::AddObserver(News::TOURNAMENT_STATE_WAS_CHANGED, this, [this](auto&) { ShowIntroPopup(); });
    // At a start the lobby is there before the tournament, which runs only once this has been posted.
    NotificationManager::AddObserver(News::TOURNAMENT_DATA_WAS_UPDATED, this, [this](auto&) {
        Timers::After(_view.Get(), 0.1f, Bind(this, [this] {
                          if (TournamentManager::Instance().TournamentIsActivated()) ShowIntroPopup();
                      }));
    });
    AdManager::PrepareInterstitialBetweenAds("Lobby Setup");
    AdManager::LoadRewardedVideo(AdManager::RewardedAdLocation::OFFER_XP_BONUS);
    AdManager::DestroyBanner();
}

void LobbyPresenter::OnViewDestroy() { NotificationManager::RemoveObserver(this); }

void LobbyPresenter::WireButtons() {
    _view->backToGameModsBtn->onClick.Add(this, &LobbyPresenter::OpenGameAndPromoBlock);
    _view->playBtn->onClick.Add(this, &LobbyPresenter::OnClickPlayBtn);
    _view->mainMenuBtn->onClick.Add(this, &LobbyPresenter::OnClickMainMenuBtn);
    _view->challengesBtn->onClick.Add(this, &LobbyPresenter::OnClickChallengesBtn);
    _view->_freeStoreButton->onClick.Add(this, &LobbyPresenter::OnClickFreeStoreButton);
    _view->coinBtn->onClick.Add(this, &LobbyPresenter::OpenIAPStore);
    _view->ticketBtn->onClick.Add(this, [this] { ShowInfoWindow(Constants::thisBlockIsUnderDevelopment); });
}

void LobbyPresenter::CreateGameModeBlock() {
    for (const auto& card : _model->listItemGameModeModel) {
        card->onClickCard = Bind(this, [this](const ItemGameModeModel& tapped) { OnClickCard(tapped); });
        card->typeView = ItemGameModeView::TemplateId;
        card->stateItemGameModeView =
            card->haveSaveProgress ? StateItemGameModeView::canContinue : StateItemGameModeView::open;
    }
    SetupList(_children->_gameModsElementsPresenter, _model->listItemGameModeModel, _view->GetGameModeParentView());
}

void LobbyPresenter::CreatePromoBlock() {
    std::vector<std::shared_ptr<ItemPromoModel>> cards;
    const auto add = [&](const char* type, int priority) -> ItemPromoModel& {
        ItemPromoModel& card = *cards.emplace_back(std::make_shared<ItemPromoModel>());
        card.type = type;
        card.Priority = priority;
        return card;
    };
    add(kClubCard, SubscriptionManagerAuxiliaryGetters::PromoDurationActive() ? -1 : 4);
    add("idCrownTournamentPromoCard", 3);
    ItemPromoModel& linked = add("idItemPromoView", 8);
    linked.link = services::SettingsOf("links")["promotion"].ToText();
    linked.onClickCard = [](const ItemPromoModel& card) { OnClickCard(card); };
    std::ranges::sort(cards, {}, &ItemPromoModel::Priority);

    auto& list = _children->_promoElementsPresenter;
    SetupList(list, cards, _view->GetGamePromoParentView());
    _children->clubCard =
        list.ChildViewsList[std::ranges::find(cards, kClubCard, &ItemPromoModel::type) - cards.begin()];
    UpdateSubscriptionCard();
    for (const std::string_view name : kClubNews)
        NotificationManager::AddObserver(name, this, [this](auto&) { UpdateSubscriptionCard(); });
    _view->ScrollRectSnapCs->Init(cards);
}

void LobbyPresenter::UpdateSubscriptionCard() {
    if (!_children->clubCard) return;
    _children->clubCard->SetActive(SubscriptionManagerAuxiliaryGetters::IsSubscriptionReadyAndNotActivated() &&
                                   AdManager::FirstAdShown());
}

void LobbyPresenter::CreatePlayerWidget() {
    const auto [current, threshold] = _model->UserInfo->CurrentExpData();
    const PlayerPanelModel model{"Guest", _model->UserInfo->CurrentLevel(), current, threshold};
    _children->_playerPanelPresenter.Setup(std::make_shared<PlayerPanelModel>(model), _view->GetPlayerPanelView());
}

void LobbyPresenter::SetBackground() {
    const std::string id = VariableManager::GetVariable(ABTestPredefinedVariable::LobbyBackgroundId, "Default");
    _view->SetBackgroundSprite(LobbyBackgroundStore::GetById(id));
}

void LobbyPresenter::CheckOpenPopaps() {
    if (StatisticExtension::TotalStartedGameCount(*_model->statisticsManager) <= 1)
        ConsentServiceManager::ShowConsentFlowByPlace("PostTutorial");
    _model->WindowManager->CheckAndStartShowPopupsAfterEnteredInLobby();
}

// What other screens ask for.

void LobbyPresenter::HidePlayButton() {
    if (_view) _view->ShowBackGameModsBtn(false);
}

void LobbyPresenter::ShowPlayButton() {
    if (!_view || _view->difficultyStatusBlock->ActiveSelf() || FtueManager::IsFtueNow()) return;
    if (_model->WindowManager->IsMainMenuOpened()) return;
    if (_model->PopupManager->CurrentPopup() || PopupManager::IsAnyPopupInQueue()) return;  // back after the last
    _view->ShowPlayBtn(false);
}

void LobbyPresenter::SetAndroidBackBtn() {
    if (!_view || _leaving) return;
    const bool inList = _view->difficultyStatusBlock->ActiveSelf();
    const Callback back = inList ? Callback(Bind(this, &LobbyPresenter::OpenGameAndPromoBlock)) : DoAndroidBackBtn;
    AndroidBackButton::Instance().SetActionClickBack(back, false);
}

void LobbyPresenter::DoAndroidBackBtn() {
    if (!FtueManager::IsFtueNow())
        ConfirmationCanvas::ShowConfirmationCloseAppDialog(AndroidBackButton::FullExit, {}, {});
}

void LobbyPresenter::SetInteractableView(bool on) {
    if (_view) _view->canvasGroup->interactable = on && !_leaving;
}

Ref<OneMedalInProgress> LobbyPresenter::GetNextMedalInProgress() const {
    return _view ? _view->_itemUnlockProgressBlock->NextMedalPoint() : nullptr;
}

TutorialManager& LobbyPresenter::GetTutorialManager() const { return _model->WindowManager->GetTutorialManager(); }

// The two layouts.

void LobbyPresenter::OpenGameAndPromoBlock() {
    _view->ShowGameModes();
    _view->challengesBtn->SetInteractable(true);  // its popup may have been dropped from the queue
    _view->_itemUnlockProgressBlock->MoveToCurrentStatus();
    SetAndroidBackBtn();
    CheckOpenPopaps();
}

void LobbyPresenter::OpenDifficultyStatusBlock() {
    if (FtueManager::IsFtueNow()) {
        FtueManager::SetEndNeedEnterName();
        FtueManager::SetEndShowStepNewGame();
        FtueManager::SetEndFtue();
        _model->PopupManager->StopQueuePopup();
        PlayFabManager::ReloadInventory();
    }
    _view->ShowDifficulties();
    SetAndroidBackBtn();
    _view->_itemDifficultyStatusBlock->MoveToCurrentStatus();
    _view->_itemUnlockProgressBlock->MoveToCurrentStatus();
    _view->_itemDifficultyStatusBlock->UpdateOnOpen();
}

// Starting a game.

void LobbyPresenter::OnClickCard(const ItemGameModeModel& card) {
    if (FtueManager::IsFtueNow()) return OnClickPlayBtn();
    NotificationManager::PostNotification(this, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, FtueStatisticEventNameHolder::SourceTappedPlayHearts,
                                                           FtueStatisticEventNameHolder::Common});
    StartGame(HaveOtherSaveGame(card), !card.haveSaveProgress, card, false);
}

void LobbyPresenter::OnClickPlayBtn() {
    const auto& cards = _model->listItemGameModeModel;
    const auto saved = std::ranges::find_if(cards, &ItemGameModeModel::haveSaveProgress);
    StartGame(false, saved == cards.end(), saved == cards.end() ? *cards.front() : **saved, true);
}

bool LobbyPresenter::HaveOtherSaveGame(const ItemGameModeModel& card) const {
    return std::ranges::any_of(_model->listItemGameModeModel, [&](const auto& other) {
        return other->haveSaveProgress && other->gameModeName != card.gameModeName;
    });
}

void LobbyPresenter::StartGame(bool needOpenConfirmWindow, bool isNewGame, const ItemGameModeModel& card,
                               bool playFromBtnPlay) {
    if (_leaving) return;
    GameData::currentGameInfoEndGame->haveInfoEndGame = false;
    GameInfoForPlay& game = *GameData::currentGameInfoForPlay;
    game.isNewGame = isNewGame;
    game.maxScore = card.maxScore;
    game.gameModeName = card.gameModeName;
    game.gameModeCount = _model->GameModeCount;

    if (needOpenConfirmWindow) {
        AskToDiscardSavedGame();
    } else if (!isNewGame || playFromBtnPlay) {
        game.leagueId = LeagueManager::LeagueOrCurrent(isNewGame ? LeagueManager::Info().currentId : card.leagueId).id;
        LoadGameScene();
    } else {
        OpenDifficultyStatusBlock();
    }
    AdManager::PrepareInterstitialBetweenAds("Start Game");
}

void LobbyPresenter::AskToDiscardSavedGame() {
    auto model = std::make_shared<WindowNewGameConfirmModel>();
    model->parent = _model->ParentCanvas->Object();
    model->actionStart = Bind(this, [this] {
        SaveManager::ClearGameInfoStatic();
        OpenDifficultyStatusBlock();
        UpdateGameModeBlock();
    });
    _children->confirmation.Close();
    _children->confirmation.Setup(
        model, TemplateRegistry::GetNewObjectByType<WindowNewGameConfirmView>(_model->TypeNewGameConfirm));
}

void LobbyPresenter::UpdateGameModeBlock() {
    for (const auto& card : _model->listItemGameModeModel) {
        card->stateItemGameModeView = StateItemGameModeView::open;
        card->haveSaveProgress = false;
        card->actionUpdateModel.Invoke();
    }
}

void LobbyPresenter::LoadGameScene() {
    if (std::exchange(_leaving, true)) return;
    SetInteractableView(false);
    AndroidBackButton::Instance().SetActionClickBack({}, false);
    for (const std::string_view name : kClubNews) NotificationManager::RemoveObserver(this, name);
    _model->SceneManager.As<HeartsSceneManager>()->LoadGameScene();
}

// A new player's last guided step.

void LobbyPresenter::FtueBlockAfterChallenges() {
    SetAndroidBackBtn();
    if (FtueManager::NeedEnterName() && !FtueManager::NeedPushFreeChallenge()) RunFtueStep();
}

void LobbyPresenter::RunFtueStep() {
    const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter;
    if (!lobby || !lobby->_view) return;
    GamePlayLogCommand::Instance().AddLog("RunFtueStep");
    FtueManager::SetEndNeedEnterName();
    lobby->SetFtueStep(TypeFtueTextBlock::lobby, [] {
        FtueManager::SetEndFtue();
        FtueAnalytics::Send_lobby_reached();
    });
}

void LobbyPresenter::SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback actionComplete) {
    if (!_view) return;
    SetInteractableView(true);
    TemplateRegistry::GetNewObjectByType<FtueObjectSelected>(FtueObjectSelected::TemplateId)
        ->Setup(typeFtueTextBlock, _view->Object(), GetObjectForSelected(), GetBtnOnSelectedObj(),
                GetObjectForSelected(), {200, -50}, std::move(actionComplete), 1);
}

Ref<SceneObject> LobbyPresenter::GetObjectForSelected() const {
    return _children->_gameModsElementsPresenter.GetObjectForSelectedFTUE();
}

Ref<Button> LobbyPresenter::GetBtnOnSelectedObj() const {
    const Ref<SceneObject> card = GetObjectForSelected();
    return card ? card->Get<ItemGameModeView>()->btn : nullptr;
}

// The other buttons.

void LobbyPresenter::OnClickCard(const ItemPromoModel& card) {
    OpenLink(card.link);
    AnalyticsManager::SendAnalyticsPromo();
}

void LobbyPresenter::OnClickMainMenuBtn() {
    HidePlayButton();
    auto model = std::make_shared<MainMenuWindowModel>();
    model->parent = _model->ParentForLobby;
    model->typeView = _model->TypeMainMenu;
    model->CloseCallback = Bind(this, &LobbyPresenter::ShowPlayButton);
    _model->WindowManager->ShowMainMenu(model);
}

void LobbyPresenter::OnClickChallengesBtn() {
    Button* button = _view->challengesBtn.Get();
    button->SetInteractable(false);
    _model->WindowManager->ShowPopup(
        ChallengesUIPopupData::MainMenu(Bind(button, [button] { button->SetInteractable(true); })));
}

void LobbyPresenter::OnClickFreeStoreButton() { _model->WindowManager->ShowPopup(FreeStoreUIPopupData()); }

void LobbyPresenter::OpenIAPStore() {
    if (!PlayFabManager::IsSafeToMakeRequest())
        return InfoDialog::ShowFeatureOffline("StoreButton", "!PlayFabManager.IsSafeToMakeRequest");
    const auto store = std::make_shared<UIStoreControler>();
    store->SetupStore(StoreModel(), "");
    _model->PopupManager->ShowPopupWithClosePrevious(store);
}

void LobbyPresenter::ShowInfoWindow(std::string_view text) {
    auto model = std::make_shared<InfoWindowModel>();
    model->parent = _model->ParentForLobby;
    model->bodyStr = Unicode::ToUpper(text);
    _children->info.Close();
    _children->info.Setup(model, TemplateRegistry::GetNewObjectByType<WindowInfoView>(_model->TypeWindowInfoView));
}

// News.

void LobbyPresenter::LeagueProgressUpdated(const Notification& notification) {
    const auto* progress = std::any_cast<LeagueProgressNotification>(&notification.data);
    const bool isNews = notification.sender == LeagueManager::inst->Get();  // a sync repeats what is known
    if (!isNews || !progress || progress->medalsRemaining != 0) return;
    if (const League* opened = LeagueManager::GetNextLeagueById(EnumName(progress->leagueType)))
        AnalyticsManager::SendAnalyticsDifficultyUnlocked(opened->id);
}

// After a medal that opens no league, the challenges come back.
void LobbyPresenter::OpenWindowWhenLeagueUp(const Notification& notification) {
    const auto* progress = std::any_cast<LeagueProgressNotification>(&notification.data);
    if (!progress || progress->medalsRemaining < 1) return;
    const IUIPopupManager& popups = *_model->PopupManager;
    if (popups.CurrentPopup().As<ChallengesPopupController>() ||
        popups.GetInQueuePopupsCount<ChallengesPopupController>() > 0)
        return;
    if (AppController::State() == AppController::ApplicationState::MainMenu) {
        _model->WindowManager->ShowPopup(ChallengesUIPopupData::MainMenu({}));
    } else {
        ChallengesDialog::Show(ClassicGoalsPopupController::Source::InGame, {});
    }
}

void LobbyPresenter::ShowIntroPopup() {
    if (!*LeaderboardInfoDialog::isPopupActive)
        _model->PopupManager->ShowPopup(std::make_shared<TournamentPopupManager>());
}
