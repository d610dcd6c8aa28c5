#include "engagement/ads/rewarded_ads_attemptable_dialog.h"

#include "foundation/core/net_checker_manager.h"
#include "ui/house/house.h"
#include "ui/statemachine/state_machine.h"
#include "ui/widgets/activity_overlay.h"

using namespace house;

namespace {

using Dialog = RewardedAdsAttemptableDialog;

constexpr const char* kTemplateId = "idRewardedAdsAttemptableDialog";

SceneObject& AddMessage(SceneObject& panel, Sprite emblem, std::string text, float middle) {
    SceneObject& message = AddBox(panel, "Message");
    AddPicture(message, std::move(emblem), {{236, 236}, {}, anchor::Top});
    AddText(message, std::move(text), type::Body(), Box::Band(130, middle, 70));
    return message;
}

}  // namespace

// The first request, and its silent second attempt.
class Dialog::InitialAttemptState : public State {
public:
    explicit InitialAttemptState(Dialog& dialog) : _adsAttemptable(dialog) {}

private:
    void OnUpdate(float) override {
        _adsAttemptable.TryIncentivizedAd(
            [this] { _adsAttemptable.RetryAfterDelay([this] { _adsAttemptable.EnterAttemptsState(); }); });
    }

    Dialog& _adsAttemptable;
};

// The player is asked before each attempt.
class Dialog::LoopAttemptState : public State {
public:
    LoopAttemptState(Dialog& dialog, int attemptsCount) : _adsAttemptable(dialog), _attemptsCount(attemptsCount) {}

private:
    void OnEnter() override {
        Log::Info("[NoAds] AttemptsState OnEnter");
        _adsAttemptable.ShowPopup(true);
        _adsAttemptable._tryAgainButton->onClick.Add(this, &LoopAttemptState::OnTryAgainClicked);
    }
    void OnExit() override { _adsAttemptable._tryAgainButton->onClick.RemoveOwner(this); }
    void OnTryAgainClicked() { _adsAttemptable.TryShowAds(); }

    void OnUpdate(float) override {
        Log::Info("[NoAds] AttemptsState OnUpdate");
        _adsAttemptable.ShowPopup(false);
        _adsAttemptable.RetryAfterDelay([this, isLast = ++_attemptsUsed >= _attemptsCount] {
            if (isLast) {
                _adsAttemptable.SwitchToNoInternetPopup();
                _adsAttemptable.EnterFailedAdsState();
            }
            _adsAttemptable.ShowPopup(true);
        });
    }

    Dialog& _adsAttemptable;
    int _attemptsCount, _attemptsUsed = 0;
};

class Dialog::FailedAdsState : public State {
public:
    explicit FailedAdsState(Dialog& dialog) : _adsAttemptable(dialog) {}

private:
    void OnEnter() override {
        Log::Info("[NoAds] FailedAdsState OnEnter");
        if (const Callback& handler = _adsAttemptable._internalFailedHandler) Guard("a video's failure", handler);
    }
    void OnUpdate(float) override {
        _adsAttemptable.RetryAfterDelay([this] { _adsAttemptable.ShowPopup(true); });
    }

    Dialog& _adsAttemptable;
};

struct Dialog::States {
    States(Dialog& dialog, int attemptCount)
        : _initialState(dialog), _loopAttemptState(dialog, attemptCount), _failedAdsState(dialog) {
        _stateMachine.PushState(_initialState);
    }

    InitialAttemptState _initialState;
    LoopAttemptState _loopAttemptState;
    FailedAdsState _failedAdsState;
    StateMachine _stateMachine;
};

Dialog::RewardedAdsAttemptableDialog() : _states(std::make_unique<States>(*this, 0)) {}
Dialog::~RewardedAdsAttemptableDialog() = default;

Ref<Dialog> Dialog::Init(AdManager::RewardedAdLocation location, int attemptCount, float attemptDelaySec,
                         Completion completionHandler, Callback failedHandler, bool showOverlayWhileWatch) {
    Log::Info("[NoAds] Start logs");
    Dialog& dialog = *LoadTemplate<Dialog>(kTemplateId);
    dialog._showOverlayWhileWatch = showOverlayWhileWatch;
    dialog._location = location;
    dialog._internalCompletionHandler = std::move(completionHandler);
    dialog._internalFailedHandler = std::move(failedHandler);
    dialog._attemptDelaySec = attemptDelaySec;
    dialog._states = std::make_unique<States>(dialog, attemptCount);
    dialog.TryLoadRewardedVideo();
    _instance = dialog;
    return dialog;
}

void Dialog::Dispose() {
    if (const Ref<Dialog> last = std::exchange(*_instance, nullptr)) last->Release();
}

