/*
 * Plays whole games between computer seats without a screen and examines the reports. Seats are
 * filled by kind names, under which templates with a controller are registered; two extra kinds
 * here misbehave on purpose. A refused move or a game that stops moving must end up as a fault in
 * the report, not as a crash or an endless wait.
 */
#include "game/engine/headless_game.h"

#include "game/engine/auto_hearts_game.h"
#include "game/model/player_controller.h"
#include "support/engine_test.h"
#include "table/game_instance_manager.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// Answers each request with a move that can't be legal: a pass with a card twice and one that
// doesn't exist, and a play with an empty card name.
class Cheat : public PlayerController {
    void SwitchToPass() override { SubmitPass({"2C", "2C", "no card"}); }
    void SwitchToPlay() override { SubmitPlay(""); }
};

// Leaves the request to pass unanswered, so the table can't get beyond the first pass.
class Sleeper : public PlayerController {
    void SwitchToPass() override {}
};

const Template cheat(SeatKindTemplate("cheat"), [](SceneObject& root) { root.Add<Cheat>(); });
const Template sleeper(SeatKindTemplate("sleeper"), [](SceneObject& root) { root.Add<Sleeper>(); });

using HeadlessGame = EngineTest;

TEST_F(HeadlessGame, SeededGamesAreSoundAndComeOutTheSameAgain) {
    std::vector<GameReport> reports;
    std::set<std::array<int, 4>> outcomes;
    for (std::uint64_t seed = 0; seed < 24; ++seed) {
        // The reference holds for this round of the loop; the next emplace_back may move the
        // reports.
        const GameReport& report = reports.emplace_back(PlayHeadlessGame(Running(), {.seed = seed}));
        EXPECT_THAT(report.faults, IsEmpty()) << "seed " << seed;
        EXPECT_GE(std::ranges::max(report.scores), 50);
        outcomes.insert(report.scores);
    }
    // No two seeds gave the same scores, so the seed really matters.
    EXPECT_EQ(outcomes.size(), reports.size());

    Restart();
    // Replayed in another order after a restart, so a result may not depend on the games played
    // before it.
    for (const std::uint64_t seed : {23, 0, 7}) EXPECT_EQ(PlayHeadlessGame(Running(), {.seed = seed}), reports[seed]);
}

TEST_F(HeadlessGame, ARefusedComputerMoveIsAFaultButTheGameGoesOn) {
    const GameReport report = PlayHeadlessGame(Running(), {.kinds = {"random", "cheat", "random", "random"}});
    EXPECT_GE(std::ranges::max(report.scores), 50);
    EXPECT_THAT(report.faults, testing::Contains("round 1: i dont want that pass command, from: 1, to 2"));
    EXPECT_THAT(report.faults, testing::Contains("round 1: i dont want that play command player: 1, card: "));
    // Each fault has one logged error, and nothing else was logged.
    EXPECT_EQ(TakeErrors().size(), report.faults.size());
}

TEST_F(HeadlessGame, AStandstillIsAFault) {
    EXPECT_THAT(PlayHeadlessGame(Running(), {.kinds = {"random", "random", "sleeper", "random"}}).faults,
                testing::ElementsAre(HasSubstr("stands still")));
    EXPECT_THROW(PlayHeadlessGame(Running(), {.kinds = {"nobody"}}), std::invalid_argument);
}

TEST_F(HeadlessGame, LeftAloneTheComputersPlayGameAfterGameAndKeepCount) {
    HeartsDataModel model = GameInstanceManager::HeartsLocalGameData().Model();
    model.gameType = GameType::Auto;
    // So low a limit is reached with the first points, which keeps the games short.
    model.SetGameEndScore(1);
    for (HeartsPlayerDataModel& player : model.players) player = {.controller = SeatKindTemplate("random")};
    const HeadlessTable table(model);
    const auto& results = *AutoHeartsGame::results;
    const auto betweenGames = [] { return !GameInstanceManager::RunningGame(); };

    ASSERT_TRUE(WaitUntil(betweenGames));
    // A copy, because results is a reference that the next game overwrites.
    const std::array first = results.scores;
    // The number of lower scores is the place of seat 0. After a single game that place has all of
    // the percentage.
    EXPECT_EQ(results.totalPlacementsPercentages[std::ranges::count_if(first, [&](int s) { return s < first[0]; })],
              100);

    // No game is running at this moment, so waiting for betweenGames alone would succeed at once,
    // before the second game.
    ASSERT_TRUE(WaitUntil([] { return *AutoHeartsGame::gameCount == 2; }));
    ASSERT_TRUE(WaitUntil(betweenGames));
    for (int seat = 0; seat < 4; ++seat)
        EXPECT_EQ(results.averageScore[seat], static_cast<float>(first[seat] + results.scores[seat]) / 2);
}

}  // namespace
