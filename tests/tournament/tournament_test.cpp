#include "analytics/variable_manager.h"
#include "backend/back_end_stage.h"
#include "backend/title_data.h"
#include "challenges/statistics/statistics_manager.h"
#include "engagement/daily_launch_statistics_manager.h"
#include "engine/system/assets.h"
#include "engine/system/preferences.h"
#include "engine/ui/label.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "profile/player_profile_manager.h"
#include "services/cloud/tournament_calendar.h"
#include "services/device_notifications.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/logged_events.h"
#include "tournament/dormant/leaderboard_game_over_animation_panel.h"
#include "tournament/tournament_analytics.h"
#include "tournament/tournament_push_notifications.h"
#include "tournament/tournament_rules.h"
#include "tournament/tournament_scoring_animation.h"
#include "tournament/tournament_season.h"
#include "tournament/tournament_stage.h"

namespace {

using namespace std::chrono_literals;
using namespace Tournament;
using namespace week;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using Phase = EnumTournamentState;

constexpr auto kWeek = 168h;
constexpr int kWinning = 5000;  // no rival gets that far
constexpr int kAtFirst = 20, kGift = 5, kFirstPrize = 40, kFirstCrownPoints = 100;

UtcTime At(const char* time) { return ParseIsoTime(time).value(); }

using TournamentRulesTest = EngineTest;

TEST_F(TournamentRulesTest, TheScheduleGivesTheDatesThePhaseAndTheWait) {
    const struct {
        const char *now, *schedule, *start, *finish;
        Phase phase;
        std::chrono::seconds wait;
    } cases[] = {
        {"2026-12-16T10:00:00", "{}", "2026-12-18T12:01:00", "2026-12-21T12:01:00", Phase::finished, 42h + 1min},
        {"2026-12-18T05:00:00", "{}", "2026-12-18T12:01:00", "2026-12-21T12:01:00", Phase::announce, 7h + 1min},
        {"2026-12-18T20:01:00", "{}", "2026-12-18T12:01:00", "2026-12-21T12:01:00", Phase::activate, 56h},
        {"2026-12-19T09:00:00", "{}", "2026-12-25T12:01:00", "2026-12-21T12:01:00", Phase::finished, 139h + 1min},
        {"2026-12-17T20:01:00", R"({"h":1,"zone":3})", "2026-12-17T22:01:00", "2026-12-20T22:01:00", Phase::announce,
         2h},
        {"2026-12-18T10:20:10", R"({"duration":3600,"lockCoolDown":60})", "2026-12-18T10:41:10", "2026-12-18T11:41:10",
         Phase::announce, 21min},
    };
    for (const auto& [now, schedule, start, finish, phase, wait] : cases) {
        SCOPED_TRACE(now);
        Clock::SetUtcNow(At(now));
        TournamentResponseData response;
        for (const char* text : {R"({"d":5,"h":14,"zone":2,"duration":259200})", schedule})
            Json::Parse(text).ReadInto(response.schedule);
        TournamentData data(response);
        TournamentStateModifier::ModifyTournamentState(data);
        EXPECT_EQ(IsoText(data.StartDate()), IsoText(At(start)));
        EXPECT_EQ(IsoText(data.FinishDate()), IsoText(At(finish)));
        EXPECT_EQ(data.State(), phase);
        EXPECT_EQ(TournamentDateDetermination::CloserCoolDownForChangeState(data), wait.count());
    }
}

TEST_F(TournamentRulesTest, PointsCrownsAndRankNames) {
    EXPECT_EQ(TournamentScoreModifier::PointsOfGame(50, {10, 30, 45, 52}, 0), 81);
    EXPECT_EQ(TournamentScoreModifier::PointsOfGame(50, {0, 20, 50, 34}, 1), 584);
    EXPECT_EQ(TournamentScoreModifier::PointsOfGame(50, {100, 3, 2, 1}, 0), -49);

    const CrownsConfigData crowns{{50, 30, 10}, {10, 30, 60}};
    for (const auto& [points, level, count] : {std::array{5, -1, -1}, {10, 0, 1}, {45, 1, 2}, {1000, 2, 3}}) {
        EXPECT_EQ(crowns.CrownLevel(points), level);
        EXPECT_EQ(crowns.GetCrownCountByPoints(points), count);
    }
    EXPECT_EQ(crowns.CrownPointsReward(-1) + crowns.CrownPointsReward(3), 0);
    EXPECT_EQ(CrownsConfigData().GetCrownCountByPoints(99), 0);

    for (const auto& [place, name] : {std::pair{3, "03"}, {4, "04_05"}, {10, "06_10"}, {40, "31_40"}, {41, "41plus"}})
        EXPECT_EQ(TournamentAnalytics::ConcatenateEventWithRank(place), std::string("tournament_rank_") + name);
}

TEST_F(TournamentRulesTest, TheCloudsSeasonsAndRivalsAreFunctionsOfTheTime) {
    namespace cloud = services::cloud;
    EXPECT_EQ(cloud::Season::ListedAt(At("2027-01-10")),
              Assets::Load<Json>("title_data/tournamentCrownsSeasonsConfig"));
    EXPECT_EQ(cloud::Season::At(kSpring - 1ms).Id(), "winter_2024");
    EXPECT_EQ(cloud::Season::At(kSpring).Id(), "spring_2025");

    const cloud::Weekend weekend{"weekend-2025-01-17", kStart, kFinish};
    const auto early = RivalsAt(weekend, kFriday, ""), late = RivalsAt(weekend, kStart + 54h, "");
    const std::string taken = early[0].info["name"].ToText();
    const auto last = RivalsAt(weekend, kFinish, taken);
    std::set<std::string> names{taken};
    for (std::size_t i = 0; i < last.size(); ++i) {
        EXPECT_GT(early[i].score, 0);
        EXPECT_LE(early[i].score, late[i].score);
        EXPECT_EQ(late[i].score, last[i].score) << "they stop on Sunday evening";
        EXPECT_EQ(early[i].info, late[i].info);
        names.insert(last[i].info["name"].ToText());
    }
    EXPECT_EQ(names.size(), 50u);
    EXPECT_LT(early[0].score, late[0].score);
}

// The manager and the real cloud, without any screen.
class TournamentTest : public WithTournament<BackEndStage> {
protected:
    // Another run, after a kill.
    void OpenAt(UtcTime time, int level = 5) {
        _statistics.reset();
        Kill();
        Clock::SetUtcNow(time);
        Clock::SetZone(zone);
        const Json::Object variables{{"tournamentConfigId", "Weekend"},
                                     {"tournamentCrownConfigId", "Garden"},
                                     {"tournamentScoreOpponentMultiplier", 1.0}};
        for (const auto& [name, value] : variables) VariableManager::Pin(name, value);
        DailyLaunchStatisticsManager::CreateSingleton();
        LocalNotificationManager::CreateSingleton();
        NetCheckerManager::StartCheckNetConnection();
        TournamentManager::CreateSingleton(_statistics.emplace());
        Manager::UpdateExperience(level, 0);
        LogIn();
    }
    void Reopen() { OpenAt(Clock::UtcNow()); }
    void Reach(UtcTime time, bool closed) { closed ? OpenAt(time) : MoveClockTo(time); }
    void Collect() {
        Tournaments().GetTournamentReward();
        Settle();
    }
    void WinTheFirstWeekend() {
        OpenAt(kFriday);
        FinishGameWorth(kWinning);
        MoveClockTo(kMonday);
        Collect();
    }

