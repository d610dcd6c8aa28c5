#include "table/view2d/card_animation.h"

#include "table/cards/card.h"

void CardAnimation::PlayFlipAnimation(float) {
    isAnimating = true;
    card->SetToAnimated();
    AnimationFinished();
}

void CardAnimation::AnimationFinished() {
    if (std::exchange(isAnimating, false)) onAnimationFinished.Invoke(card);
}

void CardAnimation::CancelAnimation() {
    onAnimationFinished.Clear();
    isAnimating = false;
    card->SetToStatic();
}
