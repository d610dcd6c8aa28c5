#include "backend/account_keys.h"
#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/back_end_stage.h"
#include "backend/title_data.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"
#include "services/cloud/social_token.h"
#include "services/local_network.h"

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using testing::AllOf;
using testing::Contains;
using testing::ContainsRegex;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

class BackEndTest : public BackEndStage {
protected:
    void Listen(std::initializer_list<std::string_view> names) {
        for (const std::string_view name : names)
            NotificationManager::AddObserver(name, this, [this](const Notification& n) { heard.emplace_back(n.name); });
    }

    // One of everything that is added up.
    static void Earn() {
        Manager::IncrementStatistic("Wins", 1);
        Manager::RecordSession(Clock::UtcNow());
        Manager::LogCoinReward("LevelUp", 1);
    }

    void ExpectEarned(int times) {
        for (int pass = 0; pass <= times && (pass == 0 || !Store::cloudRequestQueue().empty()); ++pass) SyncNow();
        const Json account = InCloud();
        EXPECT_EQ(StatisticIn(account, "Wins"), times);
        EXPECT_EQ(DataIn(account, "sessionCount"), ToText(times));
        EXPECT_EQ(GemsIn(account), 20 + times);
        EXPECT_EQ(Manager::GetStatistic("Wins"), times);
        EXPECT_EQ(Manager::sessionCount(), times);
        EXPECT_EQ(Manager::CoinBalance(), 20 + times);
    }

    // Until the request has left, and not yet been answered.
    void BeginSync() {
        const std::size_t before = Sent("onSyncClient").size();
        Manager::Sync();
        ASSERT_TRUE(WaitUntil([&] { return Sent("onSyncClient").size() > before; }));
    }

    void SwitchTo(const std::string& customId) {
        Manager::ReloginLoginWithCustomID(customId, true, {});
        Settle();
    }

    std::vector<std::string> heard;
};

// --- The mirror

TEST_F(BackEndTest, OnlyMarkedTablesAreStoredAndTheFrameThatMarksThemIsEnough) {
    Store::statistics()["Unmarked"] = 1;
    Manager::SetFlag("Seen", true);
    Frames();
    EXPECT_FALSE(Store::Save());
    EXPECT_FALSE(Preferences::HasKey("pfm:statistics"));
    Kill();
    EXPECT_EQ(Preferences::GetString("pfm:userFlagQueue"), R"({"Seen":true})");
    EXPECT_TRUE(Manager::GetFlag("Seen"));
}

TEST_F(BackEndTest, StoredTitleDataCountsUnlessTheBuiltInIsNewer) {
    const unsigned builtIn = Manager::TitleData().version;
    for (const auto& [stored, wins] : {std::pair{builtIn - 1, false}, {builtIn, true}}) {
        Store::Set("pfm:titleData", Json::Object{{"version", stored}, {"leagues", R"({"leagues":[]})"}});
        Frames();
        Kill();
        EXPECT_EQ(Manager::TitleData().leagues->leagues.empty(), wins);
        EXPECT_TRUE(Manager::TitleData().aiData);
    }
}

TEST_F(BackEndTest, ALoginReplacesTitleDataThatDiffersAndWhatPointsIntoTheOldOneLasts) {
    const auto builtIn = Manager::TitleData().leagues;
    LogIn();
    EXPECT_EQ(Manager::TitleData().leagues, builtIn) << "it was read again for nothing";

    Store::SetTitleData(TitleData(R"({"leagues": "{\"leagues\": [{\"id\": \"former\"}]}"})"));
    const League& former = Manager::TitleData().leagues->leagues.at(0);
    SwitchTo(AuthorizationManager::CustomID());
    EXPECT_EQ(Manager::TitleData().leagues->leagues.size(), builtIn->leagues.size());
    EXPECT_EQ(former.id, "former");
}

TEST_F(BackEndTest, ADamagedMirrorCostsErrorsAndTheLoginFillsItAgain) {
    LogIn();
    Earn();
    Manager::SetFlag("Seen", true);
    Manager::UpdateExperience(3, 10);
    SyncNow();
    const char* damage[] = {"{\"cut", "7", "[[1],{}]", ""};
    int next = 0;
    for (const char* table :
         {"settings",      "userData",       "settingsQueue",       "cloudRequestQueue", "userFlags",  "userFlagQueue",
          "sessionInfo",   "sessionQueue",   "statisticsQueue",     "highScoreQueue",    "statistics", "pendingUnlocks",
          "unlockedItems", "challengeQueue", "completedChallenges", "leagueInfo",        "currencies", "inventory",
          "offers",        "purchases",      "offersCatalog",       "titleData",         "tags",       "outbox",
          "owner"})
        Preferences::SetString(std::string("pfm:") + table, damage[next++ % 4]);
    Frames();
    Kill();

    LogIn();
    ExpectEarned(1);
    EXPECT_TRUE(Manager::GetFlag("Seen"));
    EXPECT_EQ(Manager::ExperienceLevel(), 3);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("pfm:statisticsQueue")));
}

