/*
 * Runs a timed move as routines on the destination. Start launches Deal, which sends off one Move
 * per card; each Move starts that card's Rotate, which may also play a flip. They record their
 * ends in _finished, from which Update keeps isTransitioning current and completes the move.
 */
#include "table/transitions/smooth_transition.h"

#include "foundation/audio/audio_manager.h"
#include "game/model/save_manager.h"
#include "table/cards/card_container.h"
#include "table/view2d/card_animation.h"

SmoothTransition::SmoothTransition(SmoothTransitionSettings settings, TransitionCurves positionCurves,
                                   TransitionCurves rotationCurves)
    : settings(std::move(settings)),
      positionCurves(std::move(positionCurves)),
      rotationCurves(std::move(rotationCurves)) {
    for (const AudioClipData& clip : Settings().audioClips) audioTimeStamps.push_back({clip});
}

void SmoothTransition::Start() {
    const bool frozen = settings.freezeRotationX && settings.freezeRotationY && settings.freezeRotationZ;
    // What won't happen counts as done from the start: a turn with all three axes frozen, or a
    // flip without animation.
    _finished.assign(cards.size(), {.rotating = frozen, .animating = !settings.useAnimation});
    to->StartRoutine(Deal());

    for (AudioClipTimestampTracker& sound : audioTimeStamps) {
        // Sounds without delay are marked as played even if kept silent here, or Update would play
        // them.
        if (sound.audioClipData.delay > 0) continue;
        sound.hasPlayed = true;
        if (needPlaySound && !SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame())
            AudioManager::Play(sound.audioClipData);
    }
}

void SmoothTransition::Update(float deltaTime) {
    if (IsComplete()) return;
    if (cards.empty()) {
        Log::Error("Update.Count == 0");
        return;
    }
    for (AudioClipTimestampTracker& sound : audioTimeStamps) {
        sound.timer += deltaTime;
        if (sound.timer >= sound.audioClipData.delay && !std::exchange(sound.hasPlayed, true))
            AudioManager::Play(sound.audioClipData);
    }

    bool allDone = true;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const bool done = _finished[i].moving && _finished[i].rotating && _finished[i].animating;
        cards[i].card->isTransitioning = !done;
        allDone = allDone && done;
    }
    if (allDone) Complete();
}

void SmoothTransition::Cancel() {
    // The routines stop first, as they would go on moving cards that the base class has just
    // placed.
    to->StopAllRoutines();
    CardTransition::Cancel();
}

void SmoothTransition::Aim(Flight& flight) {
    // Asks the container afresh, because the card's slot may have changed since Initialize.
    flight.finalPosition = to->GetTargetCardPosition(*flight.card) + settings.positionOffset;
}

Routine SmoothTransition::Deal() {
    co_await Seconds{delayOnStart};
    const int count = static_cast<int>(cards.size());
    for (int turn = 0; turn < count; ++turn) {
        // With three cards in reverse order, turns 0, 1 and 2 send off cards 2, 1 and 0.
        const int index = settings.reverseOrder ? count - 1 - turn : turn;
        Aim(cards[index]);
        to->StartRoutine(Move(index));
        co_await Seconds{settings.moveCardDelay};
    }
}

Routine SmoothTransition::Move(int index) {
    // Held across the waits, so `cards` must not change its size while a routine runs.
    Flight& flight = cards[index];
    bool rotating = false;
    while (flight.moveTimer < settings.totalMovementTime) {
        flight.moveTimer += Clock::DeltaTime();
        if (settings.autoUpdatePosition) Aim(flight);
        if (flight.moveTimer >= settings.rotateCardDelay && !std::exchange(rotating, true))
            to->StartRoutine(Rotate(index));
        MoveCard(index, settings.totalMovementTime, positionCurves);
        co_await NextFrame{};
    }
    // A rotateCardDelay longer than the whole move never comes due in the loop. Without this
    // start, the card would never count as done.
    if (!rotating) to->StartRoutine(Rotate(index));
    // Drops any offset that the position curves still give at their end.
    flight.card->Object().SetLocalPosition(flight.finalPosition);

    // The length is squared, so an offset under 0.00001 counts as none.
    if (Dot(settings.positionOffset, settings.positionOffset) >= 1e-10f) {
        co_await Seconds{settings.resetPositionDelay};
        to->ResetCardPositions({flight.card});
    }
    _finished[index].moving = true;
}

Routine SmoothTransition::Rotate(int index) {
    Flight& flight = cards[index];
    if (settings.useAnimation) {
        CardAnimation& flip = flight.card->CardAnimation();
        flip.onAnimationFinished.Add(this, &SmoothTransition::OnCardFlipAnimationFinished);
        flip.PlayFlipAnimation(settings.animationSpeed);
    }
    // With all axes frozen, Start has already set the flag and the loop doesn't run.
    while (!_finished[index].rotating && flight.rotationTimer < settings.totalRotationTime) {
        flight.rotationTimer += Clock::DeltaTime();
        RotateCard(index, settings, rotationCurves);
        co_await NextFrame{};
    }
    _finished[index].rotating = true;
    OnCardFlipAnimationOrTransitionFinished(index);
}

void SmoothTransition::OnCardFlipAnimationFinished(Ref<Card> card) {
    card->CardAnimation().onAnimationFinished.Remove(this, &SmoothTransition::OnCardFlipAnimationFinished);
    const int index = static_cast<int>(std::ranges::find(cards, card, &Flight::card) - cards.begin());
    if (std::exchange(_finished[index].animating, true))
        Log::Warning(Format("animatingCardsFinished already contains card {0}!", card->CardID()));
    OnCardFlipAnimationOrTransitionFinished(index);
}

void SmoothTransition::OnCardFlipAnimationOrTransitionFinished(int index) {
    // Both the turn and the flip end here. The first to finish goes no further; the last one sets
    // the exact final rotation.
    if (!_finished[index].rotating || !_finished[index].animating) return;
    const Flight& flight = cards[index];
    flight.card->Object().SetLocalRotation(flight.finalRotation);
    flight.card->SetToStatic();
}