    static Phase CurrentPhase() {
        return Tournaments().TournamentData() ? Tournaments().TournamentData()->State() : Phase::isNew;
    }
    static void SetCloud(Condition condition) { LocalNetwork::SetCondition("cloud", condition); }
    int ScoreInCloud() { return Json::TryParse(DataIn(InCloud(), "tournamentData")).value_or(Json())["score"].Or(0); }
    int CrownPointsInCloud() { return StatisticIn(InCloud(), "crownPoints"); }
    Json Ask(const char* script, Json parameter) {
        Json answer;
        Manager::ExecuteCloudScript(script, parameter, [&](const ExecuteCloudScriptResult& result) {
            answer = result.Error ? Json::Object{{"error", result.Error->Error}} : result.FunctionResult;
        });
        Settle();
        return answer;
    }
    Json AskToJoin(const char* id, const char* score = "10") {
        const Json info = Json::From(TournamentParticipantInfo());
        return Ask("onJoinTournament", Json::Object{{"ab", "Weekend"}, {"score", score}, {"info", info}, {"id", id}});
    }

    std::chrono::minutes zone{0};

private:
    std::optional<StatisticsManager> _statistics;
};

struct Habit {
    bool closes;
    int zoneHours;
};
struct TournamentWeekTest : TournamentTest, testing::WithParamInterface<Habit> {};

TEST_P(TournamentWeekTest, FromTheAnnouncementToThePrizeAndTheNextOne) {
    const bool closed = GetParam().closes;
    zone = std::chrono::hours(GetParam().zoneHours);
    // An open game lives through each moment.
    const auto pass = [&](UtcTime moment) {
        if (closed) return OpenAt(moment + 5s);
        Clock::SetUtcNow(moment - 8s);
        LetPass(12);
    };
    OpenAt(kStart - 48h);
    EXPECT_EQ(CurrentPhase(), Phase::finished);
    pass(kStart - 24h + 1min);
    EXPECT_EQ(CurrentPhase(), Phase::announce);
    FinishGameWorth(70);
    EXPECT_FALSE(Tournaments().IsPlayerHasData());

    pass(kStart + 1min);
    Frames();
    ASSERT_TRUE(Tournaments().CanBeJoinedToTournament());
    EXPECT_TRUE(Tournaments().ShowTournamentIntro());
    Tournaments().PassIntro();
    FinishGameWorth(300);
    EXPECT_EQ(Tournaments().ParticipantsInPlayerTournament(), 50);
    EXPECT_EQ(Tournaments().PlayerTempPosition(), 1);
    EXPECT_EQ(GemsIn(InCloud()), kAtFirst + kGift);

    Reach(kSunday, closed);
    EXPECT_FALSE(Tournaments().ShowTournamentIntro());
    Tournaments().GetTournamentParticipants();
    Settle();
    const int overtaken = Tournaments().PlayerTempPosition();
    EXPECT_GT(overtaken, 10);
    pass(kFinish - 1h);
    EXPECT_EQ(CurrentPhase(), Phase::locked);
    FinishGameWorth(400);
    Tournaments().GetTournamentParticipants();
    Settle();
    const int place = Tournaments().PlayerTempPosition();
    ASSERT_LT(place, overtaken);
    const std::string shown = Tournaments().PlayerData()->participants.at(place - 1).canBeReward;

    pass(kFinish);
    EXPECT_EQ(CurrentPhase(), Phase::finished);
    ASSERT_EQ(Tournaments().PlayerTournamentPlace(), place);
    EXPECT_EQ(Tournaments().PlayerTournmanetReward(), shown);
    LoggedEvents events;
    Tournaments().GetTournamentReward();
    const int crownPoints = Tournaments().CrownPoints();
    Collect();
    EXPECT_EQ(GemsIn(InCloud()), kAtFirst + kGift + std::stoi(shown));
    EXPECT_EQ(crownPoints, Tournaments().CrownsData()->rewards.at(place - 1));
    EXPECT_EQ(CrownPointsInCloud(), crownPoints);
    EXPECT_EQ(events.Count("tournament_Result"), 1);
    EXPECT_EQ(events.Last("tournament_Result")["finalPoints"], 700);
    EXPECT_EQ(StatisticIn(InCloud(), "tournamentPoints-BestGame"), 400);
    EXPECT_EQ(StatisticIn(InCloud(), "tournamentGamesCount"), 2);

    pass(kStart + kWeek - 24h + 1min);
    EXPECT_EQ(CurrentPhase(), Phase::announce);
    pass(kStart + kWeek + 1min);
    EXPECT_TRUE(Tournaments().ShowTournamentIntro());
    FinishGameWorth(60);
    EXPECT_EQ(ScoreInCloud(), 60);
}

TEST_P(TournamentWeekTest, EverySeasonOfAYearBeginsAndItsCrownsAreThePlayersToKeep) {
    zone = std::chrono::hours(GetParam().zoneHours);
    OpenAt(kFriday);
    int seasons = 0;
    for (const char* season : {"winter_2024", "spring_2025", "summer_2025", "autumn_2025", "winter_2025"}) {
        SCOPED_TRACE(season);
        if (seasons++ > 0) Reach(Clock::UtcNow() + 13 * kWeek - 72h, GetParam().closes);
        FinishGameWorth(kWinning);
        Reach(Clock::UtcNow() + 72h, GetParam().closes);
        Collect();
        EXPECT_EQ(Tournaments().TournamentJoinedSeason(), season);
        EXPECT_EQ(Tournaments().CrownPoints(), kFirstCrownPoints);
        EXPECT_EQ(Tournaments().GetTotalCrownPoints(), seasons * kFirstCrownPoints);
        EXPECT_EQ(Tournaments().GetTotalEarnedCrownsInSeason(), seasons * 3);
    }
    EXPECT_EQ(TournamentSeason::GetSeasonsConfig().back().Id, "spring_2026");
    EXPECT_EQ(Tournaments().GetTotalCrownsInSeason(), (seasons + 1) * 15) << "with the season to come";
}

TEST_P(TournamentWeekTest, AClockThatIsSetWrongAndRightAgainLosesAndDoublesNoCrown) {
    const struct {
        UtcTime time;
        bool wins;
        const char* season;
        int crownPoints, total;
    } moves[] = {
        {kFriday + 13 * kWeek, true, "spring_2025", 100, 100},  // a season ahead
        {kFriday, true, "winter_2024", 100, 200},
        {kFriday + 522 * kWeek, false, "winter_2034", 0, 200},
        {kFriday + kWeek, true, "winter_2024", 200, 300},
        {kSpring - 30h, false, "winter_2024", 200, 300},
        {kFriday + 1044 * kWeek, false, "winter_2044", 0, 300},
        {kSpring + 1h, false, "spring_2025", 100, 300},  // the winter has ended meanwhile
        {kFriday + kWeek, false, "winter_2024", 200, 300},
        {kFriday - 522 * kWeek, false, "winter_2024", 200, 300},  // from before the first weekend there are no crowns
        {kSpring + kWeek + 1h, true, "spring_2025", 200, 400},
    };
    OpenAt(kFriday + 13 * kWeek);
    for (const auto& [time, wins, season, crownPoints, total] : moves) {
        SCOPED_TRACE(IsoText(time));
        Reach(time, GetParam().closes);
        if (wins) {
            FinishGameWorth(kWinning);
            Reach(time + 72h, GetParam().closes);
            Collect();
        }
        EXPECT_EQ(Tournaments().TournamentJoinedSeason(), season);
        EXPECT_EQ(Tournaments().CrownPoints(), crownPoints);
        EXPECT_EQ(Tournaments().GetTotalCrownPoints(), total);
        EXPECT_EQ(TournamentSeason::IsEndSeason(), time == kSpring - 30h);
    }
}

INSTANTIATE_TEST_SUITE_P(Habits, TournamentWeekTest,
                         testing::Values(Habit{false, 14}, Habit{false, -12}, Habit{true, 14}, Habit{true, -12}));

TEST_F(TournamentTest, CrownsWonWhileASeasonAheadStillCountedBelongToThePresentOne) {
    WinTheFirstWeekend();
    int crownPoints = kFirstCrownPoints;
    UtcTime friday = kFriday;
    for (const int weeksAhead : {13, 522}) {
        SCOPED_TRACE(weeksAhead);
        OpenAt(friday + weeksAhead * kWeek);
        friday += kWeek;
        for (const UtcTime time : {friday, friday + 72h}) {
            lostRequests = {"onSwitchCrownsSeason"};
            OpenAt(time);
            if (time == friday) FinishGameWorth(kWinning);
        }
        Collect();
        TakeErrors();
        Reopen();
        EXPECT_EQ(Tournaments().TournamentJoinedSeason(), "winter_2024");
        EXPECT_EQ(Tournaments().CrownPoints(), crownPoints += kFirstCrownPoints);
        EXPECT_EQ(Tournaments().GetTotalCrownPoints(), crownPoints);
    }
}

TEST_F(TournamentTest, ItOpensWithTheFifthLevelAlsoDaysAfterTheStartOfTheGame) {
    OpenAt(kStart - 48h, 4);
    EXPECT_EQ(Tournaments().InitializationState(), EnumInitializationState::locked);
    EXPECT_TRUE(!Tournaments().TournamentData() && Tournaments().ForceTournamentData());
    MoveClockTo(kSunday);
    FinishGameWorth(70);
    Manager::UpdateExperience(5, 0);
    NotificationManager::PostNotification("LevelUpdated");
    LetPass(2);
    FinishGameWorth(80);
    EXPECT_EQ(ScoreInCloud(), 80);
}

TEST_F(TournamentTest, NobodyJoinsInTheLastHour) {
    OpenAt(kSunday);
    Clock::SetUtcNow(kLastHour);
    FinishGameWorth(60);  // before the phase has followed
    OpenAt(kLastHour);
    FinishGameWorth(70);
    EXPECT_EQ(Tournaments().LastAddedScoreInTournmanet(), 0);
    EXPECT_THAT(Sent("onJoinTournament"), SizeIs(0));
    EXPECT_EQ(AskToJoin("weekend-2025-01-17")["error"], "It is too late to join");
}

struct TournamentZoneTest : TournamentTest, testing::WithParamInterface<int> {
    TournamentZoneTest() { zone = std::chrono::hours(GetParam()); }
};

INSTANTIATE_TEST_SUITE_P(Zones, TournamentZoneTest, testing::Values(14, -12));

TEST_P(TournamentZoneTest, APrizeWaitsForMonthsAndYearsWithTheGameClosedOrAsleep) {
    OpenAt(kFriday);
    int gems = kAtFirst;
    for (const auto& [away, closed] : {std::pair{4, true}, {4, false}, {156, true}, {156, false}}) {
        SCOPED_TRACE(Format("{0} weeks, closed: {1}", away, closed));
        FinishGameWorth(kWinning);
        Reach(Clock::UtcNow() + away * kWeek, closed);
        ASSERT_EQ(Tournaments().PlayerTournamentPlace(), 1);
        FinishGameWorth(10);
        EXPECT_EQ(ScoreInCloud(), kWinning) << "the prize comes first";
        Collect();
        EXPECT_EQ(GemsIn(InCloud()), gems += kGift + kFirstPrize);
        EXPECT_TRUE(Tournaments().CanBeJoinedToTournament());
    }
}

TEST_P(TournamentZoneTest, TheSeasonSwitchesInAnOpenGameTooAndLosesNoCrown) {
    WinTheFirstWeekend();
    EXPECT_FALSE(TournamentSeason::IsEndSeason());
    MoveClockTo(kSpring - 30h);
    EXPECT_TRUE(TournamentSeason::IsEndSeason());
    LoggedEvents events;
    Tournaments().LogSeasonCrownResult();
    EXPECT_EQ(events.Last("season_Crown_Result")["tournaments"], 1);

    MoveClockTo(kSpring + 1h);
    FinishGameWorth(kWinning);
    MoveClockTo(kSpring + 73h);
    Collect();
    for (int start = 0; start < 3; ++start) {
        if (start > 0) Reopen();
        EXPECT_FALSE(Tournaments().IsUpdateSeasonSend);
        EXPECT_EQ(Tournaments().TournamentJoinedSeason(), "spring_2025");
        EXPECT_EQ(TournamentSeason::IsNewSeason(), true);
        EXPECT_EQ(TournamentSeason::GetSeasonPeriod(), "Mar-Jun");
        EXPECT_EQ(Tournaments().CrownPoints(), kFirstCrownPoints);
        EXPECT_EQ(TournamentSeason::GetLastSeasonCrownPoint("winter_2024"), kFirstCrownPoints);
        EXPECT_EQ(Tournaments().GetTotalEarnedCrownsInSeason(), 6);
    }
    EXPECT_THAT(Sent("onSwitchCrownsSeason"), SizeIs(1));
}

TEST_P(TournamentZoneTest, APrizeThatWaitsBeyondTheSeasonsEndCountsForTheNewOne) {
    WinTheFirstWeekend();
    OpenAt(kSpring - kWeek + 1h);
    FinishGameWorth(kWinning);
    OpenAt(kSpring - 1min);
    EXPECT_EQ(TournamentSeason::GetSeasonId(), "winter_2024");
    OpenAt(kSpring + 2min);
    Collect();
    Reopen();
    EXPECT_EQ(TournamentSeason::GetLastSeasonCrownPoint("winter_2024"), kFirstCrownPoints);
    EXPECT_EQ(Tournaments().CrownPoints(), kFirstCrownPoints);
    EXPECT_EQ(GemsIn(InCloud()), kAtFirst + 2 * (kGift + kFirstPrize));
}

TEST_P(TournamentZoneTest, AFirstPrizeThatWaitsBeyondTheSeasonsEndStaysInItsSeason) {
    OpenAt(kSpring - kWeek + 1h);
    FinishGameWorth(kWinning);
    OpenAt(kSpring + 1h);
    Collect();
    FinishGameWorth(kWinning);
    MoveClockTo(kSpring + 73h);
    Collect();
    EXPECT_EQ(TournamentSeason::GetLastSeasonCrownPoint("winter_2024"), kFirstCrownPoints);
    EXPECT_EQ(Tournaments().CrownPoints(), kFirstCrownPoints);
}

TEST_F(TournamentTest, ASeasonsEventComesOnceWithItsLastPrizeAndCountsNoOtherSeason) {
    const struct {
        const char *season, *next;
        bool playsToTheEnd;
        std::chrono::hours collects;  // after the next season's start
        bool closed;
        int finalCrownPoints;
    } cases[] = {
        {"winter", "2025-03-07T12:00:00", false, {}, true, 0},  // nobody is there to hear of its end
        {"spring", "2025-06-06T12:00:00", true, -90h, false, 200},
        {"summer", "2025-09-05T12:00:00", true, 1h, true, 100},
        {"autumn", "2025-12-05T12:00:00", true, 1h, false, 200},  // with summer's last prize
    };
    const auto eventWithPrize = [this] {
        LoggedEvents events;
        Collect();
        EXPECT_LE(events.Count("season_Crown_Result"), 1);
        return events.Count("season_Crown_Result") != 0 ? events.Last("season_Crown_Result") : Json();
    };
    for (const auto& [season, next, playsToTheEnd, collects, closed, finalCrownPoints] : cases) {
        SCOPED_TRACE(season);
        const UtcTime lastFriday = At(next) - kWeek + 1h;
        OpenAt(lastFriday - kWeek);
        FinishGameWorth(kWinning);
        MoveClockTo(lastFriday - 96h);
        EXPECT_TRUE(eventWithPrize().IsNull());
        if (!playsToTheEnd) continue;
        MoveClockTo(lastFriday);
        FinishGameWorth(kWinning);
        Reach(At(next) + collects, closed);
        const Json event = eventWithPrize();
        EXPECT_EQ(event["tournaments"], 2);
        EXPECT_EQ(event["finalCrownPoints"], finalCrownPoints);
    }
}

TEST_F(TournamentTest, WithTheClockSetBackBeforeTheStartThePhasesGoOnAndTheEntryWaits) {
    OpenAt(kFriday);
    FinishGameWorth(kWinning);
    lostAnswers = {"onGetPlayerTournamentData"};
    OpenAt(kThursday);
    EXPECT_EQ(Tournaments().InitializationState(), EnumInitializationState::locked) << "the lobby doesn't wait";
    lostAnswers = {};
    LetPass(31);
    EXPECT_EQ(CurrentPhase(), Phase::announce);
    MoveClockTo(kFriday);
    FinishGameWorth(7);
    EXPECT_EQ(ScoreInCloud(), kWinning + 7);

    OpenAt(kFriday - kWeek);
    EXPECT_EQ(CurrentPhase(), Phase::activate);
    FinishGameWorth(20);
    OpenAt(kThursday);
    MoveClockTo(kMonday);
    LetPass(31);
    EXPECT_EQ(Tournaments().PlayerTournamentPlace(), 1);
    EXPECT_EQ(ScoreInCloud(), kWinning + 7);
}

TEST_F(TournamentTest, ThePointsOfARefusedJoinWaitUnlessThatTournamentHasBeenPlayed) {
    for (const UtcTime friday : {kFriday, kFriday + kWeek}) {  // without an entry, and with last week's
        OpenAt(friday);
        SetCloud(Condition::Offline);
        FinishGameWorth(kWinning);
        Clock::SetUtcNow(friday - 2h);
        SetCloud(Condition::Working);
        SyncNow();
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("isn't running")));
        MoveClockTo(friday);
        EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), kWinning);
        MoveClockTo(friday + 72h);
        Collect();
    }
    OpenAt(kFriday);
    FinishGameWorth(30);
    LetPass(8);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("has been played")));
    EXPECT_EQ(Tournaments().UnconfirmedScore(), 0);
}

