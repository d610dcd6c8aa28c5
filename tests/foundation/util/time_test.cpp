/*
 * Checks the helpers that deal with time: dates in local and UTC time, rounding, the tick timer
 * and the events logged with parameters. The expected dates rest on a test clock that stands at
 * noon UTC on Wednesday 15 January 2025. The timer tests write a letter per call and a dot per
 * tick into one string, so order and timing are compared together.
 */
#include "backend/play_fab_manager.h"
#include "foundation/dormant/round_calculation.h"
#include "foundation/util/date_utils.h"
#include "foundation/util/game_play_tick_timer.h"
#include "foundation/util/play_fab_event_log.h"
#include "support/engine_test.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

using DateUtilsTest = EngineTest;

TEST_F(DateUtilsTest, SecondsToADateAreRoundedUp) {
    Clock::SetZone(2h);
    const LocalTime now = Clock::LocalNow();
    // A fifth of a second still counts as 1, while dates gone by give 0. A hundred years, about
    // 3.2 billion seconds, are capped at the largest int instead of overflowing.
    EXPECT_EQ(DateUtils::SecondsToDate(now + 200ms), 1);
    EXPECT_EQ(DateUtils::SecondsToDate(now - 5s), 0);
    EXPECT_EQ(DateUtils::SecondsToDate(now + std::chrono::years(100)), std::numeric_limits<int>::max());
    EXPECT_TRUE(DateUtils::IsDateInPast(now));
}

TEST_F(DateUtilsTest, DaysAreLocalButWeekdaysCountFromUtc) {
    Clock::SetZone(13h);  // there it is Thursday already
    EXPECT_EQ(FormatDate(DateUtils::TodayAtTime("0:05:00")), "1/16/2025 12:05:00 AM");
    // Blanks, a plus sign and a surplus fourth part are tolerated.
    EXPECT_EQ(FormatDate(DateUtils::TomorrowAtTime(" 12 :+5:9:99")), "1/17/2025 12:05:09 PM");
    // Weekday 3 is Wednesday, which is still today by UTC, so the answer is the 15th although the
    // local date is the 16th. Tuesday has passed and lands on the 21st.
    EXPECT_EQ(FormatDate(DateUtils::NextWeekDayAtTime("10:00:00", 3), "MMM dd HH"), "Jan 15 10");
    EXPECT_EQ(FormatDate(DateUtils::NextWeekDayAtTime("22:00:00", 2), "MMM dd HH"), "Jan 21 22");
    for (const char* text : {"10:00", "a:0:0", "24:00:00", "1:-1:0"})
        EXPECT_THROW(DateUtils::TodayAtTime(text), std::invalid_argument) << text;
}

