/*
 * Runs the goals system on its own, without screens or a login. A test puts a configuration into
 * the title data, launches the managers, raises statistics and reads the active challenge, its
 * state and the notifications it sent. Progress is the distance of a statistic from its value at
 * the challenge's start, and collecting a completed challenge brings up the next one. Many tests
 * kill and launch again in between, to show that the stored state is enough to go on from.
 */
#include "challenges/challenge_manager.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/breadcrumb_controller.h"
#include "challenges/random_challenges_storage.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "challenges/statistics/statistics_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "support/engine_test.h"
#include "support/logged_events.h"

using namespace std::chrono_literals;
using enum ChallengeState;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

// A chargeTime of 0 starts the goal at once, a positive one is a recharge in seconds, and -1
// leaves it Available until Start is called. The count is text because templates give patterns
// such as "3-7"; it also fills {n} in the title.
Challenge Goal(std::string id, int chargeTime = 0, std::string count = "5") {
    Challenge challenge;
    challenge.id = std::move(id);
    challenge.title = "Win {n} games";
    challenge.chargeTime = chargeTime;
    challenge.parameters = {{"statisticKey", "wins"}, {"n", std::move(count)}};
    return challenge;
}

// The goals and what they stand on, without a login.
class ChallengeManagerTest : public EngineTest {
protected:
    // Members are destroyed in reverse order, so goals goes before the statistics it was
    // initialized with.
    struct Managers {
        BreadcrumbController badges;
        StatisticsManager statistics;
        GoalsSystemManager goals;
    };

    // The managers get a copy of config, so a later change to it has no effect until the next
    // launch. Badges come before goals to be ready for what the goals report while they start.
    void Launch() {
        PlayFabManager::TitleData().challengeConfig = std::make_shared<ChallengeDataConfig>(config);
        managers->badges.Initialize();
        managers->goals.Initialize(managers->statistics);
    }
    void Launch(ChallengeGroup group) {
        config.ChallengeGroups["Default"] = std::move(group);
        Launch();
    }
    // Saves the store and then restarts without a quit, so just what was written by now comes
    // back. The managers must be launched again before Active() is used.
    void Kill() {
        PlayFabManager::SaveStoreForce();
        Frames();
        RestartWithoutQuit();
    }

    static ChallengeManager& Manager() { return *ChallengeManager::Instance(); }
    // Fails on a null challenge, so the test for "no challenge" asks the manager directly.
    static ActiveChallenge& Active() { return *Manager().ActiveChallenge(); }
    static void Gain(int value, const std::string& key = "wins") {
        managers->statistics.IncrementStatisticByKey(key, value);
    }
    // Returns the template or goal id of the challenge that comes next, not of the one collected,
    // because Active() is read again after Collect.
    static std::string CompleteAndCollect() {
        Active().Complete(true);
        Manager().Collect(Active());
        return Active().challenge().originalId();
    }
    void Listen() {
        for (const char* name : {"ChallengeUpdated", "ChallengeCompleted", "ChallengeCreated", "ChallengeCollected",
                                 "SkipChallengeTimer", "ChallengePurchased"})
            NotificationManager::AddObserver(name, this, [this, name](const auto&) { heard.push_back(name); });
    }

    static inline Global<Managers> managers;
    ChallengeDataConfig config;
    std::vector<std::string> heard;
};

TEST_F(ChallengeManagerTest, ProgressCountsFromTheStartAlsoAcrossAKillAndTheNextFollowsOnce) {
    // The goal starts at 12, so the 3 wins that follow make 3/5. The losses belong to another
    // statistic.
    Gain(12);
    Launch({.standard = {Goal("a"), Goal("b", 600)}, .random = {}});
    Gain(3);
    Gain(9, "losses");
    Kill();
    Launch();
    EXPECT_EQ(Active().ChallengeDescription(), "Win 5 games");
    EXPECT_EQ(Active().ProgressString(), "3/5");
    Manager().Collect(Active());  // too early
    EXPECT_FLOAT_EQ(Active().CurrentProgressRatio(), 0.6f);

    Listen();
    Gain(4);
    // The 4 wins before this reached 7 of 5, which is shown as 5/5. This further one must send no
    // second notification.
    Gain(1);
    EXPECT_EQ(Active().ProgressString(), "5/5");
    // Keeps hold of the finished challenge, since after the first Collect the active one is "b".
    // The second Collect of it must do nothing.
    const Ref<ActiveChallenge> done = Active();
    Manager().Collect(done);
    Manager().Collect(done);
    EXPECT_THAT(heard, ElementsAre("ChallengeUpdated", "ChallengeCompleted", "ChallengeCollected", "ChallengeUpdated",
                                   "ChallengeCreated"));
    Kill();
    Launch();
    EXPECT_THAT(PlayFabManager::CompletedChallenges(), ElementsAre("a"));
    EXPECT_EQ(Active().challengeId, "b");
    EXPECT_EQ(Active().state, Charging);
}

