#pragma once

#include "game/rules/transition_settings.h"
#include "table/transitions/card_transition.h"

// Sends the cards off one after another. Each moves, turns and may flip; the transition is complete when every card
// has done all three. Its routines run on the destination.
class SmoothTransition : public CardTransition {
public:
    SmoothTransition(SmoothTransitionSettings settings, TransitionCurves positionCurves,
                     TransitionCurves rotationCurves);

    void Start() override;
    void Update(float deltaTime) override;
    void Cancel() override;

    const SmoothTransitionSettings& Settings() const { return settings; }

private:
    struct AudioClipTimestampTracker {
        AudioClipData audioClipData;
        float timer = 0;
        bool hasPlayed = false;
    };
    struct Finished {
        bool moving = false, rotating = false, animating = false;
    };

    Routine Deal();
    Routine Move(int index);
    Routine Rotate(int index);
    void Aim(Flight& flight);
    void OnCardFlipAnimationFinished(Ref<Card> card);
    void OnCardFlipAnimationOrTransitionFinished(int index);

    SmoothTransitionSettings settings;
    TransitionCurves positionCurves, rotationCurves;
    std::vector<Finished> _finished;  // parallel to `cards`
    std::vector<AudioClipTimestampTracker> audioTimeStamps;
};