TEST_F(TournamentTest, AJoinBringsUpThePrizeThatAnotherDeviceHasWonAndGoesThroughAfterIt) {
    OpenAt(kFriday);
    AskToJoin("weekend-2025-01-17", "5000");
    MoveClockTo(kFriday + kWeek);
    FinishGameWorth(60);
    Settle();
    EXPECT_THAT(TakeErrors(), SizeIs(1));
    ASSERT_EQ(Tournaments().PlayerTournamentPlace(), 1);
    Collect();
    EXPECT_EQ(ScoreInCloud(), 60);
    EXPECT_EQ(GemsIn(InCloud()), kAtFirst + 2 * kGift + kFirstPrize);
}

TEST_F(TournamentTest, PointsWaitUnsentUntilAPlaceWithoutAPrizeHasBeenCollected) {
    OpenAt(kFriday);
    FinishGameWorth(1);
    MoveClockTo(kFriday + kWeek);
    ASSERT_TRUE(Tournaments().IsInFinishedTournament() && !Tournaments().CheckOnReward());
    FinishGameWorth(60);
    EXPECT_THAT(TakeErrors(), SizeIs(0));
    Collect();
    EXPECT_EQ(ScoreInCloud(), 60);
}

TEST_F(TournamentTest, AClockSetBackPaysNothingTwiceAndWipesNoCrowns) {
    OpenAt(kSpring + 1h);
    FinishGameWorth(kWinning);
    MoveClockTo(kSpring + 73h);
    Collect();
    for (const bool closed : {false, true}) {
        Reach(kSpring + 2h, closed);
        EXPECT_EQ(CurrentPhase(), Phase::activate);
        FinishGameWorth(kWinning);
        EXPECT_FALSE(Tournaments().IsJoinedToTournament());
    }
    EXPECT_EQ(AskToJoin("weekend-2025-03-07")["error"], "This tournament has been played");

    OpenAt(kThursday);
    EXPECT_EQ(CurrentPhase(), Phase::announce);
    EXPECT_FALSE(Tournaments().IsUpdateSeasonSend);
    Ask("onOutTournament", Json::Object{{"crownConfigId", "Garden"}});
    EXPECT_EQ(CrownPointsInCloud(), kFirstCrownPoints);
    EXPECT_EQ(GemsIn(InCloud()), kAtFirst + kGift + kFirstPrize);
}

