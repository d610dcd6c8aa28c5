#include "ui/statemachine/state_behaviours.h"

namespace {

// Looked up on first use, and kept for good.
template <class Handler>
Handler& HandlerOf(Animator& animator, Ref<Handler>& kept) {
    if (kept.Token().IsEmpty()) kept = animator.Object().Get<Handler>();
    if (!kept) throw std::logic_error(animator.Object().Path() + " has no " + TypeName<Handler>());
    return *kept;
}

}  // namespace

void AnimationData::AddCallback(AnimationUpdateType updateType, Callback callback) {
    if (!callbacks.try_emplace(updateType, std::move(callback)).second)
        throw std::invalid_argument("The animation " + name + " has such a callback already");
}

void UIViewStateBehaviour::AddToMoves(Animator& animator) {
    animator.State("MoveIn").Add<UIViewStateBehaviour>(UIViewAnimationType::MoveIn);
    animator.State("MoveOut").Add<UIViewStateBehaviour>(UIViewAnimationType::MoveOut);
}

void UIViewStateBehaviour::OnStateEnter(Animator& animator, const AnimatorState&) {
    Report(animator, AnimationUpdateType::Enter);
}

void UIViewStateBehaviour::OnStateExit(Animator& animator, const AnimatorState&) {
    Report(animator, AnimationUpdateType::Exit);
}

void UIViewStateBehaviour::Report(Animator& animator, AnimationUpdateType update) {
    AnimationData& data = HandlerOf(animator, uiViewAnimationHandler).UIViewAnimationData().at(uiViewAnimationType);
    data.SetIsAnimating(update == AnimationUpdateType::Enter);
    if (const Callback& callback = data.Callbacks().at(update)) callback();
}

void EnterExitStateBehaviour::OnStateEnter(Animator& animator, const AnimatorState& state) {
    Report(animator, state, AnimationUpdateType::Enter);
}

void EnterExitStateBehaviour::OnStateExit(Animator& animator, const AnimatorState& state) {
    Report(animator, state, AnimationUpdateType::Exit);
}

void EnterExitStateBehaviour::Report(Animator& animator, const AnimatorState& state, AnimationUpdateType update) {
    auto& records = HandlerOf(animator, enterExitAnimationHandler).EnterExitAnimationData();
    const auto record = records.find(state.NameHash());
    if (record == records.end()) return;
    AnimationData& data = record->second;
    if (isBlockingAnimation) data.SetIsAnimating(update == AnimationUpdateType::Enter);
    if (const auto found = data.Callbacks().find(update); found != data.Callbacks().end() && found->second)
        found->second();
}

void CustomFrameStateBehaviour::OnStateEnter(Animator& animator, const AnimatorState& state) {
    Component& host = HandlerOf(animator, customFrameAnimationHandler).HostComponent();
    const float frameRate = state.clip ? state.clip->FrameRate() : 1;
    for (const CustomFrameEvent& event : events) host.CallAfter(event.methodName, event.invokeFrame / frameRate);
}
