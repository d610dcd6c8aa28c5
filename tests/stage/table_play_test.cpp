#include <numeric>

#include "engine/draw/renderer.h"
#include "engine/system/preferences.h"
#include "stage/table_stage.h"
#include "table/cards/level_info.h"

namespace {

using Hands = std::array<std::set<std::string>, 4>;

// The last two tricks of round 2, with two hearts in them.
const TableSetup kEndOfARound{.hands = {"2C 5H", "3C 6H", "4C 7D", "5C 8D"}, .gameScores = {9, 8, 7, 2}, .round = 2};

class TablePlayTest : public TableStage {
protected:
    static Hands AllHands() {
        Hands hands;
        for (int seat = 0; seat < 4; ++seat)
            for (const std::string& id : HandOf(seat)) hands[seat].insert(id);
        return hands;
    }
    static int CardsOnTheTable() {
        return static_cast<int>(std::ranges::count_if(
            Game().LevelInfo().Players(), [](const auto& pawn) { return !pawn->PlayContainer().Cards().empty(); }));
    }
    static int AllPoints() {
        const std::vector<int> points = Game().GetPlayerGamePoints();
        return std::reduce(points.begin(), points.end());
    }
    void AwaitTrick() {
        Await("a trick", [] { return Game().IsPlayActiveState(); });
    }

    // Opens the menu with the back key, sees that the game stands, and closes it the same way.
    void VisitTheMenu(const char* phase) {
        SCOPED_TRACE(phase);
        GoBack();
        Wait(0.6);
        ASSERT_TRUE(CanTap("RESUME")) << Shows("RESUME").message();
        const Hands before = AllHands();
        Wait(3);
        EXPECT_EQ(AllHands(), before);
        GoBack();
        ASSERT_FALSE(Shows("RESUME"));
        Wait(0.55);
    }
};

TEST_F(TablePlayTest, FourRoundsPassEachWayAndNotAtAll) {
    SitDown({.seed = 3, .endScore = 500});
    for (const int receiver : {1, 3, 2, -1}) {
        Await("the round", [this] { return IsTimeToPass() || IsTimeToPlay(); });
        ASSERT_EQ(IsTimeToPass(), receiver >= 0);
        if (receiver >= 0) {
            const std::string first = HandOf(0).front();
            PassThreeCards();
            AwaitTrick();
            EXPECT_TRUE(AllHands()[receiver].contains(first));
        }
        PlayRound();
        ContinueToNextRound();
    }
    EXPECT_GE(AllPoints(), 4 * 26);
    EXPECT_EQ(AllPoints() % 26, 0);
}

TEST_F(TablePlayTest, AGameGoesOnThroughItsRoundsUntilSomebodyReachesTheLimit) {
    SitDown({.seed = 4, .endScore = 40});
    PlayToGameEnd();
    EXPECT_GE(Game().CurrentRound(), 2);
    EXPECT_GE(std::ranges::max(Game().GetPlayerGamePoints()), 40);
}

TEST_F(TablePlayTest, NothingIsDrawnWhileThePlayerThinksOrHasLeftAWonGame) {
    const auto comesToRest = [this] {
        for (int step = 0; step < 50; ++step) Running().Step(0.4);
        Renderer& renderer = Renderer::OpenOffscreen();
        // Sharper pictures may still be on their way.
        int quiet = 0;
        for (int frame = 0; frame < 200 && quiet < 40; ++frame) {
            Running().Step(0.1);
            quiet = renderer.Present() ? 0 : quiet + 1;
        }
        return quiet == 40;
    };
    SitDown({.hands = {"2C", "3H", "4C", "5C"}, .gameScores = {0, 8, 7, 49}, .round = 2});
    SetWindow({320, 180});
    Await("my turn", IsTimeToPlay);
    EXPECT_TRUE(comesToRest());
    PlayToGameEnd();
    EXPECT_TRUE(comesToRest());
    GoOnToPodium();
    EXPECT_TRUE(comesToRest());
}

TEST_F(TablePlayTest, TheBackKeyOpensAndClosesTheMenuInEveryPhase) {
    SitDown(kEndOfARound);
    Await("my turn", IsTimeToPlay);
    Wait(1.5);
    VisitTheMenu("my turn");
    PlayCard();
    VisitTheMenu("the others' turn");
    PlayRound();
    Await("the score board", [this] { return CanTap("CONTINUE"); });
    VisitTheMenu("the score board");
    Tap("CONTINUE");
    ASSERT_TRUE(WaitFor("Round 3"));
    VisitTheMenu("the round's banner");
    Await("the deal", [] { return !HandOf(0).empty(); });
    VisitTheMenu("the deal");
    Await("the pass", [this] { return IsTimeToPass(); });
    VisitTheMenu("the pass");
    PassThreeCards();
    VisitTheMenu("the passed cards");
    PlayCard();
    Tap(Root().menuBtn);
    EXPECT_TRUE(WaitFor("RESUME", 1));
}

TEST_F(TablePlayTest, CutOffInAnyTrickItGoesOnFromThatTricksStart) {
    SitDown({.seed = 5, .endScore = 500});
    Await("the pass", [this] { return IsTimeToPass(); });
    const Hands dealt = AllHands();
    Tap(CardOnScreen(HandOf(0).front()));
    ComeBack();
    Await("the pass", [this] { return IsTimeToPass(); });
    ASSERT_EQ(AllHands(), dealt);
    PassThreeCards();

    for (int trick = 0; trick < 13; ++trick) {
        SCOPED_TRACE(trick);
        Await("the trick", [&] { return Game().CurrentTrick() == trick && Game().IsPlayActiveState(); });
        const Hands hands = AllHands();
        const std::vector<int> points = Game().GetPlayerRoundPoints();
        const int leader = Game().CurrentPlayerIndex(), cutAfter = trick % 5;
        const auto isCut = [&] { return CardsOnTheTable() >= cutAfter; };
        Await("the cut", [&] { return isCut() || IsTimeToPlay(); });
        if (!isCut()) PlayCard();
        Await("the cut", isCut);

        ComeBack(trick % 2 == 0);
        AwaitTrick();
        ASSERT_EQ(AllHands(), hands);
        ASSERT_EQ(Game().GetPlayerRoundPoints(), points);
        ASSERT_EQ(Game().CurrentPlayerIndex(), leader);
        PlayCard({}, trick % 2 ? By::Drag : By::Tap);
    }
    ContinueToNextRound();
    EXPECT_THAT(AllPoints(), testing::AnyOf(26, 78));
}

// The last trick is played again, or has counted once; then comes the next round, with its own direction.
TEST_F(TablePlayTest, CutOffBetweenRoundsNoPointIsLostOrDoubled) {
    for (const double seconds : {1.5, 2.5, 3.5, 4.5, 6.0, 9.0, 10.0, 11.0, 13.0}) {
        SCOPED_TRACE(seconds);
        Restart();
        SitDown({.hands = {"5H", "6H", "7D", "8D"}, .gameScores = {9, 8, 7, 2}, .round = 2});
        PlayCard();
        for (double waited = 0; waited < seconds; waited += 0.5) {
            if (waited > 8 && CanTap("CONTINUE")) Tap("CONTINUE");
            Wait(0.5);
        }
        ComeBack(false);
        Await("something to do", [this] { return IsTimeToPlay() || IsTimeToPass() || CanTap("CONTINUE"); });
        if (IsTimeToPlay()) PlayCard();
        if (!IsTimeToPass()) ContinueToNextRound();
        Await("the pass", [this] { return IsTimeToPass(); });
        EXPECT_EQ(Game().GetPlayerGamePoints(), (std::vector{9, 10, 7, 2}));
        EXPECT_EQ(Game().CurrentRound(), 3);
        EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Across);
    }
}