TEST_F(TournamentTest, AGameFinishedWithTheClockFarAheadKeepsNobodyOutAndItsPrizeComesInItsTime) {
    const struct {
        std::chrono::hours ahead;
        bool keepsOut;
    } cases[] = {{2 * kWeek, true}, {3 * kWeek, false}, {522 * kWeek, false}};
    UtcTime friday = kFriday;
    for (const auto& [ahead, keepsOut] : cases) {
        SCOPED_TRACE(ahead / kWeek);
        OpenAt(friday + ahead);
        Tournaments().PassIntro();
        FinishGameWorth(kWinning);

        OpenAt(friday);
        EXPECT_TRUE(Tournaments().ShowTournamentIntro());
        FinishGameWorth(1);
        EXPECT_EQ(ScoreInCloud(), keepsOut ? kWinning : 1);
        MoveClockTo(friday + 72h);
        Collect();

        OpenAt(friday + ahead + kWeek);
        FinishGameWorth(60);  // the refused join brings it up
        LetPass(1);
        TakeErrors();
        ASSERT_EQ(Tournaments().PlayerTournamentPlace(), 1);
        const int crownPoints = CrownPointsInCloud();
        Collect();
        EXPECT_EQ(CrownPointsInCloud(), crownPoints + kFirstCrownPoints);
        MoveClockTo(friday += ahead + 2 * kWeek);
        Collect();
    }

    OpenAt(friday);
    FinishGameWorth(kWinning);
    OpenAt(friday - 20 * kWeek);  // one start with the clock behind
    OpenAt(friday + 72h);
    EXPECT_EQ(Tournaments().PlayerTournamentPlace(), 1);
}

