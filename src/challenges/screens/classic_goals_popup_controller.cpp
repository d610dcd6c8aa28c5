/*
 * Builds the challenge card in the dialog's first frame, after asking for a rewarded video if one
 * may soon be offered, and then announces that the dialog is open.
 */
#include "challenges/screens/classic_goals_popup_controller.h"

#include "challenges/challenge_manager.h"
#include "challenges/screens/challenge_card.h"
#include "challenges/screens/recharging_challenge.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/core/notification_manager.h"

void ClassicGoalsPopupController::OnFirstFrame() {
    ClearChallenges();
    const auto manager = ChallengeManager::Instance();
    if (manager &&
        ((manager->HasCollectableChallenges() && RechargingChallenge::canShowAd()) || !manager->SkippedLastChallenge()))
        AdManager::LoadRewardedVideos({AdManager::RewardedAdLocation::OFFER_RECHARGE});
    LoadChallenges();
    // Posted last, so that listeners find the card in place.
    NotificationManager::PostNotification(ChallengeOpenDialogNotification);
}

void ClassicGoalsPopupController::LoadChallenges() {
    SceneObject::Build("ChallengeCard", challengesPanel,
                       [](SceneObject& card) { card.Stretch().Add<ChallengeCard>(); });
}
