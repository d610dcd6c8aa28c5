/*
 * Tests the path from a seat's knowledge to a chosen card: the simulation lays out possible tricks
 * or passes, a strategy scores them, and a reward system draws from the sorted scores. TrickSearch
 * plants a modifier that records the tricks it is asked to score, so the tests can list what was
 * explored. Others cover sampled deals, tree nodes and the stock of knowledge entries.
 * StrategyChoice keeps one reasoning system through a test, so its calls can build on each other.
 */
#include "ai/classic/ai_reasoning_system.h"
#include "ai/classic/ai_reward_system.h"
#include "ai/classic/decision_test.h"
#include "ai/classic/simulation_providers.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Answers 1, and notes each trick that it is asked about.
struct Witness : AIStrategyModifier {
    // The cards run from the lead to the latest play, with a star at the card being judged. The
    // number of notes is therefore the number of tricks scored.
    float GenerateRewardValueForPlay(const SimulatedMove& move) const override {
        std::vector<std::string> ids;
        for (const CardNumber card : move.trick.GetAllCardsToRoot())
            ids.push_back((card == move.card ? "*" : "") + DataOf(card).ID());
        tricks.push_back(Join(ids, " "));
        return 1;
    }

    mutable std::vector<std::string> tricks;
};

class TrickSearch : public DecisionTest {
protected:
    // The tricks that are scored after those cards were played; seat 0's own card has a star.
    std::vector<std::string> Search(std::string_view played, bool eagleEye = false) {
        // The played cards fill the seats just before seat 0: after two cards lead is 2, and seats
        // 2 and 3 have played. With none, lead is 4 and wraps to 0 below. Cards laid out here stay
        // on the table for later searches in the same test.
        int lead = 4 - Numbers(played).size(), seat = lead;
        for (const CardNumber card : Numbers(played)) table.seats[seat++].played = {card};
        _witness->Weight = 1;
        result.emplace(table, lead % 4, 0, model, _strategy, eagleEye);
        AISimulationSystem().SimulateTrick(*result);
        // Leaves an empty list behind, so that the next search does not report these tricks again.
        return std::exchange(_witness->tricks, {});
    }

    std::optional<AISimulationResult> result;

private:
    std::shared_ptr<Witness> _witness = std::make_shared<Witness>();
    AIStrategy _strategy{AIStrategyType::AvoidPoints, {}, {_witness}};
};

TEST_F(TrickSearch, TheLastSeatScoresEachLegalCardOnce) {
    Know({"2D 9D 2S"});
    EXPECT_THAT(Search("5D 6D 2H"), ElementsAre("5D 6D 2H *2D", "5D 6D 2H *9D"));
    EXPECT_EQ(result->GetSortedRewardValues()[0].AverageValue(), 1);
}

TEST_F(TrickSearch, LaterSeatsPlayWhateverTheyMayHoldUnlessTheyAreSureToHaveTheSuit) {
    // 4D can only be with seat 2, which is thus sure to hold a diamond and may not throw 3S. Seat
    // 1 may lack diamonds, so both its cards are tried. That leaves three completions for each own
    // card.
    Know({"2D 9D", "3D 3S", "3D 4D 3S"});
    EXPECT_THAT(Search("5D"), UnorderedElementsAre("5D *2D 3D 4D", "5D *2D 3S 3D", "5D *2D 3S 4D", "5D *9D 3D 4D",
                                                   "5D *9D 3S 3D", "5D *9D 3S 4D"));
    EXPECT_THAT(result->GetPlayerIDsFollowing(3), ElementsAre(0, 1, 2));
    EXPECT_THAT(result->GetPlayerIDsFollowing(1), ElementsAre(2));
    // Two of the three completions end in a certain card; every other unseen card is at one of two seats.
    const AISimulationRewardValue reward = result->GetSortedRewardValues()[0];
    EXPECT_EQ(reward.Count(), 3);
    // A trick's score is the mean certainty of its cards, 1 or 1/2 each: 3D 4D adds up to 3.5, 3S
    // 3D to 3 and 3S 4D to 3.5. Over four cards and three tricks that is 10 / 12.
    EXPECT_FLOAT_EQ(reward.AverageValue(), (3.5f + 3 + 3.5f) / 4 / 3);
}

