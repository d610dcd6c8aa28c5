/*
 * Runs single strategy modifiers against small hands and compares the rewards they give. Play
 * builds a trick as a chain of tree nodes, caches its data and asks the strategy to value seat 0's
 * card; Pass lets the simulation score a whole hand and puts the rewards back in hand order. Both
 * lay out the model's knowledge anew, while changes to the table and to queenIsOut last until the
 * end of a test, so the order of calls matters there.
 */
#include "ai/classic/decision_test.h"

namespace {

// Seat 0 decides. Min is 0 and Max is 1 unless the settings say otherwise.
class StrategyModifiers : public DecisionTest {
protected:
    // Seat 0's card in the trick is the one that is among its choices.
    float Play(std::string_view type, std::string_view choices, std::string_view trick,
               std::string_view settings = "") {
        // Seat 1 may hold QS if queenIsOut is set. Otherwise nothing is known of the other seats'
        // cards.
        Know({choices, queenIsOut ? "QS" : ""});
        // The third argument lists the modifiers for play; Pass puts its modifier in the second,
        // which is for passing.
        const AIStrategy strategy(AIStrategyType::AvoidPoints, {}, {Modifier(type, settings)});
        const CardNumbers cards = Numbers(trick);
        // The first trick card that is among the choices counts as seat 0's own, so the trick has
        // to contain one of them.
        const CardNumber own = cards.Only(Numbers(choices).Bits())[0];
        const int place = static_cast<int>(std::ranges::find(cards, own) - cards.begin());
        // The leader is counted back from seat 0: in 5S QS 3S 4S the own card is at place 1, so (4
        // - 1) % 4 = 3 led.
        AISimulationResult result(table, (4 - place) % 4, 0, model, strategy, false);
        AISimulationTreeNode node;
        // Each card becomes the child of the one before it, so the final node stands for the whole
        // trick.
        for (const CardNumber card : cards) node = node.AddChild(card, table);
        result.CacheDataForTrick(own, Numbers(choices));
        return strategy.CalculateRewardValueForTrick({own, node, result});
    }

    // For each card of the hand.
    std::vector<float> Pass(std::string_view type, std::string_view hand, std::string_view settings = "") {
        Know({hand});
        const AIStrategy strategy(AIStrategyType::AvoidPoints, {Modifier(type, settings)}, {});
        AISimulationResult result(table, 0, 0, model, strategy, false);
        AISimulationSystem().SimulatePass(result);
        // These are ordered by reward, so each card is looked up to restore the hand order that
        // the expected answers use.
        const auto sorted = result.GetSortedRewardValues();
        std::vector<float> rewards;
        for (const CardNumber card : Numbers(hand))
            rewards.push_back(std::ranges::find(sorted, card, &AISimulationRewardValue::Card)->AverageValue());
        return rewards;
    }