// --- Logging in

TEST_F(BackEndTest, ALoginLoadsTheDataThenTellsItsSubscribersOnce) {
    Listen({"pfm:stateChanged", "pfm:onClientLogin", "playfabLogin"});
    Manager::onLogin->Add(nullptr, [] { throw std::runtime_error("a faulty subscriber"); });
    Manager::onLogin->Add(this, [this] { heard.push_back(Format("{0} gems", Manager::CoinBalance())); });
    const auto second = Manager::Signin();
    LogIn();
    EXPECT_TRUE(second->complete);
    EXPECT_THAT(heard, ElementsAre("pfm:stateChanged", "pfm:onClientLogin", "20 gems", "playfabLogin"));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
    EXPECT_THAT(Sent("LoginWithCustomID"), SizeIs(1));
    EXPECT_TRUE(Manager::IsNewAccount());

    heard.clear();
    SwitchTo(AuthorizationManager::CustomID());
    EXPECT_THAT(heard, ElementsAre("pfm:onClientLogin"));
    EXPECT_FALSE(Manager::IsNewAccount());
}

TEST_F(BackEndTest, ALoginThatFailsOrMakesNoSenseIsAnErrorAndTheNextOneWorks) {
    Manager::LogEvent("first");
    Manager::LogEvent("second");
    for (const char* answer : {"null", "{}", R"({"PlayFabId":"A"})", R"({"InfoResultPayload":[1]})"}) {
        forgedAnswers["LoginWithCustomID"] = Json::Parse(answer);
        const auto login = Manager::Signin();
        Settle();
        EXPECT_TRUE(login->error) << answer;
        EXPECT_FALSE(Manager::IsLoggedIn()) << answer;
        EXPECT_THAT(TakeErrors(), Not(IsEmpty())) << answer;
    }
    forgedAnswers.clear();
    LogIn();
    ASSERT_THAT(Sent("WritePlayerEvent"), SizeIs(2));
    EXPECT_EQ(Sent("WritePlayerEvent")[0]["EventName"], "first");
}

TEST_F(BackEndTest, UserDataThatCannotBeReadCostsNeitherTheLoginNorTheFlags) {
    LogIn();
    Manager::SetFlag("Seen", true);
    Settle();
    Manager::SetUserData({{"clientConfig", "{"}, {"flags", "oops"}});
    Settle();
    Kill();
    LogIn();
    EXPECT_TRUE(Manager::GetFlag("Seen"));
    EXPECT_THAT(TakeErrors(), SizeIs(2));
}

TEST_F(BackEndTest, AnswersThatMakeNoSenseWipeNothingAndDoubleNothing) {
    LogIn();
    Manager::UnlockItem("unlock.Redeal");
    Manager::LeagueAddMedals(1);
    int earned = 0;
    for (const char* answer : {"null", "{}", "[1]", R"({"Statistics":{"Wins":"many"},"Inventory":3,"Catalog":3})",
                               R"({"UserData":{"leagueType":{"Value":"difficultyLevel04"},"sessionCount":{"Value":"x"}},
              "progress":{"leagueType":"none"}})"}) {
        Settle();
        Kill();
        for (const char* name : {"onClientLogin2", "onSyncClient", "onLogCoinReward", "GetUserInventory",
                                 "GetCatalogItems", "GetPlayerTags", "getEventsToRecord"})
            forgedAnswers[name] = Json::Parse(answer);
        Earn();
        ++earned;
        LogIn();
        bool passEnded = false;
        Manager::Sync([&] { passEnded = true; });
        Manager::ReloadInventory();
        Settle();
        EXPECT_TRUE(passEnded) << answer;
        EXPECT_EQ(Manager::GetStatistic("Wins"), earned) << answer;
        EXPECT_EQ(Manager::GetItemBalance("powerup.Redeal"), 3) << answer;
        EXPECT_THAT(Manager::UnlockedItems(), ElementsAre("unlock.Redeal")) << answer;
        EXPECT_EQ(Manager::LeagueInfo(), LeagueInfo("difficultyLevel01", "difficultyLevel02", 1)) << answer;
        EXPECT_THAT(TakeErrors(), Not(IsEmpty())) << answer;
    }
    forgedAnswers.clear();
    ExpectEarned(earned);
}

