#include "lobby/experience/after_game_window.h"

#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "engine/ui/button.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "lobby/levels/progress_events.h"
#include "table/game_hearts_manager.h"
#include "ui/house/pieces.h"

void AfterGameWindow::PrepareVideo() {
    const auto watched = [this](bool success, int amount) {
        SetWaitingForVideo(false);
        OnAdsWatched(success, amount);
    };
    _rewardedAdsAttemptableDialog = RewardedAdsAttemptableDialog::Init(
        _location, 3, 2, Bind(this, watched), Bind(this, &AfterGameWindow::WatchAdsAttemptsAreOver), false);
    _rewardedAdsAttemptableDialog->onClosedByPlayer.Add(this, &AfterGameWindow::WatchAdsAttemptsAreOver);
}

void AfterGameWindow::AskForVideo() {
    if (!_rewardedAdsAttemptableDialog) PrepareVideo();  // it ends with every video, watched or not
    SetWaitingForVideo(true);
    _rewardedAdsAttemptableDialog->TryShowAds();
}

void AfterGameWindow::ReportWatched(const char* placement) const {
    NotificationManager::PostNotification(nullptr, GameProcessEventsHolder::RvViewAttempt,
                                          WatchRvAttemptEventData{true, placement});
}

void AfterGameWindow::ReleaseVideo() {
    if (_rewardedAdsAttemptableDialog) _rewardedAdsAttemptableDialog->Release();
}

void AfterGameWindow::OnDestroyed() {
    ReleaseVideo();
    BaseWindowView::OnDestroyed();
}

void AfterGameWindow::PointAt(Button& button) {
    if (!GameHeartsManager::IsTutorialGame()) return;
    SceneObject& beside = house::AddBox(button.Object(), "HelpArrow", {{}, {-112, 6}, anchor::Left});
    Timers::After(&beside, 2, Bind(this, [this, &beside] {
        rtHelpArrow = house::AddPicture(beside, "help_arrow", {{118, 134}}).Object();
        rtHelpArrow->SetAngle(90);
        moveArrowForTutor.SetupArrow(*rtHelpArrow, {-15, 0}, {1, 0, 0}, 60);
    }));
}