TEST_F(TournamentTest, AKillInAnyFrameOfJoiningReportingOrCollectingDoublesAndLosesNothing) {
    for (int frames = 1; frames <= 4; ++frames) {
        SCOPED_TRACE(frames);
        const auto kill = [&] {
            Frames(frames);
            Reopen();
        };
        OpenAt(kFriday + frames * kWeek);
        AnnounceGameWorth(kWinning);
        kill();
        AnnounceGameWorth(7);
        kill();
        EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), kWinning + 7);
        EXPECT_EQ(ScoreInCloud(), kWinning + 7);

        OpenAt(kMonday + frames * kWeek);
        Tournaments().GetTournamentReward();
        Preferences::Flush();
        Frames(frames - 1);
        Reopen();
        Collect();
        SyncNow();
        const Json account = InCloud();
        EXPECT_EQ(GemsIn(account), kAtFirst + frames * (kGift + kFirstPrize));
        EXPECT_EQ(StatisticIn(account, "crownPoints"), frames * kFirstCrownPoints);
        EXPECT_EQ(StatisticIn(account, "tournamentLeaderboardGoldCount"), frames);
    }
}

TEST_F(TournamentTest, LostAnswersAreAskedForAgainAndCountOnce) {
    OpenAt(kFriday);
    for (const char* script : {"onJoinTournament", "onScoreTournament"}) {
        lostAnswers = {script};
        FinishGameWorth(kWinning);
        lostAnswers = {};
        LetPass(8);
        EXPECT_THAT(Sent(script), SizeIs(2));
    }
    EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), 2 * kWinning);
    EXPECT_EQ(ScoreInCloud(), 2 * kWinning);

    lostAnswers = {"onGetPlayerTournamentData", "onOutTournament"};
    MoveClockTo(kMonday);
    lostAnswers = {"onOutTournament"};
    LetPass(31);
    Collect();
    lostAnswers = {};
    LetPass(31);
    EXPECT_EQ(Manager::CoinBalance(), kAtFirst + kGift + kFirstPrize);
    EXPECT_EQ(Tournaments().CrownPoints(), kFirstCrownPoints);

    lostAnswers = {"onSwitchCrownsSeason"};
    MoveClockTo(kSpring + 1h);
    lostAnswers = {"onClientLogin2"};
    LetPass(31);
    EXPECT_THAT(TakeErrors(), SizeIs(1));
    lostAnswers = {};
    int announced = 0;
    NotificationManager::AddObserver("ts:DataWasUpdated", this, [&](const Notification&) { ++announced; });
    SyncNow();
    EXPECT_EQ(announced, 1);
    EXPECT_EQ(Tournaments().TournamentJoinedSeason(), "spring_2025");
    EXPECT_EQ(TournamentSeason::GetLastSeasonCrownPoint("winter_2024"), kFirstCrownPoints);
}

