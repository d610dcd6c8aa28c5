/*
 * Drives the debug console through its buttons, fields and tabs against the local cloud, and
 * checks the effect in managers, preferences, logs and on the screen. LogCaptureTest covers the
 * captured log and its overlay alone. ConsoleTest starts in the lobby, in the tutorial or at a
 * table; its Open() brings up a tab, Enter(), Choose() and Work() act on it, and Dismiss() closes
 * a dialog that follows. Debug mode is a stored preference, which the helpers set before the
 * program starts or the table is laid. Tests of buttons that quit call Restart() and look at what
 * has survived.
 */
#include "analytics/variable_manager.h"
#include "backend/authorization_manager.h"
#include "backend/catalog_records.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "debug/debug_console.h"
#include "debug/debug_listener.h"
#include "debug/debug_on_prelauch_scene.h"
#include "debug/form.h"
#include "engagement/ads/ad_manager.h"
#include "engagement/daily_launch_statistics_manager.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "engine/ui/image.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_managers.h"
#include "foundation/util/date_utils.h"
#include "game/model/game_data.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "store/offers/tournament_offer_activator.h"
#include "tournament/tournament_stage.h"
#include "tutorial/arrow_help_on_pass_state.h"
#include "tutorial/tips_manager.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using Manager = PlayFabManager;
using services::Condition;
using services::LocalNetwork;

// The preference outlives a restart of the program, until a test or a reset button removes it.
void ForceDebugMode() { Preferences::SetInt("IsTestFlightBuildOverride", 1); }

class LogCaptureTest : public EngineTest {
protected:
    LogCaptureTest() {
        ForceDebugMode();
        DebugListener::Start();
    }
};

// Lines are wrapped in a colour by their kind. An error's text goes on after a line break, which
// is why only its beginning is compared here.
TEST_F(LogCaptureTest, KeepsTheNewestLinesAndCountsErrors) {
    Log::Warning("w");
    Log::Info("i");
    EXPECT_EQ(DebugListener::Console(), "<color=yellow>WARNING: w</color>\n<color=white>INFO: i</color>\n");
    Log::Error("e");
    TakeErrors();
    EXPECT_TRUE(Contains(DebugListener::Console(), "<color=red>ERROR: e\n"));
    EXPECT_EQ(DebugListener::ErrorCount(), 1);

    std::string fullest;
    // The opening tag, "INFO: " and the closing tag take 13 + 6 + 8 = 27 characters, so this line
    // fills 10000 without its line break. The letter takes two bytes in UTF-8, which shows that
    // characters are counted and not bytes.
    for (int i = 0; i < 10000 - 27; ++i) fullest += "é";
    Log::Info(fullest);
    EXPECT_EQ(DebugListener::Console(), "<color=white>INFO: " + fullest + "</color>\n");
    // One character more and the line is too long by itself. Older lines are dropped whole to make
    // room, and here that leaves nothing.
    Log::Info(fullest + "!");
    EXPECT_EQ(DebugListener::Console(), "");
}

TEST_F(LogCaptureTest, AListenerThatFailsDoesNotFeedItself) {
    int calls = 0;
    // Both listeners throw at each call. One error calls each of them once, which makes 2; if
    // their own failures were passed on to them as new entries, the number would go on climbing.
    for (Event<>* event : {&*DebugListener::onNewLogEntry, &*DebugListener::onNewLogErrorEntry})
        event->Add(nullptr, [&calls] { throw std::runtime_error(ToText(++calls)); });
    Log::Error("first");
    EXPECT_EQ(calls, 2);
    DebugListener::Stop();
    TakeErrors();
}

// Of twelve lines the overlay keeps 3 to 12. The first label holds the newest, and its smaller y
// puts it at the bottom.
TEST_F(LogCaptureTest, TheOverlayShowsTheTenNewestWithTheLastLowest) {
    const Ref<SceneObject> overlay = Templates::Instantiate("InAppConsole");
    for (int i = 1; i <= 12; ++i) Log::Info(Format("line {0}", i));
    overlay->GetBelow<Button>()->Click();
    Frames();
    const auto lines = overlay->FindChild("Messages")->GetAllBelow<Label>();
    ASSERT_EQ(lines.size(), 10u);
    EXPECT_TRUE(lines.front()->Text().starts_with("line 12\n"));
    EXPECT_LT(lines.front()->Object().WorldPosition().y, lines.back()->Object().WorldPosition().y);
}

class ConsoleTest : public WithTournament<TableStage> {
protected:
    // Whatever account is handed in gets the developer mark. The account and debug mode both have
    // to be in place before the login.
    void StartAsDeveloper(Account account = {}) {
        account.developer = true;
        PrepareAccount(account);
        ForceDebugMode();
        StartLoggedIn();
    }

    // Unlike StartAsDeveloper() this turns on debug mode only. A test that needs a developer's
    // account at the table prepares it first.
    void SitDownAsDeveloper(const TableSetup& setup = {}) {
        ForceDebugMode();
        SitDown(setup);
    }

    // The button is tapped only if the console isn't open yet, so a test can change tabs with it
    // too. Where a window may cover the button, tests call DebugConsole::Show() instead.
    void Open(std::string_view tab) {
        if (!SceneObject::Find<DebugConsole>()) Tap(SceneObject::FindNamed("DebugButton"));
        Tap(tab);
        Frames(3);
    }

    // Looks below the console only and takes the first control of that type and name. A missing
    // one throws with its name, so the test fails there and not at a null reference later.
    template <class T>
    static T& Named(std::string_view name) {
        for (const Ref<T>& control : SceneObject::Find<DebugConsole>()->Object().GetAllBelow<T>())
            if (control->Object().Name() == name) return *control;
        throw std::runtime_error("the tab has no " + std::string(name));
    }

    void Enter(std::string_view name, const std::string& text) {
        TextField& field = Named<TextField>(name);
        // The field is emptied first, or the typed text would join what is already there. Enter
        // then hands the text over.
        field.SetText("");
        Tap(field.Object());
        Type(text);
        Press(Key::Enter);
    }