TEST_F(ChallengeManagerTest, AChallengeThatWasStartedJustBeforeAKillStillCounts) {
    Launch({.standard = {Goal("a", -1)}, .random = {}});
    // These 2 wins come before the start and don't count, so the expected 1/5 also proves that the
    // starting value of 2 was stored before the kill.
    Gain(2);
    EXPECT_EQ(Active().state, Available);
    Active().Start();
    Kill();
    Launch();
    Gain(1);
    EXPECT_EQ(Active().ProgressString(), "1/5");
}

TEST_F(ChallengeManagerTest, AStatisticThatHasFallenBelowItsStartLeavesTheGoalInReach) {
    Gain(500);
    Launch({.standard = {Goal("a")}, .random = {}});
    // The statistic falls from 500 to 10, and the starting value has to follow it down. With the
    // old one the player would need 505; now 12 makes 2/5.
    Gain(-490);
    Gain(2);
    EXPECT_EQ(Active().ProgressString(), "2/5");
}

TEST_F(ChallengeManagerTest, ASkippedRechargeStartsAndIsReportedByWhatItCost) {
    // Three rounds are played; "d" gives the last Collect something to move on to.
    Launch({.standard = {Goal("a", 600), Goal("b", 600), Goal("c", 600), Goal("d")}, .random = {}});
    Listen();
    // The cost decides how the skip is reported: above zero as coins, and zero as RV.
    for (const auto& [cost, method] : {std::pair(2, "coins"), {0, "RV"}, {-1, ""}}) {
        LoggedEvents events;
        Active().AccelerateChargeTime(100s);
        Active().AccelerateChargeTime(1h);  // more than is left, and nobody is logged in
        EXPECT_EQ(Active().ChargeTimeRemaining(), 500s);
        heard.clear();
        Active().CompleteRecharge(cost);
        // The repeated call finds the challenge started and must add nothing to the notifications
        // checked below.
        Active().CompleteRecharge(cost);
        EXPECT_EQ(Active().state, Started);
        EXPECT_THAT(heard, ElementsAre("SkipChallengeTimer", "ChallengePurchased", "ChallengeUpdated"));
        EXPECT_EQ(events.Count("Challenge_Recharge") ? events.Last("Challenge_Recharge")["method"].ToText() : "",
                  method);
        CompleteAndCollect();
    }
}

TEST_F(ChallengeManagerTest, AClockSetBackLeavesAWholeRechargeAtMostAndThatRunsDown) {
    Launch({.standard = {Goal("a", 300)}, .random = {}});
    Clock::SetUtcNow(Clock::UtcNow() - 48h);
    // By the clock the recharge would now take 48 hours and 300 seconds. It is held to its full
    // length of 300.
    EXPECT_EQ(Active().ChargeTimeRemaining(), 300s);
    // Lets the manager take in the changed clock before the kill. Of the 300 seconds, 100 then
    // pass while nothing runs, and 200 are left.
    Manager().Update();
    Kill();
    Clock::SetUtcNow(Clock::UtcNow() + 100s);
    Launch();
    EXPECT_NEAR(Active().ChargeTimeRemaining() / 1s, 200, 1);
}

TEST_F(ChallengeManagerTest, ARechargeWithoutCountdownWaitsForItsSkip) {
    Challenge frozen = Goal("a", 60);
    frozen.countDownDisabled = true;
    Launch({.standard = {frozen}, .random = {}});
    Clock::SetUtcNow(Clock::UtcNow() + 24h);
    EXPECT_EQ(Active().ChargeTimeRemaining(), 60s);
}

