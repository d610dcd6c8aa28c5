/*
 * Plays rounds by tapping at the screen, and checks what a player sees around them: the banner
 * that opens a round, the panel for passing cards, and the board with the points at the end. The
 * tests seat the players with SitDown, often with fixed hands, scores and round, go on by taps and
 * waits, and then look at the texts shown, the state of the game and the number of events heard.
 * The human is seat 0. The directions of passing repeat every four rounds and the fourth has none,
 * so the number of the round chooses the case.
 */
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "foundation/core/provider_manager.h"
#include "round/screens/pass_state_view.h"
#include "round/screens/player_stats_view.h"
#include "round/screens/round_end_state_view.h"
#include "stage/table_stage.h"
#include "support/heard.h"
#include "support/unlocked_powerups.h"
#include "table/view2d/card_2d.h"

namespace {

using testing::ElementsAre;
using Bus = Hearts::NotificationManager;

class RoundScreens : public TableStage {
protected:
    template <class Args>
    void Count(INotificationEvent<Args>& event, int& count) {
        // The counter is taken by reference, so it must live for as long as the event can still
        // reach this fixture.
        Bus::AddObserverToEvent(event, this, [&count](Sender, const Args&) { ++count; });
    }

    void Pick(const std::string& id) {
        Tap(CardOnScreen(id));
        Wait(0.2);
    }
    void DoubleTap(std::string_view text) {
        Await(text, [&] { return CanTap(text); });
        // The point is kept from before the first tap, so the second lands on the same spot even
        // if the button has gone by then.
        const Vec2 point = CentreOf(*ObjectWith(text));
        TapAt(point);
        TapAt(point);
    }
    static int DarkCards() {
        return std::ranges::count_if(HandOf(0), [](const auto& id) { return Root().GetCard2dByID(id)->IsDarkened(); });
    }
    void ExpectPlayWithoutPanel() {
        Await("my turn", [this] {
            // Checked at each poll and not just once at the end, so a panel that shows only while
            // waiting fails too. It looks for the texts and not for the view, since a
            // PassStateView may exist as long as it shows nothing.
            if (Shows("CONTINUE") || Shows("PASS 0/3")) throw std::runtime_error("the pass screen shows");
            return IsTimeToPlay();
        });
        PlayCard();
        Await("the pass screen to go", [] { return !SceneObject::Find<PassStateView>(); });
        EXPECT_TRUE(Root().menuBtn->ActiveSelf());
    }

