/*
 * Checks how an AI configuration read from JSON becomes reward and reasoning systems for a level,
 * how the difficulty tables are looked up, and which tables are refused. The fixture parses one
 * small configuration for each test. Tests of levels and tables call Initialize before the
 * getters, while the fallback test asks for systems without it and expects a usable one together
 * with a logged error.
 */
#include "ai/classic/ai_data.h"

#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class AIConfiguration : public EngineTest {
protected:
    // The TSV row holds three groups of seven: a level, then minimum and maximum for passing,
    // leading and following. Level 3 thus gets 0.8 to 1, 0.7 to 1 and 0.6 to 0.9.
    AIData data = Json::Parse(R"({
        "AiDifficultyLevelCount": {"Default": 3},
        "RewardModifiersTSV": {"default": ["1\t9\t9\t9\t9\t9\t9\t3\t0.8\t1\t0.7\t1\t0.6\t0.9\t2\t0.5\t1\t0\t1\t0\t1"]},
        "DifficultyTable": {"default": {
            "TableTSV": "1\t1\t1\t1\t1\t2\t1\t2\t3\t2\t3\t3\t3\t3\t3",
            "ForfeitGame": {"DifficultyAdjustment": -2, "LevelRanges": [
                {"MinLevel": 1, "MaxLevel": 9, "Odds": 100}, {"MinLevel": 5, "MaxLevel": 9, "Odds": 0}]}}},
        "FtueAIModifiers": {"default": {"RewardModifiers": {"PassRange": {"Min": 0.25}}}},
        "AIModifiers": {"livetest3": [
            {"ID": 7, "RewardModifiers": {"PassRange": {"Min": 0.1, "RoundDown": true}},
             "AvoidPointsPlayModifiers": [{"$type": "Some.Module.LeadLowStrategyModifier, Module", "Weight": 2},
                                          {"$type": "AIData"}, null]},
            {"ID": 8}]}})")
                      .As<AIData>({.typeNames = true});
};

TEST_F(AIConfiguration, EveryLevelIsTheFirstEntryWithItsOwnRanges) {
    data.Initialize(false);
    const auto ranges = [&](int id) { return data.GetAIRewardSystem(id)->Modifiers(); };
    // The nines of level 1 have no effect, as it keeps the 0.1 of entry 7. The other levels
    // replace the ranges but still take over RoundDown from that entry.
    EXPECT_FLOAT_EQ(ranges(1).PassRange.Min, 0.1f);
    EXPECT_FLOAT_EQ(ranges(2).PassRange.Min, 0.5f);
    EXPECT_FLOAT_EQ(ranges(3).LeadRange.Min, 0.7f);
    EXPECT_FLOAT_EQ(ranges(3).FollowRange.Max, 0.9f);
    EXPECT_TRUE(ranges(3).PassRange.RoundDown);

    const auto reasoning = data.GetAIReasoningSystem(3);
    EXPECT_EQ(reasoning->ID(), 3);
    // Three play modifiers are listed, but one names a class that is no strategy modifier and one
    // is null, so a single one is left.
    ASSERT_EQ(reasoning->CurrentStrategy().PlayModifiers().size(), 1);
    const auto& modifier = *reasoning->CurrentStrategy().PlayModifiers()[0];
    EXPECT_EQ(TypeName(typeid(modifier)), "LeadLowStrategyModifier");

    EXPECT_EQ(data.GetFTUEAIReasoningSystem(3, 0)->ID(), 3);
    EXPECT_EQ(&data.GetFTUEAIReasoningSystem(3, 1)->Provider(), &reasoning->Provider());
    EXPECT_EQ(data.GetFTUEAIRewardSystem(3, 1)->Modifiers().PassRange.Min, 0.25f);
}

TEST_F(AIConfiguration, DifficultyTables) {
    data.Initialize(false);
    // A row is a level and four seats: row 2 reads 1, 2, 3, 2, so seat 2, counted from 0, gets AI
    // 3.
    EXPECT_EQ(data.GetAIForDifficultyLevel(2, 2), 3);
    EXPECT_EQ(data.GetDifficultyAdjustment(AIData::gamePlacementForfeit, 4), -2);
    // Level 4 lies only in the range with odds 100. Level 5 lies in both, and the one with odds 0
    // wins.
    EXPECT_EQ(data.GetDifficultyAdjustment(AIData::gamePlacementForfeit, 5), 0);
    EXPECT_EQ(data.GetDifficultyAdjustment(AIData::gamePlacementFirst, 4), 0);
}

TEST_F(AIConfiguration, ASeatCanBeBuiltFromAnyConfiguration) {
    EXPECT_EQ(data.GetAIRewardSystem(99)->ID(), 7);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No AI modifiers with matching ID: 99")));

    data.AIModifiers["livetest3"].pop_back();
    EXPECT_EQ(data.GetAIRewardSystem(99)->ID(), 7);

    EXPECT_TRUE(AIData().GetAIReasoningSystem(1));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Missing variant livetest3 for AIModifiers")));
}

TEST_F(AIConfiguration, FaultyTablesAreRefused) {
    // Index 14 of the TSV row is the 3 that opens its second group, so that level becomes 0. The
    // change to TableTSV turns level 1 into a second level 2.
    const std::function<void(AIData&)> faults[] = {
        [](AIData& d) { d.DifficultyTable.clear(); },
        [](AIData& d) {
            d.AiDifficultyLevelCount = {{"other", 3}};
        },
        [](AIData& d) {
            d.AiDifficultyLevelCount = {{"default", 4}};
        },
        [](AIData& d) { d.RewardModifiersTSV["default"][0].back() = 'x'; },
        [](AIData& d) { d.RewardModifiersTSV["default"][0][14] = '0'; },
        [](AIData& d) { d.DifficultyTable["default"].TableTSV[0] = '2'; },
    };
    for (const auto& spoil : faults) {
        AIData spoilt = data;
        spoil(spoilt);
        EXPECT_ANY_THROW(spoilt.Initialize(false)) << &spoil - faults;
    }
}

}  // namespace
