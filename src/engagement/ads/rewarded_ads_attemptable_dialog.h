#pragma once

#include "engagement/ads/ad_manager.h"

// Tries a few times to show a rewarded video. There is none, so it fails at once.
class RewardedAdsAttemptableDialog : public Component {
public:
    using Completion = std::function<void(bool watched, int amount)>;

    // The result is the current one, which ends with Dispose or after its video.
    static Ref<RewardedAdsAttemptableDialog> Init(AdManager::RewardedAdLocation, int /*attemptCount*/,
                                                  float /*attemptDelaySec*/, Completion completionHandler,
                                                  Callback failedHandler, bool /*showOverlayWhileWatch*/) {
        auto& dialog = SceneObject::Create("RewardedAds").Add<RewardedAdsAttemptableDialog>();
        dialog.completionHandler = std::move(completionHandler);
        dialog.failedHandler = std::move(failedHandler);
        _current = dialog;
        return dialog;
    }
    static void Dispose() {
        if (*_current) (*_current)->Object().Destroy();
    }

    void TryShowAds() { failedHandler(); }

    Completion completionHandler;
    Callback failedHandler;

private:
    static inline Global<Ref<RewardedAdsAttemptableDialog>> _current;
};
