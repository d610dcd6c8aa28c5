/*
 * Tests the rules without running a game: legal plays and passes, trick winners, points and the
 * chance of a moon shot. Cards are written as short texts, which helpers turn into cards of the
 * deck, and lists of cards are turned back into text for comparison. Where an answer depends on
 * the state of play, a StandingGame holds the round, trick and scores, and the test sets them
 * before it asks. The tutorial rules are asked in the same way for the cards their script forces.
 */
#include "game/rules/hearts_rules.h"

#include "game/dormant/tutorial_hearts_rules.h"
#include "support/cards_test.h"
#include "table/game_instance_manager.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

class RuleBook : public CardsTest {
protected:
    HeartsRules rules;
};

TEST_F(RuleBook, TheDeckHas52DifferentCardsAnd26Points) {
    for (int number = 0; number < kCardCount; ++number) EXPECT_EQ(allCards.at(number)->CardData().Number(), number);
    EXPECT_EQ(allCards.size(), 52u);
    EXPECT_EQ(One("10H")->CardData().Name(), "Ten of Hearts");
    EXPECT_EQ(One("10H")->Object().Name(), "Card3DFake 10H");
    EXPECT_EQ(CardCatalog::Find("1H"), nullptr);
    EXPECT_EQ(rules.GetPointsForTrick(allCards), 26);
    // Thirteen hearts and QS.
    EXPECT_EQ(rules.GetNumberOfPointCards(allCards), 14);

    // The sums fit ranks from 0 for a two to 12 for an ace: the thirteen lowest cards give 0 + 4 +
    // 8 + 3 = 15, the thirteen highest 48 + 44 + 40 + 9 = 141.
    rules.SetMinMaxHandRankValues(allCards, 13);
    EXPECT_EQ(rules.MinRankValueForHand(), 15);
    EXPECT_EQ(rules.MaxRankValueForHand(), 141);
}

TEST_F(RuleBook, SaysWhatMayBePlayed) {
    struct Case {
        const char *hand, *lead;
        bool firstTrick, heartsBroken;
        const char* legal;
    };
    // The rows show that a hand with 2C leads it, even with the first-trick flag off; that
    // unbroken hearts are led only when nothing else is held, though QS may be led; that the suit
    // led must be followed, even with a heart in the first trick; and that a hand without that
    // suit is free, except that points wait in the first trick while another card is held.
    for (const auto& [hand, lead, firstTrick, heartsBroken, legal] : {
             Case{"AC 2C 5D", nullptr, true, false, "2C"},
             Case{"AH 2C", nullptr, false, true, "2C"},
             Case{"AH 5D QS", nullptr, false, false, "5D QS"},
             Case{"AH 3H QS", nullptr, false, false, "QS"},
             Case{"AH 3H", nullptr, false, false, "AH 3H"},
             Case{"AH 5D", nullptr, false, true, "AH 5D"},
             Case{"AH 5D 9D QS", "KD", false, true, "5D 9D"},
             Case{"AH 5D", "2H", true, false, "AH"},
             Case{"AH 5D QS", "3C", false, false, "AH 5D QS"},
             Case{"AH 5D QS", "2C", true, false, "5D"},
             Case{"AH QS", "2C", true, false, "AH QS"},
         }) {
        const Ref<Card> leadCard = lead ? One(lead) : nullptr;
        EXPECT_EQ(Text(rules.GetValidChoices(Some(hand), leadCard, firstTrick, heartsBroken, 0)), legal) << hand;
    }
    // The list passed in is taken as the hand, and 6D isn't in it.
    EXPECT_FALSE(rules.IsValidCardPlay(Some("5D"), One("6D"), nullptr, false, true, 0));
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("playing card that is not in list of choices 6D")));
}

TEST_F(RuleBook, AQueenThatMustWaitIsLedLikeAHeart) {
    HeartsRules::Values values = HeartsRules::Values::Standard();
    // Goes in front of the standard entries and holds QS back like a heart: beside 3C it may not
    // be led, and beside AH alone both may. The standard rules above let QS be led while hearts
    // wait.
    values.pointCards.insert(values.pointCards.begin(), {CardCatalog::Card("QS"), 0, false});
    const HeartsRules strict(values);
    EXPECT_EQ(Text(strict.GetValidChoices(Some("AH QS"), nullptr, false, false, 0)), "AH QS");
    EXPECT_EQ(Text(strict.GetValidChoices(Some("AH QS 3C"), nullptr, false, false, 0)), "3C");
}

TEST_F(RuleBook, APassIsThreeDifferentCardsOfTheHand) {
    const CardList hand = Some("2C 3C 4C 5C");
    EXPECT_TRUE(rules.IsValidCardPass(hand, Some("5C 2C 3C")));
    // Each pass breaks one rule and logs one error. Of the two cards not in the hand only the
    // first, 9C, is named. The last pass has the right number and only cards of the hand, so
    // nothing but the check for repeats can catch it.
    for (const auto& [pass, error] : {
             std::pair{"2C 3C", "passing number of cards does not match rules 2 chosen vs rules 3"},
             {"2C 3C 4C 5C", "passing number of cards does not match rules 4 chosen vs rules 3"},
             {"2C 9C 10C", "passing card that is not in list of choices 9C"},
             {"2C 3C 3C", "passing the same card twice 3C"},
         }) {
        EXPECT_FALSE(rules.IsValidCardPass(hand, Some(pass)));
        EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith(error)));
    }
}

