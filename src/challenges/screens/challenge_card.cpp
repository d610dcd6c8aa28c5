/*
 * Puts a view of the active challenge on the card and replaces it when the challenge is updated.
 * LoadChallenge serves both the creation of the card and the update notification: it gets the
 * challenge from the manager, starts it if need be, sends the old view away, then builds, fills
 * and shows the new one.
 */
#include "challenges/screens/challenge_card.h"

#include "challenges/breadcrumb_controller.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/completed_challenge.h"
#include "challenges/screens/in_progress_challenge.h"
#include "challenges/screens/recharging_challenge.h"
#include "engine/motion/animator.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/notification_manager.h"

namespace {

// Whether another view came before matters only to a started challenge, which then gets a
// different builder. Null means that the card has no view for the state.
SceneObject::Builder ViewFor(ChallengeState state, bool followsAnother) {
    switch (state) {
        case ChallengeState::Charging: return RechargingChallenge::BuildOnCard;
        case ChallengeState::Started:
            return followsAnother ? InProgressChallenge::BuildNewOnCard : InProgressChallenge::BuildOnCard;
        case ChallengeState::Completed: return CompletedChallenge::BuildOnCard;
        default: return nullptr;
    }
}

}  // namespace

void ChallengeCard::OnCreated() {
    LoadChallenge();
    RegisterChallengeNotifications();
}

void ChallengeCard::RegisterChallengeNotifications() {
    NotificationManager::AddObserver(ChallengeManager::ChallengeUpdatedNotification, this,
                                     [this](const auto&) { LoadChallenge(); });
    NotificationManager::AddObserver(ChallengeManager::ChallengeChargeCompletedNotification, this,
                                     [](const auto&) { SoundManager::PlaySound("ChallengeReplenish"); });
}

void ChallengeCard::LoadChallenge() {
    const auto manager = ChallengeManager::Instance();
    const Ref<ActiveChallenge> challenge = manager ? manager->ActiveChallenge() : nullptr;
    // Without a manager or a challenge the card stays as it is.
    if (!challenge) return;
    if (challenge->state == ChallengeState::Available) {
        // Has to come before the choice of a view, because ViewFor has none for an available
        // challenge.
        challenge->Start();
        if (const auto badges = BreadcrumbController::OfApplication()) badges->ClearTrackingAvailableBreadcrumbs();
    }

    // Noted now, since _challengeController is replaced below and the last step still needs the
    // answer.
    const bool followsAnother = bool(_challengeController);
    const SceneObject::Builder build = ViewFor(challenge->state, followsAnother);
    // Checked before the old view is hidden, so that a state without a view doesn't leave the card
    // empty.
    if (!build) return Log::Error("No prefab found for challenge: " + EnumName(challenge->state));
    if (followsAnother) _challengeController->HideChallengeController();
    _challengeController = SceneObject::Build(EnumName(challenge->state), Object(), build).Get<ChallengeController>();
    _challengeController->SetChallenge(challenge);
    _challengeController->ShowChallengeController();
    // The first comes in with the dialog, which would otherwise open empty.
    if (!followsAnother) _challengeController->Object().Get<Animator>()->Play("Shown");
}
