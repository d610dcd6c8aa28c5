/*
 * Tests what a person in seat 0 may do with the hand: pass three cards, and play one when the turn
 * comes. Each test starts a game, lets it run to the state it needs and then feeds in selections
 * and confirmations. After input that must be refused, frames go by and the state is read again,
 * which shows that nothing was taken or kept for later.
 */
#include "game/model/player_controller.h"
#include "support/game_test.h"
#include "table/cards/card.h"

namespace {

class HumanSeat : public GameTest {
protected:
    HumanSeat() {
        Preferences::SetInt("debugAlwaysBestCardsOnHand", 1);
        TakeHumanSeat();
    }

    void Pass(const Ids& cardIDs) {
        Select(cardIDs);
        Post(HeartsGameEvents::OnPlayerPassConfirmed);
    }
};

TEST_F(HumanSeat, ConfirmingTwicePassesOnce) {
    Start();
    PlayUntil([] { return Game().IsPassActiveState(); });
    int selected = 0;
    On(HeartsGameEvents::OnPlayerPassCardSelected, [&](const auto& args) { selected = args.SelectedCount; });
    Ids received;
    On(HeartsGameEvents::HumanTakeCardsOnPassEventArgs, [&](const auto& args) { received = CardIDs(args.Cards); });

    Pass({"QS", "AS", "AH"});
    EXPECT_EQ(selected, 3);
    // The extra confirmations are spread over ten frames, so that they meet the pass at different
    // moments.
    for (int frame = 0; frame < 10; ++frame, Frames()) Post(HeartsGameEvents::OnPlayerPassConfirmed);
    PlayUntil([] { return Game().IsPlayersTurn(); });

    EXPECT_THAT(HandOf(1), testing::IsSupersetOf({"QS", "AS", "AH"}));
    ASSERT_EQ(received.size(), 3u);
    EXPECT_THAT(HandOf(0), testing::IsSupersetOf(received));
    // A second pass would upset these sums. Played cards count too, since seats before the human
    // may already have put one on the table.
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(Now().hands[seat].size() + Now().played[seat].size(), 13u);
}

TEST_F(HumanSeat, AfterARefusedPassThereIsAnotherTry) {
    Start();
    PlayUntil([] { return Game().IsPassActiveState(); });
    // No card, too few, one card twice, and a trio with 2C: each refusal has to leave the pass
    // open for the next try.
    for (const Ids& wrong : {Ids{}, Ids{"QS", "AS"}, Ids{"QS", "QS", "AS"}, Ids{"QS", "AS", "2C"}}) {
        Pass(wrong);
        Frames(10);
        EXPECT_TRUE(Game().IsPassActiveState());
        EXPECT_THAT(TakeErrors(),
                    testing::Contains(testing::HasSubstr("i dont want that pass command, from: 0, to 1")));
    }
    Pass({"QS", "AS", "AH"});
    PlayUntil([] { return Game().IsPlayersTurn(); });
}

TEST_F(HumanSeat, OnlyTheFirstLegalCardInTurnIsPlayed) {
    DealTheMoon();
    Start();
    PlayUntil([] { return Game().IsPlayActiveState(); });
    ASSERT_EQ(Game().CurrentPlayerIndex(), 1);
    // AC is selected while seat 1 has the turn. It must not be played then, nor be remembered once
    // the human's turn comes.
    Select({"AC"});
    PlayUntil([] { return Game().IsPlayersTurn(); });
    EXPECT_EQ(Game().LeadPlayerID(0), 1);
    EXPECT_EQ(Game().LeadCard(0)->CardID(), "2C");

    // Seat 1 led 2C and the hand has clubs, so a diamond is refused and the turn stays. KC is then
    // accepted, and QC, selected in the same frame, comes too late.
    Select({"AD"});
    Frames(10);
    ASSERT_TRUE(Game().IsPlayersTurn());
    Select({"KC"});
    Select({"QC"});
    PlayUntil([] { return !Game().IsPlayersTurn(); });
    EXPECT_THAT(Now().played[0], testing::ElementsAre("KC"));
    EXPECT_EQ(Game().GetHumanPlayerInfo()->PlayerController().LastCardPlayChoice(), "KC");
}

}  // namespace