TEST_F(RuleBook, TheHighestCardOfTheSuitLedTakesTheTrick) {
    EXPECT_EQ(rules.GetTrickWinner(Some("9D AS 10D 2D"), One("2D")), 2);
    EXPECT_EQ(rules.GetTrickWinner(Some("AH 2D AS AC"), One("2D")), 1);
    EXPECT_EQ(rules.GetTrickWinner(Some("AH AS"), One("2D")), -1);

    const CardList hand = Some("9D AS 10D 2D 5D");
    // Rank decides, not text, by which 10D would come before 9D.
    EXPECT_EQ(rules.GetHighestCardOfSuit(hand, "D"), One("10D"));
    EXPECT_EQ(rules.GetLowestCardOfSuit(hand, "D"), One("2D"));
    EXPECT_FALSE(rules.GetLowestCardOfSuit(hand, "H"));
}

TEST_F(RuleBook, AllPointsInOnePileGoToTheOthers) {
    // All hearts but the ace. With AH and QS the pile is worth 12 + 1 + 13 = 26, which goes to
    // each of the other three instead. Without AH it stays at 25, and the ace's holder gets 1.
    const std::string mostHearts = "2H 3H 4H 5H 6H 7H 8H 9H 10H JH QH KH";
    EXPECT_THAT(rules.GetPointsForRound({Some("2C"), Some(mostHearts + " AH QS 3C"), {}, {}}),
                ElementsAre(26, 0, 26, 26));
    EXPECT_THAT(rules.GetPointsForRound({Some("AH"), Some(mostHearts + " QS"), {}, {}}), ElementsAre(1, 25, 0, 0));
}

TEST_F(RuleBook, TheMoonIsOpenUntilTwoSeatsHavePoints) {
    StandingGame game;
    rules.Initialize(game, {}, allCards);
    // The players join after Initialize, so the rules must look them up in the game whenever they
    // are asked.
    for (int seat = 0; seat < 4; ++seat) game.PlayerInfos().emplace_back(seat, nullptr, false);
    EXPECT_TRUE(rules.IsShootTheMoonPossibleForPlayer(0));

    game.PlayerInfos()[2].SetCurrentRoundScore(3);
    EXPECT_TRUE(rules.IsShootTheMoonPossible());
    EXPECT_TRUE(rules.IsShootTheMoonPossibleForPlayer(2));
    // Seat 2 has points already, so seat 0 can no longer get them all.
    EXPECT_FALSE(rules.IsShootTheMoonPossibleForPlayer(0));

    game.PlayerInfos()[0].SetCurrentRoundScore(1);
    EXPECT_FALSE(rules.IsShootTheMoonPossible());
    EXPECT_FALSE(rules.IsShootTheMoonPossibleForPlayer(2));
}

TEST_F(RuleBook, CountsTheRunFromTheTopOfASuit) {
    // Counting starts at the ace and goes down. In the first row A and K are held, the missing Q
    // is the one gap allowed, J makes three, and the missing 10 ends the run; QH is no spade and
    // fills nothing. K and Q missing together need a gap length of 2, and with no gaps allowed a
    // missing ace gives 0.
    for (const auto& [hand, gaps, gapLength, run] : {
             std::tuple{"9S JS AS KS QH", 1, 1, 3},
             {"9S JS AS KS", 2, 1, 4},
             {"AS JS", 1, 1, 1},
             {"AS JS", 1, 2, 2},
             {"KS QS", 0, 3, 0},
             {"AH", 5, 13, 0},
         })
        EXPECT_EQ(rules.GetRankLinkFromHighest(CardCatalog::Suit("S"), Some(hand), gaps, gapLength), run) << hand;
}

class TutorialRuleBook : public CardsTest {
protected:
    StandingGame game;
    TutorialHeartsRules rules;
};

TEST_F(TutorialRuleBook, TheFirstGameForcesPlays) {
    rules.Initialize(game, GameInstanceManager::HeartsLocalGameOneData().Model(), allCards);
    game.SetCurrentRound(1);
    // The full deck serves as a hand that holds everything, so the script alone decides. With just
    // 3C in hand the scripted KC can't be forced.
    EXPECT_EQ(rules.GetForcedCardToPlay(allCards, 0), One("KC"));
    EXPECT_FALSE(rules.GetForcedCardToPlay(Some("3C"), 0));
    EXPECT_TRUE(rules.GetForcedCardsToPass(allCards, 0).empty());

    game.SetCurrentTrick(2);
    EXPECT_FALSE(rules.GetForcedCardToPlay(allCards, 0));

    // Thirteen tricks for three seats make 39 cards; one scripted twice would leave the set
    // smaller.
    std::set<std::string> scripted;
    for (int trick = 0; trick < 13; ++trick) {
        game.SetCurrentTrick(trick);
        for (int seat = 1; seat < 4; ++seat) scripted.insert(rules.GetForcedCardToPlay(allCards, seat)->CardID());
    }
    EXPECT_EQ(scripted.size(), 39u);
}

TEST_F(TutorialRuleBook, TheSecondGameForcesWholePasses) {
    rules.Initialize(game, GameInstanceManager::HeartsLocalGameTwoData().Model(), allCards);
    game.SetCurrentRound(1);
    EXPECT_FALSE(rules.GetForcedCardToPlay(allCards, 1));
    // A scripted pass is forced whole or not at all: when KD is missing, KH and AS are left free
    // too.
    EXPECT_EQ(Text(rules.GetForcedCardsToPass(Some("KH 2C AS KD"), 0)), "KH AS KD");
    EXPECT_EQ(Text(rules.GetForcedCardsToPass(Some("KH 2C AS"), 0)), "");
    game.SetCurrentRound(2);
    EXPECT_EQ(Text(rules.GetForcedCardsToPass(allCards, 0)), "");
    EXPECT_EQ(Text(rules.GetForcedCardsToPass(allCards, 3)), "2C AD QS");
}

}  // namespace
