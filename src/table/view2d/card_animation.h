#pragma once

#include "engine/core.h"
#include "foundation/core/sender.h"
#include "ui/statemachine/state_behaviours.h"
#include "ui/statemachine/ui_events.h"

class Card;

// The flip and the bob of a card's 3D body. Without an animator, a flip ends inside the call that starts it.
class CardAnimation : public Component {
public:
    static constexpr const char* animationSpeedFloat = "AnimationSpeed";
    static constexpr const char* transformAnimationBobTrigger = "Bob";

    // Gives it its two animators, which move these models.
    void Animate(SceneObject& staticModel, SceneObject& animatedModel);
    void Initialize(Ref<Card> owner) { card = std::move(owner); }
    void PlayFlipAnimation(float speed);
    void AnimationFinished();
    // Nobody hears of the end of a cancelled flip.
    void CancelAnimation();
    void PlayBobbingAnimation();
    bool IsAnimating() const { return isAnimating; }

    Event<Ref<Card>> onAnimationFinished;

private:
    Ref<Animator> animator, transformAnimator;
    bool isAnimating = false;
    Ref<Card> card;
};

// Shows and hides, on request, the marks where played cards land. They begin shown.
class CardSpotsAnimation : public Component, public IUIViewAnimationHandler {
public:
    static constexpr const char* MoveInAnimatorTrigger = "MoveIn";
    static constexpr const char* MoveOutAnimatorTrigger = "MoveOut";

    explicit CardSpotsAnimation(Animator& viewAnimator);  // of the same object
    void OnCreated() override;

    std::map<UIViewAnimationType, AnimationData>& UIViewAnimationData() override { return _moves; }

private:
    void OnSetCardSpotsVisible(Sender, const SetCardSpotsVisibleEventArgs& request);
    void OnMoveExit();
    void ResetTriggers();

    Ref<Animator> animator;
    std::map<UIViewAnimationType, AnimationData> _moves;
    SetCardSpotsVisibleEventArgs setCardSpotVisibleEventArgs;  // only the latest request is completed
};
