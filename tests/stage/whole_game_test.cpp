/*
 * Plays a whole game of hearts through the interface at three window shapes, with a picture of
 * every screen on first sight. Each round goes from the deal, through a pass if there is one, over
 * thirteen tricks to the scores, until the game is over. Then come the podium and a second game,
 * which has to start from nothing.
 */
#include "stage/table_stage.h"
#include "table/game_instance_manager.h"

namespace {

struct Evening {
    std::string name;
    Vec2 window;
    unsigned seed;
};

void PrintTo(const Evening& evening, std::ostream* out) { *out << evening.name; }

class WholeGame : public TableStage, public testing::WithParamInterface<Evening> {
protected:
    // Of each screen, the first time that it is seen.
    void Picture(const std::string& screen, double afterSeconds = 0) {
        // Marked before the wait, so later rounds lose no time here.
        if (!_pictured.insert(screen).second) return;
        Wait(afterSeconds);
        // The set's size after the insertion is the number: the first picture of "4x3" is
        // game_4x3_01_deal.
        SavePicture(Format("game_{0}_{1:D2}_{2}", GetParam().name, _pictured.size(), screen));
    }

    void PlayTricks() {
        for (int trick = 0; trick < 13; ++trick) {
            Await("my turn", IsTimeToPlay);
            if (trick == 6) {
                Picture("turn", 0.5);
                VisitTheMenu();
            }
            // Seven cards are tapped and six dragged, so both ways are used in every round.
            PlayCard({}, trick % 2 ? By::Drag : By::Tap);
        }
        // After the last round the game may be over without a CONTINUE to wait for.
        Await("the round's end", [this] { return Game().IsGameOver() || CanTap("CONTINUE"); });
    }

    void VisitTheMenu() {
        Tap(Root().menuBtn);
        Picture("menu", 0.6);
        Tap("FORFEIT");
        Picture("forfeit", 0.6);
        Tap("CANCEL");
        // The dialog has to be gone before the next card is played.
        ASSERT_TRUE(WaitUntilGone("CANCEL"));
    }

private:
    std::set<std::string> _pictured;
};

TEST_P(WholeGame, IsPlayedToItsEndAndAnotherBegins) {
    SetWindow(GetParam().window);
    SitDown({.seed = GetParam().seed, .endScore = 27});
    Picture("deal", 0.5);
    while (true) {
        Await("the round", [this] { return IsTimeToPass() || IsTimeToPlay(); });
        Picture("pass", 0.6);
        if (IsTimeToPass()) PassThreeCards();
        PlayTricks();
        if (Game().IsGameOver()) break;
        Picture("scores", 3);
        ContinueToNextRound();
    }
    Picture("place", 1.5);
    ASSERT_TRUE(WaitFor("EXPERIENCE"));
    Picture("experience", 0.8);
    GoOnToPodium();
    Picture("podium", 3);
    EXPECT_GE(std::ranges::max(Game().GetPlayerGamePoints()), 27);
    for (const int score : Game().GetPlayerGamePoints()) EXPECT_TRUE(Shows(std::to_string(score)));

    // The reference turns false once the old table is destroyed; without that wait, Root() and
    // Game() could still mean the finished game.
    const Ref<GameHeartsManager> oldTable = Root();
    Tap("PLAY AGAIN");
    Await("another table", [&] { return !oldTable && GameInstanceManager::RunningGame(); });
    PassThreeCards();
    PlayCard();
    EXPECT_EQ(Game().CurrentRound(), 1);
    EXPECT_EQ(Game().GetPlayerGamePoints(), std::vector(4, 0));
}

INSTANTIATE_TEST_SUITE_P(, WholeGame,
                         testing::Values(Evening{"4x3", {1440, 1080}, 11}, Evening{"16x9", {1920, 1080}, 12},
                                         Evening{"20x9", {2400, 1080}, 13}),
                         testing::PrintToStringParamName());

}  // namespace
