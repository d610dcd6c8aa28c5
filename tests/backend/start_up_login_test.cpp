/*
 * Runs whole starts of the application against a simulated network and checks which account the
 * player ends up with. A test sets how the cloud host behaves, starts or restarts, waits for
 * scenes or login handlers, and then reads the result from PlayFabManager and
 * AuthorizationManager. What survives a restart is the preferences on the device and the account
 * in the cloud, so tests wipe or write one of them to show where a value comes from. Errors that a
 * test provokes are taken from the log with TakeErrors and compared there.
 */
#include "backend/account_records.h"
#include "backend/adas_account.h"
#include "backend/authorization_manager.h"
#include "backend/authorization_service.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "engine/system/database.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "game/model/game_data.h"
#include "lobby/leagues/league_info.h"
#include "services/cloud/cloud_session.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using services::CloudSession;
using services::Condition;
using services::LocalNetwork;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

class StartUpLogin : public Stage {
protected:
    static AuthorizationManager& Authorization() { return AuthorizationManager::Instance(); }
    static void SetCloud(Condition condition) { LocalNetwork::SetCondition(CloudSession::kHost, condition); }

    // The handler writes into scenes by reference, so listener is declared after it and is
    // destroyed before it. A timed-out wait does not stop the test: the list may then hold fewer
    // than three names, and a caller's at(2) throws.
    std::vector<std::string> ScenesOfAStart() {
        std::vector<std::string> scenes;
        const Trackable listener;
        Scenes::OnLoaded().Add(&listener, [&](const std::string& name) { scenes.push_back(name); });
        StartLoggedIn();
        EXPECT_TRUE(WaitUntil([&] { return scenes.size() >= 3; }));
        return scenes;
    }
    // What the handlers hear, in order.
    std::vector<std::string> LoginProcess(std::string_view choice = {}) {
        // Both handlers hold a copy of the pointer. One that is called after this method has
        // returned still writes into a living list, though the returned copy no longer shows it.
        const auto heard = std::make_shared<std::vector<std::string>>();
        Authorization().StartLoginProcess([=] { heard->push_back("in"); },
                                          [=](const std::string& error) { heard->push_back(error); });
        if (!choice.empty()) Tap(choice);
        Wait(0.5);
        return *heard;
    }
};

TEST_F(StartUpLogin, AFirstStartMakesAnAccountAndASecondFindsAllThatWasEarned) {
    EXPECT_THAT(ScenesOfAStart(), ElementsAre("Launch", "Main", "GameHearts"));
    Wait(1);
    EXPECT_TRUE(GameData::currentGameInfoForPlay->isTutorialGame);
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    EXPECT_TRUE(PlayFabManager::IsNewAccount());
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    const std::string account = PlayFabManager::PlayFabId(), customId = AuthorizationManager::CustomID();
    EXPECT_THAT(customId, testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));

    for (const char* name : {"TotalGameStartedCount", "GameCompletionCounter"})
        PlayFabManager::IncrementStatistic(name, 2);
    // A new account has 20 coins, so these 5 make the 25 that are expected after the restarts.
    PlayFabManager::LogCoinReward("LevelUp", 5);
    PlayFabManager::SetFlag("seen", true);
    PlayFabManager::UpdateExperience(3, 17);
    PlayFabManager::LeagueLevelUp("difficultyLevel02");
    PlayFabManager::LeagueAddMedals(1);
    Frames(10);
    Restart();
    EXPECT_EQ(ScenesOfAStart().at(2), "Lobby");

    // The id alone brings it all back.
    Restart();
    // Wiping the preferences and putting back just the id leaves the cloud as the source of the
    // coins, statistics, experience, league and flag checked below.
    Preferences::DeleteAll();
    Preferences::SetString("pfm:loginIdentifier", customId);
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    Restart();
    StartLoggedIn();
    EXPECT_EQ(PlayFabManager::PlayFabId(), account);
    EXPECT_FALSE(PlayFabManager::IsNewAccount());
    EXPECT_EQ(PlayFabManager::CoinBalance(), 25);
    EXPECT_EQ(PlayFabManager::GetStatistic("GameCompletionCounter"), 2);
    EXPECT_EQ(PlayFabManager::ExperienceLevel(), 3);
    EXPECT_EQ(PlayFabManager::ExperiencePoints(), 17);
    // One league step and one medal since the first start: now in 02, next is 03, with 1 medal
    // towards it.
    EXPECT_EQ(PlayFabManager::LeagueInfo(), LeagueInfo("difficultyLevel02", "difficultyLevel03", 1));
    EXPECT_TRUE(PlayFabManager::GetFlag("seen"));
    // Whoever has the id gets the account, so it must not turn up in a log line.
    EXPECT_THAT(Logged(), Each(testing::Not(HasSubstr(customId))));
}