TEST_F(TrickSearch, AnOnlyCardIsScoredWithoutTheSeatsAfterIt) {
    // 2C has to open the round and 5D is the one card that follows 9D, so neither search has a
    // choice to weigh.
    Know({"2C 5D", "3C 4C", "3C 4C", "3C 4C"});
    EXPECT_THAT(Search(""), ElementsAre("*2C"));
    EXPECT_THAT(Search("9D"), ElementsAre("9D *5D"));
}

TEST_F(TrickSearch, ATrickInWhichNobodyFollowsIsImpossibleWhileTheSuitIsOut) {
    // Seat 0 has no club and 4C is listed only for seat 1, which therefore has to play it.
    Know({"2S 3S", "4D 4C", "", "4D"});
    EXPECT_THAT(Search("9C 5H"), ElementsAre("9C 5H *2S 4C", "9C 5H *3S 4C"));

    // Now 4C is listed only for seat 3, which has already discarded on clubs. No trick fits, and
    // the choice comes back as an empty id.
    Know({"2S 3S", "4D", "", "4C"});
    EXPECT_THAT(Search("9C 5H"), IsEmpty());
    EXPECT_EQ(AIRewardSystem(1, {}).ChooseCardToFollow(*result), "");

    // With eagleEye the search reads the hands on the table instead of the model, so seat 1 plays
    // 7D and both tricks are scored although nobody follows.
    table.seats[0].hand = Numbers("2S 3S");
    table.seats[1].hand = Numbers("7D");
    EXPECT_THAT(Search("9C 5H", true), ElementsAre("9C 5H *2S 7D", "9C 5H *3S 7D"));
}

TEST_F(TrickSearch, ALeaderWithMoreThanSixCardsSearchesOneDeal) {
    const char* out = "2H 3H 4H 5H 6H 7H 8H 9H 10H JH QH KH AH 2S 3S 4S 5S 6S 7S 8S 9S";
    Know({"2D 3D 4D 5D 6D 7D 8D", out, out, out});
    // With seven cards each seat is dealt seven, which makes 7 * 7 * 7 * 7 = 2401 tricks. With
    // six, the later seats draw from all 21 unseen cards, one fewer each time: 6 * 21 * 20 * 19 =
    // 47880.
    EXPECT_EQ(Search("").size(), 7 * 7 * 7 * 7);
    Know({"2D 3D 4D 5D 6D 7D", out, out, out});
    EXPECT_EQ(Search("").size(), 6 * 21 * 20 * 19);
}

TEST_F(TrickSearch, ASampledDealKeepsToWhatIsKnown) {
    // Entries are not in seat order: deal[2] is seat 0. Seats 2 and 3 already have two cards each,
    // which takes 2D and 3D from the others. 9C is listed only for seat 0, which then needs one of
    // the three hearts, and seat 1 gets the other two. That makes three possible deals.
    const AISimulationSystem::Knowledge knowledge{
        {2, Numbers("AS KS")}, {3, Numbers("2D 3D")}, {0, Numbers("2D 3D 2H 3H 4H 9C")}, {1, Numbers("2D 2H 3H 4H")}};
    std::set<CardBits> deals;
    for (int attempt = 0; attempt < 30; ++attempt) {
        const auto deal = AISimulationSystem::ReduceFilteredKnowledge(knowledge, 2, 13);
        EXPECT_EQ(deal[0].Cards, knowledge[0].Cards);
        EXPECT_EQ(deal[1].Cards, knowledge[1].Cards);
        EXPECT_TRUE(AISimulationSystem::AllHandsAtSize(deal, 2));
        EXPECT_TRUE(AISimulationSystem::GetKnowledgeForPlayer(deal, 0)->Cards.Contains(NumberOf("9C")));
        // The exclusive or yields all four cards only if each went to exactly one of the two
        // seats.
        EXPECT_EQ(deal[2].Cards.Bits() ^ deal[3].Cards.Bits(), Numbers("2H 3H 4H 9C").Bits());
        deals.insert(deal[3].Cards.Bits());
    }
    EXPECT_EQ(deals.size(), 3);

    const AISimulationSystem::Knowledge tooMany{{0, Numbers("2D 3D 4D 5D 6D")}, {1, Numbers("2H 3H 4H")}};
    // Eight different cards do not fit into two hands of two, so the hands are only cut to the
    // limit of 3.
    const auto trimmed = AISimulationSystem::ReduceFilteredKnowledge(tooMany, 2, 3);
    EXPECT_EQ(trimmed[0].Cards.size(), 3);
    EXPECT_EQ(trimmed[1].Cards, tooMany[1].Cards);
}

