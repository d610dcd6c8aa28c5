/*
 * Plays rounds on a real table stage and compares the points, the spade mark and the turn shown at
 * the seats with the game's own state. Most tests deal a rigged hand, let the game run until a
 * condition holds and then read the labels, since the model books points before the display
 * catches up. The later fixture posts the moon shot event directly, to interrupt its animation at
 * chosen moments. A recurring question is whether the display holds the game back, and whether it
 * lets go again.
 */
#include "analytics/variable_manager.h"
#include "foundation/audio/sound_manager.h"
#include "round/animations/animation_manager.h"
#include "round/screens/game_score_state_view.h"
#include "round/screens/player_stats_view.h"
#include "round/screens/table_seat.h"
#include "stage/table_stage.h"
#include "support/heard.h"
#include "table/cards/level_info.h"
#include "table/hearts_game_events.h"
#include "table/safe_area_controller.h"
#include "table/transitions/transition_factory.h"
#include "ui/statemachine/ui_events.h"

namespace {

using Bus = Hearts::NotificationManager;
using Points = std::vector<int>;
using testing::Contains;

class ScoreHud : public TableStage {
protected:
    // Kept across loads because several tests leave the scene and load it again.
    ScoreHud() { Spawn<SoundManager>().Object().KeepAcrossLoads(); }

    // Whoever holds all the clubs takes every trick.
    static TableSetup MoonFor(int shooter) {
        TableSetup setup{.endScore = 100, .round = 4};
        // Deals one whole suit to each seat, going round from the shooter and wrapping at four.
        // For shooter 2, seat 2 gets the clubs, seat 3 the diamonds, seat 0 the hearts and seat 1
        // the spades. Nobody else can follow clubs, so the shooter's leads cannot be beaten.
        for (int step = 0; const char suit : {'C', 'D', 'H', 'S'}) {
            std::string& hand = setup.hands[(shooter + step++) % 4];
            for (const auto rank : Split("2 3 4 5 6 7 8 9 10 J Q K A", ' ')) hand += std::string(rank) + suit + ' ';
        }
        return setup;
    }

    // Searches among all objects because a test below deactivates the HUD and must find it again
    // to switch it back on.
    static GameScoreStateView& Hud() { return *SceneObject::Find<GameScoreStateView>(Among::All); }
    // Reads the text on screen and not the model, so a label that lags behind shows up. Each label
    // must hold a number, or stoi throws.
    static Points Shown(Ref<Label> PlayerStatsView::*label = &PlayerStatsView::roundPointsLabel) {
        Points points;
        for (int seat = 0; seat < 4; ++seat)
            points.push_back(std::stoi((Hud().GetPlayerStatsView(seat).*label)->Text()));
        return points;
    }
    // Collects the seats in ascending order, so the result can be compared with a plain list.
    static Points SeatsWhere(const std::function<bool(TableSeat&)>& test) {
        Points seats;
        for (int seat = 0; seat < 4; ++seat)
            if (test(Hud().Seat(seat))) seats.push_back(seat);
        return seats;
    }
    static Points WithSpade() {
        return SeatsWhere([](TableSeat& seat) { return seat.Stats().GetSpadeOnUI()->Object().ActiveSelf(); });
    }