    // The last trick of round 2: the human leads, and seat 2 takes the queen and a heart unless the human's spade wins.
    void PlayLastTrick(std::string humanCard, std::array<int, 4> gameScores) {
        // One card each makes this trick the whole round, worth 13 + 1 = 14 points. AS takes it
        // for the human, while 2S leaves it to the king of seat 2.
        SitDown({.hands = {std::move(humanCard), "QS", "KS", "2H"}, .gameScores = gameScores, .round = 2});
        PlayCard();
    }
    void AwaitBoard() {
        Await("the board", [this] { return CanTap("CONTINUE"); });
        // Leaves a second more for whatever still moves or counts when the button is ready.
        Wait(1);
    }
    // From the top: seat, crown, the texts but for the name, queen.
    static std::vector<std::string> Board() {
        auto rows = SceneObject::Find<RoundEndStateView>()->Object().GetAllBelow<PlayerStatsView>();
        // Sorted by height on the screen, so the expected lists check the order a player sees and
        // not that of the objects.
        std::ranges::sort(rows, std::greater(), [](const auto& row) { return row->Object().WorldPosition().y; });
        std::vector<std::string> lines;
        for (const auto& row : rows) {
            // The texts are the place, the points of the round, those of the game and the end
            // score. Seat 0, with 6 points before and 14 from the round, gives "seat 0: 4 + 14 20
            // /50 queen".
            std::string line = Format("seat {0}:", row->PlayerID);
            for (const auto& label : row->Object().GetAllBelow<Label>())
                if (label != row->playerNameLabel) line += " " + label->Text();
            if (row->firstPlaceCrown->ActiveSelf()) line += " gold";
            if (row->secondPlaceCrown->ActiveSelf()) line += " silver";
            if (row->GetSpadeOnUI()->Object().ActiveSelf()) line += " queen";
            lines.push_back(line);
        }
        return lines;
    }
};

TEST_F(RoundScreens, TheBannerNamesTheRoundAndThePassScreenItsDirection) {
    for (const auto& [round, direction, receiver] :
         {std::tuple(1, "LEFT", 1), std::tuple(2, "RIGHT", 3), std::tuple(3, "ACROSS", 2)}) {
        // What the last turn of the loop has stored goes before the restart, so each round starts
        // from nothing.
        Preferences::DeleteAll();
        Restart();
        SitDown({.round = round});
        ASSERT_TRUE(WaitFor(Format("Round {0}", round)));
        ASSERT_TRUE(WaitFor(Format("SELECT 3 CARDS TO PASS {0}", direction)));
        const auto hand = HandOf(0);
        PassThreeCards();
        // A superset, because the receiver also holds cards of its own.
        EXPECT_THAT(HandOf(receiver), testing::IsSupersetOf({hand[0], hand[1], hand[2]})) << direction;
    }
}

TEST_F(RoundScreens, OnlyThreeCardsArePassedAndOnlyOnce) {
    int confirmed = 0;
    SitDown();
    Count(HeartsGameEvents::OnPlayerPassConfirmed, confirmed);
    Await("the pass", [this] { return IsTimeToPass(); });
    const auto hand = HandOf(0);
    Pick(hand[0]);
    Pick(hand[5]);
    // With two cards picked a tap on the button must do nothing. No card is dark yet, since the
    // others darken only when the third is picked.
    Tap("PASS 2/3");
    Wait(1);
    EXPECT_EQ(DarkCards(), 0);

    Pick(hand[6]);
    // Three of the 13 cards are picked, which leaves 10 dark.
    EXPECT_EQ(DarkCards(), 10);
    SavePicture("pass");
    // A second tap on a picked card gives it back. With two left the other cards are bright again,
    // and hand[9] can take its place.
    Pick(hand[5]);
    EXPECT_EQ(DarkCards(), 0);
    Pick(hand[9]);
    EXPECT_EQ(confirmed, 0);

    const Vec2 picked = CentreOf(*CardOnScreen(hand[0]));
    DoubleTap("PASS 3/3");
    TapAt(picked);  // too late to take it back
    PlayCard();
    // The second tap on the button must not confirm the pass again.
    EXPECT_EQ(confirmed, 1);
    EXPECT_THAT(HandOf(0), testing::Not(testing::Contains(hand[0])));
}

TEST_F(RoundScreens, CardsPickedBeforeThePanelIsUpAreCounted) {
    SitDown();
    ASSERT_TRUE(WaitFor("Round 1"));
    // At a fifth of its speed the banner lasts long enough for the game to reach the pass before
    // the panel is up.
    SceneObject::FindNamed("RoundStartState")->GetBelow<Animator>()->speed = 0.2f;
    Await("the deal", [] { return Game().IsPassActiveState(); });
    Pick(HandOf(0)[0]);
    // Proves that the card was picked without a panel. Otherwise the count of 1/3 below would say
    // nothing about early picks.
    ASSERT_FALSE(SceneObject::Find<PassStateView>());
    EXPECT_TRUE(WaitFor("PASS 1/3"));
}

TEST_F(RoundScreens, ARoundWithoutPassingBeginsByItself) {
    SitDown({.round = 4});
    ExpectPlayWithoutPanel();
}

TEST_F(RoundScreens, AGameResumedAfterThePassGoesOn) {
    SitDown();
    PassThreeCards();
    ComeBack();
    ExpectPlayWithoutPanel();
}

TEST_F(RoundScreens, APassScreenThatComesAfterThePassShowsNothing) {
    SitDown();
    PassThreeCards();
    Await("my turn", IsTimeToPlay);
    Wait(1);
    // Kept for comparison: however many cards are dark in the turn, the late screen must not
    // change that.
    const int dark = DarkCards();
    Bus::PostEventNotification(UIEvents::OnUIViewGroupPushRequest, this,
                               {eUIView::Root, eUIViewGroup::None, eUIViewGroup::Passing});
    Wait(0.2);
    // The view has to be there, or the checks after it would pass without a late screen.
    ASSERT_TRUE(SceneObject::Find<PassStateView>());
    EXPECT_EQ(DarkCards(), dark);
    ExpectPlayWithoutPanel();
}

TEST_F(RoundScreens, WithTheReDealUnlockedARoundWithoutPassingWaitsForContinue) {
    UnlockedPowerups powerups;
    int continued = 0;
    SitDown({.round = 8});
    ProviderManager::RegisterManager<IPowerupManager>(powerups.manager);
    Count(HeartsGameEvents::OnContinueNonPassingRound, continued);
    ASSERT_TRUE(WaitFor("NO PASSING THIS ROUND"));
    // Without the powerup such a round begins by itself, so three seconds in which the pass stays
    // active show that this one waits.
    Wait(3);
    EXPECT_TRUE(Game().IsPassActiveState());
    DoubleTap("CONTINUE");
    PlayCard();
    EXPECT_EQ(continued, 1);
}

TEST_F(RoundScreens, ThePanelStepsAsideForAReDeal) {
    SitDown();
    Await("the pass", [this] { return CanTap("PASS 0/3"); });
    Pick(HandOf(0)[0]);
    const auto view = SceneObject::Find<PassStateView>();
    view->ReDealStarted();
    EXPECT_TRUE(WaitUntilGone("PASS 1/3", 1));
    view->ReDealEnded();
    // The panel is back at 0/3 although a card had been picked, so the pick doesn't outlast the
    // re-deal.
    Tap("PASS 0/3");
}

TEST_F(RoundScreens, TheBoardSortsItsRowsAndLeadsToTheNextRoundOnce) {
    int continued = 0;
    // The human takes 14 and goes from 6 to 20, from the first place to the last, hence the sound
    // of a falling rank and no praise.
    PlayLastTrick("AS", {6, 9, 12, 9});
    Count(HeartsGameEvents::OnRoundEndContinue, continued);
    Heard heard;
    AwaitBoard();
    SavePicture("round_end");
    EXPECT_TRUE(Shows("ROUND 2"));
    // Seats 1 and 3 share the first place with 9 points and both get gold. The next place is then
    // the third, so nobody gets silver.
    EXPECT_THAT(Board(), ElementsAre("seat 1: 1 0 9 /50 gold", "seat 3: 1 0 9 /50 gold", "seat 2: 3 0 12 /50",
                                     "seat 0: 4 + 14 20 /50 queen"));
    EXPECT_THAT(heard.Paths(), testing::Contains(testing::HasSubstr("rank_down")));
    EXPECT_THAT(heard.Paths(), testing::Not(testing::Contains(testing::HasSubstr("praise"))));

    DoubleTap("CONTINUE");
    ASSERT_TRUE(WaitFor("Round 3"));
    Wait(0.6);
    SavePicture("round_start");
    ASSERT_TRUE(WaitFor("SELECT 3 CARDS TO PASS ACROSS"));
    EXPECT_EQ(continued, 1);
    EXPECT_FALSE(*RoundEndStateView::IsActive);
    PassThreeCards();
    EXPECT_EQ(Root().hardBlackScreen->color.a, 0);
}

TEST_F(RoundScreens, APerfectRoundIsPraisedOnceTheBoardIsSeen) {
    // The human's 2S loses to the king, so seat 2 goes from 0 to 14 and the human ends the round
    // without a point.
    PlayLastTrick("2S", {10, 3, 0, 20});
    Heard heard;
    ASSERT_TRUE(WaitFor("ROUND 2"));
    // The title is up already, but the praise has to wait until the rest of the board can be seen.
    EXPECT_THAT(heard.Paths(), testing::Not(testing::Contains(testing::HasSubstr("praise_amazing"))));
    AwaitBoard();
    EXPECT_TRUE(Shows("AMAZING!"));
    EXPECT_THAT(heard.Paths(), testing::Contains(testing::HasSubstr("praise_amazing")));
    EXPECT_THAT(Board(), ElementsAre("seat 1: 1 0 3 /50 gold", "seat 0: 2 0 10 /50 silver",
                                     "seat 2: 3 + 14 14 /50 queen", "seat 3: 4 0 20 /50"));
}

TEST_F(RoundScreens, TheNextBoardShowsOnlyItsOwnRound) {
    SitDown({.endScore = 100, .hands = {"2S", "QS", "KS", "2H"}, .round = 3});
    PlayCard();
    ContinueToNextRound();
    ExpectPlayWithoutPanel();
    int queenTaker = -1;
    Bus::AddObserverToEvent(HeartsGameEvents::SpadeQueenTakeEvent, this,
                            [&](Sender, const SpadeQueenEventArgs& taken) { queenTaker = taken.TrickWinner; });
    // Taken between the two rounds, so that the difference from the later total is what round 4
    // alone has brought.
    const std::vector<int> before = Game().GetPlayerGamePoints();
    PlayRound();
    AwaitBoard();

    EXPECT_TRUE(Shows("ROUND 4"));
    for (const auto& row : SceneObject::Find<RoundEndStateView>()->Object().GetAllBelow<PlayerStatsView>()) {
        const int total = Game().GetPlayerGamePoints()[row->PlayerID];
        EXPECT_EQ(row->gamePointsLabel->Text() + row->gameTotalScoreText->Text(), Format("{0}/100", total));
        EXPECT_EQ(row->roundPointsLabel->Text(), std::to_string(total - before[row->PlayerID]));
        // In round 3 the queen went to seat 2. Its mark must not stay there unless seat 2 takes
        // her again.
        EXPECT_EQ(row->GetSpadeOnUI()->Object().ActiveSelf(), row->PlayerID == queenTaker);
    }
    ContinueToNextRound();
    // Round 5 starts the four directions over.
    EXPECT_TRUE(WaitFor("SELECT 3 CARDS TO PASS LEFT"));
}

TEST_F(RoundScreens, AGameClosedAtTheBoardGoesOnWithTheNextRound) {
    PlayLastTrick("AS", {6, 9, 12, 9});
    Root().roundAndGameTimer.SetGameTime(300);
    AwaitBoard();
    ComeBack(false);
    EXPECT_TRUE(WaitFor("Round 3"));
    EXPECT_TRUE(WaitFor("SELECT 3 CARDS TO PASS ACROSS"));
    EXPECT_GE(Root().roundAndGameTimer.GetGameTime(), 300);
    // 6 + 14 = 20: the points of the finished round are kept, and not added again when the game
    // comes back.
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(20, 9, 12, 9));
}

