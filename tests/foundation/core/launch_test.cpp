/*
 * Takes the whole program from its first scene to the table and checks what can hold it up on the
 * way: loading variables, comparing versions, the update prompt and the debug panel. Settings are
 * written before Start, because the launch reads them as it runs, and Restart begins another run
 * on the same stored data. The later cases check what survives between such runs and how a session
 * recognises a changed version.
 */
#include "analytics/system_info_manager.h"
#include "analytics/variable_manager.h"
#include "debug/debug_on_prelauch_scene.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/storage_manager.h"
#include "lobby/levels/unlock_manager.h"
#include "lobby/levels/user_info.h"
#include "round/powerups/powerup_manager.h"
#include "services/local_network.h"
#include "stage/stage.h"

namespace {

using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* kPrompt = "NEW VERSION";
constexpr const char* kTimeOut = "Variables loading time out. Checking versions with cached variables";

class LaunchTest : public Stage {
protected:
    // From the next start on.
    static void ServeVersions(std::string minimal, std::string recommended) {
        // The version numbers sit among the analytics variables, so they reach the launch along
        // with the variables it waits for.
        const Json variables = Json::Object{{"versionMinimal", minimal}, {"versionRecommended", recommended}};
        const Json settings = Json::Object{{"analytics", Json::Object{{"variables", variables}}}};
        Files::Write(Files::PathOf(Folder::Persistent, "services.json"), settings.Dump());
    }
    static void TurnDebugOn() { Preferences::SetInt("IsTestFlightBuildOverride", 1); }
    bool GetsPastLaunch(double seconds = 3) {
        return WaitUntil([] { return Scenes::CurrentName() != "Launch"; }, seconds);
    }
    // The log is counted over the whole test, restarts included, so callers with several launches
    // must expect growing totals.
    int TimesLogged(const std::string& text) const { return static_cast<int>(std::ranges::count(Logged(), text)); }
};

TEST_F(LaunchTest, LeadsPastTheSplashToTheTableWithinFourSeconds) {
    std::vector<std::string> scenes;
    Scenes::OnLoaded().Add(this, [&](const std::string& name) { scenes.push_back(name); });
    EXPECT_FALSE(ProviderManager::GetManager<IUnlockManager>());
    StartAtTable();
    // The callback refers to a local list, so it must be gone before the test body ends.
    Scenes::OnLoaded().RemoveOwner(this);

    EXPECT_THAT(scenes, ElementsAre("Launch", "Main", "Lobby", "GameHearts"));
    EXPECT_LT(Clock::RealTime(), 4);
    EXPECT_EQ(AppController::State(), AppController::ApplicationState::GameInProgress);
    EXPECT_TRUE(ProviderManager::GetManager<IUnlockManager>());
    EXPECT_TRUE(ProviderManager::GetManager<IPowerupManager>());
    // Even at the table nothing is found under this interface, so callers must cope with an empty
    // result.
    EXPECT_FALSE(ProviderManager::GetManager<IUserInfo>());
}

TEST_F(LaunchTest, ManagersAreInitialisedInTheirOrder) {
    TurnDebugOn();
    // Registered before the start, this adds a last line to the log, which proves that the
    // notification comes after the final manager.
    NotificationManager::AddObserver("ApplicationStarted", [](const Notification&) { Log::Info("Initialize <end>"); });
    Start();
    ASSERT_TRUE(GetsPastLaunch());

    std::vector<std::string> order;
    // The name begins after "Initialize ", which is 11 characters long, and runs up to a closing
    // tag. The "<end>" line has no "</", so find gives npos and substr simply takes the rest of
    // the line.
    for (const std::string& line : Logged())
        if (const auto at = line.find("Initialize "); at != std::string::npos)
            order.push_back(line.substr(at + 11, line.find("</", at) - at - 11));
    EXPECT_EQ(Join(order, ", "),
              "SoundData, Validate Prefab, Breadcrumb controller, statisticmanager, Analytic, AdManager, GoalsSystem, "
              "Tutorial Manager, SessionManager, Atrubution manager, OneSignal, PopupManager, Tournament, "
              "WindowManager, HeartsSceneManager, PlayerPro, UserInfo, Autorizaation, PowerUp, Purchase Manager, "
              "Currency Manager, Ftue, DailyLaunch, LocalNotificaton, Localization, PlayerProfile, AI, "
              "BonusRewardController, FreeStoreManager, PowerStoreMAnager, Unlock Manager, <end>");
}

TEST_F(LaunchTest, WaitsForTheVariablesForAtMostFiveSeconds) {
    int timeOuts = 0, launches = 0;
    for (const auto& [condition, answers] : {std::pair{Condition::Slow, true},
                                             {Condition::Silent, false},
                                             {Condition::Error, false},
                                             {Condition::Offline, false}}) {
        // Each round needs a fresh run, because the waiting time is read from a clock that starts
        // again with the program.
        Restart();
        LocalNetwork::SetCondition(condition);
        Start();
        ASSERT_TRUE(GetsPastLaunch(6));
        EXPECT_NEAR(Clock::RealTime(), answers ? LocalNetwork::kSlowSeconds : 5, 0.2);
        // Only the three conditions without a usable answer add a time-out, so the expected totals
        // are 0, 1, 2 and 3, while the launch count below rises every time.
        EXPECT_EQ(TimesLogged(kTimeOut), timeOuts += !answers);
        EXPECT_EQ(TimesLogged("[Hearts] Version Check Skip4"), ++launches);
    }
}

TEST_F(LaunchTest, ARecommendedVersionIsOfferedOnce) {
    // The running version lies between the two, so it may go on but is offered the newer one.
    ServeVersions("0.1", "900.5");
    Start();
    ASSERT_TRUE(WaitFor(kPrompt));
    EXPECT_FALSE(SceneObject::FindNamed("CloseButton"));
    // Six seconds is longer than the wait for variables, so it is the open prompt that holds the
    // launch, not a late answer.
    EXPECT_FALSE(GetsPastLaunch(6));
    EXPECT_EQ(TimesLogged(kTimeOut), 0);
    Tap("CONTINUE");
    EXPECT_TRUE(GetsPastLaunch());

    Restart();
    Start();
    EXPECT_TRUE(GetsPastLaunch());

    // CONTINUE silences only the version it was pressed for; 900.6 is a new one and is offered
    // again.
    ServeVersions("0.1", "900.6");
    Restart();
    Start();
    EXPECT_TRUE(WaitFor(kPrompt, 3));
}

TEST_F(LaunchTest, BelowTheMinimalVersionOnlyTheStoresPageIsOpenEvenOffline) {
    // Having declined version 900 before must not silence the prompt once 900 is the minimum.
    Preferences::SetString("DontRemind", "900");
    ServeVersions("900", "900");
    Start();
    ASSERT_TRUE(WaitFor(kPrompt));
    EXPECT_FALSE(Shows("CONTINUE"));
    Tap("UPDATE");
    ASSERT_TRUE(WaitFor("THANK YOU", 1));
    Tap("OK");
    // Coming back from the store leaves the prompt in place, with UPDATE still working.
    EXPECT_FALSE(GetsPastLaunch());
    EXPECT_TRUE(CanTap("UPDATE"));

    Restart();
    TurnDebugOn();
    // With no network the minimum must come from the variables cached by the run before. Debug
    // mode adds the close button, the one way past the prompt here.
    LocalNetwork::SetCondition(Condition::Offline);
    Start();
    ASSERT_TRUE(WaitFor(kPrompt));
    Tap(SceneObject::FindNamed("CloseButton"));
    EXPECT_TRUE(GetsPastLaunch());
}

TEST_F(LaunchTest, AVersionThatIsNoNumberDoesNotLockThePlayerOut) {
    // A minimum of 900 alone would block the launch. The unreadable recommended version makes the
    // whole check fail, and a failed check logs an error and lets the player in.
    ServeVersions("900", "900.x");
    Start();
    EXPECT_TRUE(GetsPastLaunch());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("900.x")));
}