// --- Synchronising

TEST_F(BackEndTest, APassComesEveryTwoMinutesAndAtAPauseUnlessItIsHeld) {
    LogIn();
    Wait(119);
    EXPECT_THAT(Sent("onSyncClient"), IsEmpty());
    Wait(1.5);
    ASSERT_THAT(Sent("onSyncClient"), SizeIs(1));
    EXPECT_EQ(Sent("onSyncClient")[0].Dump(),
              R"({"progress":{"leagueType":"difficultyLevel01","leagueMedals":0,"leagueIndex":1,"challenges":[]}})");

    Manager::SetSyncPaused(true);
    Running().SetPaused(true);
    Running().SetPaused(false);
    Settle();
    EXPECT_THAT(Sent("onSyncClient"), SizeIs(1));
    Manager::SetSyncPaused(false);
    Settle();
    EXPECT_THAT(Sent("onSyncClient"), SizeIs(2));
}

TEST_F(BackEndTest, ManySessionsAreSentAsThree) {
    const UtcTime noon = Clock::UtcNow();
    LogIn();
    for (const auto before : {1h, 5h, 3h, 2h, 4h}) Manager::RecordSession(noon - before + 7ms);
    SyncNow();
    EXPECT_EQ(Sent("onSyncClient")[0]["sessions"].Dump(), R"([{"date":"2025-01-15T07:00:00.007Z","count":1},)"
                                                          R"({"date":"2025-01-15T08:00:00.007Z","count":3},)"
                                                          R"({"date":"2025-01-15T11:00:00.007Z","count":1}])");
    EXPECT_EQ(Manager::sessionCount(), 5);
}

TEST_F(BackEndTest, WhatChangesDuringAPassOutlivesItsAnswer) {
    LogIn();
    const auto change = [](int round) {
        Earn();
        Manager::SetStatisticValue("LastWinGameInRoundsNumber", 10 - round);
        Manager::SetHighScoreStatistic("Best", 10 * round);
        Manager::SetIntValue("Slot", round);
        Manager::CompleteChallenge(Format("challenge{0}", round));
    };
    change(1);
    BeginSync();
    change(2);
    for (int pass = 0; pass < 2; ++pass) {
        Settle();
        EXPECT_EQ(Manager::GetStatistic("Wins"), 2);
        EXPECT_EQ(Manager::GetStatistic("LastWinGameInRoundsNumber"), 8);
        EXPECT_EQ(Manager::GetHighScoreStatistic("Best"), 20);
        EXPECT_EQ(Manager::GetIntValue("Slot"), 2);
        EXPECT_THAT(Manager::CompletedChallenges(), UnorderedElementsAre("challenge1", "challenge2"));
        Manager::Sync();
    }
    ExpectEarned(2);
    EXPECT_THAT(Sent("onSyncClient").back().Members(), SizeIs(1)) << "nothing is left to send";
    EXPECT_EQ(StatisticIn(InCloud(), "LastWinGameInRoundsNumber"), 8);
}

TEST_F(BackEndTest, MedalsWonDuringALoadOrAPassAreKept) {
    LogIn();
    BeginSync();
    Manager::LeagueAddMedals(1);
    Settle();
    Manager::StartLoadUserData({});
    Manager::LeagueAddMedals(1);
    Settle();
    EXPECT_EQ(Manager::LeagueInfo().medalCount, 2);

    Manager::LeagueLevelUp("difficultyLevel02");
    Settle();
    EXPECT_EQ(DataIn(InCloud(), "leagueType"), "difficultyLevel02");
}