TEST_F(RoundScreens, LongFramesLeaveTheRowsInTheirSlotsAndTheGameGoingOn) {
    const auto stallUntil = [this](const auto& done) {
        // Each step is one frame of two seconds, in which an animation can jump past its end. The
        // limit of 200 frames keeps a game that is stuck from looping forever.
        for (int frame = 0; frame < 200 && !done(); ++frame) Running().Step(2);
        ASSERT_TRUE(done());
    };
    PlayLastTrick("AS", {6, 9, 12, 9});
    stallUntil([this] { return CanTap("CONTINUE"); });
    // Another shape of the window moves the layout, and the row has to follow its slot.
    SetWindow(k4By3);
    for (int frame = 0; frame < 10; ++frame) Running().Step(2);
    SceneObject& human =
        SceneObject::Find<RoundEndStateView>()->Object().GetAllBelow<PlayerStatsView>().back()->Object();
    const SceneObject& lastSlot = *human.Parent()->FindChild("Slot");
    EXPECT_NEAR((human.LocalPosition() - lastSlot.LocalPosition()).Length(), 0, 0.1);

    Tap("CONTINUE");
    stallUntil([this] { return CanTap("PASS 0/3"); });
}

TEST_F(RoundScreens, BlockedPointsAreCountedOffWhileTheBoardIsHeld) {
    PlayLastTrick("AS", {6, 9, 12, 9});
    AwaitBoard();
    Heard heard;
    SceneObject::Find<RoundEndStateView>()->UpdatePointsAfterPointBlocker();
    Wait(0.8);
    // The button is held back while the points are counted off, so the next AwaitBoard waits for
    // it to return.
    EXPECT_FALSE(CanTap("CONTINUE"));
    AwaitBoard();
    // Without the 14 points the human is back at 6 and in first place. The queen stays marked, as
    // she was still taken.
    EXPECT_EQ(Board().front(), "seat 0: 1 0 6 /50 gold queen");
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(6, 9, 12, 9));
    EXPECT_THAT(heard.Paths(), testing::Contains(testing::HasSubstr("rank_up")));
}

TEST_F(RoundScreens, TheBlockersPlainButtonIsHiddenAndNamesThePointsOrAsksForMore) {
    PlayLastTrick("AS", {6, 9, 12, 9});
    AwaitBoard();
    const auto board = SceneObject::Find<RoundEndStateView>();
    board->UpdatePointsBlockerButtonTexts(0);
    EXPECT_FALSE(Shows("GET MORE"));
    // The button starts hidden, so it is switched on by hand, found from the parent it shares with
    // the continue button.
    ObjectWith("CONTINUE")->GetAbove<Button>()->Object().Parent()->FindChild("PointBlockerButton")->SetActive(true);
    EXPECT_TRUE(Shows("GET MORE"));
    board->UpdatePointsBlockerButtonTexts(37);
    // With blockers in stock the button names the 14 points of the round and the number left. With
    // none it asks for more.
    EXPECT_TRUE(Shows("BLOCK 14 PTS") && Shows("37"));
    board->UpdatePointsAfterPointBlocker();
    EXPECT_TRUE(WaitUntilGone("BLOCK 14 PTS", 1));
}

}  // namespace
