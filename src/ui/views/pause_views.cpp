/*
 * Holds three screens around pausing and loading: the table's pause button, the pause menu and the
 * loading cover. The button turns HUD checks into push or remove requests and opens the table's
 * menu. The pause menu registers an animation ID with the running game while it is up, and its
 * resume button asks to advance back to the pause button's group. The loading cover is driven
 * apart from these, by two animator bools that its fade methods set and its animator states clear.
 */
#include "ui/views/pause_views.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "ui/house/house.h"
#include "ui/views/view_template.h"

using namespace house;
using Bus = Hearts::NotificationManager;

void PauseButtonStateView::Build(SceneObject& root) {
    auto& view = root.Add<PauseButtonStateView>();
    view.canvases = {MakeScreen(root)};
    view.DrawAtDepth(10);  // over the cards and the pass screen

    // The face keeps its place in the safe area; the touch area around it widens towards the screen's edge.
    SceneObject& area = AddBox(AddSafeArea(root), "PauseButton", {{140, 140}, {140, -70}, anchor::TopLeft});
    area.SetPivot(anchor::Right);
    // The image has no picture and no colour; it is there to catch touches over the whole area,
    // beyond the visible face.
    area.Add<Image>(nullptr, Color::Clear()).takesTouches = true;
    Button& button = area.Add<Button>();
    // Clicks on the face are passed on to the area's button, so both end in the one handler, which
    // plays the sound itself.
    AddSymbolButton(area, ButtonKind::Night, "menu", {{96, 96}, {-64, -6}, anchor::Right})
        .Silent()
        .onClick.Add(&button, &Button::Click);
    view.pauseButton = button;
    view.AnimateWith(FadeIn(root), FadeOut(root));
}

void PauseButtonStateView::Initialize() {
    rectButton = pauseButton->Object();
    if (const Ref<SafeAreaController> safeArea = *SafeAreaController::inst) {
        safeArea->actionTypeSafeArea.Add(this, &PauseButtonStateView::ActionTypeSafeArea);
        // Comes after the handler is added, so that a type reported during this call reaches
        // ActionTypeSafeArea.
        safeArea->HardUpdate();
    }
    UIView::Initialize();
    Bus::AddObserverToEvent(HeartsGameEvents::OnHUDCheck, this, &PauseButtonStateView::OnHUDCheck);
    pauseButton->onClick.Add(this, &PauseButtonStateView::OnPauseButtonClicked);
    if (const auto table = GameHeartsManager::Instance()) table->menuBtn = rectButton;
}

void PauseButtonStateView::Uninitialize() {
    if (const Ref<SafeAreaController> safeArea = *SafeAreaController::inst)
        safeArea->actionTypeSafeArea.RemoveOwner(this);
    UIView::Uninitialize();
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnHUDCheck, this, &PauseButtonStateView::OnHUDCheck);
    pauseButton->onClick.RemoveOwner(this);
}

void PauseButtonStateView::ActionTypeSafeArea(TypeSafeArea type) {
    _widening.Kill();
    if (type != TypeSafeArea::none)
        _widening = Tween::ResizeAxis(rectButton, Horizontal, type == TypeSafeArea::right ? 280 : 165, 1);
}

void PauseButtonStateView::OnHUDCheck(Sender, const HUDEventArgs& args) {
    // Both requests carry the same arguments; the flag only decides which event they are posted
    // to.
    auto& request =
        args.ShouldShowPauseButton ? UIEvents::OnUIViewGroupPushRequest : UIEvents::OnUIViewGroupRemoveRequest;
    Bus::PostGuarded(request, this, {View, CurrentViewGroup, eUIViewGroup::PauseButton});
}

void PauseButtonStateView::OnPauseButtonClicked() {
    const auto table = GameHeartsManager::Instance();
    // Without a table the press does nothing, not even a sound.
    if (!table) return;
    table->SetActiveMenuBtn(false);
    AudioManager::Play(pauseButtonClickedAudio);
    table->ToggleMainMenu();
}

void PauseMenuStateView::Build(SceneObject& root) {
    auto& view = root.Add<PauseMenuStateView>();
    SceneObject& panel = view.BuildPanel("PAUSED", {920, 460});
    AddPicture(panel, "hourglass", {{250, 250}, {0, 8}});
    view.cancelButton = ButtonRow(panel).Primary("RESUME").Silent();
    view.DrawAtDepth(20);  // over the whole table, under all dialogs
}