TEST_F(BackEndTest, NothingUnderWayIsSentAgain) {
    Earn();
    LogIn();
    Manager::IncrementStatistic("Wins", -1);
    LocalNetwork::SetCondition(Condition::Slow);
    BeginSync();
    Manager::StartLoadUserData({});
    Manager::Sync();
    Wait(2);
    LocalNetwork::SetCondition(Condition::Working);
    Settle();
    EXPECT_FALSE(Sent("onClientLogin2").back().Contains("stats"));
    EXPECT_THAT(Sent("onLogCoinReward"), SizeIs(1));
    EXPECT_EQ(StatisticIn(InCloud(), "Wins"), 0);
}

TEST_F(BackEndTest, WhatWasTakenButNeverConfirmedCountsOnce) {
    LogIn();
    lostAnswers = {"onSyncClient", "onLogCoinReward"};
    for (int i = 0; i < 3; ++i) {
        Earn();
        SyncNow();
    }
    lostAnswers.clear();
    ExpectEarned(3);
    TakeErrors();
}

TEST_F(BackEndTest, WhatSeveralRunsCouldNotSendAddsUpEvenIfTheQueueIsDamaged) {
    int wins = 0;
    for (const bool isDamaged : {false, true}) {
        SCOPED_TRACE(isDamaged);
        LogIn();
        Manager::IncrementStatistic("Streak", 3);
        SyncNow();
        LocalNetwork::SetCondition(Condition::Offline);
        for (const int change : {-3, 1, -1}) {
            Manager::IncrementStatistic("Streak", change);
            Manager::IncrementStatistic("Wins", 1);
            ++wins;
            SyncNow();
            Kill();
            LocalNetwork::SetCondition(Condition::Offline);
            Manager::sharedManager();  // seals what the last run has left
            Frames();
        }
        if (isDamaged) Preferences::SetString("pfm:statisticsQueue", "{\"cut");
        Frames();
        Kill();
        lostAnswers = {"onSyncClient"};  // so that only the load confirms anything
        LogIn();
        Kill();
        lostAnswers.clear();
        LogIn();
        SyncNow();
        const Json account = InCloud();
        EXPECT_EQ(std::pair(Manager::GetStatistic("Streak"), Manager::GetStatistic("Wins")), std::pair(0, wins));
        EXPECT_EQ(std::pair(StatisticIn(account, "Streak"), StatisticIn(account, "Wins")), std::pair(0, wins));
    }
    TakeErrors();
}

TEST_F(BackEndTest, AKillBetweenAnyTwoFramesOfALoginAndASyncLosesAndDoublesNothing) {
    int runs = 0;
    for (bool wasCutShort = true; wasCutShort; ++runs) {
        Earn();
        Manager::SetFlag(Format("flag{0}", runs), true);
        Manager::Signin();
        Manager::Sync([&] { wasCutShort = false; });
        Frames(runs + 1);
        Kill();
        EXPECT_EQ(Manager::GetStatistic("Wins"), runs + 1);
    }
    EXPECT_GT(runs, 3);
    // The rest of the road, with a backlog that is as long in each run.
    for (int frames = 1; frames < 16; ++frames, ++runs) {
        LogIn();
        Earn();
        Manager::SetFlag(Format("flag{0}", runs), true);
        Manager::Sync();
        Frames(frames);
        Kill();
    }
    LogIn();
    ExpectEarned(runs);
    EXPECT_THAT(Json::Parse(DataIn(InCloud(), "flags")).Items(), SizeIs(runs));
}

TEST_F(BackEndTest, PreferencesFromTheLastGoodCopyAddOnlyWhatTheCloudLacks) {
    const auto file = Files::PathOf(Folder::Persistent, "preferences.db");
    LogIn();
    for (const bool wasSentSince : {true, false}) {
        LocalNetwork::SetCondition(Condition::Offline);
        Earn();
        Manager::SetIntValue("Slot", 1);
        SyncNow();
        Earn();
        Settle();
        Kill();
        Preferences::Load();  // makes the copy
        if (wasSentSince) {
            LogIn();
            Manager::SetIntValue("Slot", 2);
            ExpectEarned(2);
        }
        Kill();
        std::filesystem::remove(file);
        std::filesystem::remove(file.string() + "-wal");
        Kill();
        ASSERT_TRUE(Preferences::WasRestored());
        Earn();
        LogIn();
        ExpectEarned(wasSentSince ? 3 : 6);
        EXPECT_EQ(Manager::GetIntValue("Slot"), 2);
    }
    TakeErrors();
}

