#pragma once

#include "engagement/ads/ad_manager.h"
#include "tutorial/move_arrow_for_tutor.h"
#include "ui/dialogs/base_window_view.h"

class RewardedAdsAttemptableDialog;
namespace engine {
class Button;
}

// What the experience screen and the level-up window share: a rewarded video on offer, and an arrow for a new player.
class AfterGameWindow : public BaseWindowView {
public:
    void OnCreated() override { PrepareVideo(); }
    void OnDestroyed() override;

protected:
    explicit AfterGameWindow(AdManager::RewardedAdLocation location) : _location(location) {}

    virtual void OnAdsWatched(bool success, int amount) = 0;
    // From the request until there is an outcome, or the player gives up.
    virtual void SetWaitingForVideo(bool waiting) = 0;

    void AskForVideo();
    void ReportWatched(const char* placement) const;
    void ReleaseVideo();
    // In the tutorial game, after two seconds.
    void PointAt(Button& button);

private:
    void PrepareVideo();
    void WatchAdsAttemptsAreOver() { SetWaitingForVideo(false); }

    AdManager::RewardedAdLocation _location;
    Ref<RewardedAdsAttemptableDialog> _rewardedAdsAttemptableDialog;
    Ref<SceneObject> rtHelpArrow;
    MoveArrowForTutor moveArrowForTutor;
};