// As it lies on players' disks, with each enum as a number.
TEST_F(TablePlayTest, AGameThatTodaysVersionSavedGoesOnInItsTenthTrick) {
    Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, R"({"saveData":{
        "leagueId":"difficultyLevel01","gameModeName":"PLAY HEARTS","gameModeCount":"full_hearts_only","round":2,
        "trick":9,"isHeartsBroken":true,"shotTheMoon":false,"shotTheMoonCount":0,"currentPlayerIndex":2,
        "saveStateGame":2,"passDirection":1,"listPlayerContainers":[
        {"placePlayerOnTable":0,"handContainer":["3H","JD","9D","7C"],"scoreOnRound":14,"scoreOnGame":3,
         "takedQueenSpades":true,"tricksContainer":["AC","2C","KC","3C","QS","10S","9S","2S","QD","5D","3D","4D",
         "JC","5C","9C","QH"]},
        {"placePlayerOnTable":1,"handContainer":["JS","4S","KS","10C"],"scoreOnRound":5,"scoreOnGame":9,
         "takedQueenSpades":false,"tricksContainer":["7S","6S","2H","5S","JH","5H","4H","10H"]},
        {"placePlayerOnTable":2,"handContainer":["8C","AH","4C","QC"],"scoreOnRound":4,"scoreOnGame":14,
         "takedQueenSpades":false,"tricksContainer":["AD","8D","KD","7D","AS","6H","3S","8S","KH","7H","8H","6C"]},
        {"placePlayerOnTable":3,"handContainer":["2D","6D","10D","9H"],"scoreOnRound":0,"scoreOnGame":0,
         "takedQueenSpades":false,"tricksContainer":[]}],"gameTime":29,"roundTime":29}})");
    SitDown();
    AwaitTrick();
    EXPECT_EQ(Game().CurrentTrick(), 9);
    EXPECT_EQ(AllHands()[0], (std::set<std::string>{"3H", "JD", "9D", "7C"}));
    PlayRound();
    ContinueToNextRound();
    EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Across);
}

}  // namespace
