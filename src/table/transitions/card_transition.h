#pragma once

#include "engine/core.h"
#include "table/cards/card_list.h"

class CardContainer;
struct SmoothTransitionSettings;
struct TransitionCurves;

// One move of cards to their places in the container that has just received them. That container owns and drives it.
class CardTransition : public Trackable {
public:
    void Initialize(Ref<CardContainer> source, CardContainer& destination, const CardList& moved, float startDelay,
                    bool playSound);
    virtual void Start() {}
    virtual void Update(float /*deltaTime*/) {}
    // Ends the move at once, with every card at its final place.
    virtual void Cancel();

    bool IsComplete() const { return isComplete; }

protected:
    struct Flight {
        Ref<Card> card;
        Vec3 origPosition, finalPosition;
        Quat origRotation, finalRotation;
        float moveTimer = 0, rotationTimer = 0;
    };

    void Complete() { isComplete = true; }
    // These place a card for the present value of its timer.
    void MoveCard(int index, float moveTime, const TransitionCurves& curves);
    void RotateCard(int index, const SmoothTransitionSettings& settings, const TransitionCurves& curves);

    Ref<CardContainer> from, to;
    std::vector<Flight> cards;
    float delayOnStart = 0;
    bool needPlaySound = false;

private:
    bool isComplete = false;
};

class SnapTransition : public CardTransition {
public:
    void Start() override { Cancel(); }
};