TEST_F(StartUpLogin, ANewPlayerWhoStartsOfflineGetsAnAccountWithoutARestart) {
    SetCloud(Condition::Offline);
    Start();
    ASSERT_TRUE(WaitUntil([] { return Scenes::CurrentName() == "GameHearts"; }));
    Wait(6);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Login process failed. Restarting.")));
    SetCloud(Condition::Working);
    // Retries come ever later, after 5 and then 10 seconds in the retry test of this file, so
    // twelve seconds span the longer gap that may be running when the cloud comes back.
    EXPECT_TRUE(WaitUntil([] { return PlayFabManager::CoinBalance() == 20; }, 12));
    EXPECT_TRUE(PlayFabManager::IsNewAccount());
    EXPECT_EQ(Scenes::CurrentName(), "GameHearts");
}

TEST_F(StartUpLogin, NoAccountIsMadeForAnIdThatIsNotOnDisk) {
    Preferences::SetString(AuthorizationData::kCustomIDKey, "");
    Start();
    const Files::Path cloud = Files::PathOf(Folder::Persistent, "cloud.db");
    ASSERT_TRUE(WaitUntil([] { return !AuthorizationManager::CustomID().empty(); }));
    const std::string id = AuthorizationManager::CustomID();
    // At the moment the id can be read, the cloud has no database yet. The restart without a quit
    // then shows that the id had already been saved; an account made before that could be lost to
    // its player by a kill.
    EXPECT_FALSE(Files::Exists(cloud));
    RestartWithoutQuit();
    EXPECT_EQ(AuthorizationManager::CustomID(), id);
}

TEST_F(StartUpLogin, AFolderFromBeforeThereWereAccountsKeepsItsSettings) {
    {
        // The inner block destroys this connection before the restart, so the application opens a
        // file that nobody else holds.
        Database old(Files::PathOf(Folder::Persistent, "preferences.db"));
        // The value column has no type, so SQLite keeps 12 as a number and 'Day' as text.
        old.Run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        old.Run(
            "INSERT INTO preferences VALUES ('queuedSessionCount', 12), ('backgroundID', 'Day'), ('localSettings', ?)",
            {R"({"$type":"map","volumeLevel":1,"lastLaunchVersion":"1.0.0"})"});
    }
    RestartWithoutQuit();
    StartLoggedIn();
    EXPECT_EQ(SoundSaver::GetCurrentValueSound(), 1);
    EXPECT_EQ(Preferences::GetString("backgroundID"), "Day");
    EXPECT_TRUE(PlayFabManager::IsNewAccount());
}

TEST_F(StartUpLogin, APreparedAccountIsTheSameOnTheDeviceAndInTheCloud) {
    // One line of text for the same seven values, read first from the prepared device and then
    // after a login. League 3 shows up as its next one, difficultyLevel04.
    const auto summary = [] {
        return Format("{0} {1} {2} {3} {4} {5} {6}", PlayFabManager::ExperienceLevel(), PlayFabManager::CoinBalance(),
                      PlayFabManager::LeagueInfo().nextId, PlayFabManager::GetStatistic("Wins"),
                      PlayFabManager::UnlockedItems().size(), PlayFabManager::GetFlag("seen"),
                      PlayFabManager::HasPlayerTag("Debug"));
    };
    PrepareAccount({.level = 2,
                    .gems = 7,
                    .league = 3,
                    .statistics = {{"Wins", 4}},
                    .items = {{"unlock.Redeal", 1}},
                    .flags = {"seen"},
                    .developer = true});
    EXPECT_EQ(summary(), "2 7 difficultyLevel04 4 1 True True");
    StartLoggedIn();
    Frames(5);
    EXPECT_EQ(summary(), "2 7 difficultyLevel04 4 1 True True");
}