TEST_F(TournamentTest, PointsAreKeptUntilTheCloudIsBackAndLapseAtTheFinish) {
    OpenAt(kFriday);
    SetCloud(Condition::Offline);
    FinishGameWorth(100);
    FinishGameWorth(20);
    OpenAt(kLastHour);
    EXPECT_EQ(ScoreInCloud(), 120) << "played before the lock";
    EXPECT_EQ(Manager::CoinBalance(), kAtFirst + kGift) << "without the gift's dialog";

    SetCloud(Condition::Offline);
    const std::size_t before = Sent("onScoreTournament").size();
    FinishGameWorth(3);
    LetPass(110);
    EXPECT_THAT(Sent("onScoreTournament"), SizeIs(before + 6));
    SetCloud(Condition::Working);
    SyncNow();
    EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), 123);

    SetCloud(Condition::Offline);
    FinishGameWorth(4000);
    OpenAt(kFriday + kWeek);
    EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), 123);
    Collect();
    EXPECT_EQ(ScoreInCloud(), 0);
    EXPECT_FALSE(Preferences::HasKey(TournamentPlayerPrefsFlags::SAVED_POINTS));
}

TEST_F(TournamentTest, PointsThatTheCloudWillNeverTakeHoldUpNoOthers) {
    OpenAt(kFriday);
    FinishGameWorth(100);
    Tournaments().ChangeTournamentScore(2'000'000, "Debug");
    FinishGameWorth(20);
    EXPECT_EQ(ScoreInCloud(), 120);
    EXPECT_EQ(Tournaments().UnconfirmedScore(), 0);
    TakeErrors();
}

