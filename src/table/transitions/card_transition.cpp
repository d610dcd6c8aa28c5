/*
 * Holds what card moves share: the start and end pose of each card, and the placing of a card
 * between them. Initialize records the poses, a subclass may then advance the timers and call
 * MoveCard and RotateCard, and Cancel puts the cards on their final poses and completes the move.
 */
#include "table/transitions/card_transition.h"

#include "game/rules/transition_settings.h"
#include "table/cards/card_container.h"

namespace {

// A head start, so that a card is seen to leave at once.
constexpr float lerpPadding = 0.05f;

// A total time of zero gives 0 and not a division by zero.
float Progress(float timer, float totalTime) { return totalTime == 0 ? 0 : Clamp01(timer / totalTime); }

float ShareOfWay(float progress) {
    const float u = Clamp01(progress + lerpPadding);
    return u * u * (3 - 2 * u);
}

}  // namespace

void CardTransition::Initialize(Ref<CardContainer> source, CardContainer& destination, const CardList& moved,
                                float startDelay, bool playSound) {
    from = std::move(source);
    to = destination;
    delayOnStart = startDelay;
    needPlaySound = playSound;
    for (const Ref<Card>& card : moved) {
        card->isTransitioning = true;
        cards.push_back({card, card->Object().LocalPosition(), to->GetTargetCardPosition(*card),
                         card->Object().LocalRotation(), to->GetTargetCardRotation(*card)});
    }
    to->ResetCardPositions(moved);
}

void CardTransition::Cancel() {
    for (const Flight& flight : cards) {
        if (!flight.card) continue;  // the scene is ending
        flight.card->Object().SetLocalPosition(flight.finalPosition);
        flight.card->Object().SetLocalRotation(flight.finalRotation);
        flight.card->isTransitioning = false;
    }
    Complete();
}

void CardTransition::MoveCard(int index, float moveTime, const TransitionCurves& curves) {
    const Flight& flight = cards[index];
    const float progress = Progress(flight.moveTimer, moveTime);
    // The curves add an offset to the straight way and take the plain progress, without the head
    // start.
    flight.card->Object().SetLocalPosition(Lerp(flight.origPosition, flight.finalPosition, ShareOfWay(progress)) +
                                           curves.Evaluate(progress));
}

void CardTransition::RotateCard(int index, const SmoothTransitionSettings& settings, const TransitionCurves& curves) {
    const Flight& flight = cards[index];
    const float progress = Progress(flight.rotationTimer, settings.totalRotationTime);
    const Vec3 start = flight.origRotation.EulerAngles(), end = flight.finalRotation.EulerAngles();
    // A frozen axis keeps its starting angle.
    const Quat target =
        Quat::Euler({settings.freezeRotationX ? start.x : end.x, settings.freezeRotationY ? start.y : end.y,
                     settings.freezeRotationZ ? start.z : end.z});
    const Vec3 angles = Slerp(flight.origRotation, target, ShareOfWay(progress)).EulerAngles();
    flight.card->Object().SetLocalRotation(Quat::Euler(angles + curves.Evaluate(progress)));
}