TEST_F(StartUpLogin, AFailedLoginIsTriedAgainEverLaterAndItsHandlersRunOnce) {
    PlayFabManager::sharedManager();
    AuthorizationService service;
    std::vector<int> failures;
    Log::OnEntry().Add(&service, [&](const LogEntry& entry) {
        if (Contains(entry.text, "Restarting. error: PlayeFab: "))
            failures.push_back(static_cast<int>(Clock::GameTime()));
    });
    // Simulated seconds: 20 steps of 0.05 each, so 400 of them don't take that long to run.
    const auto pass = [&](int seconds) {
        for (int i = 0; i < seconds * 20; ++i) Running().Step(0.05);
    };
    std::string calls;
    SetCloud(Condition::Offline);
    // A handler that throws comes first, and the second asks for another login from inside its own
    // call. Neither may keep a later handler from running, hence "ab" and a single "faulty" error
    // at the end.
    service.RetryLogin([] { throw std::runtime_error("faulty"); });
    service.RetryLogin([&] {
        calls += 'a';
        service.RetryLogin([&] { calls += 'b'; });
    });
    pass(400);
    // The pauses are 5, 10, 20, 40, 80, 120 and 120 seconds: doubled each time up to a limit of
    // two minutes.
    EXPECT_THAT(failures, ElementsAre(0, 5, 15, 35, 75, 155, 275, 395));
    EXPECT_EQ(calls, "");
    TakeErrors();

    SetCloud(Condition::Working);
    // The last failure was at 395, so the next try is due at 515. These 120 seconds reach 520 and
    // just include it.
    pass(120);
    EXPECT_EQ(calls, "ab");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("faulty")));
}

TEST_F(StartUpLogin, WaitersShareOneLoginAndNoneOfThemHoldsUpTheOthers) {
    std::string heard;
    SetCloud(Condition::Error);
    Authorization().LoginPlayer({}, [](const std::string&) { throw std::runtime_error("faulty"); });
    Authorization().LoginPlayer({}, [&](const std::string& error) {
        heard += error;
        SetCloud(Condition::Working);
        // Two new waiters join while the failed login is still telling its handlers. They must get
        // a fresh login, which now succeeds, and not the old error.
        for (const char waiter : {'1', '2'}) Authorization().LoginPlayer([&heard, waiter] { heard += waiter; }, {});
    });
    Wait(0.5);
    // Nothing waits between this call and the check, so a player who is already logged in has to
    // be answered within the call.
    Authorization().LoginPlayer([&] { heard += '3'; }, {});
    // This is the error "PlayeFab: HTTP 500" followed by the waiters 1, 2 and 3 in the order they
    // asked.
    EXPECT_EQ(heard, "PlayeFab: HTTP 500123");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("faulty")));
}

TEST_F(StartUpLogin, AnEarlierFacebookSignInLeadsBackToItsAccount) {
    const std::string theirs = MakeAdasAccount(Running(), "ada");
    // One process calls the success handler twice. In the cases below the first "in" is constant
    // and the second entry is the outcome of the Facebook sign-in.
    EXPECT_THAT(LoginProcess(), ElementsAre("in", "in"));
    const std::string own = PlayFabManager::PlayFabId();
    const struct {
        Condition network;
        std::string choice, second;
        // Whether the earlier sign-in is still remembered afterwards. Cancelling forgets it, while
        // a network error keeps it for the next start.
        bool asksAgain;
        std::string account;
    } cases[] = {
        {Condition::Working, "CANCEL", "in", false, own},
        {Condition::Error, "Ada Fern", "FB connection: HTTP 500", true, own},
        {Condition::Working, "Milo Thorn", "in", true, own},
        {Condition::Working, "Ada Fern", "in", true, theirs},
    };
    for (const auto& each : cases) {
        LocalUserSettings::SetHasLoggedInToFacebook(true);
        FacebookManager::Signout();
        LocalNetwork::SetCondition("social", each.network);
        EXPECT_THAT(LoginProcess(each.choice), ElementsAre("in", each.second));
        // The bool compares as a number: one error for the failing network, none otherwise.
        EXPECT_EQ(TakeErrors().size(), each.network == Condition::Error);
        EXPECT_EQ(LocalUserSettings::HasLoggedInToFacebook(), each.asksAgain);
        EXPECT_EQ(PlayFabManager::PlayFabId(), each.account);
    }
    // The last case ended in the other account, so these are its coins and not the 20 of a new
    // one.
    EXPECT_EQ(PlayFabManager::CoinBalance(), 777);
    EXPECT_TRUE(Authorization().AccountInfo().LoginedToFacebook());
    EXPECT_TRUE(AuthorizationManager::LoadDataPopupIsAvailable());

    int updates = 0;
    NotificationManager::AddObserver(AuthorizationManager::UPDATE_ACCOUNT_INFO,
                                     [&](const Notification&) { ++updates; });
    Authorization().LogoutFacebook();
    EXPECT_TRUE(WaitFor("Signed out from Facebook!", 1));
    EXPECT_EQ(updates, 1);
    EXPECT_FALSE(Authorization().AccountInfo().LoginedToFacebook() || LocalUserSettings::HasLoggedInToFacebook());

    Authorization().LoginToFacebook({});
    Tap("CANCEL");
    Wait(0.5);
    EXPECT_FALSE(PlayFabManager::HasLoggedInWithFacebook());
}

}  // namespace
