#include "stage/table_stage.h"

namespace {

using GameSceneTest = TableStage;

TEST_F(GameSceneTest, DealsAndWaitsForThePass) {
    SitDown({.endScore = 25});
    Await("the pass", [] { return Game().IsPassActiveState(); });
    Wait(3);
    EXPECT_TRUE(Root().isPassActiveState());
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(HandOf(seat).size(), 13u);
    EXPECT_EQ(Game().Model().GameEndScore(), 25);
}

TEST_F(GameSceneTest, GoesOnWithASavedRound) {
    SitDown({.hands = {"2C 5H", "3C 6H", "4C 7H", "5C 8H"}, .leader = 3, .gameScores = {1, 2, 3, 4}, .round = 2});
    Await("my turn", IsTimeToPlay);
    EXPECT_EQ(LegalCards(), std::vector<std::string>{"2C"});
    EXPECT_EQ(Game().GetPlayerGamePoints(), (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(Game().CurrentRound(), 2);
}

}  // namespace
