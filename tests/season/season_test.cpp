/*
 * Runs short seasons, each in a temporary folder of its own, and checks that they pass without
 * faults and repeat exactly.
 */
#include "season/season.h"

#include <gmock/gmock.h>

#include <cstdlib>

#include "foundation/core/hearts_program.h"

namespace {

season::Outcome LiveFromNothing(unsigned seed, int days) {
    // mkdtemp writes the folder's real name over the six X, so it needs a string it may change.
    std::string home = std::filesystem::temp_directory_path() / "hearts-test-XXXXXX";
    if (!mkdtemp(home.data())) throw std::runtime_error("can't make a temporary folder");
    season::Plan plan{HeartsOptions(), seed, days, std::getenv("HEARTS_TEST_LOG") != nullptr};
    plan.options.persistentFolder = home + "/data";
    plan.options.cacheFolder = home + "/cache";
    const season::Outcome outcome = season::Live(plan);
    std::filesystem::remove_all(home);
    return outcome;
}

TEST(Season, TheFirstDaysPassWithoutAFault) { EXPECT_THAT(LiveFromNothing(1, 3).faults, testing::IsEmpty()); }

TEST(Season, TheSameSeedGivesTheSameRun) {
    // Both runs start from empty folders and share only the seed.
    EXPECT_EQ(LiveFromNothing(2, 1).fingerprint, LiveFromNothing(2, 1).fingerprint);
}

}  // namespace