TEST_F(LaunchTest, VersionsCompareAsNumbers) {
    const auto meets = Ombrix::BundleVersionUtils::DoesVersionMeetMinimum;
    // Compared as text, "1.10.0" would come before "1.9.5".
    EXPECT_TRUE(meets("1.10.0", "1.9.5"));
    // Four parts count, with absent ones taken as 0, so the fifth part, 7, is ignored.
    EXPECT_TRUE(meets("1.3", "1.3.0.0.7"));
    // A large lower part must not carry into the higher ones: packed into a byte each, 70000 would
    // spill over and make this version greater than 2.
    EXPECT_TRUE(meets("2", "1.255.255.70000"));
    EXPECT_FALSE(meets("1.2.9", "1.3"));
    EXPECT_FALSE(meets("1.3.0.4", "1.3.0.5"));
    // An empty text, an empty part and a negative part are refused instead of being read as 0.
    for (const char* text : {"", "1..2", "-1"}) EXPECT_THROW(meets("1", text), std::invalid_argument) << text;
}

TEST_F(LaunchTest, TheDebugPanelHoldsTheLaunchInDebugModeOnly) {
    TurnDebugOn();
    Start();
    SceneObject::Find<DebugOnPrelauchScene>()->isDebugWaitFlagEnabled = true;
    EXPECT_FALSE(GetsPastLaunch());
    // The wait flag is still set, but it counts only in debug mode, which is checked again while
    // waiting, so the launch goes on within a tenth of a second.
    Preferences::DeleteKey("IsTestFlightBuildOverride");
    EXPECT_TRUE(GetsPastLaunch(0.1));
}