TEST_F(TrickSearch, ANodeHasOneChildForACardAndHandsItsProviderOn) {
    const ProviderAISimulationTreeNode provider;
    AISimulationTreeNode root = provider.CreateAISimulationTreeNode();
    const AISimulationTreeNode child = root.AddChild(NumberOf("2C"), table);
    EXPECT_EQ(child.Provider(), &provider);
    EXPECT_EQ(child.Children(), 0u);
    EXPECT_THROW((void)root.AddChild(NumberOf("2C"), table), std::invalid_argument);
    root.RemoveChild(NumberOf("2C"));
    EXPECT_NO_THROW((void)root.AddChild(NumberOf("2C"), table));
}

TEST_F(TrickSearch, TheStockOfKnowledgeHandsEachEntryOutOnceAndGrows) {
    ProviderFilteredKnowledge::Initialize();
    std::set<const void*> entries;
    // Reset does not put an entry back into circulation, as 2001 calls with a reset after each
    // yield 2001 addresses.
    for (int call = 0; call < 2001; ++call) {
        entries.insert(&ProviderFilteredKnowledge::GetFilteredKnowledge());
        ProviderFilteredKnowledge::Reset();
    }
    EXPECT_EQ(entries.size(), 2001u);
    ProviderFilteredKnowledge::ShowCountProviderFilteredKnowledge();
    EXPECT_THAT(Logged(), testing::IsSupersetOf({"2001 0", "2003 0"}));
}

using RewardPick = DecisionTest;

TEST_F(RewardPick, DrawsByPlaceInTheSortedCards) {
    Know({"8D 2D AD 3D KD 4D QD 5D JD 6D 10D 7D 9D"});
    const AIStrategy strategy(AIStrategyType::AvoidPoints, {Modifier("UseHighCardsStrategyModifier")}, {});
    AISimulationResult result(table, 0, 0, model, strategy, false);
    AISimulationSystem().SimulatePass(result);

    // The place, from 0, is the range's value times the number of cards left, kept within the
    // list. 0.5 * 13 = 6.5 rounds up to place 7, the 9D, or down to 6, the 8D. A drawn card leaves
    // the list, so 0.5 * 12 = 6 and 0.5 * 11 = 5.5 follow, giving 8D and 10D or else 9D and 7D.
    const std::pair<AIRewardRange, const char*> cases[] = {
        {{1, 1}, "AD KD QD"}, {{0, 0}, "2D 3D 4D"},         {{0.5f, 0.5f}, "9D 8D 10D"},
        {{5, 9}, "AD KD QD"}, {{-2, -1, true}, "2D 3D 4D"}, {{0.5f, 0.5f, true}, "8D 9D 7D"},
    };
    for (const auto& [range, cards] : cases)
        EXPECT_EQ(Join(AIRewardSystem(1, {.PassRange = range}).ChooseCardsToPass(result, 3), " "), cards);

    const AIRewardSystem rewards(1, {.LeadRange = {1, 1}, .FollowRange = {0, 0}});
    EXPECT_EQ(rewards.ChooseCardToLead(result), "AD");
    EXPECT_EQ(rewards.ChooseCardToFollow(result), "2D");
}

