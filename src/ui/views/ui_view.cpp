/*
 * Runs a view's moves in and out and lets routines wait for them. Move sets an animator trigger;
 * the animation records in _moves then tell, through IsAnimating, when the move has begun and
 * ended, and their exit callbacks store which side the view is on. Initialize must come before the
 * first enter, as it creates those records and Move waits on them. The rest places the view's
 * canvases and cameras in depth and tints its back image.
 */
#include "ui/views/ui_view.h"

#include "engine/motion/stock_motion.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "table/so_controller.h"

using Hearts::NotificationManager;

Animator& UIView::AnimateWith(Clip moveIn, Clip moveOut) {
    animator = AddViewAnimator(Object(), std::move(moveIn), std::move(moveOut));
    UIViewStateBehaviour::AddToMoves(*animator);
    return *animator;
}

void UIView::DrawAtDepth(float depth) {
    uiCamera = Object().Add<Camera>();
    uiCamera->depth = depth;
    for (const auto& canvas : canvases) canvas->camera = uiCamera;
}

void UIView::Initialize() {
    // The pointers name virtual methods, so a subclass's override gets the call. emplace keeps a
    // record that is already there.
    const auto follow = [this](UIViewAnimationType type, const char* name, auto enter, auto exit) {
        AnimationData data(name);
        data.AddCallback(AnimationUpdateType::Enter, Bind(this, enter));
        data.AddCallback(AnimationUpdateType::Exit, Bind(this, exit));
        _moves.emplace(type, std::move(data));
    };
    follow(UIViewAnimationType::MoveIn, "MoveIn", &UIView::OnMoveInEnter, &UIView::OnMoveInExit);
    follow(UIViewAnimationType::MoveOut, "MoveOut", &UIView::OnMoveOutEnter, &UIView::OnMoveOutExit);
}

void UIView::SetViewContext(Ref<UiViewState> stateObject, eUIViewGroup viewGroupContext,
                            eUIViewGroup currentViewGroup) {
    CurrentViewContext = std::move(stateObject);
    CurrentViewGroupContext = viewGroupContext;
    CurrentViewGroup = currentViewGroup;
}

void UIView::SetSortOrder(int sortOrder) {
    for (const auto& canvas : canvases) canvas->sortingOrder = sortOrder;
    // Views that refuse the sort order keep the depth from DrawAtDepth. The particle camera
    // follows regardless: order 12 puts it at 11.5.
    if (uiCamera && NeedSortOrder()) uiCamera->depth = sortOrder;
    if (particleCamera) particleCamera->depth = sortOrder + ParticleCameraDepthOffset;
}

Routine UIView::OnEnter(StateMachineCommandArgs) {
    co_await MoveIn();
    co_await WaitOnAnimations(false);
}

Routine UIView::OnExit(StateMachineCommandArgs) {
    co_await MoveOut();
    co_await WaitOnAnimations(false);
}

Routine UIView::Move(bool in) {
    if (!animator) co_return;
    const bool hasMove = in ? HasMoveInAnimation() : HasMoveOutAnimation();
    const bool hasOpposite = in ? HasMoveOutAnimation() : HasMoveInAnimation();
    if (hasOpposite) {
        // A trigger left over from the opposite move could otherwise fire after this one.
        ResetAnimatorTrigger(in ? MoveOutAnimatorTrigger : MoveInAnimatorTrigger);
        // With no clip for this direction, the side is noted by hand. A view that has only a move
        // out is thus marked as in on entering, and its later exit is not skipped as already done.
        if (!hasMove) MarkMoved(in);
    }
    if (!hasMove || (in ? isMovedIn : isMovedOut)) co_return;
    ResetAndSetAnimatorTrigger(in ? MoveInAnimatorTrigger : MoveOutAnimatorTrigger);
    // Waits for the start, or the caller's wait for the end would see nothing animating yet and
    // return at once.
    co_await WaitOnAnimations(true);
}

void UIView::MarkMoved(bool in) {
    isMovedIn = in;
    isMovedOut = !in;
}

void UIView::ResetAndSetAnimatorTrigger(std::string_view name) {
    AnimatorExtensions::ResetAndSetTrigger(*animator, name);
}

float UIView::GetCurrentStateLength() const {
    const AnimatorState* state = animator->CurrentState();
    // The length is 0 while no state is current, but the animator itself must exist.
    return state ? state->Length() : 0;
}

void UIView::AddCustomAnimationEventCallback(const std::string& stateName, AnimationUpdateType updateType,
                                             Callback callback) {
    AnimationData& data = _customAnimations.try_emplace(Animator::StringToHash(stateName), stateName).first->second;
    if (!data.Callbacks().contains(updateType)) data.AddCallback(updateType, std::move(callback));
}

bool UIView::IsAnimating() const {
    const auto runs = [](const auto& record) { return record.second.IsAnimating(); };
    return std::ranges::any_of(_moves, runs) || std::ranges::any_of(_customAnimations, runs);
}

Routine UIView::WaitOnAnimations(bool waitOn) {
    while (IsAnimating() != waitOn) co_await NextFrame{};
}

void UIView::SetCameraDepht(int depth) {
    if (std::exchange(currentDepth, depth) != depth && uiCamera) uiCamera->depth = depth;
}

void UIView::SetFadeBackImage(bool isFade, bool isFast) {
    // A running tint would go on painting over a colour that is set at once.
    fadeTween.Kill();
    if (!backFadeImg) return;
    const Color target = isFade ? SOController::inst().globalGameValue.GetFadeColor() : Color::Clear();
    if (isFast) {
        backFadeImg->color = target;
    } else {
        fadeTween = Tween::Tint(backFadeImg, target, 0.5f);
    }
}

void AnimatorExtensions::ResetAndSetTrigger(Animator& animator, std::string_view trigger) {
    animator.ResetTrigger(trigger);
    animator.SetTrigger(trigger);
}

void UIViewButton::Initialize() {
    NotificationManager::AddObserverToEvent(UIEvents::OnLockInput, this, &UIViewButton::OnLockInput);
}

void UIViewButton::Uninitialize() {
    NotificationManager::RemoveObserverFromEvent(UIEvents::OnLockInput, this, &UIViewButton::OnLockInput);
}

// Each notice sets the button outright: one unlock enables it, however many locks came before.
void UIViewButton::OnLockInput(Sender, const LockInputEventArgs& args) { button->SetEnabled(!args.LockInput); }
