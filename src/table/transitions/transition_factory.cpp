/*
 * Makes the transition for each kind of card move from one settings asset. The named getters pass
 * Get a pointer to their member of that asset; Get reads the entry from the loaded copy and passes
 * it to GetTransition. The caller owns the result and has yet to call its Initialize and Start.
 */
#include "table/transitions/transition_factory.h"

#include "engine/system/assets.h"
#include "table/transitions/smooth_transition.h"

using Transition = TransitionFactory::Transition;
using Kinds = TransitionSettingsAsset;

// If the asset isn't found, `settings` keeps what it had, which is null at first.
void TransitionFactory::Initialize() {
    // A copy of its own, which the settings files may change.
    if (const auto* asset = Assets::Find<TransitionSettingsAsset>("Databases/CardTransitions/TransitionSettings"))
        settings = std::make_shared<TransitionSettingsAsset>(*asset);
}

Transition TransitionFactory::GetTransition(bool skip, const CardTransitionSettingsAsset& entry) {
    if (skip) return GetSnapTransition();
    // The transition gets copies, so later changes to the entry don't reach a move already made.
    return std::make_unique<SmoothTransition>(entry.settings, entry.curves, entry.rotationCurves);
}

Transition TransitionFactory::Get(CardTransitionSettingsAsset Kinds::*kind) const {
    // Null settings are ruled out before the member pointer is applied to them.
    return settings ? GetTransition(skipTransitions, (*settings).*kind) : GetSnapTransition();
}

Transition TransitionFactory::GetDealTransitionFlip() const { return Get(&Kinds::dealFlip); }
Transition TransitionFactory::GetDealTransitionNoFlip() const { return Get(&Kinds::dealNoFlip); }
Transition TransitionFactory::GetSendPassTransition() const { return Get(&Kinds::sendPass); }
Transition TransitionFactory::GetReceivePassTransition() const { return Get(&Kinds::receivePass); }
Transition TransitionFactory::GetLocalPlayTransition() const { return Get(&Kinds::localPlay); }
Transition TransitionFactory::GetOpponentPlayTransition() const { return Get(&Kinds::opponentPlay); }
Transition TransitionFactory::GetTrickCollectTransition() const { return Get(&Kinds::trickCollect); }
Transition TransitionFactory::GetTrickWonTransition() const { return Get(&Kinds::trickWon); }
Transition TransitionFactory::GetGoldenHandMoveInTransition() const { return Get(&Kinds::goldenHandIn); }
Transition TransitionFactory::GetGoldenHandMoveOutTransition() const { return Get(&Kinds::goldenHandOut); }
