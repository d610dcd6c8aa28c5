/*
 * Tests the data tables used beside the rules: weights for golden hands, ranges for praise,
 * backgrounds and power-ups. Some tests load the game's own data; others build small tables from
 * text, so that the results can be worked out by hand. Golden hands are drawn at random, so draws
 * are repeated and either checked one by one or counted.
 */
#include "game/dormant/background_data.h"
#include "game/rules/card_data.h"
#include "game/rules/golden_hand_data.h"
#include "game/rules/powerup_data.h"
#include "game/rules/reinforcement_data.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

class GoldenHandTables : public EngineTest {
protected:
    // Puts a heading line before the rows of both tables, so that callers give data rows only.
    static GoldenHandData Tables(std::string types, std::string cards) {
        GoldenHandData data;
        data.typeProbabilityTSV = "head\r\n" + types;
        data.cardProbabilityTSV = "head\r\n" + cards;
        data.Initialize(true);
        return data;
    }
    // Ids count as different only if they lead to different entries of the catalogue.
    static std::size_t DifferentCards(const std::vector<std::string>& ids) {
        std::set<const CardData*> cards;
        for (const std::string& id : ids) cards.insert(&CardCatalog::Card(id));
        return cards.size();
    }
};

TEST_F(GoldenHandTables, TheGamesOwnGiveThirteenDifferentCards) {
    const GoldenHandData data = GoldenHandData::Load();
    for (int draw = 0; draw < 100; ++draw) {
        const std::vector<std::string> hand = data.GetNewGoldenHandIDs();
        ASSERT_EQ(hand.size(), 13u);
        ASSERT_EQ(DifferentCards(hand), 13u);
    }
}

TEST_F(GoldenHandTables, DrawsTypeAndCardsByTheirWeights) {
    const GoldenHandData data = Tables("a\t0\t100\t0\r\nb\t42\t25\t75\r\nc\t43\t100\t0\r\n",
                                       "2C\t1\t1\r\n3C\t1\t1\r\n4C\t5\t5\r\nAS\tYES\t0\r\nAH\t0\tYES\r\n");
    // The counts come from row b alone: its 25 of 100 makes AS the certain card in 350 of 1400
    // draws, and rows a and c would add to that. A card marked YES stands first in the hand, so
    // the first one drawn by weight is at index 1.
    std::map<std::string, int> certain, firstDrawn;
    for (int draw = 0; draw < 1400; ++draw) {
        const std::vector<std::string> hand = data.GetNewGoldenHandIDs();
        ASSERT_EQ(DifferentCards(hand), 13u);  // these tables run out of cards
        ++certain[hand[0]];
        ++firstDrawn[hand[1]];
    }
    EXPECT_NEAR(certain["AS"], 350, 60);
    EXPECT_EQ(certain["AS"] + certain["AH"], 1400);
    // Shares of 2, 1 and 4 in 7, as from a roll of 0 to 6 that goes to the first card whose
    // running total, 1, 2 or 7, reaches it. The standard deviation of these counts is below 20, so
    // a tolerance of 60 is more than three times as wide.
    EXPECT_NEAR(firstDrawn["2C"], 400, 60);
    EXPECT_NEAR(firstDrawn["3C"], 200, 60);
    EXPECT_NEAR(firstDrawn["4C"], 800, 60);
}

TEST_F(GoldenHandTables, FaultyOnesThrow) {
    // The second table has to throw while it is loaded. The other two lines include a draw, and in
    // the last one "yes" is neither the mark YES nor a number.
    EXPECT_THROW(Tables("a\t43\t100", "").GetNewGoldenHandIDs(), std::runtime_error);
    EXPECT_THROW(Tables("a\tlow\t100", ""), std::invalid_argument);
    EXPECT_THROW(Tables("a\t0\t100", "2C\tyes").GetNewGoldenHandIDs(), std::invalid_argument);
}

using DataTables = EngineTest;

TEST_F(DataTables, TheFirstRangeThatHoldsThePointsChoosesThePraise) {
    const auto data = Json::Parse(R"({"reinforcementMessageData": [
        {"minimumValueOfRange": 2, "maximumValueOfRange": 2, "messageType": "None"},
        {"minimumValueOfRange": 1, "maximumValueOfRange": 3, "messageType": "Great"}]})")
                          .As<ReinforcementData>();
    // 2 lies in both ranges, but the first one says None, which means no praise. 1 and 3 fall to
    // the second range, 0 and 4 to neither, so just the odd numbers are praised.
    for (int points = 0; points < 5; ++points) EXPECT_EQ(data.PraiseFor(points) != nullptr, points % 2 == 1) << points;

    const ReinforcementMessageData* perfect = ReinforcementData::Load().PraiseFor(0);
    ASSERT_TRUE(perfect);
    EXPECT_EQ(perfect->MessageType(), eReinforcementMessageType::Amazing);
    EXPECT_TRUE(perfect->MessageSprite());
}

TEST_F(DataTables, BackgroundsAndPowerUpsAreFoundByName) {
    const auto& backgrounds = BackgroundDatabaseAsset::Load();
    const BackgroundData& last = backgrounds.BackgroundDatas().back().BackgroundData();
    // Comparing addresses shows that the stored entry itself is returned, not a copy. An unknown
    // name gives null and one logged error.
    EXPECT_EQ(backgrounds.GetBackgroundData(last.ID()), &last);
    EXPECT_EQ(backgrounds.GetBackgroundData("Moor"), nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("No BackgroundData With Matching ID Moor")));

    EXPECT_EQ(PowerupData::Load("pointsBlocker").PlayfabItemID(), "powerup.PointBlocker");
}

}  // namespace