    // Plays the human's cards on the way.
    void PlayUntil(std::string_view what, const std::function<bool()>& condition) {
        Await(
            what,
            [&] {
                // Tested before a card is played, so once the condition holds no further card
                // leaves the human's hand. Each poll plays at most one card, the first legal one.
                if (condition()) return true;
                if (IsTimeToPlay())
                    Game().Pawn(0).HandContainer().onCardsSelected.Invoke(Game().CardsOf({LegalCards().at(0)}));
                return false;
            },
            200);
    }
    void PlayToMoonShot(int shooter) {
        SitDown(MoonFor(shooter));
        PlayUntil("the moon shot", [] { return Game().HasMoonBeenShot(); });
    }
};

TEST_F(ScoreHud, PointsFlyToTheSeatThatTookThemAndSurviveARestart) {
    Heard heard;
    // Seat 2 leads and holds the three highest clubs, while the others have one club each. From
    // the second trick on they must discard, so the queen of spades and her 13 points go to seat
    // 2.
    SitDown({.hands = {"2C 2D 3D", "3C QS 4H", "AC KC QC", "4C 3H 5H"}, .leader = 2, .gameScores = {5, 6, 7, 8}});
    PlayUntil("the queen", [] { return Game().TableHaveThisCard("QS"); });
    EXPECT_TRUE(AnimationManager::Instance()->HaveRunAnimation());
    PlayUntil("points", [] { return Game().GetPlayerRoundPoints()[2] > 0; });
    const Points taken = Game().GetPlayerRoundPoints();
    // The model has already booked the points, but the labels wait for them to arrive.
    EXPECT_EQ(Shown(), Points(4, 0));
    EXPECT_EQ(Shown(&PlayerStatsView::gamePointsLabel), (Points{5, 6, 7, 8}));
    ASSERT_GE(taken[2], 13);
    // Points in the middle of a round do not hold the game; those of the last trick do, as a later
    // test shows.
    EXPECT_FALSE(Game().IsPlayingAnimation());
    EXPECT_THAT(heard.Paths(), Contains("sounds/points_theirs_4"));

    Wait(0.4);
    EXPECT_TRUE(Shows("13"));
    Await("my turn", IsTimeToPlay);
    Wait(1.2);
    EXPECT_EQ(Shown(), taken);
    EXPECT_EQ(WithSpade(), Points{2});
    EXPECT_EQ(SeatsWhere(&TableSeat::HasTurn), Points{0});

    // After the return no trick is replayed, so points and spade must come from the restored
    // state.
    ComeBack();
    Await("my turn", IsTimeToPlay);
    EXPECT_EQ(Shown(), taken);
    EXPECT_EQ(WithSpade(), Points{2});
}

TEST_F(ScoreHud, ATrickTakenBackTakesItsPointsAndItsSpadeAlong) {
    Heard heard;
    // Every hand has one spade and has to follow suit, so the ace is sure to collect the queen.
    SitDown({.hands = {"AS 2D", "QS 3D", "2S 4D", "3S 5D"}});
    PlayCard("AS");
    Await("my turn", IsTimeToPlay);
    Wait(2);
    ASSERT_EQ(WithSpade(), Points{0});
    EXPECT_THAT(heard.Paths(), Contains("sounds/queen_of_spades"));

    ASSERT_TRUE(Game().UndoToLastUndoPoint());
    // Read without any wait: the undo itself has to bring the display up to date.
    EXPECT_EQ(Shown(), Points(4, 0));
    EXPECT_EQ(WithSpade(), Points{});
}

TEST_F(ScoreHud, BrokenHeartsAndTheLastTricksPointsHoldTheGameInTurn) {
    Heard heard;
    // With one card each, nobody can follow the ace of clubs. Both hearts fall on it, which breaks
    // hearts and gives seat 0 two points in the round's last trick.
    SitDown({.hands = {"AC", "2H", "3H", "2D"}});
    PlayUntil("broken hearts", [] { return Game().IsHeartsBroken(); });
    Wait(1.5);
    EXPECT_TRUE(Shows("HEARTS BROKEN"));
    // Seat 2 still holds its card after 1.5 seconds, so the announcement is keeping the next
    // player waiting.
    EXPECT_EQ(HandOf(2).size(), 1u);

    Await("the points", [] { return Game().GetPlayerRoundPoints()[0] == 2; });
    // The last trick's points hold the game and no seat has the turn, so the round cannot end
    // before they have landed.
    EXPECT_TRUE(Game().IsPlayingAnimation());
    EXPECT_EQ(SeatsWhere(&TableSeat::HasTurn), Points{});
    Await("the round's end", [] { return Game().GetPlayerGamePoints()[0] == 2; });
    Wait(0.5);
    EXPECT_EQ(Shown(), (Points{2, 0, 0, 0}));
    // The seats are hidden by now, yet their labels still carry the final points.
    EXPECT_FALSE(Hud().Seat(0).Object().ActiveInHierarchy());
    EXPECT_THAT(heard.Paths(), testing::IsSupersetOf({"sounds/hearts_broken", "sounds/points_mine_2"}));
}

TEST_F(ScoreHud, AMoonShotMovesThePointsRoundTheTableBeforeTheRoundEnds) {
    Heard heard;
    PlayToMoonShot(2);
    std::vector<Points> steps;
    // Polled while the animation runs, noting the seats' target points only when they change, so
    // the list holds the order of the steps and not their timing.
    Await("the points to land", [&] {
        Points aims;
        for (int seat = 0; seat < 4; ++seat) aims.push_back(Hud().GetPlayerStatsView(seat).RoundPoints());
        if (steps.empty() || steps.back() != aims) steps.push_back(aims);
        return !Game().IsPlayingAnimation();
    });
    // Seat 2 shot the moon: its 26 points vanish, then 26 arrive at seat 3, seat 0 and seat 1 in
    // turn, going round the table from the shooter.
    EXPECT_EQ(steps,
              (std::vector<Points>{{0, 0, 26, 0}, {0, 0, 0, 0}, {0, 0, 0, 26}, {26, 0, 0, 26}, {26, 26, 0, 26}}));
    EXPECT_THAT(heard.Paths(), Contains("sounds/shoot_the_moon").Times(1));
    PlayUntil("the round's end", [] { return Game().GetPlayerGamePoints() == Points{26, 26, 0, 26}; });
}

// The moon shot as the game announces it, without the round that leads to it.
class MoonShot : public ScoreHud {
protected:
    // The tests play none of these cards, so the table rests at the human's turn and no trick
    // disturbs the animation.
    MoonShot() { SitDown({.hands = {"AC KC", "2D 3D", "4D 5D", "6D 7D"}}); }

