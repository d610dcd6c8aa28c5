/*
 * Blocks saving from a second database connection and checks that the player is told once and that
 * the waiting value is saved after all.
 */
#include "engine/system/database.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "stage/stage.h"

namespace {

using SaveFailureNoticeTest = Stage;

TEST_F(SaveFailureNoticeTest, IsShownOnceAndWhatWaitedIsSavedLater) {
    StartAtTable();
    const char* const notice = "Your game can’t be saved. Is the disk full, or write-protected? We’ll keep trying.";
    Database otherProgram(Files::PathOf(Folder::Persistent, "preferences.db"));
    // This takes the write lock and holds it until COMMIT, so every save in between fails.
    otherProgram.Run("BEGIN IMMEDIATE");
    Preferences::SetInt("waiting", 1);
    Wait(3);
    EXPECT_FALSE(Shows(notice));
    ASSERT_TRUE(WaitFor(notice, 5));
    Tap("OK");
    ASSERT_TRUE(WaitUntilGone(notice));
    EXPECT_FALSE(WaitFor(notice, 10));
    EXPECT_EQ(TakeErrors().size(), 1u);

    otherProgram.Run("COMMIT");
    Wait(3);
    // Skipping the quit rules out a final save there, so the retry must have stored the value.
    RestartWithoutQuit();
    EXPECT_EQ(Preferences::GetInt("waiting"), 1);
}

}  // namespace