TEST_F(BackEndTest, ARunThatCouldNotSaveHidesNothingThatIsEarnedLater) {
    const std::string file = Files::PathOf(Folder::Persistent, "preferences.db"), stored = file + ".stored";
    const auto copy = [](const std::string& from, const std::string& to) {
        for (const char* part : {"", "-wal"}) {
            std::filesystem::remove(to + part);
            if (std::filesystem::exists(from + part)) std::filesystem::copy(from + part, to + part);
        }
    };
    LogIn();
    Kill();
    copy(file, stored);
    LogIn();
    Earn();
    ExpectEarned(1);
    Kill();
    copy(stored, file);
    Kill();
    LogIn();
    Earn();
    ExpectEarned(2);
}

TEST_F(BackEndTest, WhoeverIsFurtherAlongDecidesTheExperience) {
    using Experience = std::pair<int, int>;
    const struct {
        Experience device, cloud, both;
        std::vector<std::string> heard;
    } cases[] = {
        {{5, 60}, {5, 40}, {5, 60}, {}},
        {{5, 40}, {5, 60}, {5, 60}, {"ExperienceUpdated"}},
        {{5, 60}, {6, 40}, {6, 40}, {"LevelUpdated", "ExperienceUpdated"}},
        {{6, 10}, {5, 60}, {6, 10}, {}},
        {{5, 10}, {5, 9'000'000}, {5, 10}, {}},
    };
    Listen({"LevelUpdated", "ExperienceUpdated"});
    LogIn();
    for (const auto& c : cases) {
        Manager::UpdateUserStatistics({{"experienceLevel", c.cloud.first}, {"experiencePoints", c.cloud.second}}, {});
        Settle();
        LocalNetwork::SetCondition(Condition::Offline);
        Manager::UpdateExperience(c.device.first, c.device.second);
        LocalNetwork::SetCondition(Condition::Working);
        heard.clear();
        SyncNow();
        const Json account = InCloud();
        EXPECT_EQ(Experience(Manager::ExperienceLevel(), Manager::ExperiencePoints()), c.both);
        EXPECT_EQ(Experience(StatisticIn(account, "experienceLevel"), StatisticIn(account, "experiencePoints")),
                  c.both);
        EXPECT_EQ(heard, c.heard);
    }
}

TEST_F(BackEndTest, TheLastWordOnAFlagHolds) {
    LogIn();
    Manager::SetFlag("Kept", true);
    Manager::SetFlag("Dropped", true);
    Settle();
    Manager::SetFlag("Kept", false);  // under way
    Manager::SetFlag("Kept", true);
    Settle();
    EXPECT_EQ(DataIn(InCloud(), "flags"), R"(["Dropped","Kept"])");

    LocalNetwork::SetCondition(Condition::Offline);
    Manager::SetFlag("Dropped", false);
    Manager::SetFlag("Kept", false);
    Manager::SetFlag("Kept", true);
    Settle();
    LocalNetwork::SetCondition(Condition::Working);
    SyncNow();
    EXPECT_EQ(DataIn(InCloud(), "flags"), R"(["Kept"])");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed to update flags: ")));
}

TEST_F(BackEndTest, ATagMatchesByItsEndUnlessTheNameHasAPoint) {
    Store::SetPlayerTags({"title.A1.Debug"});
    EXPECT_TRUE(Manager::HasPlayerTag("Debug"));
    EXPECT_TRUE(Manager::HasPlayerTag("title.A1.Debug"));
    EXPECT_FALSE(Manager::HasPlayerTag("A1.Debug"));
    EXPECT_FALSE(Manager::HasPlayerTag("title"));
}

// --- Two accounts

