/*
 * Checks what speaks to the player outside the rounds: the consent dialog, the question for a
 * review, reminders on the device and the record of usual launch times. The first two run on a
 * full stage and lean on restarts, because an answer has to hold in the next session, and on the
 * popup queue, which must go on after each way of closing a dialog. The other two need just the
 * engine: they turn the state into a line of text and compare that. Their expected times follow
 * from a clock that starts at noon.
 */
#include "engagement/consent_service_manager.h"
#include "engagement/daily_launch_statistics_manager.h"
#include "engagement/local_notification_manager.h"
#include "engagement/review_manager.h"
#include "engagement/window_shapes.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/util/date_utils.h"
#include "services/device_notifications.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "store/free_store_manager.h"
#include "store/purchase_manager.h"
#include "table/game_hearts_manager.h"

using namespace std::chrono_literals;
using namespace DailyLaunchStatistics;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;

namespace {

// Callers write the settings before the step that depends on them: the start of the game, or the
// pause that hands over the reminders.
void UseSettings(std::string_view json) { Files::Write(Files::PathOf(Folder::Persistent, "services.json"), json); }

class ConsentTest : public KeepsItsWindow<Stage> {
protected:
    static constexpr const char* kTitle = "YOUR PRIVACY";

    // The dialog comes up just for a player without consent, so it is withdrawn before each test.
    ConsentTest() { ConsentServiceManager::SetHasGdprConsent(false); }
};

using ConsentRoad = InEveryShape<ConsentTest>;
INSTANTIATE_TEST_SUITE_P(, ConsentRoad, kWindowWidths);

TEST_P(ConsentRoad, ItStopsTheGameUntilItIsAcceptedAndNeverComesAgain) {
    Start();
    ASSERT_TRUE(WaitFor(kTitle));
    // Neither time nor the back key may dismiss the dialog. The time scale of 0 shows that the
    // game is still held.
    Wait(5);
    GoBack();
    Wait(1);
    EXPECT_EQ(Clock::TimeScale(), 0);
    SavePicture("consent");

    // The game is killed with the dialog unanswered, so the next start has to ask again.
    RestartWithoutQuit();
    Start();
    int accepted = 0;
    ConsentServiceManager::GdprConsentGiven->Add(this, [&] { ++accepted; });
    // Asks for a dialog that the start brings up as well; the two requests must end in one dialog
    // and one consent.
    ConsentServiceManager::ShowConsentFlowByPlace("LoginScreen");  // as the login screen does
    ASSERT_TRUE(WaitUntil([&] { return CanTap("ACCEPT"); }));
    // The point is taken before the first tap, so that the second lands there even when the dialog
    // is closing. The count of 1 below shows that it changed nothing.
    const Vec2 accept = *TapPoint("ACCEPT");
    TapAt(accept);
    TapAt(accept);
    ASSERT_TRUE(WaitUntil([] { return Scenes::CurrentName() == Constants::nameGameHeartsScene; }));
    EXPECT_FALSE(Shows(kTitle));
    EXPECT_EQ(accepted, 1);

    // Another kill, now right after the consent: it must have been stored without waiting for an
    // orderly quit.
    RestartWithoutQuit();
    Start();
    EXPECT_FALSE(WaitFor(kTitle, 3));
}

TEST_P(ConsentRoad, ItsLinksOpenAgainAndAgain) {
    // Only the terms get a link. PRIVACY has none and opens a page within the game, which OK
    // closes; so two passes leave two addresses, both for the terms.
    UseSettings(R"({"links": {"terms": "https://example.org/terms"}})");
    std::vector<std::string> opened;
    System::SetUrlOpener([&](const std::string& url) { opened.push_back(url); });
    Start();
    for (int i = 0; i < 2; ++i) {
        Tap("TERMS");
        Tap("PRIVACY");
        Tap("OK");
        Wait(0.3);
        // The second tap on OK falls on the ACCEPT button that lies beneath. It must not count as
        // consent, which the time scale of 0 at the end confirms.
        TapAt(CentreOf(*ObjectWith("ACCEPT")));  // a double tap
    }
    EXPECT_THAT(opened, ElementsAre("https://example.org/terms", "https://example.org/terms"));
    EXPECT_EQ(Clock::TimeScale(), 0);
}

TEST_F(ConsentTest, ItWaitsForTheAdService) {
    // While the service cannot be reached the login goes through without the dialog; it follows
    // within seconds once the service is back.
    LocalNetwork::SetCondition("ads", Condition::Offline);
    StartAs({});
    EXPECT_FALSE(Shows(kTitle));
    LocalNetwork::SetCondition(Condition::Working);
    ASSERT_TRUE(WaitFor(kTitle, 6));
    Tap("ACCEPT");
    EXPECT_EQ(Clock::TimeScale(), 1);
}

TEST_F(ConsentTest, TheTableClosingItsDialogsIsNoConsent) {
    LocalNetwork::SetCondition("ads", Condition::Offline);
    // Without gems the purchase below cannot be paid, and that is one of the two cases in which
    // the table closes its dialogs.
    StartAs({.gems = 0});
    PlayFromLobby();
    LocalNetwork::SetCondition(Condition::Working);
    ASSERT_TRUE(WaitFor(kTitle, 6));

    const Callback roundEnds = [] { GameHeartsManager::Instance()->ClosePopUpsModals(); };
    const Callback gemsAreShort = [] {
        PurchaseManager::PurchaseItemByGems({}, "powerup.Redeal", 1, "", "", {}, nullptr, false);
    };
    // Both ways of closing run against the same open dialog. ACCEPT is tapped afterwards, so the
    // dialog must have survived them and not just left the consent unset.
    for (const Callback& closeAll : {roundEnds, gemsAreShort}) {
        closeAll();
        Wait(1);
        EXPECT_FALSE(ConsentServiceManager::HasGdprConsent());
    }
    Tap("ACCEPT");
    EXPECT_TRUE(WaitUntilGone(kTitle, 1));
    EXPECT_TRUE(ConsentServiceManager::HasGdprConsent());
    EXPECT_EQ(Clock::TimeScale(), 1);
}

class ReviewTest : public KeepsItsWindow<Stage> {
protected:
    static constexpr const char* kQuestion = "HAVING FUN?";

    void Enter(int level) {
        PrepareAccount({.level = level, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
        // An unhappy answer is kept under this key and silences the question for good, so it is
        // cleared before the login.
        StorageManager::ClearLocalValues({"rm:userUnhappy"});
        StartLoggedIn();
    }
    bool IsAskedAtTheNextStart() {
        Restart();
        StartLoggedIn();
        return WaitFor(kQuestion, 2);
    }
    // A dialog that closes without releasing the queue would stay the current popup and block
    // those behind it.
    static bool IsQueueAtRest() { return !PopupManager::Instance()->CurrentPopup(); }
};

using ReviewRoad = InEveryShape<ReviewTest>;
INSTANTIATE_TEST_SUITE_P(, ReviewRoad, kWindowWidths);

// Level 11 is the last one without the question; the other tests enter at 12, the first with it.
TEST_F(ReviewTest, NobodyBelowLevelTwelveIsAsked) {
    Enter(11);
    EXPECT_FALSE(WaitFor(kQuestion, 2));
}

TEST_P(ReviewRoad, ARatingLeadsToThePageThatStandsForTheStore) {
    Enter(12);
    Tap("YES!");
    Tap("SURE");
    ASSERT_TRUE(WaitFor("THANK YOU"));
    Tap("OK");
    EXPECT_TRUE(ReviewManager::hasReviewed());
    EXPECT_TRUE(IsQueueAtRest());
}

TEST_F(ReviewTest, LaterHoldsForTheLevel) {
    Enter(12);
    Tap("YES!");
    Tap("LATER");
    // The restart stays on level 12, so the one refusal has to hold there.
    EXPECT_FALSE(IsAskedAtTheNextStart());
    EXPECT_EQ(ReviewManager::DeclinedCount(), 1);
}

TEST_P(ReviewRoad, AnUnhappyPlayerIsLeftAloneForGood) {
    Enter(12);
    Tap("NOT REALLY");
    Tap("SURE");
    EXPECT_TRUE(WaitFor("WE ARE SORRY"));
    // Reset lets the question come again after other answers, as the tests of the back key show.
    // Here it must not, because the unhappy answer is kept apart from what Reset clears.
    ReviewManager::Reset();
    EXPECT_FALSE(IsAskedAtTheNextStart());
}

TEST_F(ReviewTest, WhoDeclinesTheSurveyIsNotAskedAgainEither) {
    Enter(12);
    Tap("NOT REALLY");
    Tap("NO THANKS");
    // Declining skips the survey and its thanks, but the player still counts as unhappy, and the
    // question stays away even after a Reset.
    EXPECT_FALSE(WaitFor("WE ARE SORRY", 1));
    EXPECT_TRUE(IsQueueAtRest());
    ReviewManager::Reset();
    EXPECT_FALSE(IsAskedAtTheNextStart());
}

TEST_F(ReviewTest, TheBackKeyLetsTheQueueGoOnAndTheSecondSuccessAsksAgain) {
    // A chance of 1 takes the luck out of the second question.
    SetVariable("reviewMeShowNextChance", 1.0);
    Enter(12);
    ASSERT_TRUE(WaitUntil([&] { return CanTap("YES!"); }));
    GoBack();
    Frames(2);
    EXPECT_TRUE(IsQueueAtRest());

    ReviewManager::Reset();
    // The first success after the reset is let pass; the question comes with the second.
    NotificationManager::PostNotification("LeagueAddedMedal");
    EXPECT_FALSE(WaitFor(kQuestion, 1));
    NotificationManager::PostNotification("LeagueAddedMedal");
    EXPECT_TRUE(WaitFor(kQuestion, 1));
}

TEST_F(ReviewTest, AQuestionThatCameUpAtTheTableDoesNotOpenBesideTheLobbysOwnPopups) {
    Enter(12);
    ASSERT_TRUE(WaitUntil([&] { return CanTap("YES!"); }));
    GoBack();
    PlayFromLobby();
    ReviewManager::Reset();
    // Makes the free store due again, so the lobby has a popup of its own to show on arrival.
    FreeStoreManager::SetLastSessionDisplayed(0);
    // Queues the question at the table. Back in the lobby it has to wait behind the free store,
    // and it appears once that is closed.
    PopupManager::Instance()->ShowPopup(SceneObject::Find<ReviewManager>());
    Wait(1);
    GameHeartsManager::Instance()->HardGoLobby();
    ASSERT_TRUE(WaitFor("Earn 3 Gems!"));
    EXPECT_FALSE(WaitFor(kQuestion, 2));
    GoBack();
    EXPECT_TRUE(WaitFor(kQuestion));
}

// The fields stay open to change after the reminder has been added: the manager holds the object
// and asks it for its time when the game goes away.
struct Reminder : LocalPushNotification::ILocalPushNotifierObject {
    Reminder(std::string id, std::string title, Duration in) : id(id), title(title), time(Clock::LocalNow() + in) {}
    std::string Title() const override { return title; }
    std::string Message() const override { return "message"; }
    std::string Ticker() const override { return "ticker"; }
    LocalTime ScheduledDate() const override { return time; }
    std::string NotificationID() const override { return id; }

    std::string id, title;
    LocalTime time;
};

class ReminderTest : public EngineTest {
protected:
    static std::shared_ptr<Reminder> Add(std::string id, std::string title, Duration in) {
        const auto reminder = std::make_shared<Reminder>(id, title, in);
        LocalNotificationManager::AddNotificationObject(reminder);
        return reminder;
    }
    // Gives one line in the order of the device's list, which need not be that of the times.
    static std::string OnDevice() {
        std::vector<std::string> lines;
        for (const auto& entry : services::DeviceNotifications::Scheduled())
            lines.push_back(entry.title + FormatDate(entry.fireTime, " HH:mm"));
        return Join(lines, ", ");
    }
};

TEST_F(ReminderTest, TheDeviceHasThemOnlyWhileTheGameIsAway) {
    // Noon UTC becomes 14:00 local. "new" is due three hours later, at 17:00, and "soon" after two
    // hours and the added 30 minutes, at 16:30.
    Clock::SetZone(2h);
    LocalNotificationManager::CreateSingleton();
    Add("a", "old", 1h);
    const auto changed = Add("b", "soon", 2h);
    // The same id replaces the earlier reminder, so "old" never reaches the device.
    Add("a", "new", 3h);
    Add("c", "withdrawn by its time", 1h);
    // Replaces "c" by a time that has passed, which withdraws it altogether.
    Add("c", "past", -1min);
    LocalNotificationManager::RemoveNotificationObject(*Add("d", "removed", 1h));
    // Falls due during the two seconds of play below, so it must not be handed over later.
    Add("e", "due in play", 1s);
    changed->time += 30min;
    Wait(2);
    EXPECT_EQ(OnDevice(), "");

    Running().SetPaused(true);
    EXPECT_EQ(OnDevice(), "new 17:00, soon 16:30");
    Running().SetPaused(false);
    EXPECT_EQ(OnDevice(), "");
    // A quit hands the reminders over as a pause does; creating the manager at the next start
    // takes them back.
    Restart();
    EXPECT_EQ(OnDevice(), "new 17:00, soon 16:30");
    LocalNotificationManager::CreateSingleton();
    EXPECT_EQ(OnDevice(), "");
}

TEST_F(ReminderTest, AnOldDeviceGetsNoEmojis) {
    // Level 22 is the last that loses the 🎉, while é and ♥ stay; from 23 on the title is left
    // whole.
    for (const auto& [level, expected] : {std::pair{22, "é♥! 13:00"}, {23, "é🎉♥🎉! 13:00"}}) {
        Restart();
        // Format reads doubled braces as single ones, so level 22 gives {"device": {"apiLevel":
        // 22}}.
        UseSettings(Format(R"({{"device": {{"apiLevel": {0}}}}})", level));
        Add("a", "é🎉♥🎉!", 1h);
        Running().SetPaused(true);
        EXPECT_EQ(OnDevice(), expected);
    }
}

class LaunchTimesTest : public EngineTest {
protected:
    using Manager = DailyLaunchStatisticsManager;

    // The start itself counts at noon.
    std::string LaunchWith(std::string stored) {
        Restart();
        // The text has to be stored before the manager is created, because that is when it is read
        // and the present start is added.
        Preferences::SetString(Manager::SAVE_NAME, std::move(stored));
        Manager::CreateSingleton();
        return Preferences::GetString(Manager::SAVE_NAME);
    }
    static UtcTime At(int day, Duration time) { return std::chrono::sys_days(2025y / 2 / day) + time; }
    static std::string Text(const Times& times) {
        std::vector<std::string> texts;
        for (const UtcTime time : times) texts.push_back(FormatDate(time, "d HH:mm"));
        return Join(texts, ", ");
    }
};

TEST_F(LaunchTimesTest, AStartIsCountedInItsHalfHour) {
    EXPECT_EQ(LaunchWith(""), "1:12:0");
    // An entry is count, hour and minute. The start at noon raises 2:12:0 to 3:12:0; the list is
    // then sorted by falling count and, among equals, by time.
    EXPECT_EQ(LaunchWith("1:21:30|3:7:30|2:12:0"), "3:7:30|3:12:0|1:21:30");
    // One unreadable entry discards the whole record, even the valid 5:7:0, and counting begins
    // anew.
    EXPECT_EQ(LaunchWith("5:7:0|x"), "1:12:0");
    // Times are rounded down to the half hour: 23:59 counts as 23:30, and 7:29 as 7:00.
    for (const Duration time : {Duration(24h - 1min), Duration(0h), Duration(7h + 29min)})
        Manager::AddLaunchStatistics(At(1, time));
    Clock::SetZone(150min);
    EXPECT_EQ(Manager::StatisticsDescription(), "2:0 = 1\n9:0 = 1\n14:0 = 1\n25:30 = 1");
}

TEST_F(LaunchTimesTest, TheUsualTimesAreLaidIntoAWindow) {
    // With the start at noon the record holds 15 launches: 5:30 twice, 8:00 five times, 12:00
    // once, 20:30 five times and 23:00 twice.
    LaunchWith("5:8:0|5:20:30|2:23:0|2:5:30");
    const UtcTime from = At(1, 0h), to = At(2, 24h - 1min);
    // With false the most frequent times are sought among those that fall into the window, and the
    // result goes by time of day. With true they are those of the whole record, and the result
    // goes by date.
    EXPECT_EQ(Text(Manager::ModeChunksBetween(from, to, false)), "1 08:00, 2 08:00, 1 20:30, 2 20:30");
    EXPECT_EQ(Text(Manager::ModeChunksBetween(from, to, true)), "1 08:00, 1 20:30, 2 08:00, 2 20:30");
    EXPECT_EQ(Text(Manager::ModeChunksBetween(At(1, 22h), At(2, 6h), false)), "2 05:30, 1 23:00");
    EXPECT_EQ(Text(Manager::ModeChunksBetween(At(1, 10h), At(1, 18h), false)), "1 12:00");
    // The record's peaks, 8:00 and 20:30, both lie outside 10:00 to 18:00, so nothing is left;
    // with false the single launch at 12:00 was the window's own peak.
    EXPECT_EQ(Text(Manager::ModeChunksBetween(At(1, 10h), At(1, 18h), true)), "");
    // The eighth of 15 launches, in order of time, is the one at 12:00. It appears on both days,
    // since both ends of the window belong to it.
    EXPECT_EQ(Text(Manager::MedianChunksBetween(At(1, 12h), At(2, 12h))), "1 12:00, 2 12:00");
    // A share of 1 is the latest time in the record; anything above 1 is an error.
    EXPECT_EQ(Manager::PercentileChunk(from, 1), At(1, 23h));
    EXPECT_THROW(Manager::PercentileChunk(from, 1.1f), std::logic_error);
    Manager::CleanStatistics();
    EXPECT_EQ(Text(Manager::MedianChunksBetween(from, to)), "");
}

}  // namespace