    // A dropdown is set by index, which is found from the option's text. A missing option ends
    // only this helper, not the test, because ASSERT_NE returns from the function it stands in.
    void Choose(std::string_view name, std::string_view option) {
        Dropdown& choice = Named<Dropdown>(name);
        const auto found = std::ranges::find(choice.Options(), option);
        ASSERT_NE(found, choice.Options().end()) << option;
        choice.SetValue(found - choice.Options().begin());
    }

    // And lets the cloud answer.
    void Work(std::string_view button) {
        Tap(button);
        Frames(10);
    }

    // Waits for the dialog to come, goes back and waits until it has gone, so that the next tap
    // doesn't land on it. Several dialogs in a row need one call each, in their order.
    void Dismiss(std::string_view message) {
        ASSERT_TRUE(WaitFor(message, 5));
        Wait(0.6);
        GoBack();
        ASSERT_TRUE(WaitUntilGone(message, 2));
    }

    // Finds a part of a text on the screen, for texts with changing numbers around the part that
    // is known.
    bool ShowsPiece(std::string_view piece) const {
        return std::ranges::any_of(Texts(), [piece](const std::string& text) { return Contains(text, piece); });
    }
    // Compares whole log entries, so a text that is only part of one is not found.
    bool WasLogged(std::string_view text) const { return std::ranges::count(Logged(), text) > 0; }
    static const std::string& Page() { return SceneObject::Find<console::LogView>()->Text(); }

    void LinkFacebook() {
        // The login opens a choice of accounts and returns at once. The tap picks one, and the
        // link is there only when the account info says so.
        AuthorizationManager::Instance().LoginToFacebook([](const auto&) {});
        Tap("Ada Fern");
        ASSERT_TRUE(WaitUntil([] { return AuthorizationManager::Instance().AccountInfo().LoginedToFacebook(); }));
        Wait(1);
    }

    std::optional<std::string> RefusalOf(const char* script) {
        // Three outcomes are told apart: the error's name, nullopt for success, and this text if
        // the script hasn't answered within ten frames. Without it silence would look like
        // success.
        std::optional<std::string> refusal = "no answer";
        Manager::ExecuteCloudScript(script, Json::Object(), [&refusal](const ExecuteCloudScriptResult& result) {
            refusal = result.Error ? std::optional(result.Error->Error) : std::nullopt;
        });
        Frames(10);
        return refusal;
    }
};

TEST_F(ConsoleTest, APlayerHasNeitherButtonNorScriptsUntilTheSettingGivesTheTag) {
    StartAs({.items = {{"unlock.Redeal", 1}}});
    const std::string account = Manager::PlayFabId();
    EXPECT_FALSE(SceneObject::Find<DebugButton>(Among::All));
    EXPECT_EQ(DebugListener::Console(), "");
    for (const char* script :
         {"getAbTestVariableValue", "onResetUser", "onSendTestNotification", "onGrantDebugOffer", "handlerTournaments"})
        EXPECT_EQ(RefusalOf(script), "NotAuthorized") << script;
    TakeErrors();

    // The tag goes to the account that already exists: after the restart the same ID logs in, and
    // a script that was refused before now runs.
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({"backEnd": {"playerTags": ["Debug"]}})");
    Restart();
    StartLoggedIn();
    EXPECT_EQ(Manager::PlayFabId(), account);
    EXPECT_EQ(RefusalOf("onResetUser"), std::nullopt);
    // The callback fills this while the lobby opens the table. The reset has taken the unlocked
    // item away, and one "powerup.Redeal" is there.
    Manager::Items held;
    Manager::ReloadInventory([&held](const Manager::Items& items, const auto&) { held = items; });
    PlayFromLobby();
    EXPECT_EQ(std::ranges::count(held, "unlock.Redeal", &ItemInstance::ItemId), 0);
    EXPECT_EQ(std::ranges::count(held, "powerup.Redeal", &ItemInstance::ItemId), 1);
    Open("General");
    EXPECT_TRUE(Shows(account));
}

TEST_F(ConsoleTest, TheKeyForTheExperienceScreenNeedsDebugMode) {
    SitDown();
    // The same key is pressed twice at the same table, first without debug mode and then with it,
    // so the setting is the only difference.
    for (const bool debug : {false, true}) {
        if (debug) ForceDebugMode();
        Press(Key::U);
        Frames(3);
        EXPECT_EQ(bool(SceneObject::Find<PlayerEarnedExperienceView>(Among::All)), debug);
    }
}

TEST_F(ConsoleTest, TabsKeepTheirStateAndTheLogClearsTheBadge) {
    StartAsDeveloper();
    Log::Error("oh dear");
    TakeErrors();
    const Ref<SceneObject> bug = SceneObject::FindNamed("DebugButton");
    // The badge is the last label below the button. It counts errors, and opening the Console tab
    // sets it back to 0.
    const auto badge = [&] { return bug->GetAllBelow<Label>().back()->Text(); };
    EXPECT_EQ(badge(), "1");

    Open("Catalog");
    Enter("Item id", "kept");
    Open("Console");
    EXPECT_TRUE(Shows("ERROR: oh dear"));
    EXPECT_EQ(badge(), "0");
    // Far more lines than fit are written while the tab is open, so the last one is visible only
    // if the log follows its end.
    for (int i = 0; i < 100; ++i) Log::Info(Format("line {0}", i));
    Frames(2);
    EXPECT_TRUE(Shows("INFO: line 99"));
    // The custom ID is what a device logs in with, so neither the console's log nor the log of any
    // feature may contain it.
    for (const std::string& line : Logged()) EXPECT_FALSE(Contains(line, AuthorizationManager::CustomID())) << line;
    for (const EnumFeatureType feature : EnumValues<EnumFeatureType>())
        EXPECT_FALSE(
            Contains(Join(LogicLogManager::Instance().GetLogByType(feature), ""), AuthorizationManager::CustomID()));
    Open("Catalog");
    EXPECT_TRUE(Shows("kept"));

    GoBack();
    EXPECT_FALSE(SceneObject::Find<DebugConsole>());
    // The console comes back with the tab that was open last, here Catalog with its "Grant offer".
    Tap(bug);
    EXPECT_TRUE(WaitFor("Grant offer", 1));
}