TEST_F(ChallengeManagerTest, EveryTemplateComesOnceBeforeTheFirstComesAgain) {
    Launch({.standard = {Goal("ch-S1")}, .random = {Goal("ch-R1", 0, "3-7"), Goal("ch-R2"), Goal("ch-R3")}});
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(CompleteAndCollect(), "ch-R1");
        const std::string description = Active().ChallengeDescription();
        // The number drawn from 3-7 must come back from the store. If it were drawn anew, the
        // description could change over a restart.
        Kill();
        Launch();
        EXPECT_EQ(Active().ChallengeDescription(), description);
        // A set, because R2 and R3 may come in either order. Collecting the later of them at the
        // top of the next round has to lead to R1 again.
        EXPECT_THAT((std::set{CompleteAndCollect(), CompleteAndCollect()}), ElementsAre("ch-R2", "ch-R3"));
    }
}

TEST_F(ChallengeManagerTest, TemplatesThatAreAllDoneComeAgainAndWithoutAnyThereIsNoChallenge) {
    // Ids of made challenges are the template's id and the drawn value. Here the one template is
    // done, and ch-R9 isn't configured at all.
    StorageManager::SetLocalValue("LastCompletedChallenge", std::vector<std::string>{"ch-R1:n=5", "ch-R9:n=1"});
    Launch({.standard = {}, .random = {Goal("ch-R1")}});
    EXPECT_EQ(Active().challengeId, "ch-R1:n=5");
    Active().Complete(false);
    Kill();
    Launch({});
    // A completed challenge can still be collected after its template has gone. Then nothing is
    // left, and three updates may log that just once.
    Manager().Collect(Active());
    for (int frame = 0; frame < 3; ++frame) Manager().Update();
    EXPECT_FALSE(Manager().ActiveChallenge());
    EXPECT_EQ(std::ranges::count(Logged(), "There is no challenge to offer"), 1);
}