    static constexpr const char* kFullHand = "2C 9C AC 3D 4D 5D 6D 7D 8D 10D JD QD KD";
    bool queenIsOut = false;
};

// The rank modifiers count steps between distinct ranks. For LeadLow, 2D 5D 5C KD AD has the ranks
// 2, 5, K and A, so a 5 is one step of three from the bottom: 1 - 1/3 = 2/3. The suit modifiers
// compare averages: 2D AD 9C 3H gives diamonds 8, clubs 9 and hearts 3, so diamonds lie in the
// middle and earn 0.5.
TEST_F(StrategyModifiers, JudgeAPlay) {
    // Only the lead suit can win. On 2C AD QS the ace takes nothing and LostTrick gives 1, while
    // on 2D AD QS 4D it takes the queen and the answer is 0.
    const struct {
        const char *type, *choices, *trick;
        float answer;
        const char* settings = "";
    } cases[] = {
        {"DontPlayQueenOfSpadesStrategyModifier", "QS 2S", "5S QS 3S 4S", 0},
        {"DontPlayQueenOfSpadesStrategyModifier", "QS 2S", "5S QS KS 4S", 1},
        {"DumpQueenAceKingSpadesModifier", "QS", "KS QS", 1},
        {"DumpQueenAceKingSpadesModifier", "QS", "5S QS", 0},
        {"DumpQueenAceKingSpadesModifier", "QS", "5D QS", 1},
        {"DumpQueenAceKingSpadesModifier", "AS", "AS 2S", 0},
        {"DumpQueenAceKingSpadesModifier", "AS", "QS AS", 0},
        {"DumpQueenAceKingSpadesModifier", "AS", "2D QS AS", 1},
        {"DumpQueenAceKingSpadesModifier", "AS QS", "2D AS", 0},
        {"DumpQueenAceKingSpadesModifier", "KS", "QS KS", 0},
        {"DumpQueenAceKingSpadesModifier", "KS", "QS AS KS", 1},
        {"DumpQueenAceKingSpadesModifier", "2H", "2H", 0.5f},
        {"LostTrickStrategyModifier", "AD", "2D AD 3H 4H", 0.5f},
        {"LostTrickStrategyModifier", "AD", "2D AD QS 4D", 0},
        {"LostTrickStrategyModifier", "AD", "2D AD", -1, R"(, "Min": 2, "Max": 3)"},
        {"LostTrickStrategyModifier", "AD", "2C AD QS", 1},
        {"LostTrickWithPointsStrategyModifier", "AD", "2D AD 3D", 1},
        {"LostTrickWithPointsStrategyModifier", "AD", "2D AD 3H", 0},
        {"WonTrickStrategyModifier", "3D", "2D AC 3D", 1},
        {"WonTrickWithPointsStrategyModifier", "3D AD", "2D AD 3H", 2},
        {"WonTrickWithPointsStrategyModifier", "3D AD", "2D AD 4D", 0},
        {"WonTrickWithPointsStrategyModifier", "3D AD", "4D 3D 3H", 1},
        {"UseHighCardsWithoutWinningStrategyModifier", "8D", "2D 8D", 0.5f},
        {"UseHighCardsWithoutWinningStrategyModifier", "8D", "2D 8D 2H", 0},
        {"UseHighCardsWithoutWinningStrategyModifier", "8D", "8D 9D", 0},
        {"LeadLowStrategyModifier", "2D 5D 5C KD AD", "5D", 2 / 3.f},
        {"LeadLowStrategyModifier", "2D AD", "3D 2D", 0},
        {"SafeHighClubStrategyModifier", kFullHand, "3C AC", 1},
        {"SafeHighClubStrategyModifier", "2C AC", "3C AC", 0},
        {"UseHighCardsStrategyModifier", "2D 5D AD", "5D", 0.5f},
        {"UseHighCardsStrategyModifier", "5D 5C", "5D", 1},
        {"UseLowCardsStrategyModifier", "2D 5D AD", "2D", 1},
        {"UsePointCardsStrategyModifier", "2D 2H 3H QS", "2C 2H", 0.5f},
        {"UseHighValueSuitStrategyModifier", "2D AD 9C 3H", "AD", 0.5f},
        {"UseLowValueSuitStrategyModifier", "2D AD 9C 3H", "3H", 1},
        {"UseUpSuitStrategyModifier", "2D 3D 4D 2C 3C 2H", "2H", 1},
        {"UseUpSuitCountStrategyModifier", "2D 3D 2H", "2H", 1, R"(, "SuitCount": 1)"},
        {"UseUpSuitCountStrategyModifier", "2D 3D 2H", "2H", 0, R"(, "SuitCount": 2)"},
        {"UseUpSuitThresholdStrategyModifier", "2D 3D 2H", "2H", 0},
        {"HoldAceOfHeartsStrategyModifier", "AH 2H", "3H 2H", 1},
        {"HoldAceOfHeartsStrategyModifier", "AH 2H", "3H AH", 0},
        {"HoldAceOfHeartsStrategyModifier", "KH 2H", "3H 2H", 0},
        {"DontPassLastClubStrategyModifier", "2D", "2D", 0},
    };
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(Play(c.type, c.choices, c.trick, c.settings), c.answer) << c.type << " " << c.trick;
}

// Settings follow the Weight and Max that Modifier has already written, and a member repeated
// there wins. UseLowCards rates 2H as 1, which Weight -2 turns into -2.
TEST_F(StrategyModifiers, JudgeAPass) {
    const struct {
        const char *type, *hand;
        std::vector<float> answers;
        // A list of cards may contain an unknown id: joker is passed over and 2D beside it still
        // counts.
        const char* settings = "";
    } cases[] = {
        {"DontPassLastClubStrategyModifier", "AC 2D", {0, 1}},
        {"DontPassLastClubStrategyModifier", "AC 2C", {1, 1}},
        {"DontUseCardsStrategyModifier", "AC 2D", {1, 0}, R"(, "Cards": ["2D", "joker"])"},
        {"UseCardsStrategyModifier", "AC 2D", {0, 1}, R"(, "Cards": ["2D"])"},
        {"UseCardsStrategyModifier", "AC 2D", {0, 0}},
        {"SpadesSpecialConditionStrategyModifier", "QS 2S 2D", {1, 0, 1}, R"(, "Cards": ["QS"])"},
        {"DontUseSuitMajorityStrategyModifier",
         "2H 3H 2D 3D",
         {0, 0, 1, 1},
         R"(, "SuitMajorityThreshold": 2, "SuitExceptions": ["H"])"},
        {"DontUseSuitMajorityStrategyModifier", "2H", {1}, R"(, "SuitMajorityThreshold": 2, "SuitExceptions": ["H"])"},
        {"PassStraightHighHeartsStrategyModifier", "AH KH 7H 6H KD", {28, 16, 16, 20, 0}, R"(, "Max": 33)"},
        {"UseHighCardsWithoutWinningStrategyModifier", "2H 8H", {0, 0.5f}},
        {"UseUpSuitCountStrategyModifier", "2D 3D 2H", {0, 0, 1}, R"(, "SuitCount": 4)"},
        {"UseUpSuitThresholdStrategyModifier", "2D 3D 2H 2C", {0, 0, 1, 0}},
        {"LostTrickWithPointsStrategyModifier", "2H 2D", {0, 1}},
        {"WonTrickWithPointsStrategyModifier", "2H AH", {0, 0}},
        {"UseLowCardsStrategyModifier", "2H AH", {-2, 0}, R"(, "Weight": -2)"},
    };
    for (const auto& c : cases) {
        EXPECT_THAT(Pass(c.type, c.hand, c.settings), testing::Pointwise(testing::FloatNear(1e-4f), c.answers))
            << c.type << " " << c.hand;
    }
}

TEST_F(StrategyModifiers, TheQueenIsPassedByDirectionUnlessSheIsGuarded) {
    const auto pass = [&](PassDirection direction, std::string_view hand) {
        table.passDirection = direction;
        const auto answers = Pass("QueenOfSpadesPassStrategyModifier", hand);
        return std::pair(answers[0], answers[1]);
    };
    EXPECT_EQ(pass(PassDirection::Left, "QS 3S 5S"), std::pair(0.f, 1.f));
    EXPECT_EQ(pass(PassDirection::Across, "QS 3S 5S"), std::pair(0.5f, 0.f));
    // AS and KS do not count as guards, so with just 3S and 5S below her the queen is still passed
    // to the right. Three lower spades, 3S 5S 6S, keep her in the hand.
    EXPECT_EQ(pass(PassDirection::Right, "QS 3S 5S AS KS"), std::pair(1.f, 0.f));
    EXPECT_EQ(pass(PassDirection::Right, "QS 3S 5S 6S"), std::pair(0.f, 1.f));
    EXPECT_EQ(pass(PassDirection::Right, "KS 3S"), std::pair(1.f, 1.f));
}

TEST_F(StrategyModifiers, PointsShouldGoToTheLeaderOrElseToTheLast) {
    const auto answers = [&](std::array<int, 4> totals) {
        for (int seat = 0; seat < 4; ++seat) table.seats[seat].totalPoints = totals[seat];
        std::vector<float> bySeat;
        // Seat 0 leads 2H, so AH in second, third or fourth place makes seat 1, 2 or 3 take the
        // trick.
        for (const char* trick : {"2H AH 3H 4H", "2H 3H AH 4H", "2H 3H 4H AH"})
            bySeat.push_back(Play("LowestScoreWonTrickStrategyModifier", "2H", trick));
        return bySeat;
    };
    // Seats 0 and 2 tie at 10 and seat 2 is the target. With 5, seat 0 is itself the lowest, and
    // the points should go to the highest total instead, the 50 of seat 3.
    EXPECT_THAT(answers({10, 30, 10, 50}), testing::ElementsAre(0, 1, 0));
    EXPECT_THAT(answers({5, 30, 20, 50}), testing::ElementsAre(0, 0, 1));
    EXPECT_THAT(answers({40, 30, 35, 50}), testing::ElementsAre(1, 0, 0));
}

TEST_F(StrategyModifiers, SomeDependOnHowFarTheRoundIs) {
    // The first modifier rewards 2S if another seat may hold QS and the own hand has no KS.
    EXPECT_EQ(Play("SiegeSpadeStrategyModifier", "2S 9S", "2S"), 0);
    queenIsOut = true;
    EXPECT_EQ(Play("SiegeSpadeStrategyModifier", "2S 9S", "2S"), 1);
    EXPECT_EQ(Play("SiegeSpadeStrategyModifier", "2S KS", "2S"), 0);

    // The answer does not run one way through the round: tricks 6 and 13 give 1 but trick 7 gives
    // 0.
    for (const auto& [trick, answer] : {std::pair(6, 1), {7, 0}, {13, 1}}) {
        table.currentTrick = trick;
        EXPECT_EQ(Play("UseUpSuitThresholdStrategyModifier", "2D 3D 2H", "2C 2H"), answer) << trick;
    }
    table.isShootTheMoonPossible = false;
    EXPECT_EQ(Play("HoldAceOfHeartsStrategyModifier", "AH 2H", "3H 2H"), 0);
}

TEST_F(StrategyModifiers, ChanceTakesOneCardFromEachThirdOfTheHand) {
    const auto answers = Pass("RandomStrategyModifier", kFullHand);
    // Thirteen cards are cut at places 4 and 8, so the thirds have 4, 4 and 5 cards.
    for (const auto& [from, below] : {std::pair(0, 4), {4, 8}, {8, 13}})
        EXPECT_EQ(std::count(answers.begin() + from, answers.begin() + below, 1), 1);
    // A hand of four is not split into thirds; one card in all is chosen.
    EXPECT_EQ(std::ranges::count(Pass("RandomStrategyModifier", "2D 3D 4D 5D"), 1), 1);
}

}  // namespace
