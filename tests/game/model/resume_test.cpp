/*
 * Cuts a running game off and checks that it goes on from the right place. One run through a whole
 * game gathers each saved text together with the position that a resumed game should show; each
 * pair is then written back, resumed and played to the end of its round. The expected position
 * changes only between tricks and at the end of a round, so a cut within a trick leads back to
 * that trick's start. The other tests resume single games with changed settings or after a replay.
 */
#include <numeric>

#include "engine/ui/canvas.h"
#include "support/game_test.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"

namespace {

using testing::AnyOf;
using testing::ElementsAre;

// What a kill leaves behind, and where the game must then go on.
struct Cut {
    bool operator==(const Cut&) const = default;
    bool IsDealt() const { return !position.hands[0].empty(); }

    std::string stored;
    // These defaults stand for a first round that isn't dealt yet.
    Position position{.roundPoints = {0, 0, 0, 0}, .gamePoints = {0, 0, 0, 0}, .round = 1};
    bool passed = false;
};

int Sum(const std::vector<int>& points) { return std::accumulate(points.begin(), points.end(), 0); }

class ResumedGame : public GameTest {
protected:
    // Looks at every frame of a game that begins with a moon shot. Frames that a kill can't tell apart count once.
    std::vector<Cut> CutsOfAWholeGame() {
        DealTheMoon();
        Start();
        std::vector<Cut> cuts;
        Cut cut;
        // The key goes as soon as cards are dealt, so that it has no say in later deals.
        On(HeartsGameEvents::OnCardsDealt, [](const auto&) { Preferences::DeleteKey("debugAlwaysBestCardsOnHand"); });
        On(HeartsGameEvents::OnCardsPassed, [this](const auto&) { _passed = true; });
        PlayUntil([&] {
            if (gameOver) return true;
            if (IsBetweenTricks()) cut = {.position = WithTheTrickCollected(), .passed = _passed};
            // Comes after the check above because the end of a round outweighs it. The round's
            // points are part of the game's points by now, so all else goes back to its defaults
            // and the round moves on, from 1 to 2 for example.
            if (roundOver) {
                _passed = false;
                cut = {};
                cut.position.gamePoints = Game().GetPlayerGamePoints();
                cut.position.round = Game().CurrentRound() + 1;
            }
            // The text is read in every frame while the position may be an older one, so one
            // position can occur with several texts.
            cut.stored = SaveManager::GetJson();
            if (cuts.empty() || cuts.back() != cut) cuts.push_back(cut);
            return false;
        });
        return cuts;
    }

    void ExpectToGoOn(const Cut& cut) {
        Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, cut.stored);
        Preferences::Flush();
        Resume();
        PlayUntil([&] { return cut.passed ? Game().IsPlayActiveState() : Game().IsPassActiveState(); });

        Position now = Now();
        now.trick = std::min(now.trick, 12);  // a last trick that was played already is stored as such
        // The coming deal can't be foretold, so hands and turn are set to what an undealt cut
        // holds.
        if (!cut.IsDealt()) {
            now.hands = {};
            now.turn = 0;
        }
        ASSERT_EQ(now, cut.position);

        PlayUntil([&] { return roundOver || gameOver; });
        // A round gives out 26 points, or 26 to each of three seats after a moon shot. Points lost
        // or counted twice on resuming would change the difference.
        EXPECT_THAT(Sum(Game().GetPlayerGamePoints()) - Sum(now.gamePoints), AnyOf(26, 3 * 26));
        EXPECT_EQ(Game().CurrentPassDirection(), PassDirection{(now.round - 1) % 4});  // the first had none
        if (now.round == 1 && cut.IsDealt()) {
            EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(0, 26, 26, 26));
            EXPECT_EQ(SaveManager::Current().GetShootTheMoonCount(), 1);
        }
    }

private:
    static bool IsBetweenTricks() {
        return !Game().AreHandsEmpty() && !Game().IsDealActiveState() && !Game().LeadCard(0);
    }

    // Cards in a collect container are counted as won already, as they are after a resume. Before
    // the pass, the turn is taken to be that of the round's starting player.
    Position WithTheTrickCollected() const {
        Position now = Now();
        for (int seat = 0; seat < 4; ++seat)
            for (const std::string& id : Game().Pawn(seat).CollectContainer().CardsId()) now.won[seat].insert(id);
        if (!_passed) now.turn = Game().GetRoundStartPlayerID();
        return now;
    }

    bool _passed = false;
};

TEST_F(ResumedGame, CutOffInAnyFrameItGoesOnFromTheStartOfTheTrick) {
    model.SetGameEndScore(40);
    model.players[1].controller = SeatKindTemplate("competent");
    const std::vector<Cut> cuts = CutsOfAWholeGame();

    // Guards the loop below, which proves little unless the cuts include these moments. The end
    // score of 40 makes sure of a second round, since the moon shot brings nobody above 26.
    const auto some = [&](auto test) { return std::ranges::any_of(cuts, test, &Cut::position); };
    EXPECT_TRUE(some([](const Position& at) { return at.roundPoints[0] == 26 && !at.moonShot; }));
    EXPECT_TRUE(some([](const Position& at) { return at.moonShot; }));
    EXPECT_TRUE(some([](const Position& at) { return at.round == 2 && at.trick == 12; }));
    for (const Cut& cut : cuts) {
        SCOPED_TRACE(cut.stored);
        // A failed ASSERT leaves only the helper it stands in; this wrapper ends the loop as well.
        ASSERT_NO_FATAL_FAILURE(ExpectToGoOn(cut));
    }
}

TEST_F(ResumedGame, PastALoweredEndScoreItEndsWithItsRound) {
    Start();
    PlayUntilTrick(2, 5);
    model.SetGameEndScore(1);
    Resume();
    PlayUntil([&] { return gameOver; });
    // Round 1 has already put somebody at 1 point or more, yet round 2 is played to its end and no
    // third one follows.
    EXPECT_EQ(Game().CurrentRound(), 2);
}

TEST_F(ResumedGame, HasItsStartScoreAndNothingOfTheGameThatWasGivenUpForIt) {
    model.SetGameStartScore(7);
    Start();
    PlayUntilTrick(2, 10);
    // By round 2 the old game has points and won cards, which would show in the new one if they
    // were carried over.
    GameInstanceManager::Instance()->ReplayGame();
    ASSERT_TRUE(WaitUntil([] { return GameInstanceManager::RunningGame(); }));
    PlayUntilTrick(1, 0);
    const Position start = Now();
    EXPECT_THAT(start.gamePoints, ElementsAre(7, 7, 7, 7));

    Resume();
    PlayUntilTrick(1, 0);
    EXPECT_EQ(Now(), start);
}

TEST_F(ResumedGame, IsLaidOutUnseenAndThenShown) {
    Start();
    PlayUntilTrick(1, 2);
    Resume();
    CanvasGroup& layer = Spawn<CanvasGroup>();
    // Must be in place before the pass state is reached, so that both hiding and showing act on
    // this layer.
    GameHeartsManager::Instance()->canvasGroupAll2d = layer;
    PlayUntil([] { return Game().IsPassActiveState(); });
    EXPECT_EQ(layer.alpha, 0);
    Wait(1);
    EXPECT_EQ(layer.alpha, 1);
}

}  // namespace
