/*
 * Turns cards over, bobs them, and shows or hides the marks on the table, all through animators. A
 * flip raises a flag, plays a clip and ends in that clip's own event, which lowers the flag and
 * tells the listeners. The marks follow triggers: a notification sets one, and the end of the move
 * completes the request that came with it.
 */
#include "table/view2d/card_animation.h"

#include "table/cards/card.h"
#include "ui/views/ui_view.h"

void CardAnimation::Animate(SceneObject& staticModel, SceneObject& animatedModel) {
    // The clip calls the method by this name, so the string has to match the one in the flip's
    // event.
    Expose("AnimationFinished", &CardAnimation::AnimationFinished);
    animator = Object().Add<Animator>();
    animator->AddState("Idle");
    // The width shrinks to nothing by 0.12 s and is back at 0.24 s, where the event fires. At
    // speed 2 that takes half as long.
    const Clip flip = Clip().Scale(animatedModel, {{0, 1}, {0.12f, 0}, {0.24f, 1}}, {{0, 1}});
    animator->AddState("Flip", Clip(flip).Event(flip.Length(), "AnimationFinished"))
        .SpeedFrom(animationSpeedFloat)
        .Then("Idle");

    transformAnimator = Object().Add<Animator>();
    transformAnimator->AddState("Idle");
    transformAnimator->AddState("Bob", Clip().Y(staticModel, {{0, 0}, {0.1f, 0.3f}, {0.3f, 0}})).Then("Idle");
    transformAnimator->Go("Idle", "Bob").On(transformAnimationBobTrigger);
}

void CardAnimation::PlayFlipAnimation(float speed) {
    isAnimating = true;
    card->SetToAnimated();
    // At speed 0 the clip would never reach its event and the flag would stay up, so the flip ends
    // here at once.
    if (!animator || speed <= 0) return AnimationFinished();
    animator->SetFloat(animationSpeedFloat, speed);
    animator->Play("Flip");
}

void CardAnimation::AnimationFinished() {
    // The flag goes down before the listeners run, so one of them can start the next flip, and a
    // second call tells nobody.
    if (std::exchange(isAnimating, false)) onAnimationFinished.Invoke(card);
}

void CardAnimation::CancelAnimation() {
    // This drops all listeners for good; whoever wants to hear of a later flip has to subscribe
    // again. The clip itself isn't stopped, but its event then finds the flag down.
    onAnimationFinished.Clear();
    isAnimating = false;
    card->SetToStatic();
}

void CardAnimation::PlayBobbingAnimation() {
    if (transformAnimator) AnimatorExtensions::ResetAndSetTrigger(*transformAnimator, transformAnimationBobTrigger);
}

CardSpotsAnimation::CardSpotsAnimation(Animator& viewAnimator) : animator(viewAnimator) {
    UIViewStateBehaviour::AddToMoves(viewAnimator);
}

void CardSpotsAnimation::OnCreated() {
    const AnimationData::CallbackMap callbacks{
        {AnimationUpdateType::Enter, [] {}}, {AnimationUpdateType::Exit, Bind(this, &CardSpotsAnimation::OnMoveExit)}};
    _moves.emplace(UIViewAnimationType::MoveIn, AnimationData(MoveInAnimatorTrigger, callbacks));
    _moves.emplace(UIViewAnimationType::MoveOut, AnimationData(MoveOutAnimatorTrigger, callbacks));
    Hearts::NotificationManager::AddObserverToEvent(UIEvents::SetCardSpotsVisible, this,
                                                    &CardSpotsAnimation::OnSetCardSpotsVisible);
    animator->SetTrigger(MoveInAnimatorTrigger);
}

void CardSpotsAnimation::OnSetCardSpotsVisible(Sender, const SetCardSpotsVisibleEventArgs& request) {
    setCardSpotVisibleEventArgs = request;
    // A trigger that hasn't been used yet would otherwise fire after the new one and undo it.
    ResetTriggers();
    animator->SetTrigger(request.IsVisible ? MoveInAnimatorTrigger : MoveOutAnimatorTrigger);
}

void CardSpotsAnimation::OnMoveExit() {
    ResetTriggers();
    // The request is emptied before its callback runs, so the callback can make a new one. The
    // first move in has no request and calls nothing.
    if (const Callback onComplete = std::exchange(setCardSpotVisibleEventArgs, {}).OnComplete) onComplete();
}

void CardSpotsAnimation::ResetTriggers() {
    animator->ResetTrigger(MoveInAnimatorTrigger);
    animator->ResetTrigger(MoveOutAnimatorTrigger);
}
