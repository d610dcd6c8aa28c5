/*
 * Plays whole games and single rounds with computer players in the seats, and checks that they are
 * sound, stronger than chance and repeatable. Totals sums each seat's points over a run of seeds,
 * while PlayARound clears the players and starts afresh on the fixture's own model. The profile
 * cases pin variables before the round starts, then look at the errors it has left behind.
 */
#include "ai/datadriven/ai_profile_data_container.h"
#include "analytics/variable_manager.h"
#include "game/engine/headless_game.h"
#include "support/game_test.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

class ComputerSeats : public GameTest {
protected:
    // Everybody's points over some games, which must be sound.
    std::array<int, 4> Totals(GameSetup setup, std::uint64_t games) {
        std::array<int, 4> totals{};
        // `games` is the last seed, itself included. The setup is a copy, so the caller's seed
        // stays put and the same setup can be played again.
        for (; setup.seed <= games; ++setup.seed) {
            const GameReport report = PlayHeadlessGame(Running(), setup);
            EXPECT_THAT(report.faults, IsEmpty()) << "seed " << setup.seed;
            for (int seat = 0; seat < 4; ++seat) totals[seat] += report.scores[seat];
        }
        return totals;
    }

    void PlayARound() {
        for (HeartsPlayerDataModel& player : model.players) player = {};
        Start();
        PlayUntilTrick(1, 12);
    }
};

TEST_F(ComputerSeats, BothKindsPlaySoundGamesAndBeatChance) {
    const auto totals = Totals({.difficulty = 12, .kinds = {"random", "competent", "classic", "simple"}}, 16);
    // Points are bad in Hearts, so the better player has fewer. If the random seat took 300, the
    // competent one must stay below 150 and the classic one below 200.
    EXPECT_LT(totals[1], totals[0] / 2);
    EXPECT_LT(totals[2], totals[0] * 2 / 3);
    EXPECT_LT(totals[1], totals[3]);
}

TEST_F(ComputerSeats, TheEasiestLevelIsSoundAndRepeatableToo) {
    const GameSetup setup{.difficulty = 1, .kinds = {"classic", "competent", "classic", "competent"}};
    const auto totals = Totals(setup, 4);
    // Equal totals on both sides of a restart show that the games follow from their setup and not
    // from what earlier ones left behind.
    Restart();
    EXPECT_EQ(Totals(setup, 4), totals);
}

TEST_F(ComputerSeats, AnUnknownProfileGivesWayToTheStandardOne) {
    VariableManager::Pin("useUpdatedAIProfile", std::string("absent"));
    PlayARound();
    const auto errors = TakeErrors();
    EXPECT_THAT(errors, Contains(HasSubstr("AI Profile [absent] not found: setting to default")));
    // No other kind of error may come with it: the round has to go on normally after the fallback.
    EXPECT_THAT(errors, testing::Each(HasSubstr("[absent]")));
}

TEST_F(ComputerSeats, ClassicSeatsNeedNoProfile) {
    VariableManager::Pin("useUpdatedAIProfile", std::string("absent"));
    // With this off, the missing profile must not matter to the round.
    VariableManager::Pin("useUpdatedAI", false);
    PlayARound();
}

TEST_F(ComputerSeats, AProfileThatCannotDecideDoesNotStopTheGame) {
    // This profile is found by its name but holds no events, so the errors must be about passing
    // and playing, not about a missing profile.
    AIProfileDataContainer::AddProfileFromStream(R"({"profileByName": {"empty": {}}})");
    VariableManager::Pin("useUpdatedAIProfile", std::string("empty"));
    PlayARound();
    const auto errors = TakeErrors();
    EXPECT_THAT(errors, Contains(HasSubstr("doesn't have [PassCard] event data")));
    EXPECT_THAT(errors, Contains(HasSubstr("doesn't have [PlayCard] event data")));
    EXPECT_THAT(errors, testing::Each(HasSubstr("event data")));
}

}  // namespace