TEST_F(ConsoleTest, GeneralCheatsInTheLobby) {
    StartAsDeveloper({.level = 2});
    Open("General");
    Work("+1000 gems");
    Work("+1000000 gems");
    // A new account starts with 20, and 20 + 1000 + 1000000 makes 1001020.
    EXPECT_EQ(Manager::CoinBalance(), 1'001'020);
    Work("+50 XP");
    EXPECT_EQ(LevelManager::awardedXP(), 50);
    Work("Level -1");
    EXPECT_EQ(LevelManager::level(), 1);
    Tap("Copy");
    EXPECT_TRUE(WasLogged("Setting clipboard"));
    // The caption names the speed that is on, not the one a tap leads to: "Normal" turns the time
    // scale to 2 and "Fast" turns it back to 1.
    Tap("Normal");
    EXPECT_EQ(Clock::TimeScale(), 2);
    Tap("Fast");
    EXPECT_EQ(Clock::TimeScale(), 1);
    // There is no game to leave in the lobby, so the first two must do no harm there.
    for (const char* idle : {"Forfeit", "Go to lobby", "Show banner", "Show interstitial"}) Work(idle);
    EXPECT_TRUE(WasLogged("Shown"));
    Tap("Player page");
    Dismiss("The local cloud has no web portal.");
    Tap("TestFlight: Force ON");
    Tap("TestFlight: Default");
    EXPECT_FALSE(Preferences::HasKey("IsTestFlightBuildOverride"));

    // With this title set, "Prod title" only reports that it is already running, while "Dev title"
    // makes the program quit.
    LocalUserSettings::SetLastPlayFabTitleId("HEARTS");
    Tap("Prod title");
    Dismiss("You are already running title HEARTS");
    EXPECT_FALSE(Program::WantsToQuit());
    Tap("Dev title");
    EXPECT_TRUE(Program::WantsToQuit());
    EXPECT_EQ(TakeErrors().size(), 2u);
    Tap("+1 medal");
    EXPECT_TRUE(WaitUntil([] { return LeagueManager::LeagueProgressNotification().leagueType == LeagueType{2}; }));
    // The new league's window lies over the console by now.
    for (const char* cheat : {"+10 medals", "+100 medals", "+1000 XP", "XP overflow"}) {
        const int level = LevelManager::level();
        const LeagueType league = LeagueManager::LeagueProgressNotification().leagueType;
        // Click() reaches the button directly, where a tap would hit the window on top.
        Named<Button>(cheat).Click();
        // The league changes only after some time, the level at once. Both are read anew in each
        // pass, so each cheat has to raise them above what the one before it reached.
        LetPass(Contains(cheat, "medals") ? 30 : 0);
        EXPECT_TRUE(Contains(cheat, "XP") ? LevelManager::level() > level
                                          : LeagueManager::LeagueProgressNotification().leagueType > league)
            << cheat;
    }
}

TEST_F(ConsoleTest, DialogsOpenOverTheConsole) {
    StartAsDeveloper();
    const std::pair<const char*, const char*> openers[] = {
        {"Popups", "No connection"},           {"Popups", "Sync failed"},
        {"Popups", "Purchase pending"},        {"Popups", "Feature offline"},
        {"Debug calls", "ShowPromptDialog"},   {"Debug calls", "ShowLoginScreenDialog"},
        {"Debug calls", "ShowLoadDataDialog"}, {"General", "Change name"}};
    for (const auto& [tab, button] : openers) {
        Open(tab);
        Work(button);
        // A button that can't be tapped any more is covered, which is how the test sees that the
        // dialog lies over the console.
        EXPECT_FALSE(CanTap(button)) << button;
        // All windows but the console are closed, so the next tab can be reached again.
        for (const Ref<PresentableCanvas>& dialog : SceneObject::FindAll<PresentableCanvas>())
            if (!dialog.As<DebugConsole>()) dialog->Dismiss();
    }
    // The field is named by its hint. The entered ID becomes the one to log in with, but only from
    // the next start on.
    Enter("Empty for a new account", "another-device");
    Tap("Set and quit");
    EXPECT_TRUE(Program::WantsToQuit());
    Restart();
    EXPECT_EQ(AuthorizationManager::CustomID(), "another-device");
}

TEST_F(ConsoleTest, EachResetLeadsToANewAccount) {
    StartAsDeveloper({.gems = 500});
    Open("General");
    // Without the cloud the account can't be deleted. The program has to stay open with its
    // overlay gone and the error logged, so that the user can try again.
    LocalNetwork::SetCondition("cloud", Condition::Offline);
    Tap("Delete account");
    Work("YES");
    EXPECT_FALSE(Program::WantsToQuit());
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    EXPECT_FALSE(TakeErrors().empty());
    LocalNetwork::SetCondition("cloud", Condition::Working);

    for (const std::string_view reset : {"Delete account", "Delete local data"}) {
        const std::string account = Manager::PlayFabId();
        Preferences::SetInt("mark", 1);
        // The first pass still has the console open; after a restart it has to be shown anew. It
        // then opens on General, because the last tab is kept through both resets.
        if (!SceneObject::Find<DebugConsole>()) DebugConsole::Show();
        Tap(reset);
        Work("YES");
        EXPECT_TRUE(Program::WantsToQuit());
        Restart();
        // "Delete account" leaves other preferences alone, while "Delete local data" clears them
        // too. Both end with a new account that has the starting 20 and not the 500.
        EXPECT_EQ(Preferences::HasKey("mark"), reset == "Delete account");
        EXPECT_EQ(LocalUserSettings::lastSelectedTabPanel(), "General");
        StartLoggedIn();
        EXPECT_NE(Manager::PlayFabId(), account);
        EXPECT_EQ(Manager::CoinBalance(), 20);
    }
}

