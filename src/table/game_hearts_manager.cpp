/*
 * Ties the game scene to the application's services and passes the running game's state on to the
 * views. Initialize stores the services and sets up the menu button and back key, and OnActivated
 * subscribes to the events that tell when a card is awaited, a card is played or the game ends.
 * From then on OnFrame copies the game's state into public flags, and a change of the passing
 * state is raised as an event. The menu, fade and experience calls work on the same stored
 * references and mostly do nothing while these are empty.
 */
#include "table/game_hearts_manager.h"

#include "analytics/ftue_analytics.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/input/input.h"
#include "engine/ui/image.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/hearts_scene_manager.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/window_manager.h"
#include "game/engine/hearts_game.h"
#include "game/rules/card_data.h"
#include "lobby/experience/earned_experience.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "lobby/levels/user_info.h"
#include "lobby/window_models.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "tutorial/first_game_funel_tracker.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/dialogs/presentable_canvas.h"
#include "ui/widgets/android_back_button.h"

namespace {

using Bus = Hearts::NotificationManager;

// The two cases exclude each other: while IsFtueNow holds, the skill check round isn't looked at.
// StopFlags comes after the second report, so it runs in that case alone.
void ReportFirstGames(const TutorialManager& tutorial) {
    if (FtueManager::IsFtueNow()) {
        FtueAnalytics::Send_game_1_start();
    } else if (tutorial.IsSkillCheckRound()) {
        FtueAnalytics::Send_game2_start(SessionManager::SessionCount());
        FtueManager::StopFlags();
    }
}

}  // namespace

TutorialManager* GameHeartsManager::Tutorial() {
    const auto root = Instance();
    return root ? root->tutorialManager.Get() : nullptr;
}

// Asks the tutorial manager anew on each call. Before Initialize there is none, so the answer is
// false and the scene passes for an ordinary game.
bool GameHeartsManager::IsTutorialGame() {
    const TutorialManager* tutorial = Tutorial();
    return tutorial && tutorial->IsTutorialGame();
}

// The references are stored before anything else is started, because the steps at the end read
// them back through IsTutorialGame and windowManager.
void GameHeartsManager::Initialize(IWindowManager& windows, ISceneManager& scenes, IUserInfo& user,
                                   TutorialManager& tutorial, IStatisticsManager& statistics) {
    if (const auto app = AppController::SharedController())
        app->UpdateCurrentState(AppController::ApplicationState::GameInProgress);
    userInfo = user;
    statisticsManager = statistics;
    windowManager = windows;
    windows.GameForfeited.Add(this, &GameHeartsManager::SendForfeitStatistic);
    sceneManager = scenes;
    tutorialManager = tutorial;
    // Keeps the answer as it was when the scene was bound, whereas IsTutorialGame can change its
    // answer during the scene.
    _isGameStartedAsTutorial = tutorial.IsTutorialGame();
    if (const auto slides = *TutorialOnGameScene::inst) slides->StartFromController();
    ReportFirstGames(tutorial);
    // Needs tutorialManager and windowManager set. Without the first, a tutorial would count as an
    // ordinary game and get a menu button.
    SetActiveMenuBtn(true);
    SetAndroidBackButton();
}

void GameHeartsManager::OnActivated() {
    Bus::AddObserverToEvent(HeartsGameEvents::GameEndEvent, this, &GameHeartsManager::OnGameEndScoresSet);
    Bus::AddObserverToEvent(HeartsGameEvents::OnCardPlayed, this, &GameHeartsManager::OnCardPlayed);
    Bus::AddObserverToEvent(HeartsGameEvents::OnPlayerSwitchToPlay, this, &GameHeartsManager::OnPlayerSwitchToPlay);
}

// Mirrors OnActivated: each removal names the same event, object and handler as the subscription.
// An event added there needs its line here too.
void GameHeartsManager::OnDeactivated() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::GameEndEvent, this, &GameHeartsManager::OnGameEndScoresSet);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnCardPlayed, this, &GameHeartsManager::OnCardPlayed);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnPlayerSwitchToPlay, this,
                                 &GameHeartsManager::OnPlayerSwitchToPlay);
}

// Runs for a card from whichever seat. The click flag is static, one for all cards, so it is
// released here and not by the card that was clicked.
void GameHeartsManager::OnCardPlayed(Sender, const CardPlayedEventArgs&) {
    isUserStepMove = false;
    Card2D::staticIsClicked = false;
}

void GameHeartsManager::OnPlayerSwitchToPlay(Sender, const EventArgs&) { isUserStepMove = true; }

void GameHeartsManager::OnFirstFrame() {
    FirstGameFunelTracker::OpenFirstGame();
    // The event comes from MirrorGameState, on a change of the passing state and not on each
    // frame.
    ActiveIsPassActiveState.Add(this, &GameHeartsManager::MarkTutorialPass);
}

// Shows the check during the pass before the first trick, and hides it in each other case. The
// running game is used without a test because MirrorGameState raises the event after it has found
// one; when isPassing is false the game isn't touched at all.
void GameHeartsManager::MarkTutorialPass(bool isPassing) const {
    if (!tutorialManager) return;
    if (isPassing && GameInstanceManager::RunningGame()->CurrentTrick() == 0) {
        tutorialManager->SelectedOnPassStateCheck();
    } else {
        tutorialManager->HideSelectedOnPassStateCheck();
    }
}