void Dialog::Build(SceneObject& root) {
    auto& dialog = root.Add<Dialog>();
    DialogPanel panel(root, {920, 370}, {.startsClosed = true});
    dialog._tryAgainLabel =
        AddMessage(panel.Object(), "video_watch", "The video isn't ready yet.\nShall we try again?", 200);
    dialog._noConnectionLabel = AddMessage(panel.Object(), "cloud_asleep",
                                           "There is no connection right now.\nPlease come back a little later.", 220);
    dialog._noConnectionLabel->SetActive(false);
    dialog._tryAgainButton = panel.Buttons().Primary("TRY AGAIN");
    dialog._closeButton = panel.CloseButton();
    dialog._closeButton->onClick.Add(&dialog, &Dialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
}

void Dialog::TryShowAds() {
    if (IsAlive() && !std::exchange(_isTrying, true)) _states->_stateMachine.Update(without_delta_time);
}

void Dialog::Release() {
    SetActivityOverlay(false);
    Object().Destroy();
}

void Dialog::CloseDialog() {
    if (!_isPopupActive) return;
    ShowPopup(false);
    onClosedByPlayer.Invoke();
}

void Dialog::Dismiss() { _isPopupActive = false; }
void Dialog::OnDestroyed() { SetActivityOverlay(false); }

void Dialog::ShowPopup(bool doShow) {
    if (!IsAlive() || std::exchange(_isPopupActive, doShow) == doShow) return;
    Log::Info(doShow ? "[NoAds] Dialog ShowPopup true" : "[NoAds] Dialog ShowPopup false");
    doShow ? AnimateIn() : AnimateOut();
}

void Dialog::SetActivityOverlay(bool isActive) {
    if (isActive && !_activityOverlay) _activityOverlay = ActivityOverlay::Show();
    if (!isActive && _activityOverlay) _activityOverlay->Dismiss();
}

void Dialog::SwitchToNoInternetPopup() {
    _tryAgainButton->Object().SetActive(false);
    _tryAgainLabel->SetActive(false);
    _noConnectionLabel->SetActive(true);
}

void Dialog::TryIncentivizedAd(Callback onFailed) {
    NetCheckerManager::CheckNetUpdateWithCallbackStatic(Bind(this, [this, onFailed = std::move(onFailed)](bool online) {
        Log::Info("[NoAds] NetCheckerManager CheckNetUpdateWithCallback");
        if (online && AdManager::HasIncentivizedAd(_location)) {
            if (!_showOverlayWhileWatch) return ShowVideo();
            StartRoutine(ShowVideoUnderOverlay());
            return;
        }
        if (!online) Log::Info("[NoAds] NetCheckerManager CheckNetUpdateWithCallback onFailed");
        _isTrying = false;
        onFailed();
        if (online) TryLoadRewardedVideo();
    }));
}

void Dialog::RetryAfterDelay(Callback onFailed) {
    _isTrying = true;
    SetDelayAndTryAgain([this, onFailed = std::move(onFailed)] { TryIncentivizedAd(onFailed); });
}

void Dialog::SetDelayAndTryAgain(Callback handler) { StartRoutine(SetDelayAndTryAgainIntern(std::move(handler))); }

Routine Dialog::SetDelayAndTryAgainIntern(Callback handler) {
    Log::Info("[NoAds] Delay starts");
    SetActivityOverlay(true);
    TryLoadRewardedVideo();
    co_await Seconds{_attemptDelaySec};
    SetActivityOverlay(false);
    Log::Info("[NoAds] Delay ends");
    if (handler) handler();
}

Routine Dialog::ShowVideoUnderOverlay() {
    SetActivityOverlay(true);
    co_await EndOfFrame{};
    co_await EndOfFrame{};
    ShowVideo();
}

void Dialog::ShowVideo() {
    // The reward doesn't depend on this dialog's life.
    const auto OnAdsWatched = [dialog = Ref(this), handler = _internalCompletionHandler](bool watched, int amount) {
        if (dialog) dialog->ShowPopup(false);
        if (handler) Guard("the end of a video", [&] { handler(watched, amount); });
        if (dialog) dialog->Release();
    };
    AdManager::ShowIncentivizedAd(_location, OnAdsWatched);
}

void Dialog::EnterAttemptsState() {
    Log::Info("[NoAds] EnterAttemptsState");
    _states->_stateMachine.AdvanceState(_states->_loopAttemptState);
}

void Dialog::EnterFailedAdsState() {
    Log::Info("[NoAds] EnterFailedAdsState");
    _states->_stateMachine.AdvanceState(_states->_failedAdsState);
}

namespace {

Ref<Dialog> ShowSample() {
    const Ref<Dialog> dialog = Dialog::Init(AdManager::RewardedAdLocation::OFFER_XP_BONUS, 3, 2, {}, {}, false);
    dialog->ShowPopup(true);
    return dialog;
}

const Template dialogTemplate(kTemplateId, Dialog::Build);
const Sample samples[] = {
    {kTemplateId, [](SceneObject&) { ShowSample(); }},
    {"idRewardedAdsAttemptableDialog/offline", [](SceneObject&) { ShowSample()->SwitchToNoInternetPopup(); }},
};

}  // namespace
