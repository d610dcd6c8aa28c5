/*
 * Plays two screens on a whole table: one swaps the dealt hand, the other takes back a played
 * card. Each test seats the player, brings its screen up by posting a notification, taps what is
 * shown and compares the cards of seat 0 with those kept from before.
 */
#include "round/dormant/golden_hand_state_view.h"
#include "round/dormant/undo_state_view.h"
#include "stage/table_stage.h"

namespace {

using Bus = Hearts::NotificationManager;

class GoldenHandScreen : public TableStage {};

TEST_F(GoldenHandScreen, SwapsTheHandOnceAndGivesThePassBack) {
    int used = 0;
    SitDown();
    Bus::AddObserverToEvent(HeartsGameEvents::GoldenHandUsedEvent, this, [&](Sender, const EventArgs&) { ++used; });
    Await("the pass", [this] { return CanTap("PASS 0/3") && IsTimeToPass(); });
    EXPECT_FALSE(Shows("GOLDEN HAND"));
    const auto dealt = HandOf(0);

    Bus::PostEventNotification(HeartsGameEvents::OnPassStateCheck, this, {true, true, true});
    Tap(CardOnScreen(dealt[0]));
    Tap("GOLDEN HAND");
    // The button is hit again on the same spot; the count of one at the end shows that the second
    // tap is not another use.
    TapAt(CentreOf(*ObjectWith("GOLDEN HAND")));
    Await("the swap", [&] { return used > 0; });
    Wait(0.6);
    EXPECT_FALSE(Shows("PASS 0/3"));
    SavePicture("golden_hand");

    Await("the pass again", [this] { return CanTap("PASS 0/3"); });
    EXPECT_FALSE(SceneObject::Find<GoldenHandStateView>());
    EXPECT_THAT(HandOf(0), testing::AllOf(testing::SizeIs(13), testing::Ne(dealt)));
    PassThreeCards();
    PlayCard();
    EXPECT_EQ(used, 1);
}

class UndoScreen : public TableStage {
protected:
    void OpenOnMyTurn() {
        Await("my turn", IsTimeToPlay);
        Bus::PostEventNotification(UIEvents::OnUIViewGroupPushRequest, this,
                                   {eUIView::Root, eUIViewGroup::None, eUIViewGroup::Undo});
        Wait(1);
    }
    void TapButton() {
        TapAt(CentreOf(*SceneObject::FindNamed("UndoButton")));
        Wait(0.4);
    }
};

TEST_F(UndoScreen, TheFlyoutOpensClosesAndTakesTheLastCardBack) {
    // Round 4 has no pass, so the wait for the player's turn needs no cards passed first.
    SitDown({.round = 4});
    OpenOnMyTurn();
    const auto hand = HandOf(0);
    PlayCard();
    Await(
        "the screen to go", [] { return !SceneObject::Find<UndoStateView>(); }, 1);

    OpenOnMyTurn();
    TapButton();
    EXPECT_TRUE(Shows("UNDO"));
    SavePicture("undo");
    TapButton();
    EXPECT_FALSE(Shows("UNDO"));
    TapButton();
    TapAt({960, 1000});  // on the hand, which the background covers
    Wait(0.5);
    EXPECT_FALSE(Shows("UNDO"));
    // Thirteen less the one played: the tap closed the flyout without playing a card from below
    // it.
    EXPECT_THAT(HandOf(0), testing::SizeIs(12));

    TapButton();
    // The position is kept because the first tap may remove the text, and the second must land on
    // the same place.
    const Vec2 flyout = CentreOf(*ObjectWith("UNDO"));
    TapAt(flyout);
    TapAt(flyout);
    Await(
        "the screen to go", [] { return !SceneObject::Find<UndoStateView>(); }, 3);
    EXPECT_EQ(Game().UndoCountThisRound(), 1);
    EXPECT_EQ(HandOf(0), hand);
    PlayCard();
}

}  // namespace
