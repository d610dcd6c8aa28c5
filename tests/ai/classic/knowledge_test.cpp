/*
 * Plays rounds and compares what each seat's knowledge model holds possible with the true hands.
 * ExpectTrueKnowledge is the common yardstick, applied after the pass, at the end of tricks and
 * after a resume. The last two tests leave the game aside and drive a model and a single possible
 * hand directly, to pin down saving, undoing and removal.
 */
#include "ai/classic/knowledge_representation_model.h"
#include "game/model/player_controller.h"
#include "support/game_test.h"
#include "table/cards/card.h"

namespace {

class CardKnowledge : public GameTest {
protected:
    static KnowledgeRepresentationModel& Of(int seat) {
        return *Game().GetPlayerInfoByID(seat).PlayerController().KRModel();
    }

    // Each seat knows its own hand, holds every true hand possible, and has forgotten what was played.
    static void ExpectTrueKnowledge() {
        std::array<CardBits, 4> hands{};
        for (int seat = 0; seat < 4; ++seat)
            for (const std::string& id : HandOf(seat)) hands[seat] |= BitOf(NumberOf(id));
        const CardBits unplayed = hands[0] | hands[1] | hands[2] | hands[3];
        for (int observer = 0; observer < 4; ++observer) {
            for (int seat = 0; seat < 4; ++seat) {
                const CardBits possible = Of(observer).GetCardsForPlayer(seat).Bits();
                // First, no card that a seat really holds may be ruled out. Second, nothing
                // impossible may be left in: an observer's entry for itself equals its hand, and
                // its entry for another seat has neither played cards nor cards of its own.
                EXPECT_EQ(hands[seat] & ~possible, 0);
                EXPECT_EQ(possible & ~(seat == observer ? hands[seat] : unplayed & ~hands[observer]), 0);
            }
        }
    }
};

TEST_F(CardKnowledge, OnlyThePasserKnowsWherePassedCardsWent) {
    std::vector<PassCardCommand> passes;
    On(HeartsGameEvents::OnCardsPassed, [&](const auto& args) { passes = args.PassCommand.PassCardCommands; });
    Start();
    PlayUntil([&] { return !passes.empty(); });

    ExpectTrueKnowledge();
    for (const PassCardCommand& pass : passes) {
        for (int observer = 0; observer < 4; ++observer) {
            const bool isParty = observer == pass.FromPlayerID || observer == pass.ToPlayerID;
            // The giver knows where the card went and the receiver holds it. For the other two it
            // may lie with any of the three seats that are not their own, hence 1/3.
            EXPECT_FLOAT_EQ(Of(observer).GetPercentagePlayerHasCard(pass.ToPlayerID, NumberOf(pass.CardIDs[0])),
                            isParty ? 1 : 1 / 3.f);
        }
    }
}

TEST_F(CardKnowledge, FollowsARoundThroughItsVoidsAndAResume) {
    int voids = 0;
    On(HeartsGameEvents::TrickEndEvent, [&](const TrickEndEventArgs& args) {
        ExpectTrueKnowledge();
        const int leadSuit = args.TrickCards[0]->Suit().Number();
        for (int i = 1; i < 4; ++i) {
            if (args.TrickCards[i]->Suit().Number() == leadSuit) continue;
            ++voids;
            const int seat = (args.TrickWinner + i) % 4;
            EXPECT_EQ(Of(args.TrickWinner).GetCardsForPlayer(seat).CountOfSuit(leadSuit), 0);
        }
    });
    Start();
    PlayUntilTrick(1, 10);
    // If no seat had ever failed to follow suit, the check on voids would not have run and the
    // test would prove nothing about them.
    EXPECT_GT(voids, 0);

    Resume();
    PlayUntilTrick(1, 11);
    ExpectTrueKnowledge();
}

TEST_F(CardKnowledge, APointCardThrownOnTheFirstTrickShowsAHandOfNothingElse) {
    Start();
    PlayUntil([] { return Game().LeadCard(0) != nullptr; });
    const int seat = Game().CurrentPlayerIndex(), observer = (seat + 1) % 4;
    // The play is only announced, so the seat need not hold 2H. The wait above ensures that a lead
    // is on the table, which makes 2H a discard.
    const PlayCardCommand discard(seat, "2H");
    Hearts::NotificationManager::PostEventNotification(HeartsGameEvents::OnCardPlayed, this, {discard});

    const CardNumbers& possible = Of(observer).GetCardsForPlayer(seat);
    // An empty set would satisfy the next check as well.
    EXPECT_FALSE(possible.empty());
    EXPECT_EQ(possible.Bits() & ~BitsOfSuit(kHearts) & ~BitOf(kQS), 0);
}

TEST_F(CardKnowledge, AnUndoGoesBackOneSave) {
    KnowledgeRepresentationModel knowledge(0, 4);
    for (const int seat : {1, 2})
        for (const CardNumber card : {kQS, kAH, kAS}) knowledge.AddCard(seat, card);
    knowledge.SaveHandKnowledge();
    knowledge.RemoveSuit(1, kSpades);
    knowledge.RemoveCardFromAllPlayers(kAH);
    // Seat 1 has lost its spades, so QS and AS can only be with seat 2. After the undo both seats
    // may hold them again and the certainty is gone.
    EXPECT_TRUE(knowledge.IsGuarenteedToHaveSuit(2, kSpades));
    EXPECT_FALSE(knowledge.GetAnyPlayerHasCard(kAH));

    // The second undo gives the same state as the first: restoring a save does not use it up.
    for (int undo = 0; undo < 2; ++undo) {
        knowledge.UndoHandKnowledge();
        EXPECT_EQ(knowledge.GetCardsForPlayer(1), CardNumbers({kQS, kAH, kAS}));
        EXPECT_FALSE(knowledge.IsGuarenteedToHaveSuit(2, kSpades));
    }
}

TEST_F(CardKnowledge, APossibleHandHoldsEachCardOnceAndLosesASuitWithItsLastCard) {
    KnowledgeRepresentationModel::KRPlayerHand hand(1);
    for (const CardNumber card : {kAS, kAH, kQS}) EXPECT_TRUE(hand.AddCard(card));
    EXPECT_FALSE(hand.AddCard(kAH));
    EXPECT_FALSE(hand.RemoveCard(kKS));
    EXPECT_EQ(hand.GetCard(kQS), &CardCatalog::Card("QS"));

    EXPECT_TRUE(hand.RemoveCard(kAH));
    EXPECT_THAT(hand.GetSuits(), testing::ElementsAre(kSpades));
    EXPECT_EQ(hand.RemoveSuit(kSpades), CardNumbers({kAS, kQS}));
    EXPECT_EQ(hand.GetCard(kQS), nullptr);
}

}  // namespace
