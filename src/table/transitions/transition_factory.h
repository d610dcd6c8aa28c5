/*
 * Declares a factory whose getters return new transitions that belong to the caller. The settings
 * and skipTransitions are read at each call, so a change holds from the next transition on.
 */
#pragma once

#include <memory>

#include "table/transitions/card_transition.h"

// Declared only, which is enough for references, member pointers and a shared_ptr.
struct CardTransitionSettingsAsset;
struct TransitionSettingsAsset;

// Makes a new transition for every move. While transitions are skipped, or without settings, all of them snap.
class TransitionFactory {
public:
    using Transition = std::unique_ptr<CardTransition>;

    void Initialize();  // loads the settings

    static Transition GetSnapTransition() { return std::make_unique<SnapTransition>(); }
    // Takes the skip flag as an argument, since a static method can't read skipTransitions.
    static Transition GetTransition(bool skip, const CardTransitionSettingsAsset& entry);
    Transition GetDealTransitionFlip() const;
    Transition GetDealTransitionNoFlip() const;
    Transition GetSendPassTransition() const;
    Transition GetReceivePassTransition() const;
    Transition GetLocalPlayTransition() const;
    Transition GetOpponentPlayTransition() const;
    Transition GetTrickCollectTransition() const;
    Transition GetTrickWonTransition() const;
    Transition GetGoldenHandMoveInTransition() const;
    Transition GetGoldenHandMoveOutTransition() const;

    // Null until Initialize has found the asset.
    std::shared_ptr<TransitionSettingsAsset> settings;
    bool skipTransitions = false;

private:
    Transition Get(CardTransitionSettingsAsset TransitionSettingsAsset::*kind) const;
};