TEST_F(DateUtilsTest, IntervalsAndUnixSeconds) {
    EXPECT_EQ(DateUtils::TimeIntervalFromString("1:02:05"), 3725);
    EXPECT_EQ(DateUtils::TimeIntervalToHourString(3725.9f), "01:02:05");
    // Hours wrap: 61 of them are shown as 01, so a long interval can't be read back from this
    // text.
    EXPECT_EQ(DateUtils::TimeIntervalToHourString(61 * 3600), "01:00:00");

    Clock::SetZone(-5h);
    EXPECT_EQ(FormatDate(DateTimeHelper::ParseUnixTimestamp(60)), "12/31/1969 7:01:00 PM");
    EXPECT_EQ(FormatDate(UtcTime(Duration(61'007)), "yyyy'-'MM'-'dd'T'HH':'mm':'ss'.'fff'Z days'"),
              "1970-01-01T00:01:01.007Z days");
    EXPECT_EQ(DateTimeHelper::ToUnixTimestamp(Clock::LocalNow()), 1736942400);
    // Before 1970 the two conversions differ: -1.5 seconds is cut towards zero here, but rounded
    // down in the next line.
    EXPECT_EQ(DateTimeHelper::ToUnixTimestamp(UtcTime(-1500ms)), -1);
    EXPECT_EQ(DateUtils::ConvertDateTimeToUnixTimeStamp(UtcTime(-1500ms)), -2);
    EXPECT_THROW(DateUtils::ConvertUnixTimeStampToDateTime(253402300800), std::out_of_range);
}

TEST(RoundCalculationTest, RoundsToStepsBoundsAndBuckets) {
    using namespace RoundCalculation;
    const int buckets[] = {10, 20, 50};
    // Halves go to the even step: 2.5 steps of 10 give 20, 3.5 give 40. For 7 in steps of 2.5 the
    // nearest is 7.5, cut to 7. Midway between two bounds the lower wins, and 25, outside 10 to
    // 20, gives the first bound.
    const std::pair<int, int> cases[] = {
        {RoundedCalculation(25, 10), 20},
        {RoundedCalculation(35, 10), 40},
        {RoundedCalculation(7, 2.5f), 7},
        {RoundedByDiapazone(10, 20, 15), 10},
        {RoundedByDiapazone(10, 20, 16), 20},
        {RoundedByDiapazone(10, 20, 25), 10},
        {RoundedByDiapazone(4, 4, 9), 4},
        {RoundedByArrayElements(buckets, 20, 0), 20},
        {RoundedByArrayElements(buckets, 25, 0), 50},
        {RoundedByArrayElements(buckets, 60, -1), -1},
        {RoundWithStep(25, 5, 2), 20},
        {RoundWithStep(26, 5, 2), 30},
        {RoundWithStep(100, 10, 1), 90},
        {RoundWithStep(0, 5, 2), 0},
        {RoundWithStep(7, 0, 2), 7},
    };
    for (const auto& each : cases) EXPECT_EQ(each.first, each.second) << "case " << &each - cases;
}

class TickTimerTest : public EngineTest {
protected:
    void Listen(
        char name, int ticks, bool repeat, Trackable* owner, Callback then = [] {}) {
        // Captures copies, since it runs after Listen has returned. The letter is written before
        // then(), so a callback that throws is still recorded.
        const Callback listener = [=, this] {
            calls += name;
            then();
        };
        GamePlayTickTimer::Instance().AddTickListener({owner, listener}, ticks, repeat);
    }

    void Ticks(int count) {
        for (; count > 0; --count, calls += '.') Running().Step(1.5);
    }

    std::string calls;
};

TEST_F(TickTimerTest, CallsEveryNthTickOfGameTime) {
    Listen('a', 2, true, this);
    Listen('b', 4, false, this);
    Ticks(8);
    // On tick 4 both are due, and b runs first although it was added later.
    EXPECT_EQ(std::exchange(calls, ""), ".a..ba..a..a.");
    Clock::SetTimeScale(0);
    Ticks(3);
    EXPECT_EQ(calls, "...");
}

TEST_F(TickTimerTest, ListenersMayThrowRemoveAndAdd) {
    Component &removed = Spawn<Component>(), &ended = Spawn<Component>();
    Listen('a', 1, true, this);
    Listen('r', 1, true, &removed);
    Listen('e', 1, true, &ended);
    // As the newest listener this runs first: r is gone before its turn, and n waits for the next
    // tick. Despite the throw, a still runs and t isn't repeated.
    Listen('t', 1, false, this, [&] {
        GamePlayTickTimer::Instance().RemoveTcikListener(&removed);
        Listen('n', 1, true, this);
        throw std::runtime_error("careless");
    });
    ended.Object().Destroy();
    Ticks(2);
    // Removes one listener of this owner, the older a; n is still heard on the last tick.
    GamePlayTickTimer::Instance().RemoveTcikListener(this);
    Ticks(1);
    EXPECT_EQ(calls, "ta.na.n.");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

using PlayFabEventLogTest = EngineTest;

TEST_F(PlayFabEventLogTest, EventsCarryTheirParametersInOrder) {
    PlayFabEventLog::AddTournamentRequestErrorLog("late", {"score", 5});
    // A name without a value costs the event its parameters, but it is still sent with its Error.
    PlayFabEventLog::AddTournamentRequestErrorLog("odd", {"score", 5, "place"});
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_THROW(PlayFabEventLog::AddTournamentRequestErrorLog("twice", {"Error", 1}), std::invalid_argument);
    // The time of coming online is passed first, the time of going offline second.
    PlayFabEventLog::AddOfflineLog(Clock::UtcNow(), Clock::UtcNow() - 1h);

    std::vector<std::string> events;
    for (const auto& [name, args] : PlayFabManager::PendingEvents()) events.push_back(name + Json(args).Dump());
    EXPECT_THAT(
        events,
        ElementsAre(R"(client_tournament_error{"score":5,"Error":"late"})", R"(client_tournament_error{"Error":"odd"})",
                    R"(client_was_offline{"Offline":"1/15/2025 11:00:00 AM","Online":"1/15/2025 12:00:00 PM"})"));
}

}  // namespace