Routine PauseMenuStateView::OnEnter(StateMachineCommandArgs args) {
    HeartsGame* game = GameInstanceManager::RunningGame();
    // The flag is used up only when a game is running. Entering again before an exit finds it
    // false and does not add the ID a second time.
    if (game && std::exchange(shouldPauseGame, false)) game->AddAnimation(PauseMenuAnimationID);
    co_await UIView::OnEnter(args);
    // Removing first keeps a repeated enter from adding the handler twice. As this follows the
    // base's OnEnter, presses count only once the panel has finished moving in.
    cancelButton->onClick.RemoveOwner(this);
    cancelButton->onClick.Add(this, &PauseMenuStateView::OnCancelButtonClicked);
}

Routine PauseMenuStateView::OnExit(StateMachineCommandArgs args) {
    // Taken off before the move out, so a press on the leaving panel does nothing. The game keeps
    // the animation ID until the panel is gone, and the flag is set again for the next enter.
    cancelButton->onClick.RemoveOwner(this);
    co_await UIView::OnExit(args);
    shouldPauseGame = true;
    if (HeartsGame* game = GameInstanceManager::RunningGame()) game->RemoveAnimation(PauseMenuAnimationID);
}

void PauseMenuStateView::OnCancelButtonClicked() {
    // A refused press leaves the handler in place, so the player can press again. An accepted one
    // removes it, so a second press cannot post the request twice.
    if (!AcceptPress(cancelButtonClickedAudio)) return;
    cancelButton->onClick.RemoveOwner(this);
    Bus::PostGuarded(UIEvents::OnUIViewGroupAdvanceRequest, this,
                     {View, eUIViewGroup::Pause, eUIViewGroup::PauseButton});
}

void LoadingScreenView::Build(SceneObject& root) {
    auto& view = root.Add<LoadingScreenView>();
    view.canvases = {MakeScreen(root)};
    Image& cover = AddPicture(root, "splash_back", Box::Fill());
    cover.mode = Image::Mode::Covering;
    cover.takesTouches = true;
    AddSpinner(cover.Object(), {{180, 180}, {0, 70}});
    view.loadingScreen = cover.Object();
    view.loadingScreen->SetActive(false);
    view.loadingAudio.loop = true;

    // The animator sits on the root because the cover below it starts inactive.
    Animator& animator = root.Add<Animator>();
    view.animator = animator;
    animator.AddState("Idle");
    // The engine:: is needed: inside this class a plain FadeIn would name the member function, not
    // the clip.
    animator.AddState("Intro", engine::FadeIn(cover.Object()))
        .Then("Idle")
        .OnEnter([&view] {
            view.OnActivateScreen();
            view.PlayLoadingAudio();
        })
        .OnExit([&view] { view.OnFadeInFinished(); });
    animator.AddState("Outro", engine::FadeOut(cover.Object())).Then("Idle").OnExit([&view] {
        view.StopLoadingAudio();
        view.OnDeactivateScreen();
        view.OnFadeOutFinished();
    });
    // Both fades start from Idle alone. A FadeOut called during the intro therefore waits in its
    // bool until the intro has returned to Idle.
    animator.Go("Idle", "Intro").If(loadingAnimatorFadeInBool);
    animator.Go("Idle", "Outro").If(loadingAnimatorFadeOutBool);
}

void LoadingScreenView::FadeIn() {
    // Cleared before the request, so a caller that polls it does not read the result of an earlier
    // fade.
    FadeInFinished = false;
    SetAnimatorBool(loadingAnimatorFadeInBool, true);
}

void LoadingScreenView::FadeOut() {
    FadeOutFinished = false;
    SetAnimatorBool(loadingAnimatorFadeOutBool, true);
}

void LoadingScreenView::OnFadeInFinished() {
    FadeInFinished = true;
    // Were the bool left set, Idle would lead straight into the intro again.
    SetAnimatorBool(loadingAnimatorFadeInBool, false);
}

void LoadingScreenView::OnFadeOutFinished() {
    FadeOutFinished = true;
    SetAnimatorBool(loadingAnimatorFadeOutBool, false);
}

// The clip loops, so it sounds from the start of the intro until the end of the outro stops it.
void LoadingScreenView::PlayLoadingAudio() { AudioManager::Play(loadingAudio); }
void LoadingScreenView::StopLoadingAudio() { AudioManager::Stop(loadingAudio); }

namespace {

constexpr const char* kLoadingScreen = "Views/LoadingScreenView";

const ViewTemplate pauseButtonTemplate("PauseButtonStateView", PauseButtonStateView::Build);
const ViewTemplate pauseMenuTemplate("PauseMenuStateView", PauseMenuStateView::Build);
// This screen is shown by FadeIn rather than by Initialize and OnEnter, so it uses the plain
// Template and Sample.
const Template loadingTemplate(kLoadingScreen, LoadingScreenView::Build);
const Sample loadingSample(kLoadingScreen,
                           [](SceneObject&) { Templates::Instantiate<LoadingScreenView>(kLoadingScreen)->FadeIn(); });

}  // namespace
