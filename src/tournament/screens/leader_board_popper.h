#pragma once

#include "engine/motion/tween.h"
#include "ui/dialogs/presentable_canvas.h"

class CountdownTimer;
namespace engine {
class Animator;
class Button;
class Canvas;
class Image;
class Label;
}  // namespace engine

// The lobby's tournament button. It tells where the tournament stands for the player.
class LeaderBoardPopper : public Component {
public:
    enum class PopperState { Idle, Lock, Offline };
    static constexpr const char* Path = "Prefabs/Leaderboard/Other/LeaderBoardPopper";
    static constexpr const char *WAITTIME_KEY = "kx:ts:TimeWait", *WAITTIME_STATE_KEY = "kx:ts:TimeWaitState";

    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnPauseChanged(bool paused) override;

    PopperState PopperStateType() const { return popperStateType; }
    // Takes the look that fits the running tournament, or goes if that has nothing for the player.
    void UpdateData();
    void SetLockData();
    void SetOfflineData();
    void ShowTournamentPopup();  // a press

    // The end of the wait for the final scores, to the minute.
    static UtcTime WaitDateTime();
    static bool WaitDateTimeState();
    void SetWaitingTimer();  // once for each tournament
    void SetTimer();
    void SetupWaitView();
    void PopperShownDelayHint() { SetupWaitView(); }
    void ShowLockView();

private:
    static constexpr const char *ANIMATION_IDLE = "PegIdle", *ANIMATION_SHAKE = "PegShake";
    static constexpr std::chrono::minutes timerForUpdateScores{5};

    void BuildHintBubble();
    void SetupTournamentIcon();
    void SetState(PopperState state);
    void FinishData();
    void AnnouncedData();
    void WaitFinishData();
    void ProgressData();
    void StartData();
    void LockedData();
    void OfflineState();
    void ShowLabel(std::string_view text);
    void ShowCountdown(UtcTime end);
    void ShowPlace(bool shown);
    void GetPlayerPosition();
    void SetPegIconPosition(bool joined);
    void ShowPopperInfo(bool waiting);

    Ref<Animator> iconAnimator;
    Ref<Image> _popperIcon, _crownIcon;
    Ref<SceneObject> pegIconRect, placeViewObject, lockObject, offlineObject, waitingObject, lockHintObject;
    Ref<CountdownTimer> countdownTimer, waitingText;
    Ref<Label> stateText, playerScoreCountText, lockHintText;
    Ref<CanvasGroup> waitingHintView;
    Tween _hintFade;
    PopperState popperStateType = PopperState::Idle;
    bool isPopperHintActive = false;  // a bubble is fading in
};

// Keeps a popper in the lobby for as long as there is something to show.
class LeaderboardPopperController : public Component {
public:
    static inline Global<Ref<LeaderboardPopperController>> Instance;

    static LeaderboardPopperController& AddTo(SceneObject& holder, Button& playButton);
    static void PlayButtonPress();  // nothing outside the lobby
    // The popper stands in that place as long as nothing else does.
    static void UseCorner(const SceneObject& corner, bool isFree);
    // The handler runs when the hint has gone, or at once if no popper can be seen.
    static void CreateHint(int index, Callback handler);

    void OnCreated() override;
    void OnActivated() override { UpdatePopper(); }
    void OnFrame() override;

    void UpdatePopper();
    void Initialize(bool lockState);
    void Test();  // for developers: the offline look

private:
    static constexpr const char* leaderBoardPopperTemplate = LeaderBoardPopper::Path;

    void CheckForShowLockedPopper() { Initialize(CanInitLockPopperState()); }
    bool CanInitLockPopperState();
    void SetupPopper(bool lockState);

    Ref<LeaderBoardPopper> leaderBoardPopper;
    Ref<Button> playButton;
    std::optional<UtcTime> lockDadetime;  // while the popper shows its lock
};

// A tip over the popper. The lobby lies in shade until the popper is pressed.
class TournamentTutorialHighlighted : public PresentableCanvas {
public:
    static inline Global<Ref<TournamentTutorialHighlighted>> instance;

    static void CreateHintObject(int index, SceneObject& parent, Callback handler);
    static void DestroyHint();  // runs its handler

    static void Build(SceneObject& root);
    void OnCreated() override { instance = this; }
    void OnDestroyed() override;
    void CloseDialog() override {}
    void TestInitHint() { SetupHint(1); }

private:
    void SetupHint(int index);

    Ref<Label> hintText;
    Ref<Canvas> _lift;  // holds the popper over the rest of the lobby
};
