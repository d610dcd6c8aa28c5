#pragma once

#include "engine/core.h"
#include "foundation/audio/audio_clip_data.h"
#include "foundation/util/transition_curves.h"

namespace engine {
class JsonFields;
}

// The timing of one kind of card move, in seconds.
struct SmoothTransitionSettings {
    void Describe(JsonFields& fields);
    bool operator==(const SmoothTransitionSettings&) const = default;

    bool reverseOrder = false;  // the last card starts first
    float totalMovementTime = 0;
    float moveCardDelay = 0;          // between the starts of two cards
    float resetPositionDelay = 0;     // how long a card rests at its offset
    Vec3 positionOffset;              // an overshoot, from which the card settles back
    bool autoUpdatePosition = false;  // follows a target that moves meanwhile
    bool useAnimation = false;        // flips the card when its rotation starts
    float totalRotationTime = 0;
    float rotateCardDelay = 0;  // from the start of the card's move
    float animationSpeed = 0;
    std::vector<AudioClipData> audioClips;
    bool freezeRotationX = false, freezeRotationY = false, freezeRotationZ = false;
};

// The curves run over the progress, 0 to 1, and are added to the position and to the angles.
struct CardTransitionSettingsAsset {
    void Describe(JsonFields& fields);

    SmoothTransitionSettings settings;
    TransitionCurves curves, rotationCurves;
};

struct TransitionSettingsAsset {
    void Describe(JsonFields& fields);

    CardTransitionSettingsAsset dealFlip, dealNoFlip;  // to the human, to a computer seat
    CardTransitionSettingsAsset sendPass, receivePass;
    CardTransitionSettingsAsset localPlay, opponentPlay;
    CardTransitionSettingsAsset trickCollect, trickWon;  // gathering a trick, then laying it on the winner's pile
    CardTransitionSettingsAsset goldenHandIn, goldenHandOut;
};