TEST_F(ConsoleTest, FacebookIsUnlinkedAlone) {
    StartAsDeveloper();
    LinkFacebook();
    // The access token gives access to the linked account, so it may appear neither in the
    // console's log nor in a feature's.
    const std::string token = FacebookManager::AccessToken();
    EXPECT_FALSE(Contains(Join(Logged(), ""), token));
    for (const EnumFeatureType feature : EnumValues<EnumFeatureType>())
        EXPECT_FALSE(Contains(Join(LogicLogManager::Instance().GetLogByType(feature), ""), token)) << EnumName(feature);
    Open("Game");
    Tap("Log links");
    EXPECT_EQ(std::ranges::count(Logged(), " d "), 1);
    Open("Debug calls");
    // Only the link is cut here: the program quits later, when "Restart" is tapped.
    Work("PlayFabFbUnlink");
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    Dismiss("Successfully unlinked facebook! FB state True");
    Open("General");
    Tap("Restart");
    EXPECT_TRUE(Program::WantsToQuit());
}

TEST_F(ConsoleTest, FacebookDoesNotLeadBackToADeletedAccount) {
    StartAsDeveloper();
    LinkFacebook();
    const std::string account = Manager::PlayFabId();
    Open("General");
    Tap("Delete account");
    Work("YES");
    EXPECT_TRUE(WaitUntil([] { return Program::WantsToQuit(); }));
    // The link is cut along with the account. If it stayed, a Facebook login could find the old
    // account again.
    EXPECT_TRUE(WasLogged("Successfully unlinked facebook!"));
    Restart();
    StartLoggedIn();
    // Leaves time for a late login to change the account before the IDs are compared.
    Wait(2);
    EXPECT_NE(Manager::PlayFabId(), account);
}

TEST_F(ConsoleTest, CallsCatalogAndStatistics) {
    StartAsDeveloper();
    Open("Debug calls");
    // The number is held between 0 and 3: 7 becomes 3 and -1 becomes 0. Text that is no number
    // changes nothing, so "abc" has to come right after 1.5 to show that the 1.5 stays.
    for (const auto& [typed, stored] :
         {std::pair<std::string, float>{"7", 3}, {"-1", 0}, {"1.5", 1.5f}, {"abc", 1.5f}}) {
        Enter("Enter DelayBeforeEarnedExtraXp", typed);
        EXPECT_EQ(Preferences::GetFloat("DelayBeforeEarnedExtraXp", -1), stored) << typed;
    }
    // The log is emptied so that entry 0 is the one that the next button writes.
    LogicLogManager::Instance().CleanLog(EnumFeatureType::service);
    Work("PlayFabDropTableCalls");
    EXPECT_TRUE(Contains(LogicLogManager::Instance().GetLogByType(EnumFeatureType::service).at(0), "LOG\n"));
    Work("PlayFabFbUnlink");
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    // This account was never linked, so the call fails and leaves two dialogs, which are closed
    // one after the other.
    Dismiss("Error unlinking facebook id: The account has no such link");
    Dismiss("Facebook in not signin candy");
    Tap("SendLocalNotification30Sec");
    Open("Notifications");
    EXPECT_TRUE(Contains(Page(), "Your subscription will be expired!"));
    auto& reminders = LocalNotificationLogManager::Instance();
    // The text is longer than a page can take. The page keeps the first 10000 characters and says
    // that it was cut.
    reminders.AddNotificationByList(Clock::LocalNow(), "Long", std::string(12000, 'x'), "", "");
    reminders.NotificationsWereUpdated();
    EXPECT_EQ(Page(), reminders.GetLogText().substr(0, 10000) + "\n[truncated]");

    Open("Statistics");
    Choose("Statistic", "TotalWinCount");
    Tap("Add 1");
    Tap("Add 1");
    EXPECT_EQ(Manager::GetStatistic("TotalWinCount"), 2);
    // The name is padded to a column of 40: "TotalWinCount" has 13 characters, and 27 spaces
    // follow.
    EXPECT_TRUE(Contains(Page(), "Name:<color=lime>TotalWinCount</color>" + std::string(27, ' ') +
                                     "<color=red>====></color> <color=yellow>0</color>\n"));

    Open("Catalog");
    Frames(10);
    Work("Grant offer");
    EXPECT_TRUE(WasLogged("Granting offer: offer.tournament"));
    // Read after the offer was granted, so that only the single item granted below makes the
    // difference of 1.
    const int newHands = Manager::GetItemBalance("powerup.Redeal");
    Enter("Item id", "powerup.Redeal");
    Work("Grant item");
    Manager::Items held;
    Manager::ReloadInventory([&held](const Manager::Items& items, const auto&) { held = items; });
    Frames(10);
    EXPECT_EQ(std::ranges::count(held, "offer.tournament", &ItemInstance::ItemId), 1);
    EXPECT_EQ(Manager::GetItemBalance("powerup.Redeal"), newHands + 1);
    // An unknown item brings the cloud's error as JSON on the tab, and the overlay must not stay
    // behind.
    Enter("Item id", "nothing");
    Work("Grant item");
    EXPECT_TRUE(ShowsPiece("{\"Error\":"));
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    TakeErrors();
}

