#pragma once

#include "challenges/screens/challenge_controller.h"

class CountdownTimer;
namespace engine {
class Button;
}

// The wait for the next challenge. On the card it can be ended with gems or a video, and the first time for nothing.
class RechargingChallenge : public ChallengeController {
public:
    // After a video, none is loaded ahead until the player has completed that many challenges.
    static int nextChallengeCount();
    static bool canShowAd();

    static void BuildOnCard(SceneObject& root);
    static void BuildInWidget(SceneObject& root);

    void OnFirstFrame() override;
    void OnFrame() override;
    void CompleteRecharge();
    void CompleteRecharge(bool isAvailableOffline);

private:
    static void OnWatchedVideo(Ref<ActiveChallenge> challenge, bool success);
    static void PostAnalyticsEventAdsAttempted(bool isSuccess);

    void LoadChallenge() override { SetupRechargingData(); }
    void SetupRechargingData();
    void SetupCompleteChallengePrice();
    void ShowWaysToSkip();
    void InitAdsAttemptableDialog();
    void CheckSubscription();

    bool IsFreeStepDue() const;
    void PointAtFreeFinish();
    Routine IEnumWaitEndTimer();
    void ActionAfterStep();

    Ref<CountdownTimer> countdownTimer;
    // On the card only.
    Ref<Button> purchaseButton, watchVideoButton;
    Ref<Label> skipRechargePriceText;
    Ref<Image> currencyImage;
    Ref<SceneObject> _waysToSkip, orConnectorObject, _subscriptionPromoParent, _subscriptionActiveParent;
    RoutineHandle coroWaitEndTimer;
};
