#include "round/dormant/undo_state_view.h"

#include "engine/motion/stock_motion.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "table/user_action_manager.h"
#include "ui/views/view_template.h"

namespace {

constexpr auto undoOpenFlyoutAudio = eAudioTypes::SFX_ui_click_generic;
constexpr auto undoOnFlyoutClickedAudio = eAudioTypes::SFX_powerups_generic_use;
constexpr auto undoStartAnimationAudio = eAudioTypes::SFX_powerups_undo_01_start;
constexpr auto undoRewindAnimationAudio = eAudioTypes::SFX_powerups_undo_02_rewind;
constexpr auto undoEndAudio = eAudioTypes::SFX_powerups_generic_complete;

constexpr int kUndoOrder = 7;  // over the cards and the seats

const ViewTemplate undo("UndoStateView", UndoStateView::Build);

}  // namespace

void UndoStateView::OnCreated() {
    Expose("OnUndoMoveTrigger", [] { Game().UndoToLastUndoPoint(); });
    PlayOnEvent("OnAnimationPlayUndoStartAudio", undoStartAnimationAudio);
    PlayOnEvent("OnAnimationPlayUndoRewindAudio", undoRewindAnimationAudio);
    PlayOnEvent("OnAnimationPlayUndoEndAudio", undoEndAudio);
}

void UndoStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::OnPlayerSwitchToPlay, &UndoStateView::OnPlayerSwitchToPlay);
    Observe(HeartsGameEvents::OnCardPlayed, &UndoStateView::OnCardPlayed);

    using enum AnimationUpdateType;
    for (const char* closed : {"UndoIdle", "UndoClosedIdle"})
        AddCustomAnimationEventCallback(closed, Enter, Bind(this, &UndoStateView::DisableUndoBackground));
    AddCustomAnimationEventCallback("UndoOpen", Enter, Bind(this, &UndoStateView::EnableUndoBackground));
    AddCustomAnimationEventCallback("UndoActivated", Exit, Bind(this, &UndoStateView::OnExitUndoActivated));

    undoButton->onClick.Add(this, &UndoStateView::OnUndoButtonClicked);
    undoFlyout->onClick.Add(this, &UndoStateView::OnUndoFlyoutClicked);
    undoBackground->onClick.Add(this, &UndoStateView::OnUndoBackgroundClicked);
}

void UndoStateView::SetSortOrder(int) { UIView::SetSortOrder(kUndoOrder); }

// Leaving at once would cut the animation off before it rewinds.
Routine UndoStateView::OnExit(StateMachineCommandArgs args) {
    while (_isRewinding) co_await NextFrame{};
    co_await UIView::OnExit(args);
}

void UndoStateView::OnCardPlayed(Sender, const CardPlayedEventArgs& args) {
    if (args.PlayCardCommand.PlayerID == HeartsGame::HumanPlayerIndex) SetUndoUIActive();
}

int UndoStateView::GetTouchCount() { return Input::TouchCount(); }

bool UndoStateView::TakesTap() const {
    return UserActionManager::IsUIInputAllowed() && !_isRewinding && Game().IsPlayersTurn() && GetTouchCount() == 1;
}

void UndoStateView::OnUndoButtonClicked() {
    if (!TakesTap()) return;
    AudioManager::Play(undoOpenFlyoutAudio);
    SetAnimatorBool("ShowUndoFlyout", !GetAnimatorBool("ShowUndoFlyout"));
}

void UndoStateView::OnUndoBackgroundClicked() {
    if (UserActionManager::IsUIInputAllowed() && !_isRewinding) ResetAndSetAnimatorTrigger("HideUndoFlyout");
}

void UndoStateView::OnUndoFlyoutClicked() {
    if (!TakesTap() || !animator->IsIn("UndoOpen")) return;
    _isRewinding = true;
    UpdateUndoButtonTexts(OfferTexts::kUncounted);
    AudioManager::Play(undoOnFlyoutClickedAudio);
    Game().SetUndoCountThisRound(Game().UndoCountThisRound() + 1);
    ResetAndSetAnimatorTrigger("ActivateUndo");
    isMovedIn = false;
    RemoveGroup(eUIViewGroup::Undo, {[self = Ref(this)] { return self->SetUndoUIActiveFunc(); }});
}

void UndoStateView::OnExitUndoActivated() {
    _isRewinding = false;
    ResetAndSetAnimatorTrigger(MoveInAnimatorTrigger);
}

void UndoStateView::EnableUndoBackground() { undoBackground->Object().SetActive(true); }

void UndoStateView::DisableUndoBackground() {
    undoBackground->Object().SetActive(false);
    SetAnimatorBool("ShowUndoFlyout", false);
}

Routine UndoStateView::SetUndoUIActiveFunc() {
    co_await NextFrame{};
    SetUndoUIActive();
}

void UndoStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<UndoStateView>();
    view.canvases = {MakeScreen(root, kUndoOrder)};
    view.undoBackground = AddBox(root, "Background").Add<Button>();
    view.undoBackground->Object().SetActive(false);

    SceneObject& corner = AddBox(AddSafeArea(root), "Corner", {{}, {-76, -76}, anchor::TopRight});
    StockButton& flyout = AddButton(corner, ButtonKind::Gold, "UNDO", {{300, kTileButton}, {-222, 0}}).Silent();
    StockButton& button = AddButton(corner, ButtonKind::Night, "", {{96, 96}}).Silent();
    button.Object().SetName("UndoButton");
    button.SetIcon("powerup_undo_icon", {80, 80});
    view.undoButton = button;
    view.undoFlyout = flyout;
    view._texts = OfferTexts(flyout);
    view.UpdateUndoButtonTexts(OfferTexts::kUncounted);

    Clip rewind = PopOut(flyout.Object());
    rewind.Angle(button.Content(), {{0, 0}, {0.8f, 360, Ease::InOutCubic}})
        .Event(0, "OnAnimationPlayUndoStartAudio")
        .Event(0.3f, "OnAnimationPlayUndoRewindAudio")
        .Event(0.4f, "OnUndoMoveTrigger")
        .Event(0.8f, "OnAnimationPlayUndoEndAudio");

    Animator& animator = view.AnimateWith(PopIn(corner).Alpha(flyout.Object(), Curve::Constant(0)), PopOut(corner));
    animator.State("MoveIn").Then("UndoClosedIdle");
    animator.AddState("UndoClosedIdle").Add<EnterExitStateBehaviour>(false);
    animator.AddState("UndoOpen", PopIn(flyout.Object())).Add<EnterExitStateBehaviour>(false);
    animator.AddState("UndoIdle", PopOut(flyout.Object())).Add<EnterExitStateBehaviour>(false);
    animator.AddState("UndoActivated", rewind).Then("Shown").Add<EnterExitStateBehaviour>();
    for (const char* closed : {"UndoClosedIdle", "UndoIdle"}) animator.Go(closed, "UndoOpen").If("ShowUndoFlyout");
    animator.Go("UndoOpen", "UndoActivated").On("ActivateUndo");
    animator.Go("UndoOpen", "UndoIdle").If("ShowUndoFlyout", false);
    animator.Go("UndoOpen", "UndoIdle").On("HideUndoFlyout");
}
