#pragma once

#include <array>

#include "engine/ui/label.h"
#include "foundation/audio/audio_clip_data.h"
#include "foundation/util/transition_curves.h"
#include "round/screens/offer_texts.h"
#include "round/screens/round_screen_view.h"

class PlayerStatsView;
class PointsBlockerActivateAnimation;
class PointsBlockerPowerUpView;
class PowerUpOnboardingView;
struct PowerUpUsageInfo;

// The score board after every round but the last. Its rows open in the order of the round before, then move to their
// new places; the next round begins when it has gone.
class RoundEndStateView : public RoundScreenView {
public:
    static inline Global<bool> IsActive;

    static void Build(SceneObject& root);

    void OnCreated() override;
    void OnActivated() override { IsActive = true; }
    void OnDeactivated() override { IsActive = false; }

    void Initialize() override;
    bool NeedSortOrder() const override { return false; }
    Routine OnEnter(StateMachineCommandArgs args) override;
    void OnUpdate(float deltaTime) override;
    Routine OnExit(StateMachineCommandArgs args) override;

    // For a points blocker that has been spent: takes the human's round points off the board and out of the game.
    // The board can't be left meanwhile.
    void UpdatePointsAfterPointBlocker();
    // Of the blocker's plain button, which stays hidden: the card makes the offer.
    void UpdatePointsBlockerButtonTexts(int currentAmount) const;

    // The board with made-up players and these scores, without a game.
    enum class SampleOffer { None, Hinted, PickedUp };
    void ShowSample(const std::vector<int>& points, const std::vector<int>& totals, SampleOffer offer);

protected:
    Routine MoveIn() override;
    void OnMoveOutExit() override;

private:
    static constexpr float totalDuration = 0.5f;  // of a row's move
    static constexpr float continueTutorialFingerDelay = 1, totalCountdownTime = 1, pointBlockerActivateTime = 0.2f;

    void AddRow(SceneObject& panel, int seat);
    void AddPointsBlocker(SceneObject& panel);
    void AddMotion(SceneObject& shield);

    void OnGameInitialized(Sender, const HeartsGameInitializedEventArgs& args);
    void OnRoundStart(Sender, const RoundStartUICheckEventArgs& args);
    void OnSpadeQueenTake(Sender, const SpadeQueenEventArgs& args) { ShowSpade(args.TrickWinner); }
    void OnRoundEnd(Sender, const RoundEndEventArgs& args);
    void OnRoundOverCheck(Sender, const RoundOverEventArgs& args);
    void OnPlayerRoundScoreSet(Sender, const RoundScoreSetEventArgs& args);
    void OnPlayerRoundScoreUpdated(Sender, const RoundScoreAddedEventArgs& args);
    void OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args);

    void ShowSpade(int seat);
    void SetPlacements(const std::vector<PlacementInfo>& placements);
    void PopIn();
    std::string ChoosePraise();  // the trigger that goes with it
    void OnRoundEndMoveInAnimationEnd();
    void ArrangeLeaderboard();
    void ReorderPlayerStats();
    int GetLocalPlayerOrderedStatsPosition() const;
    void SnapRows();

    void OnContinueButtonClicked();
    void RoundStartAfterContinueButtonPress();
    void OnBoardClosed();
    void ContinueRound() { Post(HeartsGameEvents::OnRoundEndContinue); }

    void OfferPointsBlocker();
    void OnPointsBlockerButtonClicked();
    void OnPowerUpActivated(const PowerUpUsageInfo& info);
    void OnPointsBlockerDisableButton() { pointBlockerButton->Object().SetActive(false); }
    Routine PointsCountDownCouroutine(int from);

    Ref<Label> titleText;
    std::array<Ref<SceneObject>, kSeats> slots;                          // top first
    std::array<Ref<PlayerStatsView>, kSeats> playerStats, orderedStats;  // by seat; top first
    std::array<Ref<Label>, kSeats> placeTexts;                           // by seat, as are the next two
    std::array<Ref<Image>, kSeats> avatars, frames;
    Ref<Button> continueButton;  // interactable from the rows' move on, enabled until its first tap
    Ref<Image> positiveReinforcementImage;
    Ref<Label> positiveReinforcementText;
    Ref<house::StockButton> pointBlockerButton;
    OfferTexts _pointBlockerTexts;
    Ref<PointsBlockerPowerUpView> pointBlockerView;
    Ref<PointsBlockerActivateAnimation> pointsBlockerActivateAnimation;
    Ref<PowerUpOnboardingView> pointBlockerOnboardingView;
    std::vector<Ref<CanvasGroup>> canvasGroups;
    TransitionCurves boardRearrangingCurves{Curve::Along(Ease::InOutCubic), Curve::Along(Ease::InOutCubic),
                                            Curve::Along(Ease::InOutCubic)};

    int roundPoints = 0;  // the human's
    bool _isOpen = false, _isCountingDown = false;
    std::optional<double> continueTutorialFingerTime;
};