TEST_F(ConsoleTest, FeatureLogsArePagedFollowedSavedAndCleaned) {
    StartAsDeveloper();
    LogicLogManager& logs = LogicLogManager::Instance();
    // Each entry is so long that two don't fit on one page, so the number of pages equals the
    // number of entries.
    const auto write = [&logs](char letter) { logs.AddGameLog(EnumFeatureType::gamePlay, std::string(9000, letter)); };
    logs.CleanLog(EnumFeatureType::gamePlay);
    Open("Feature logs");
    Tap("gamePlay");
    EXPECT_TRUE(WaitFor("EMPTY", 1));
    // The button of the log that is shown can't be pressed, which marks it as chosen.
    EXPECT_FALSE(Named<Button>("gamePlay").Interactable());
    write('a');
    write('b');
    // The page button shows the current page and their number, and a tap goes one page on.
    Tap("1/2");
    // A new entry adds a page at the end but doesn't move the reader away from page 2.
    write('c');
    EXPECT_TRUE(Page().starts_with("PAGE 2\n\nbbb"));
    Tap("2/3");
    Tap("Copy page");
    EXPECT_EQ(System::Clipboard(), Page());
    Tap("Copy");
    Tap("Save");
    // "Copy page" took only what is shown, "Copy" takes the whole log: three entries of 9000
    // letters and 9 more characters each. "Save" writes the same text to the file.
    EXPECT_EQ(System::Clipboard().size(), 3 * 9009u);
    const std::string name = "DovraneLog_Version_" + System::GameVersion() + "__Session_1.txt";
    EXPECT_EQ(Files::Read(Files::PathOf(Folder::Persistent, name)), System::Clipboard());
    // Cleaning has to bring the view back to page 1, since page 3 no longer exists.
    Tap("Clean");
    write('d');
    EXPECT_TRUE(Page().starts_with("PAGE 1\n\nddd"));

    Open("Analytics log");
    logs.AddGameLog(EnumFeatureType::ddnaAnalytic, "for this tab");
    Choose("Feature", "ddnaAnalytic");
    EXPECT_TRUE(Page().ends_with("for this tab"));
}

TEST_F(ConsoleTest, OverridesAreCheckedEditedAndLastARestart) {
    StartAsDeveloper();
    Open("A/B tests");
    Choose("Variable", "gameModeCount");
    // The values are known only after they have been fetched, so the first try gets a message
    // instead of a list.
    Tap("Known values");
    Dismiss("AB Test Variable value is absent.   Please setup PlayFab for use.   Tnx for use our service");
    Tap("Fetch values");
    Wait(1);
    Tap("Known values");
    Choose("Known value", "full_hearts_only");
    // The known value is only put into the field here. It takes effect with "Add override".
    Tap("Use value");
    Tap("Add override");
    EXPECT_EQ(VariableManager::GetVariable("gameModeCount", ""), "full_hearts_only");
    Tap("Remove");
    EXPECT_FALSE(VariableManager::HasDataKey("gameModeCount"));

    Choose("Variable", "gameEndScore_Full");
    Choose("Type", "Int");
    // 1.5 is no whole number and 3000000000 is above the 32-bit limit of 2147483647, so both are
    // refused as incorrect. 12 is taken. 13 is a correct value but doesn't replace the override
    // that exists, which is what "Edit" is for.
    for (const char* value : {"1.5", "3000000000", "12", "13"}) {
        Enter("Value", value);
        Tap("Add override");
    }
    EXPECT_EQ(std::ranges::count(Logged(), "Value Field is't correct"), 2);
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore_Full", 0), 12);
    // 77 replaces the 12. "x" is no number, so the 77 stays and is what the restart brings back.
    for (const char* value : {"77", "x"}) {
        Tap("Edit");
        Enter("New value", value);
        Tap("Save");
    }
    Tap("Sort by name");
    Tap("Reverse");
    // After sorting and reversing, the name that comes first in the alphabet is the last. Case is
    // ignored in the comparison.
    EXPECT_TRUE(EqualsIgnoringCase(Named<Dropdown>("Variable").Options().back(), "addTutExpEnable"));
    Tap("Bundles");
    Choose("Bundle", "Banner");
    Work("Apply bundle");
    Work("Hide bundles");
    EXPECT_FALSE(CanTap("Apply bundle"));
    EXPECT_TRUE(CanTap("Bundles"));
    Tap("Hide Panel ↑");
    EXPECT_FALSE(CanTap("Add override"));

    Restart();
    // Both the edited override and the one set by the bundle have to be stored, not just held in
    // memory.
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore_Full", 0), 77);
    EXPECT_TRUE(VariableManager::GetVariable("Ads_BannerAdsEnabled", false));
}

TEST_F(ConsoleTest, AdsAreShownOnDemand) {
    StartAsDeveloper();
    Open("Ads");
    Work("StartTracking");
    EXPECT_TRUE(ShowsPiece("TimeToShoeAD : "));
    Tap("StopTracking");
    Work("Refresh");
    EXPECT_TRUE(ShowsPiece("Time To Shoe AD: "));
    Tap("Make room for a banner");
    EXPECT_TRUE(LocalUserSettings::forceDisplayBanners());
    // Nothing has been entered as the flag's name yet. Together with the banner button this leaves
    // exactly two errors.
    Tap("Set flag");
    Tap("Test banner");
    EXPECT_EQ(TakeErrors().size(), 2u);
    Enter("Flag", "mine");
    Work("Set flag");
    EXPECT_TRUE(Manager::GetFlag("mine"));
    Work("Clear flag");
    EXPECT_FALSE(Manager::GetFlag("mine"));
    Tap("Mediation debugger");
    EXPECT_TRUE(Contains(DebugListener::Console(), "The ad service shows house ads only."));

    Tap("Test video");
    // The first tap may not bring the video up within two seconds, in which case a second one asks
    // again. The same goes for the interstitial below.
    if (!WaitFor("SKIP, NO REWARD", 2)) Tap("Test video");
    Tap("SKIP, NO REWARD");
    Dismiss("Reward not given");
    Tap("Test video");
    if (!WaitFor("SKIP, NO REWARD", 2)) Tap("Test video");
    ASSERT_TRUE(WaitFor("SKIP, NO REWARD", 2));
    // This time the video runs to its end, where the button to skip it disappears. Going back then
    // closes the video with the reward given.
    ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD", 60));
    GoBack();
    Dismiss("Reward given");
    Tap("Test interstitial");
    if (!WaitFor("HOUSE AD", 2)) Tap("Test interstitial");
    EXPECT_TRUE(WaitFor("HOUSE AD", 2));
}