TEST_F(ChallengeManagerTest, RangesAreRoundedUpAndOtherDashesAreLeftAlone) {
    // Below ten numbers stay as they are, then they are rounded up to fives and from a hundred on
    // to tens: 11 becomes 15, 99 becomes 100 and 101 becomes 110. A bar separates alternatives,
    // and a dash that isn't between numbers is plain text.
    const std::pair<const char*, std::set<std::string>> cases[] = {
        {"7-13", {"7", "8", "9", "10", "15"}},
        {"99-101", {"100", "110"}},
        {"a|b-c", {"a", "b-c"}},
        {"tournamentPoints-Total", {"tournamentPoints-Total"}}};
    for (const auto& [pattern, values] : cases) {
        Challenge source = Goal("ch-R3", 0, pattern);
        source.isTemplate = true;
        std::set<std::string> drawn;
        // Enough draws to make a missed value very unlikely, though not impossible.
        for (int i = 0; i < 100; ++i) {
            const Challenge made = *CreateRandomChallenge(source);
            // insert returns the position of the element also when it was there before, so
            // repeated draws are checked too.
            const std::string n = *drawn.insert(*made.Parameter("n")).first;
            EXPECT_EQ(made.id + made.title, "ch-R3:n=" + n + "Win " + n + " games");
        }
        EXPECT_EQ(drawn, values);
    }
    EXPECT_FALSE(CreateRandomChallenge(Goal("ch-S1")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Challenge is not template")));
}

TEST_F(ChallengeManagerTest, WhateverIsStoredThePlayerGetsAChallengeThatCounts) {
    const auto stored = [](std::string id, int state) {
        return Format(R"({{"$type":"StatisticChallenge","challengeId":"{0}","state":{1}}})", id, state);
    };
    // Stored text, then the challenge and state expected from it and the number of errors logged.
    // Broken JSON or a missing $type is an error; a null, an unknown state or a goal that is gone
    // is passed over silently. Of two stored challenges the later one wins.
    const struct {
        std::string text, id;
        ChallengeState state;
        int errors = 0;
    } cases[] = {
        {"[{\"challengeId\":", "b", Charging, 1},
        {"[{\"challengeId\":\"c\"}]", "b", Charging, 1},
        {"[null]", "b", Charging},
        {"[" + stored("c", 77) + "]", "b", Charging},
        {"[" + stored("a", 4) + "]", "b", Charging},  // has been paid for
        {"[" + stored("removed", 3) + "]", "b", Available},
        {"[" + stored("b", 3) + "," + stored("c", 3) + "]", "c", Started},
    };
    // With "a" done at the back end, "b" is the first open goal, and its 600 seconds explain the
    // Charging.
    PlayFabManager::CompleteChallenge("a");
    for (const auto& [text, id, state, errors] : cases) {
        SCOPED_TRACE(text);
        StorageManager::SetLocalValue("cm:activeChallenges", text);
        Kill();
        Launch({.standard = {Goal("a"), Goal("b", 600), Goal("c")}, .random = {}});
        EXPECT_THAT(TakeErrors(), SizeIs(errors));
        EXPECT_EQ(Active().challengeId, id);
        EXPECT_EQ(Active().state, state);
        // Whatever state was restored, starting it must lead to a goal that counts.
        Active().Start();
        Gain(1);
        EXPECT_EQ(Active().ProgressString(), "1/5");
    }
}

TEST_F(ChallengeManagerTest, AnOlderVersionsCollectedChallengesGoToTheBackEndOnce) {
    StorageManager::SetLocalValue("cm:collected", std::string(R"(["a","b"])"));
    Launch({.standard = {Goal("a"), Goal("b"), Goal("c")}, .random = {}});
    Kill();
    // The second launch must not hand over the old list again, which would show as repeated ids.
    Launch();
    EXPECT_THAT(PlayFabManager::CompletedChallenges(), ElementsAre("a", "b"));
    EXPECT_EQ(Active().challengeId, "c");
}

TEST_F(ChallengeManagerTest, TheVariantsAreChosenOnceAndUnknownOnesAreTheDefault) {
    // The first letter is the Cyrillic es, written as an escape because it looks like a Latin c.
    // With a Latin c this would be another key.
    VariableManager::Pin("\u0441hallengeConfigId", std::string("B"));
    VariableManager::Pin("\u0441hallengeEconomicConfigId", std::string("X"));
    config.ChallengeGroups["B"].standard = {Goal("b1"), Goal("b2")};
    config.ChallengeEconomicDatas["Default"] = {"skip", "finish"};
    Launch({.standard = {Goal("a")}, .random = {}});
    // An empty configuration arrives while the goals are running. The next challenge must still be
    // b2, from the variant chosen at launch.
    PlayFabManager::TitleData().challengeConfig = std::make_shared<ChallengeDataConfig>();
    NotificationManager::PostNotification("PlayFabManager.TitleDataUpdated");

    EXPECT_EQ(CompleteAndCollect(), "b2");
    EXPECT_EQ(ChallengeManager::ChallengeRechargeItemId() + ChallengeManager::ChallengeCompleteItemId(), "skipfinish");
}

TEST_F(ChallengeManagerTest, TheBadgeMarksACompletedChallengeAlsoAfterAKillUntilTheNextRecharges) {
    // The badge is counted from the completed challenge found at launch, as the kill has removed
    // what was heard before.
    const auto count = [] { return managers->badges.GetCountByTypes({BreadcrumbEventType::ChallengeComplete}); };
    Launch({.standard = {Goal("a"), Goal("b", 2)}, .random = {}});
    EXPECT_EQ(count(), 0);
    Gain(5);
    Kill();
    Launch();
    EXPECT_EQ(count(), 1);
    Manager().Collect(Active());
    EXPECT_EQ(count(), 0);
}

TEST_F(ChallengeManagerTest, EveryShippedChallengeCanBeCompletedByItsStatistic) {
    config = *PlayFabManager::TitleData().challengeConfig;
    Launch();
    const std::size_t total = Manager().Challenges()->standard.size() + Manager().Challenges()->random.size();
    std::set<std::string> seen;
    // Ends when an id comes up for the second time. Since templates don't repeat before all have
    // been used, the ids seen by then should be the whole configuration.
    while (seen.insert(Active().challenge().originalId()).second) {
        SCOPED_TRACE(Active().challengeId);
        const std::string key = Active().challenge().parameters.at("statisticKey");
        // The key must match exactly one known statistic; a misspelt one would make a challenge
        // that can't be completed.
        EXPECT_EQ(std::ranges::count(StatisticsKeysHolder::All(), key, &StatisticsKeysHolder::Constant::value), 1);
        Active().Start();
        Gain(Active().Count(), key);
        ASSERT_EQ(Active().state, Completed);
        Manager().Collect(Active());
    }
    EXPECT_EQ(seen.size(), total);
}

TEST_F(ChallengeManagerTest, TheSecondShippedOneRechargesForMinutesSinceANewPlayerIsShownHowToEndThat) {
    Launch(PlayFabManager::TitleData().challengeConfig->ChallengeGroups.at("Default"));
    CompleteAndCollect();
    EXPECT_GE(Active().ChargeTimeRemaining(), 2min);
}

}  // namespace