TEST_F(BackEndTest, NothingOfOneAccountLandsInAnother) {
    for (const bool afterRestart : {false, true}) {
        const std::string other = Format("other-{0}", afterRestart);
        LogIn();
        Manager::UpdateUserName("Maple", {}, {});
        Manager::UpdateExperience(4, 10);
        Settle();
        LocalNetwork::SetCondition(Condition::Offline);
        Earn();
        Manager::SetFlag("Seen", true);
        Manager::UnlockItem("unlock.Redeal");
        Manager::CompleteChallenge("challenge1");
        Manager::LeagueLevelUp("difficultyLevel03");
        Settle();
        LocalNetwork::SetCondition(Condition::Slow);
        Manager::CollectCoinReward(500);  // its answer comes after the switch
        LocalNetwork::SetCondition(Condition::Working);
        if (afterRestart) Kill();

        SwitchTo(other);
        SyncNow();
        const Json account = InCloud(other);
        EXPECT_EQ(GemsIn(account), 20);
        EXPECT_EQ(StatisticIn(account, "Wins"), 0);
        EXPECT_EQ(StatisticIn(account, "experienceLevel"), 1);
        EXPECT_EQ(DataIn(account, "leagueType"), "difficultyLevel01");
        EXPECT_THAT(account.Dump(), Not(ContainsRegex("Seen|unlock.Redeal|challenge1")));
        EXPECT_EQ(Manager::CoinBalance(), 20);
        EXPECT_FALSE(Store::playerProfile());

        SwitchTo(AuthorizationManager::CustomID());
        EXPECT_EQ(Manager::ExperienceLevel(), 4);
        EXPECT_EQ(Store::playerProfile().value().DisplayName, "Maple");
    }
    TakeErrors();
}

TEST_F(BackEndTest, AMirrorThatMissedItsLoadCannotLowerTheAccount) {
    SwitchTo("veteran");
    Manager::UpdateExperience(9, 10);
    SwitchTo("beginner");
    lostAnswers = {"onClientLogin2"};
    SwitchTo("veteran");
    Manager::UpdateExperience(1, 5);
    SyncNow();
    EXPECT_EQ(StatisticIn(InCloud("veteran"), "experienceLevel"), 9);
    EXPECT_EQ(Manager::ExperienceLevel(), 9);
    EXPECT_THAT(TakeErrors(), AllOf(SizeIs(2), Each(HasSubstr("Error executing onClientLogin: "))));
}

TEST_F(BackEndTest, AMissedLoadIsMadeUpForAfterTheNextPassThatGetsThrough) {
    SwitchTo("former");
    for (const bool isUnreadable : {false, true}) {
        lostAnswers = {"onSyncClient", isUnreadable ? "" : "onClientLogin2"};
        if (isUnreadable) forgedAnswers["onClientLogin2"] = "no account";
        SwitchTo(Format("next {0}", isUnreadable));
        SyncNow();
        const std::size_t loads = Sent("onClientLogin2").size();
        EXPECT_TRUE(AccountKeys::AwaitsLoad());
        EXPECT_THAT(TakeErrors(), SizeIs(2));

        lostAnswers.clear();
        forgedAnswers.clear();
        SyncNow();
        EXPECT_EQ(Manager::CoinBalance(), 20);
        EXPECT_FALSE(AccountKeys::AwaitsLoad());
        SyncNow();
        EXPECT_THAT(Sent("onClientLogin2"), SizeIs(loads + 1));
    }
}

TEST_F(BackEndTest, GemsThatCouldNotBeFetchedComeWithTheNextPass) {
    LogIn();
    Manager::AddUserVirtualCurrency("GM", 5, {});
    lostAnswers = {"GetUserInventory"};
    Manager::ReloadInventory();
    Settle();
    ASSERT_EQ(Manager::CoinBalance(), 20);

    lostAnswers.clear();
    SyncNow();
    EXPECT_EQ(Manager::CoinBalance(), 25);
    SyncNow();
    EXPECT_THAT(Sent("GetUserInventory"), SizeIs(2));
}

TEST_F(BackEndTest, WhileAnotherAccountIsVisitedTheGameStaysWithItsOwn) {
    const std::string token = services::FacebookTokenOf("someone");
    SwitchTo("theirs");
    const std::string theirId = Manager::PlayFabId();
    Manager::LinkFacebookID(token, false, {}, {});
    Settle();
    SwitchTo("ours");

    std::string visited;
    Manager::LoginWithFacebookID(token, {}, [&](const LoginResult& result) { visited = result.PlayFabId; }, {});
    Settle();
    Earn();
    SyncNow();
    EXPECT_EQ(visited, theirId);
    EXPECT_EQ(StatisticIn(InCloud("ours"), "Wins"), 1);
    EXPECT_EQ(GemsIn(InCloud("theirs")), 20);

    Manager::LinkCustomID("ours", {}, {});
    Settle();
    SwitchTo("ours");
    EXPECT_EQ(Manager::PlayFabId(), theirId);
    EXPECT_TRUE(Manager::HasLoggedInWithFacebook());
    EXPECT_THAT(Logged(), Each(Not(HasSubstr(token))));
}

}  // namespace
