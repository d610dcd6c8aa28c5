#pragma once

#include "engine/core.h"

class Card;

// The flip of a card's 3D body. With no animator to play it, a flip ends inside the call that starts it.
class CardAnimation : public Component {
public:
    void Initialize(Ref<Card> owner) { card = std::move(owner); }
    void PlayFlipAnimation(float speed);
    void AnimationFinished();
    // Nobody hears of the end of a cancelled flip.
    void CancelAnimation();
    bool IsAnimating() const { return isAnimating; }

    Event<Ref<Card>> onAnimationFinished;

private:
    bool isAnimating = false;
    Ref<Card> card;
};