TEST_F(LaunchTest, ARestartFindsEverySettingAgainUnlessTheApplicationWasReset) {
    StartLoggedIn();
    EXPECT_TRUE(SessionManager::IsFirstSession());
    LocalUserSettings::SetLastSelectedTabPanel("stats");
    LocalUserSettings::SetPreferredLanguage(SystemLanguage::German);
    StorageManager::SetLocalValue("volumeLevel", 1);
    StorageManager::SetLocalFlag("seen", true);

    Restart();
    // Asked before the second launch begins and with 0 as the fallback, so 25 shows that the value
    // is already at hand.
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore_Quick", 0), 25);
    StartLoggedIn();
    EXPECT_EQ(SessionManager::SessionCount(), 2);
    EXPECT_FALSE(SessionManager::IsNewVersion());
    EXPECT_EQ(LocalUserSettings::lastSelectedTabPanel(), "stats");
    EXPECT_EQ(LocalUserSettings::PreferredLanguage(), SystemLanguage::German);
    EXPECT_EQ(StorageManager::LocalValue<int>("volumeLevel"), 1);
    EXPECT_TRUE(StorageManager::LocalFlag("seen"));

    AppController::ResetApplication();
    EXPECT_TRUE(Program::WantsToQuit());
    // A value stored between the reset and the actual quit must not bring the erased settings back
    // with it.
    StorageManager::SetLocalValue("storedAtTheQuit", 1);
    Restart();
    EXPECT_FALSE(StorageManager::LocalFlag("seen"));
    EXPECT_EQ(SessionManager::SessionCount(), 0);
}

TEST_F(LaunchTest, TellsWhatIsNewSinceTheLastVersion) {
    const std::string current = System::GameVersion();
    const auto parts = Split(current, '.');
    // Each row gives the stored version and the three answers expected. A new major version counts
    // as a new minor one too, even when the minor number is unchanged, as in the row with 77 in
    // front.
    const struct {
        Json last;
        bool isNew, major, minor;
    } cases[] = {
        {current, false, false, false},
        {Format("{0}.{1}.77", parts[0], parts[1]), true, false, false},
        {Format("{0}.77.0", parts[0]), true, false, true},
        {Format("77.{0}.0", parts[1]), true, true, true},
        {"77", true, true, true},
        {5, true, true, true},
    };
    // With no version stored there is nothing to compare with, so a first launch does not count as
    // new.
    SessionManager fresh;
    fresh.Initialize();
    EXPECT_FALSE(SessionManager::IsNewVersion());
    for (const auto& c : cases) {
        SCOPED_TRACE(c.last.Dump());
        StorageManager::SetLocalValue("lastLaunchVersion", c.last);
        // Initialize compares with the stored version and then overwrites it with the current one,
        // so every row has to store its own value first.
        SessionManager sessions;
        sessions.Initialize();
        EXPECT_EQ(SessionManager::IsNewVersion(), c.isNew);
        EXPECT_EQ(SessionManager::IsNewMajorVersion(), c.major);
        EXPECT_EQ(SessionManager::IsNewMinorVersion(), c.minor);
        EXPECT_EQ(StorageManager::LocalValue<std::string>("lastLaunchVersion"), current);
        // The number 5 is not text; it is logged as an error and treated as a version that differs
        // in every part.
        EXPECT_EQ(TakeErrors().size(), c.last.IsText() ? 0u : 1u);
    }
}

}  // namespace