TEST_F(ConsoleTest, TheBannerComesBackAndAnInterstitialIsPretended) {
    // The variable has to be set before the table is laid, as the banner is expected there without
    // further action.
    SetVariable("Ads_BannerAdsEnabled", true);
    SitDownAsDeveloper();
    ASSERT_TRUE(WaitFor("HOUSE AD"));
    AdManager::DestroyBanner();
    ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    Open("General");
    Tap("Show banner");
    EXPECT_TRUE(WaitFor("HOUSE AD", 2));
    AdManager::DestroyBanner();

    int heard = 0;
    Trackable listener;
    // Counts the notifications, so that one which is posted twice would be noticed as well as one
    // that is missing.
    NotificationManager::AddObserver(AdManager::InterstitialAdCompleted, &listener,
                                     [&heard](const Notification&) { ++heard; });
    Open("Ads");
    Work("Pretend an interstitial ended");
    EXPECT_EQ(heard, 1);
}

TEST_F(ConsoleTest, ReminderTimesAreClampedTracedAndScheduled) {
    StartAsDeveloper();
    // 270 minutes are four and a half hours, so a loss of the half hour would show in the times
    // below.
    Clock::SetZone(std::chrono::minutes(270));
    Open("Reminder times");
    Work("List reminders");
    EXPECT_TRUE(Shows("Wrong Date"));
    Enter("Start days", "1");
    // Hours end at 23 and days at 30, so the 25 and the 45 are stored as 23 and 30. The stored
    // text has the hour first and the days last.
    Enter("Start hour", "25");
    Enter("Finish days", "45");
    Tap("Clean launches");
    const std::string clean = DailyLaunchStatisticsManager::StatisticsDescription();
    // A word is no hour: it leaves one error and the list of launches just as it was after
    // cleaning.
    Enter("Launch hour", "noon");
    Tap("Add launch");
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(DailyLaunchStatisticsManager::StatisticsDescription(), clean);
    Enter("Launch hour", "12");
    Tap("Add launch");
    Tap("Save launches");
    for (int i = 0; i < 11; ++i) Tap("Next");
    Tap("Send at start");

    Work("List reminders");
    EXPECT_TRUE(ShowsPiece("Local Time"));
    Tap("Save dates");
    EXPECT_EQ(Preferences::GetString("_startTournamentDate"), "23|0|1");
    EXPECT_EQ(Preferences::GetString("_finishTournamentDate"), "0|0|30");
    Work("Mode and median");
    // The launch at 12:00 local time lies at 7:30 UTC, 4.5 hours earlier. The offset is shown both
    // rounded, as 4, and exact.
    EXPECT_TRUE(ShowsPiece("Round th 4 Not round th 4.5 UTC 1/17/2025 7:30:00 AM Local 1/17/2025 12:00:00 PM"));
    Open("Notifications");
    EXPECT_TRUE(Contains(Page(), "TPNReminderStart_debug"));
}

TEST_F(ConsoleTest, TheTournamentIsJoinedAndScored) {
    // The clock is set before the start, so that the program finds the tournament's Friday from
    // its first frame.
    Clock::SetUtcNow(week::kFriday);
    StartAsDeveloper({.level = 5});
    LetPass(3);
    LocalUserSettings::SetLastSelectedTabPanel("Tournament");
    DebugConsole::Show();
    Frames(3);
    // A score can be added only after joining, and joining needs a score: the tap with the empty
    // field leaves an error.
    EXPECT_FALSE(CanTap("Add score"));
    Tap("Join");
    EXPECT_EQ(TakeErrors().size(), 1u);
    Enter("Score", "300");
    Work("Join");
    EXPECT_FALSE(CanTap("Join"));
    Work("Add score");
    // Joining brings in the 300 from the field, and "Add score" adds the same 300 once more.
    EXPECT_EQ(Tournaments().PlayerScoreInTournmanet(), 600);
    Enter("Crown points to add", "7");
    Work("Add crown points");
    EXPECT_EQ(Tournaments().CrownPoints(), 7);
    // Asks for the list of participants, as another player would see it. If the player is not in
    // it, the info stays empty and the comparisons fail.
    const auto onTheBoard = [this] {
        Tournament::TournamentParticipantInfo info;
        Tournaments().GetTournamentParticipants([&info](const Tournament::Participants& rows) {
            for (const auto& row : rows)
                if (row.id == Manager::PlayFabId()) info = row.info;
        });
        Frames(10);
        return info;
    };
    Enter("League", "4");
    Work("Send league");
    EXPECT_EQ(onTheBoard().league, 4);
    Enter("Name", "Moth");
    Work("Send name");
    // The name goes to the board only; the player's own data keep the old one.
    EXPECT_NE(Tournaments().PlayerData()->info.name, "Moth");
    EXPECT_EQ(onTheBoard().name, "Moth");
    Enter("Days since the last offer", "3");
    const auto lastOffer = [] { return ParseIsoTime(Preferences::GetString("TournamentLastDateOfferStatistic")); };
    // The notification stores the Friday as the date of the last offer, and "Set days" then moves
    // that date three days back.
    NotificationManager::PostNotification(nullptr, TournamentOfferActivator::TournamentOfferActivatedEvent,
                                          week::kFriday);
    Tap("Set days");
    EXPECT_EQ(lastOffer(), week::kFriday - std::chrono::days(3));
    Enter("Facebook id", "ada");
    const Ref<Image> avatar = SceneObject::Find<DebugConsole>()->Object().FindChild("Avatar")->GetBelow<Image>();
    Work("Small picture");
    // The picture is loaded on demand, so the sprite has to be there before sizes are compared.
    ASSERT_TRUE(avatar->sprite);
    const float small = avatar->Object().Size().x;
    Work("Large picture");
    EXPECT_GT(avatar->Object().Size().x, small);
    TournamentManager::RunPlayfabHandler();
    Frames(10);
    EXPECT_TRUE(Contains(DebugListener::Console(), "Playfab Handler Success?! "));
}

