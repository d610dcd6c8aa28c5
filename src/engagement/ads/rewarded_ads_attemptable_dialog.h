#pragma once

#include "engagement/ads/ad_manager.h"
#include "ui/dialogs/presentable_canvas.h"

class ActivityOverlay;
namespace engine {
class Button;
}

// Gets a rewarded video shown, though it may not be loaded yet or the connection is bad. Unseen until a silent second
// attempt has failed; then it offers `attemptCount` more.
//     _video = RewardedAdsAttemptableDialog::Init(OFFER_XP_BONUS, 3, 2, Bind(this, &Shop::OnWatched), {}, false);
//     if (_video) _video->TryShowAds();  // at each tap
// It ends with its video, watched or broken off, with Release, or with its scene: the next video needs a new one.
class RewardedAdsAttemptableDialog : public PresentableCanvas {
public:
    using Completion = AdManager::RewardedHandler;

    // `completionHandler` hears of a video that was started, even if the dialog has been released meanwhile. For a
    // watched one that is when its reward is earned, just before it leaves the screen. `failedHandler` runs once, when
    // the attempts are used up; later requests are still served. Either may be empty.
    static Ref<RewardedAdsAttemptableDialog> Init(AdManager::RewardedAdLocation location, int attemptCount,
                                                  float attemptDelaySec, Completion completionHandler,
                                                  Callback failedHandler, bool showOverlayWhileWatch);
    static void Dispose();  // releases the one made last

    RewardedAdsAttemptableDialog();
    ~RewardedAdsAttemptableDialog() override;
    static void Build(SceneObject& root);

    // Ignored while an attempt or the video runs.
    void TryShowAds();
    bool IsTrying() const { return _isTrying; }
    void Release();
    AdManager::RewardedAdLocation Location() const { return _location; }

    void CloseDialog() override;
    void Dismiss() override;  // only hides it
    void OnDestroyed() override;

    void ShowPopup(bool doShow);
    void SetActivityOverlay(bool isActive);
    void SwitchToNoInternetPopup();
    void SetDelayAndTryAgain(Callback handler);
    void TryLoadRewardedVideo() const { AdManager::LoadRewardedVideo(_location); }

    // The box was closed without a video. The dialog lives on, and can be asked again.
    Event<> onClosedByPlayer;

private:
    class InitialAttemptState;
    class LoopAttemptState;
    class FailedAdsState;
    struct States;

    void TryIncentivizedAd(Callback onFailed);
    void RetryAfterDelay(Callback onFailed);
    Routine SetDelayAndTryAgainIntern(Callback handler);
    Routine ShowVideoUnderOverlay();
    void ShowVideo();
    void EnterAttemptsState();
    void EnterFailedAdsState();

    static constexpr float without_delta_time = -1;
    static inline Global<Ref<RewardedAdsAttemptableDialog>> _instance;

    std::unique_ptr<States> _states;
    Ref<Button> _closeButton, _tryAgainButton;
    Ref<SceneObject> _tryAgainLabel, _noConnectionLabel;
    Ref<ActivityOverlay> _activityOverlay;
    AdManager::RewardedAdLocation _location = AdManager::RewardedAdLocation::Unknown;
    Completion _internalCompletionHandler;
    Callback _internalFailedHandler;
    float _attemptDelaySec = 0;
    bool _isPopupActive = false, _showOverlayWhileWatch = false, _isTrying = false;
};
