/*
 * Runs the pause menu and the loading cover. The pause menu holds the running game by adding an
 * animation under a fixed id on entry and removing it once the exit has finished. The loading
 * cover has an animator of its own: FadeIn and FadeOut set a bool that starts a state, and leaving
 * that state clears the bool and raises the matching finished flag.
 */
#include "ui/dormant/pause_views.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "table/game_instance_manager.h"
#include "ui/house/house.h"
#include "ui/views/view_template.h"

using namespace house;
using Bus = Hearts::NotificationManager;

void PauseMenuStateView::Build(SceneObject& root) {
    auto& view = root.Add<PauseMenuStateView>();
    SceneObject& panel = view.BuildPanel("PAUSED", {920, 460});
    AddPicture(panel, "hourglass", {{250, 250}, {0, 8}});
    view.cancelButton = ButtonRow(panel).Primary("RESUME").Silent();
    view.DrawAtDepth(20);  // over the whole table, under all dialogs
}

Routine PauseMenuStateView::OnEnter(StateMachineCommandArgs args) {
    HeartsGame* game = GameInstanceManager::RunningGame();
    // The flag stops a second entry from adding the animation again before an exit. It is tested
    // after the game, so an entry with no game running leaves it set and a later one can still
    // pause.
    if (game && std::exchange(shouldPauseGame, false)) game->AddAnimation(PauseMenuAnimationID);
    co_await UIView::OnEnter(args);
    // Hooked only after the entry has been awaited. Removing first leaves a single listener even
    // if the menu is entered twice without an exit.
    cancelButton->onClick.RemoveOwner(this);
    cancelButton->onClick.Add(this, &PauseMenuStateView::OnCancelButtonClicked);
}

Routine PauseMenuStateView::OnExit(StateMachineCommandArgs args) {
    cancelButton->onClick.RemoveOwner(this);
    co_await UIView::OnExit(args);
    // Comes after the await, so the game stays held until the menu has left. The flag is rearmed
    // even if the game has gone meanwhile.
    shouldPauseGame = true;
    if (HeartsGame* game = GameInstanceManager::RunningGame()) game->RemoveAnimation(PauseMenuAnimationID);
}

void PauseMenuStateView::OnCancelButtonClicked() {
    if (!AcceptPress(cancelButtonClickedAudio)) return;
    // Unhooked at once, or a second press before the exit would post a second request.
    cancelButton->onClick.RemoveOwner(this);
    Bus::PostGuarded(UIEvents::OnUIViewGroupAdvanceRequest, this,
                     {View, eUIViewGroup::Pause, eUIViewGroup::PauseButton});
}

void LoadingScreenView::Build(SceneObject& root) {
    auto& view = root.Add<LoadingScreenView>();
    view.canvases = {MakeScreen(root)};
    Image& cover = AddPicture(root, "splash_back", Box::Fill());
    cover.mode = Image::Mode::Covering;
    // Keeps touches from reaching what lies under the cover.
    cover.takesTouches = true;
    AddSpinner(cover.Object(), {{180, 180}, {0, 70}});
    view.loadingScreen = cover.Object();
    // Hidden until the Intro state is entered, and again when Outro ends.
    view.loadingScreen->SetActive(false);
    view.loadingAudio.loop = true;

    Animator& animator = root.Add<Animator>();
    view.animator = animator;
    animator.AddState("Idle");
    animator.AddState("Intro", engine::FadeIn(cover.Object()))
        .Then("Idle")
        .OnEnter([&view] {
            view.OnActivateScreen();
            view.PlayLoadingAudio();
        })
        .OnExit([&view] { view.OnFadeInFinished(); });
    // The audio stops and the cover is switched off before the finished flag goes up, so whoever
    // reads the flag finds the cover already gone.
    animator.AddState("Outro", engine::FadeOut(cover.Object())).Then("Idle").OnExit([&view] {
        view.StopLoadingAudio();
        view.OnDeactivateScreen();
        view.OnFadeOutFinished();
    });
    // Idle moves on for as long as a bool is true. Each state therefore clears its own bool on the
    // way out, or it would play again from Idle.
    animator.Go("Idle", "Intro").If(loadingAnimatorFadeInBool);
    animator.Go("Idle", "Outro").If(loadingAnimatorFadeOutBool);
}

void LoadingScreenView::FadeIn() {
    // Lowered before the animator is told, so a flag left from an earlier fade is not taken for
    // this one.
    FadeInFinished = false;
    SetAnimatorBool(loadingAnimatorFadeInBool, true);
}

void LoadingScreenView::FadeOut() {
    FadeOutFinished = false;
    SetAnimatorBool(loadingAnimatorFadeOutBool, true);
}

void LoadingScreenView::OnFadeInFinished() {
    FadeInFinished = true;
    SetAnimatorBool(loadingAnimatorFadeInBool, false);
}

void LoadingScreenView::OnFadeOutFinished() {
    FadeOutFinished = true;
    SetAnimatorBool(loadingAnimatorFadeOutBool, false);
}

void LoadingScreenView::PlayLoadingAudio() { AudioManager::Play(loadingAudio); }
void LoadingScreenView::StopLoadingAudio() { AudioManager::Stop(loadingAudio); }

namespace {

constexpr const char* kLoadingScreen = "Views/LoadingScreenView";

const ViewTemplate pauseMenuTemplate("PauseMenuStateView", PauseMenuStateView::Build);
const Template loadingTemplate(kLoadingScreen, LoadingScreenView::Build);
const Sample loadingSample(kLoadingScreen,
                           [](SceneObject&) { Templates::Instantiate<LoadingScreenView>(kLoadingScreen)->FadeIn(); });

}  // namespace