    void Shoot() { Bus::PostEventNotification(HeartsGameEvents::OnShootTheMoon, this, {1, 1, Game()}); }
    void ShowHud(bool show) { Bus::PostEventNotification(HeartsGameEvents::OnHUDCheck, this, {show, true}); }
};

// Tries each mishap at four moments of the animation. Whatever stage it interrupts, the game must
// be free at once, because a hold that is left behind would stop play for good.
TEST_F(MoonShot, LetsTheGameGoWhateverHappensAndWhenever) {
    const std::pair<const char*, Callback> mishaps[] = {{"long frames",
                                                         [this] {
                                                             // Six huge steps, each of which skips over many
                                                             // moments at which the animation would normally act.
                                                             for (int i = 0; i < 6; ++i) Running().Step(5);
                                                         }},
                                                        {"closed",
                                                         [this] {
                                                             ShowHud(false);
                                                             Wait(0.5);
                                                         }},
                                                        {"deactivated", [] { Hud().Object().SetActive(false); }}};
    Await("my turn", IsTimeToPlay);
    for (const auto& [name, mishap] : mishaps) {
        for (const double moment : {0.0, 1.0, 3.0, 3.8}) {
            SCOPED_TRACE(Format("{0} after {1} s", name, moment));
            // The previous pass may have left the HUD closed or inactive, so both are undone and
            // given time to settle.
            Hud().Object().SetActive(true);
            ShowHud(true);
            Wait(3);
            Shoot();
            Wait(moment);
            // Makes sure the mishap strikes a running animation; otherwise the check after it
            // would prove nothing.
            ASSERT_TRUE(Game().IsPlayingAnimation());
            mishap();
            ASSERT_FALSE(Game().IsPlayingAnimation());
        }
    }
}

// Posted straight after sitting down, without waiting for the turn. With no seats on show there is
// nothing to animate, so no hold may be taken.
TEST_F(MoonShot, HoldsNothingBeforeTheSeatsAreShown) {
    Shoot();
    EXPECT_FALSE(Game().IsPlayingAnimation());
}

TEST_F(MoonShot, EndsWithItsSceneOrWithSkippedTransitions) {
    Await("my turn", IsTimeToPlay);
    Wait(0.5);
    Game().TransitionFactory().skipTransitions = true;
    Shoot();
    // Shorter than the full animation, which still holds the game after 3.8 seconds in the test
    // above.
    Wait(2.7);
    EXPECT_FALSE(Game().IsPlayingAnimation());

    Game().TransitionFactory().skipTransitions = false;
    Shoot();
    Wait(3);
    // Loaded three seconds in, while the animation is still running, so its hold has to go with
    // the old scene.
    Scenes::Load("GameHearts");
    Wait(3);
    EXPECT_FALSE(Game().IsPlayingAnimation());
}

TEST_F(ScoreHud, ANewRoundBeginsWithoutPointsOrSpadeAlsoWhereTheSeatsStayUp) {
    for (const bool stayUp : {false, true}) {
        SCOPED_TRACE(stayUp);
        Restart();
        // Pinned before the table is set up, so that the whole round runs with the setting.
        VariableManager::Pin("forceShowScoreBoard", stayUp);
        // The ace of clubs takes the queen of spades: 13 points that must move to the game score
        // while the round's points and the spade are cleared.
        SitDown({.hands = {"AC", "QS", "3D", "2D"}, .round = 3});
        PlayUntil("the round's end", [] { return Game().GetPlayerGamePoints()[0] == 13; });
        ContinueToNextRound();
        Await("my turn", IsTimeToPlay);
        Wait(0.5);
        EXPECT_EQ(Shown(), Points(4, 0));
        EXPECT_EQ(WithSpade(), Points{});
        EXPECT_EQ(Shown(&PlayerStatsView::gamePointsLabel), (Points{13, 0, 0, 0}));
    }
}

TEST_F(ScoreHud, TheSideSeatsMakeWayForANotch) {
    SitDown();
    const auto places = [] {
        return std::pair(Hud().Seat(1).Object().AnchoredPosition(), Hud().Seat(3).Object().AnchoredPosition());
    };
    (*SafeAreaController::inst)->SetCurrentTypeSafeArea(TypeSafeArea::right);
    // Gives the seats time to reach their new places. Between the two settings each side seat
    // shifts by 120 sideways, seat 1 from 500 to 380 and seat 3 from -380 to -500, and keeps its
    // height.
    Wait(1.1);
    EXPECT_EQ(places(), std::pair(Vec2(500, 450), Vec2(-380, -330)));
    (*SafeAreaController::inst)->SetCurrentTypeSafeArea(TypeSafeArea::left);
    Wait(1.1);
    EXPECT_EQ(places(), std::pair(Vec2(380, 450), Vec2(-500, -330)));
}

}  // namespace