TEST_F(TournamentTest, ABadAnswerCostsOneErrorAndALaterTry) {
    const Json answers[] = {Json(), Json::Object{{"error", "No"}}, Json::Parse(R"({"score":"x","unlockLevel":[]})")};
    OpenAt(kFriday);
    FinishGameWorth(100);
    int score = 100;
    for (const Json& answer : answers) {
        SCOPED_TRACE(answer.Dump());
        forgedAnswers = {{"onGetTournamentData", answer}};
        Reopen();
        EXPECT_EQ(Tournaments().InitializationState(), EnumInitializationState::locked);
        EXPECT_THAT(TakeErrors(), SizeIs(1));
        forgedAnswers = {{"onScoreTournament", answer}};
        LetPass(31);
        FinishGameWorth(10);
        EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), score);
        EXPECT_THAT(TakeErrors(), SizeIs(1));
        forgedAnswers = {};
        LetPass(8);
        EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), score += 10);
    }
    for (const char* bad : {"many", "99999999999"})
        EXPECT_EQ(AskToJoin("weekend-2025-01-17", bad)["error"], "InvalidParams");
}

TEST_F(TournamentTest, WhatIsDamagedCostsOneErrorAndCountsAsAbsent) {
    Preferences::SetString(TournamentPlayerPrefsFlags::SAVED_POINTS, "[{\"points\":");
    Preferences::SetString(TournamentPlayerPrefsFlags::TOURNAMENT_INTRO, "soon");
    Preferences::Flush();
    forgedAnswers["onClientLogin2"] = Json::Parse(R"({"UserData":{"tournamentData":{"Value":"{\"score\":[]}"}}})");
    OpenAt(kFriday);
    EXPECT_THAT(TakeErrors(), SizeIs(2));
    EXPECT_TRUE(Tournaments().ShowTournamentIntro() && Tournaments().CanBeJoinedToTournament());

    Manager::UpdateCachedUserDataEntry(TournamentSeason::PLAYFAB_USERDATA_CROWN_KEY, "[1");
    EXPECT_EQ(Tournaments().GetTotalEarnedCrownsInSeason(), 0);
    EXPECT_THAT(TakeErrors(), SizeIs(1));

    TournamentParticipantInfo rival;
    rival.portraitJson = "{\"AvatarId\"";
    for (int row = 0; row < 2; ++row) EXPECT_EQ(rival.GetPortrait(), PlayerPortrait());
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(TournamentTest, AnotherAccountGetsNeitherTheEntryNorTheKeptPoints) {
    OpenAt(kFriday);
    FinishGameWorth(100);
    SetCloud(Condition::Offline);
    FinishGameWorth(20);
    SetCloud(Condition::Working);
    Manager::ReloginLoginWithCustomID("somebody-else-entirely", true, {});
    LetPass(8);
    EXPECT_FALSE(Tournaments().IsPlayerHasData());
    EXPECT_EQ(Tournaments().UnconfirmedScore(), 0);
    Reopen();
    EXPECT_EQ(ScoreInCloud(), 120);
}