// Listeners of actionUpdate run before the state is mirrored, so the flags they read are those of
// the frame before. A pause stops the timer, but neither actionUpdate nor the mirroring.
void GameHeartsManager::OnFrame() {
    actionUpdate.Invoke();
    if (!isPaused) roundAndGameTimer.Update();
    if (Input::WasPressed(Key::U) && AppController::IsDebug()) TestModalExp();
    MirrorGameState();
}

// Without a game the flags keep their last values; they are not reset to false.
void GameHeartsManager::MirrorGameState() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) return;
    isGameActiveState = game->IsGameActiveState();
    isRoundActiveState = game->IsRoundActiveState();
    isDealActiveState = game->IsDealActiveState();
    // Raises the event once for each change: if passing starts in this frame, listeners get true
    // now and nothing more until it ends, when they get false. At that moment the game, round and
    // deal flags are already new, while the trick and play flags below still hold the previous
    // frame's values.
    if (_isPassActiveState != game->IsPassActiveState()) {
        _isPassActiveState = !_isPassActiveState;
        ActiveIsPassActiveState.Invoke(_isPassActiveState);
    }
    isTrickActiveState = game->IsTrickActiveState();
    isPlayActiveState = game->IsPlayActiveState();
}

// In an ordinary game, false hides the button and sets mainMenuIsOpen, and true does the reverse.
// In a tutorial both calls leave the button hidden and mainMenuIsOpen false. Asking to show it
// under an open menu returns early, so mainMenuIsOpen stays as it was.
void GameHeartsManager::SetActiveMenuBtn(bool show) {
    if (show && windowManager && windowManager->IsMainMenuOpened()) return;
    const bool hasMenu = !IsTutorialGame();
    if (menuBtn) menuBtn->SetActive(hasMenu && show);
    mainMenuIsOpen = hasMenu && !show;
}

void GameHeartsManager::SetAndroidBackButton() {
    Timers::After(this, 1, [this] {
        // Tested when the timer fires and not when it is set, so what counts is whether this is a
        // tutorial a second later. In a tutorial the back key's action is left alone.
        if (IsTutorialGame()) return;
        AndroidBackButton::Instance().SetActionClickBack(Bind(this, &GameHeartsManager::ToggleMainMenu), false);
    });
}

void GameHeartsManager::ToggleMainMenu() {
    if (!windowManager) return;
    if (windowManager->IsMainMenuOpened()) return windowManager->CloseMainMenu();
    // A finished game has been counted, and can't be forfeited any more.
    if (const HeartsGame* game = GameInstanceManager::RunningGame(); game && game->ShouldShowGameOverUI(false)) return;

    // Also sets mainMenuIsOpen, which holds the game, before the window is put up.
    SetActiveMenuBtn(false);
    auto model = std::make_shared<MainMenuWindowModel>();
    model->parent = canvas2D->Object();
    model->typeView = "idWindowMainMenuViewGamePrefab";
    model->windowManager = windowManager;
    windowManager->ShowMainMenu(std::move(model));
}

void GameHeartsManager::ClosePopUpsModals() {
    // The list is made once, before the first Dismiss, so each reference is tested when its turn
    // comes.
    for (const Ref<PresentableCanvas>& dialog : SceneObject::FindAll<PresentableCanvas>())
        if (dialog) dialog->Dismiss();
    if (windowManager) windowManager->CloseMainMenu();
}

void GameHeartsManager::SetFadeBackImage(bool isFade, bool isFast) {
    if (!hardBlackScreen) return;
    // A tween still running would go on writing its own colour over the one set below, so it is
    // stopped first, for the instant change as well.
    fadeTween.Kill();
    const Color target = isFade ? SOController::inst().globalGameValue.fadeColor : Color{0, 0, 0, 0};
    if (isFast) {
        hardBlackScreen->color = target;
    } else {
        fadeTween = Tween::Tint(hardBlackScreen, target, 0.5f);
    }
}

// Takes the place as the game's Placement counts it, not the number one higher that
// OnGameEndScoresSet stores in the end-of-game info.
int GameHeartsManager::GetExpRewardByPlace(int place) const {
    return userInfo ? userInfo->GetExpRewardByPlace(place) : 0;
}

std::vector<int> GameHeartsManager::GetGameplayExpReward() const {
    return userInfo ? userInfo->GetGameplayExpReward() : std::vector<int>();
}

// The 150 is really owed, through the same call as a game's reward, and the window is given the
// same amount to show. The view gets its parent in SetupBeforeShow before Setup fills it.
void GameHeartsManager::TestModalExp() {
    const auto view =
        TemplateRegistry::GetNewObjectByType<PlayerEarnedExperienceView>(PlayerEarnedExperienceView::TemplateId);
    view->SetupBeforeShow(canvas2D->Object());
    EarnedExperience::Owe(150);
    view->Setup({}, 2, 150);
}

Ref<Card2D> GameHeartsManager::GetCard2dByCardData(const CardData& cardData) const {
    return GetCard2dByID(cardData.ID());
}