class StrategyChoice : public DecisionTest {
protected:
    using enum AIStrategyType;

    AIStrategyType ForHand(std::string_view hand) {
        Know({hand});
        _reasoning.CheckStrategyForPass(table, model, 0);
        return _reasoning.CurrentStrategy().StrategyType();
    }
    // Only `taker` has points, or several seats if that is -1.
    AIStrategyType ForPlay(int seat, int taker, int points, int pointCards) {
        table.isShootTheMoonPossible = taker >= 0;
        // The seats are reset on each call but the reasoning system is not, so an answer depends
        // on the calls before it.
        table.seats.fill({.isShootTheMoonPossible = false});
        if (taker >= 0) table.seats[taker] = {.wonPointCards = pointCards, .roundPoints = points};
        _reasoning.CheckStrategyForPlay(table, seat);
        return _reasoning.CurrentStrategy().StrategyType();
    }

private:
    AIReasoningSystem _reasoning{"",
                                 1,
                                 {.HighRankValueMax = 1,
                                  .HighRankValueThreshold = 0.8f,
                                  .HighRankLinkMax = 1,
                                  .HighRankLinkThreshold = 0.3f,
                                  .ShootTheMoonMax = 1,
                                  .ShootTheMoonThreshold = 0.5f,
                                  .ShootTheMoonPointsThreshold = 0.7f,
                                  .PreventShootTheMoonCardThreshold = 0.25f,
                                  .PreventShootTheMoonPointsThreshold = 0.5f},
                                 {AvoidPoints, {}, {}},
                                 {PreventShootTheMoon, {}, {}},
                                 {ShootTheMoon, {}, {}}};
};

TEST_F(StrategyChoice, AStrongHandGoesForTheMoon) {
    EXPECT_EQ(ForHand("KC KD KH KS QC QD QH QS JC JD JH JS 10C"), ShootTheMoon);
    // The choice for a pass is made afresh: this hand comes after a ShootTheMoon and still gives
    // AvoidPoints.
    EXPECT_EQ(ForHand("AC KC QC 2D"), AvoidPoints);
    EXPECT_EQ(ForHand("AC KC QC AD"), ShootTheMoon);
    EXPECT_EQ(ForHand("2C 3C"), ShootTheMoon);
}

// Shares are of 14 point cards and 26 points. Seat 0 with 3 cards has 0.21, below the 0.25, but
// with 4 it has 0.29 and is fought. A single card is enough if it brings 13 points, half of 26.
TEST_F(StrategyChoice, AShotOrTheFightAgainstTheHumansLastsUntilTwoSeatsHavePoints) {
    EXPECT_EQ(ForPlay(1, 0, 3, 3), AvoidPoints);
    EXPECT_EQ(ForPlay(1, 2, 20, 8), AvoidPoints);
    EXPECT_EQ(ForPlay(0, 0, 4, 4), AvoidPoints);
    EXPECT_EQ(ForPlay(1, 0, 4, 4), PreventShootTheMoon);
    // 20 of 26 points exceed the 0.7 for a shot, yet the fight begun by the call above goes on. A
    // call with -1 ends it.
    EXPECT_EQ(ForPlay(1, 1, 20, 8), PreventShootTheMoon);
    EXPECT_EQ(ForPlay(1, -1, 0, 0), AvoidPoints);
    EXPECT_EQ(ForPlay(1, 0, 13, 1), PreventShootTheMoon);
    EXPECT_EQ(ForPlay(1, -1, 0, 0), AvoidPoints);
    EXPECT_EQ(ForPlay(1, 1, 7, 7), ShootTheMoon);
    EXPECT_EQ(ForPlay(1, 0, 20, 8), ShootTheMoon);
}

}  // namespace
