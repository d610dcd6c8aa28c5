#pragma once

#include "round/screens/round_screen_view.h"

class HeartsBrokenAnimation;
class PlayerStatsView;
class ShootTheMoonAnimation;
class TableSeat;
class TrickTakingPointsAnimation;
enum class TypeSafeArea;

// The four seats with their scores, up while a round is played. It also stages the moon shot.
class GameScoreStateView : public RoundScreenView {
public:
    static constexpr const char* ShootTheMoonAnimationID = "ShootTheMoonAnimation";

    static void Build(SceneObject& root);

    void Initialize() override;
    bool NeedSortOrder() const override { return false; }
    void SetSortOrder(int) override { UIView::SetSortOrder(0); }
    Routine OnEnter(StateMachineCommandArgs args) override;
    Routine OnExit(StateMachineCommandArgs args) override;
    void OnFrame() override;
    void OnDeactivated() override { EndShootTheMoon(); }

    TableSeat& Seat(int seat) const { return *_seats.at(seat); }
    PlayerStatsView& GetPlayerStatsView(int seat) const;
    void ClearAllTween();
    void TestPlayShootTheMoonDEBUG();

private:
    void SeatPlayers();
    void ClearLastRound();

    void OnPlayerGameScoreUpdated(Sender, const GameScoreUpdatedEventArgs& args);
    void OnPlayerRoundScoreSet(Sender, const RoundScoreSetEventArgs& args);
    void OnPlayerRoundScoreReset(Sender, const RoundScoreSetEventArgs& args);
    void OnPlayerRoundScoreUpdated(int seat, int addAmount, int total);
    void OnRoundEnd(Sender, const RoundEndEventArgs&);
    void OnHUDCheck(Sender, const HUDEventArgs& args);
    void OnHeartsBroken(Sender, const HeartsBrokenEventArgs&);
    void OnAnimationPlayHeartsBrokenAudio();
    void OnSafeAreaChanged(TypeSafeArea type);

    void OnShootTheMoon(Sender, const ShootTheMoonEventArgs& args);
    void OnShootTheMoonAnimationComplete();
    void EndShootTheMoon();

    Ref<CanvasGroup> canvasGroup;
    std::vector<Ref<TableSeat>> _seats;
    Ref<TrickTakingPointsAnimation> trickTakingPointsAnimation;
    Ref<HeartsBrokenAnimation> heartsBrokenAnimation;
    Ref<ShootTheMoonAnimation> shootTheMoonAnimation;
    Ref<Animator> shootTheMoonAnimator;
    int shootTheMoonWinner = -1;    // only while the game is held for it
    Event<> updateScoreBoardEvent;  // what waits for the next opening
    std::vector<Tween> listTween;
    bool _isOpen = false;
};