TEST_F(TournamentTest, TheOthersSeeANewNameAndTheResultTellsWhatWasSpentSinceTheJoin) {
    OpenAt(kFriday);
    Manager::IncrementStatistic("TotalSpentGems", 40);
    NotificationManager::PostNotification("ReDealBalanceUpdated");
    FinishGameWorth(kWinning);
    Manager::IncrementStatistic("TotalSpentGems", 15);
    NotificationManager::PostNotification("ReDealBalanceUpdated");
    PlayerProfileManager::SetCurrentPlayerProfile({"Marjoram", {}});
    PlayerProfileManager::ProfileUpdated->Invoke();
    LetPass(80);
    EXPECT_THAT(Sent("onInfoTournament"), SizeIs(1));

    OpenAt(kMonday);
    EXPECT_EQ(Tournaments().PlayerData()->participants.at(0).info.name, "Marjoram");
    LoggedEvents events;
    Collect();
    EXPECT_EQ(events.Last("tournament_rank_01").Dump(),
              R"({"finalPoints":5000,"coinsSpent":15,"powerUpsUsed":1,"timeSpent":1})");
}

TEST_F(TournamentTest, TheRemindersFollowThePlayersPart) {
    const auto reminders = [this] {
        Running().SetPaused(true);
        std::vector<std::string> lines;
        for (const auto& entry : services::DeviceNotifications::Scheduled())
            lines.push_back(IsoText(Clock::ToUtc(entry.fireTime)).substr(8, 8) + " " + entry.title);
        Running().SetPaused(false);
        return lines;
    };
    OpenAt(kStart - 33h);  // the player comes at three at night
    EXPECT_THAT(reminders(), ElementsAre("17T10:01 ⏰ Weekend Tournament A Few Hours Away!⏰", HasSubstr("Dominate"),
                                         "17T12:06 👑PLAY IN THE WEEKEND TOURNAMENT👑",
                                         "18T03:00 🚨 Tournament Registration Ends Soon 🚨"));
    MoveClockTo(kFriday);
    FinishGameWorth(100);
    EXPECT_THAT(reminders(), ElementsAre(HasSubstr("18T03:00 Someone"), HasSubstr("20T03:00 🚨 AWOOGA"),
                                         HasSubstr("20T11:00 🚨 ⏰"), "20T12:10 🎁👑 Tournament Over 🎁👑",
                                         HasSubstr("21T03:00 🎁🏆🎁 COLLECT"), HasSubstr("21T14:00 Don’t forget")));
    MoveClockTo(kMonday);
    LetPass(61);
    EXPECT_THAT(reminders(), testing::Contains(HasSubstr("COLLECT")));
    Collect();
    EXPECT_THAT(reminders(), testing::Each(testing::Not(testing::ContainsRegex("COLLECT|forget|Over"))));

    MoveClockTo(kFinish + kWeek - 5s);  // without having joined
    EXPECT_THAT(reminders(), SizeIs(0));
    LetPass(70);
    EXPECT_THAT(reminders(), testing::Contains(HasSubstr("31T10:01")));
}

TEST_F(TournamentTest, ThePanelCountsTheLastGameOver) {
    OpenAt(kFriday);
    FinishGameWorth(120);
    FinishGameWorth(35);
    LeaderboardGameOverAnimationPanel::ShowLeaderboardAnimation(SceneObject::Create("Screen"));
    Wait(0.5);
    EXPECT_TRUE(Shows("120") && Shows("35"));
    Wait(1);
    EXPECT_TRUE(Shows("155") && Shows("0"));
}

using TournamentTableTest = WithTournament<TableStage>;

TEST_F(TournamentTableTest, ARealGameJoinsAndItsPointsFlyIntoTheBadge) {
    Clock::SetUtcNow(kFriday);
    PrepareAccount({.level = 5, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
    SitDown({.endScore = 20, .hands = {"2H", "3H", "4H", "AH"}, .gameScores = {4, 10, 12, 18}});
    PlayToGameEnd();
    GoOnToPodium();
    const int points = 20 - 4 / 2 + (10 + 12 + 22) / 2;
    EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), points);

    const auto isFlying = [] { return bool(SceneObject::Find<TournamentPointGoldenHeart>()); };
    ASSERT_TRUE(WaitUntil(isFlying));
    const auto counted = SceneObject::Find<TournamentScoringAnimation>()->Object().GetAllBelow<Label>().at(0);
    EXPECT_EQ(counted->PlainText(), "0");
    ASSERT_TRUE(WaitUntil([&] { return !isFlying(); }, 3));
    Wait(0.2);
    EXPECT_EQ(counted->PlainText(), ToText(points));

    const int gems = PlayFabManager::CoinBalance();
    LetPass(90);
    EXPECT_EQ(PlayFabManager::CoinBalance(), gems + kGift) << "also for a player who stays at the table";
}

}  // namespace