TEST_F(ConsoleTest, TheGameTabOutsideAGame) {
    StartAsDeveloper();
    Open("Game");
    EXPECT_TRUE(Shows("Show only in game"));
    // Buttons that need a game are missing here, while those for items, cards and challenges below
    // work outside of one.
    EXPECT_FALSE(CanTap("Reset preferences"));
    const int before = Manager::GetItemBalance("powerup.PointBlocker");
    Work("+1 Point Blocker");
    EXPECT_EQ(Manager::GetItemBalance("powerup.PointBlocker"), before + 1);
    Tap("Best cards on");
    EXPECT_EQ(Preferences::GetInt("debugAlwaysBestCardsOnHand"), 1);
    Tap("Best cards off");
    EXPECT_EQ(Preferences::GetInt("debugAlwaysBestCardsOnHand"), 0);
    const int newHands = Manager::GetItemBalance("powerup.Redeal");
    Work("+1 New Hand");
    EXPECT_EQ(Manager::GetItemBalance("powerup.Redeal"), newHands + 1);
    Enter("Seconds", "9");
    Tap("Set recharge");
    EXPECT_EQ(ChallengeManager::Instance()->DebugTimeRecharge, 9);
    Enter("Seconds until the arrow", "1.5");
    // Text that is no number leaves the 1.5 from the line above in place.
    Enter("Seconds until the arrow", "soon");
    EXPECT_EQ(*ArrowHelpOnPassState::timeWaitShowArrowOnCards, 1.5f);
    Tap("Finish challenge");
    EXPECT_TRUE(ChallengeManager::Instance()->HasCollectableChallenges());
    Work("Buy 0 New Hands");
    Wait(1);
    // The purchase reports its success through the error log, so the word is looked for among the
    // errors.
    EXPECT_TRUE(Contains(Join(TakeErrors(), "\n"), " success "));
}

TEST_F(ConsoleTest, AGameEndsWithTheForcedPlaceAndOnlyOnce) {
    SitDownAsDeveloper({.hands = {"2H", "3H", "4H", "5H"}});
    Open("Game");
    EXPECT_TRUE(ShowsPiece("AI Profile: "));
    // The places exclude each other: the second tap switches the first one off. The choice has to
    // survive closing and opening the console.
    Tap("Last");
    Tap("Second");
    Tap("Close");
    Open("Game");
    EXPECT_TRUE(Named<Toggle>("Second").IsOn());
    EXPECT_FALSE(Named<Toggle>("Last").IsOn());
    Tap("Last");
    Tap("Close");
    PlayCard();
    ASSERT_TRUE(WaitUntil([] { return GameData::currentGameInfoEndGame->haveInfoEndGame; }, 60));
    // By the cards the human takes no point, since 5H wins the only trick, yet the forced place
    // holds. Here places are counted from 1, so the last is 4.
    EXPECT_EQ(GameData::currentGameInfoEndGame->place, 4);

    const int finished = Manager::GetStatistic("GameCompletionCounter");
    DebugConsole::Show();
    Work("End game now");
    Open("General");
    Work("Forfeit");
    Wait(2);
    // Neither ending nor forfeiting may count the finished game again or take the player away from
    // the table.
    EXPECT_EQ(Manager::GetStatistic("GameCompletionCounter"), finished);
    EXPECT_TRUE(GameHeartsManager::Instance());
}

TEST_F(ConsoleTest, ARunningGameIsForfeitedAlsoAfterAFinishedOne) {
    // The 5H takes four hearts and brings seat 3 from 49 to 53, so the first game is over after
    // one trick.
    SitDownAsDeveloper({.hands = {"2H", "3H", "4H", "5H"}, .gameScores = {0, 0, 0, 49}});
    PlayCard();
    ASSERT_TRUE(WaitUntil([] { return GameData::currentGameInfoEndGame->haveInfoEndGame; }, 60));
    Open("General");
    Tap("Go to lobby");
    PlayFromLobby();
    Await("the pass", [this] { return IsTimeToPass(); });
    DebugConsole::Show();
    // After a finished game "Forfeit" does nothing. The new game must not be taken for that one,
    // so here the button has to lead to the lobby.
    Tap("Forfeit");
    EXPECT_TRUE(WaitUntil([] { return Scenes::CurrentName() == "Lobby"; }));
}

TEST_F(ConsoleTest, TheTipsAreListedByWhatIsSwitchedOn) {
    const struct {
        const char* rails;
        bool additional;
        const char* beginning;
    } cases[] = {{"variantA", true, "countShowTipNoPassingThisRound = 1 / 1"},
                 {"variantA", false, "boolAbAddTutExpEnable Disable!!! countShowTipNoPassingThisRound = "},
                 {"disable", true, "Rail Disable!!! countShowTip2CMustBePlayedFirst = "},
                 {"disable", false, "Rail and boolAbAddTutExpEnable Disable!!!"}};
    SitDownAsDeveloper();
    for (const auto& each : cases) {
        // The variable is set before the comeback, so that the table is built with it. The flag
        // below is set on the TipsManager after it, and both are in place before the tab is
        // opened.
        SetVariable(ABTestPredefinedVariableExtensions::Name(ABTestPredefinedVariable::TypeRailsTutorial), each.rails);
        ComeBack();
        TipsManager::Instance()->boolAbAddTutExpEnable = each.additional;
        Open("Game");
        EXPECT_TRUE(std::ranges::any_of(Texts(), [&](const std::string& text) {
            return text.starts_with(each.beginning);
        })) << each.beginning;
    }
}

TEST_F(ConsoleTest, EachPlaceCanBeForcedAndANewGameForgetsEverything) {
    SitDownAsDeveloper();
    Open("Game");
    // Each place stands for a fixed round score that replaces the real one: after "Second" the
    // added point gives 12, not 1. Each pass also shows that the new choice replaces the last.
    for (const auto& [place, score] : {std::pair{"First", 0}, {"Second", 12}, {"Third", 25}, {"Last", 55}}) {
        Tap(place);
        Game().GetPlayerInfoByID(0).AddToCurrentRoundScore(1);
        EXPECT_EQ(Game().GetHumanPlayerInfo()->CurrentRoundScore(), score) << place;
    }
    Work("New game");
    Restart();
    // Without the stored ID the next login can't find the old account.
    EXPECT_FALSE(Preferences::HasKey("authorizationCustomID"));
}

TEST_F(ConsoleTest, TheMoonTheMenuAndTheResetAtTheTable) {
    SitDownAsDeveloper();
    Open("Game");
    Tap("Shoot the moon");
    EXPECT_EQ(Game().GetHumanPlayerInfo()->CurrentRoundScore(), 26);
    // Unlike the places, the moon gives its 26 points at once. "No points" afterwards takes them
    // back to 0 and swallows the added one.
    Open("Game");
    Tap("No points");
    Game().GetPlayerInfoByID(0).AddToCurrentRoundScore(1);
    EXPECT_EQ(Game().GetHumanPlayerInfo()->CurrentRoundScore(), 0);
    Preferences::SetInt("TutorFTUE", 1);
    Tap("Reset slides");
    EXPECT_FALSE(Preferences::HasKey("TutorFTUE"));
    Work("Open menu");
    EXPECT_TRUE(Root().mainMenuIsOpen);
    DebugConsole::Show();
    Work("Reset preferences");
    // The game is ended after the preferences were cleared, so whatever the end writes must not
    // bring the three keys back.
    Work("End game now");
    EXPECT_TRUE(GameData::currentGameInfoEndGame->haveInfoEndGame);
    Restart();
    for (const char* key : {"IsTestFlightBuildOverride", "authorizationCustomID", "localSettings"})
        EXPECT_FALSE(Preferences::HasKey(key)) << key;
}

TEST_F(ConsoleTest, ARoundGoesOnAfterEveryButtonThatDoesNotEndIt) {
    // Buttons that end or leave the round, or cover it with an advertisement. They are skipped by
    // the name of their object, so a new button of this kind has to be added here.
    const std::set<std::string> enders{"Set and quit",      "Forfeit",           "Go to lobby",    "Dev title",
                                       "Prod title",        "Restart",           "Shoot the moon", "End game now",
                                       "Open menu",         "Reset preferences", "New game",       "Show interstitial",
                                       "Test interstitial", "Test video"};
    PrepareAccount({.developer = true});
    SitDownAsDeveloper({.hands = {"2C 6C", "3C 7C", "4C 8C", "5C 9C"}});
    const Ref<DebugConsole> dialog = DebugConsole::Show();
    Frames(3);
    int pressed = 0;
    for (const Ref<Button>& tab : dialog->Object().FindChild("Tabs")->GetAllBelow<Button>()) {
        tab->Click();
        Frames(3);
        for (const Ref<Button>& button : dialog->Object().FindChild("Panels")->GetAllBelow<Button>()) {
            // A click can rebuild the tab and destroy buttons that are still in the list, so each
            // reference is checked before use.
            if (!button || enders.contains(button->Object().Name())) continue;
            button->Click();
            ++pressed;
            Frames(6);
            for (const Ref<PresentableCanvas>& other : SceneObject::FindAll<PresentableCanvas>())
                if (!other.As<DebugConsole>()) other->Dismiss();
        }
    }
    // Guards against a loop that finds no buttons and would therefore pass without testing
    // anything.
    EXPECT_GT(pressed, 70);
    TakeErrors();  // the empty fields'
    dialog->Dismiss();
    // The real check: the round can still be played to its end after all those clicks.
    PlayRound();
}

TEST_F(ConsoleTest, TheLaunchPanelIsClearedByItsButtons) {
    StartAsDeveloper();
    const Ref<SceneObject> panel = Templates::Instantiate("DebugOnPrelauchScene");
    const Ref<Image> back = panel->GetBelow<Image>();
    // The reference shows the flag as the panel changes it. "Debug" clears the view but keeps the
    // launch waiting, and only "Continue" lets it go on.
    bool& holdsLaunch = panel->Get<DebugOnPrelauchScene>()->isDebugWaitFlagEnabled;
    holdsLaunch = true;
    Frames(2);
    Tap("Debug");
    EXPECT_FALSE(back->Object().ActiveSelf());
    EXPECT_TRUE(holdsLaunch);
    Tap("Continue");
    EXPECT_FALSE(holdsLaunch);
    EXPECT_FALSE(Shows("Debug"));
    EXPECT_FALSE(Shows("Continue"));
}

TEST_F(ConsoleTest, ForfeitingTheTutorialLeadsToTheLobby) {
    ForceDebugMode();
    // No account is prepared, so the first start leads into the tutorial and not into the lobby.
    StartLoggedIn();
    Open("General");
    Tap("Forfeit");
    EXPECT_TRUE(WaitUntil([] { return Scenes::CurrentName() == "Lobby"; }));
    // Gives steps of the tutorial that are still pending time to fail in the lobby.
    Wait(3);
}

TEST_F(ConsoleTest, TheTutorialCanBeEndedAndLeft) {
    ForceDebugMode();
    StartLoggedIn();
    Open("Game");
    Tap("End tutorial");
    // Ending the tutorial doesn't leave the table: the way to the lobby is a tap of its own.
    EXPECT_FALSE(GameHeartsManager::IsTutorialGame());
    Open("General");
    Tap("Go to lobby");
    EXPECT_TRUE(WaitUntil([] { return Scenes::CurrentName() == "Lobby"; }));
}

}  // namespace
