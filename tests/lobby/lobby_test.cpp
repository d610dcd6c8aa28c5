/*
 * Plays the lobby through screen taps, the back key and posted notifications, then checks the
 * visible texts, the logged events and the game that starts at the table. Helpers turn the scene
 * into short strings, so one comparison covers a whole row of leagues or medals. The league
 * standing is shared static state in PlayFabManager: a test that writes it directly also posts a
 * notification, which is how the lobby learns of the change. Whatever must exist before the
 * program starts, such as a saved game, goes between PrepareAccount and StartLoggedIn, while Enter
 * suits the plain case.
 */
#include "backend/play_fab_manager.h"
#include "challenges/screens/challenges_dialog.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "lobby/leagues/difficulty_list.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/levels/level_manager.h"
#include "lobby/lobby_presenter.h"
#include "lobby/lobby_view.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "lobby/static_timer.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/logged_events.h"
#include "table/game_instance_manager.h"
#include "table/splash_load_screen.h"
#include "tournament/tournament_stage.h"
#include "ui/dialogs/stock_dialogs.h"

namespace {

using testing::Contains;
using testing::IsSupersetOf;

class LobbyTest : public TableStage {
protected:
    // The default of league 3 with two medals is what many expectations rest on: two completed
    // tiles before the current one, and "xxooo" in a strip of five.
    void Enter(const Account& account = {.league = 3, .medals = 2}) {
        StartAs(account);
        Wait(1);
    }
    // Writes straight into the preferences, so callers do this before the start that is to find
    // the save. Round 3 and score 12 reappear in the checks as "round 3" and as "12/25" or
    // "12/50". The league id is not checked here, which lets a test save an unknown one such as
    // "moon".
    static void SaveGame(std::string mode, std::string league) {
        HeartsGameState record;
        record.saveData.gameModeName = std::move(mode);
        record.saveData.gameModeCount = "quick_and_full_hearts";
        record.saveData.leagueId = std::move(league);
        record.saveData.round = 3;
        record.saveData.listPlayerContainers[0].scoreOnGame = 12;
        Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, Json::From(record).Dump());
    }
    // Once the cards are dealt.
    std::string Table() {
        // RunningGame is asked first, so Game() is consulted only once there is a game. The game
        // info below is read after the deal for the same reason.
        Await("the table", [] { return GameInstanceManager::RunningGame() && Game().HasDealt(); });
        const GameInfoForPlay& game = *GameData::currentGameInfoForPlay;
        return Format("{0} to {1}, round {2}, difficulty {3}", game.gameModeName, game.maxScore, Game().CurrentRound(),
                      Root().AIDifficultyInfo);
    }
    void OpenLeagues(std::string_view card = "FULL GAME") {
        Tap(card);
        Wait(1);
    }
    static Ref<SceneObject> Tile(int league) {
        // The number is padded to two digits, so league 4 is looked up as "difficultyLevel04" and
        // league 12 as "difficultyLevel12".
        return SceneObject::FindNamed(Format("difficultyLevel{0:D2}", league))->Child(0);
    }
    // Completed, Current, Next and Upcoming, as "-", "*", "n" and ".".
    static std::string Tiles() {
        // The state's number is the position in the literal, with "?" at 0, so a tile whose state
        // was not set spoils the comparison visibly. A further state would need its own character
        // here, since the index is not checked.
        std::string states;
        for (const auto& tile : SceneObject::FindAll<ItemDifficultyStatusView>(Among::All))
            states += "?-*n."[static_cast<int>(tile->currentState)];
        return states;
    }
    static std::string Slots() {
        const auto all = SceneObject::FindAll<OneMedalInProgress>();
        // Starts with one "o" for each slot found and marks filled ones by the slot's own index,
        // so the order of the search does not matter. The indexes must run from 0 to the number of
        // slots less one. A lobby without slots gives an empty string.
        std::string slots(all.size(), 'o');
        for (const auto& slot : all)
            if (slot->medal->ActiveSelf()) slots[slot->index] = 'x';
        return slots;
    }
    static LobbyPresenter& Lobby() { return **WindowManager::LobbyPresenter; }
    static LobbyView& View() { return *Lobby().GetView(); }
    static void Grant(int medals) {
        // The medals count at once but are announced one after another, so callers wait before
        // they look at the screen.
        LeagueManager::AddMedals(medals, LeagueManager::AddMedalSource::DifficultyPurchase);
    }
};

TEST_F(LobbyTest, PlayStartsOneGameOfTheFirstModeInThePlayersLeague) {
    Enter();
    LoggedEvents events;
    // The point is read while the button is still there, because the last tap comes after three
    // clicks that may have taken it away. Four presses in all must create a single game.
    const Vec2 play = *TapPoint("PLAY");
    for (int taps = 0; taps < 3; ++taps) View().playBtn->Click();
    TapAt(play);
    EXPECT_EQ(Table(), "QUICK GAME to 25, round 1, difficulty 3");
    EXPECT_EQ(events.Count("eng_gameCreated"), 1);
    EXPECT_EQ(events.Last("eng_gameCreated")["difficulty"], "difficultyLevel03");
}

TEST_F(LobbyTest, ACardLeadsThroughTheLeaguesToTheTableInEachWindowShape) {
    for (const Vec2 shape : {k4By3, k16By9, k20By9}) {
        Restart();
        // The pass before ended at a dealt table. A save left from it would stop the card from
        // leading straight to the list of leagues.
        SaveManager::ClearGameInfoStatic();
        SetWindow(shape);
        Enter({.league = 3, .medals = 2, .statistics = {{"TotalWinCountLeague_difficultyLevel02", 9}}});
        OpenLeagues();
        // Twelve tiles: two completed, the third current, the fourth next and eight upcoming.
        EXPECT_EQ(Tiles(), "--*n........");
        EXPECT_THAT(Texts(), IsSupersetOf({"WIN: 9", "+ 10% XP", "2/5"}));
        EXPECT_FALSE(Shows("+ 0% XP") || Shows("+ 30% XP") || Shows("CHALLENGES") || CanTap("PLAY"));
        // League 4 is the next one and still locked. BACK must remain within reach, since the tap
        // on tile 2 needs the open list. That tap then starts difficulty 2, not the player's own
        // 3.
        TapAt(CentreOf(*Tile(4)));
        Wait(0.5);
        ASSERT_TRUE(CanTap("BACK")) << "a locked league starts nothing";
        Tap(Tile(2));
        EXPECT_EQ(Table(), "FULL GAME to 50, round 1, difficulty 2");
    }
}

TEST_F(LobbyTest, ASavedGameGoesOnFromItsCardOrFromPlay) {
    // A saved league wins over the account's league 3, so the first two cases resume at difficulty
    // 2. The id "moon" matches no league, and the third case falls back to the player's own: ROSE,
    // difficulty 3. PLAY resumes the saved full game here instead of starting a quick one.
    for (const auto& [tap, league, name, difficulty] :
         {std::tuple("CONTINUE", "difficultyLevel02", "CLOVER", 2),
          std::tuple("PLAY", "difficultyLevel02", "CLOVER", 2), std::tuple("PLAY", "moon", "ROSE", 3)}) {
        Restart();
        PrepareAccount({.league = 3});
        SaveGame("FULL GAME", league);
        StartLoggedIn();
        Wait(1);
        LoggedEvents events;
        EXPECT_THAT(Texts(), IsSupersetOf({"QUICK GAME", "FULL", "12/50"}));
        EXPECT_THAT(Texts(), Contains(name).Times(2)) << "in the strip and on the card";
        Tap(tap);
        EXPECT_EQ(Table(), Format("FULL GAME to 50, round 3, difficulty {0}", difficulty));
        // Resuming is not creating: the event belongs to new games.
        EXPECT_EQ(events.Count("eng_gameCreated"), 0);
    }
}

TEST_F(LobbyTest, AnotherModeAsksBeforeItDiscardsTheSavedGame) {
    PrepareAccount();
    SaveGame("QUICK GAME", "difficultyLevel01");
    StartLoggedIn();
    const Callback refusals[] = {[&] { Tap("CANCEL"); }, [&] { GoBack(); },
                                 [&] { Tap(SceneObject::FindNamed("CloseButton")); }};
    // The passes share one lobby without a restart, so a refusal must also leave the card able to
    // ask again.
    for (const Callback& refuse : refusals) {
        OpenLeagues();
        ASSERT_TRUE(Shows("NEW GAME?"));
        refuse();
        EXPECT_TRUE(WaitUntilGone("NEW GAME?", 1));
        EXPECT_TRUE(SaveManager::GetSaveGameShortInfo().haveSaveData && Shows("12/25"));
    }
    OpenLeagues();
    Tap("START");
    // START drops the save immediately, before a league is chosen. Going back from the list
    // therefore finds no CONTINUE, and PLAY begins at round 1.
    EXPECT_FALSE(SaveManager::GetSaveGameShortInfo().haveSaveData);
    Tap("BACK");
    Wait(1);
    EXPECT_FALSE(Shows("CONTINUE"));
    Tap("PLAY");
    EXPECT_EQ(Table(), "QUICK GAME to 25, round 1, difficulty 1");
}

TEST_F(LobbyTest, TheBackKeyLeavesTheLeaguesAndThenAsksToQuit) {
    Enter();
    OpenLeagues();
    Lobby().SetAndroidBackBtn();  // as a dialog over the list does when it closes
    // Setting the handler again while the list is open must not stack a second step: one press
    // still returns to the lobby.
    GoBack();
    Wait(1);
    EXPECT_TRUE(CanTap("PLAY") && CanTap("CHALLENGES") && !Shows("BACK"));

    Tap(View().mainMenuBtn->Object());
    Wait(1);
    EXPECT_FALSE(Shows("PLAY"));
    EXPECT_TRUE(Shows("USERID: " + PlayFabManager::PlayFabId()));
    GoBack();
    Wait(1);
    EXPECT_TRUE(CanTap("PLAY"));

    GoBack();
    Wait(1);
    // The key only raises the question; the program wants to quit after OK and not before.
    EXPECT_FALSE(Program::WantsToQuit());
    Tap("OK");
    EXPECT_TRUE(Program::WantsToQuit());
}

TEST_F(LobbyTest, ADoubleTapDoesNotReachWhatItsFirstHalfUncovers) {
    Enter();
    for (const double gap : {0.05, 0.15, 0.3}) {
        // Each pair holds the label tapped twice and the label that must be tappable afterwards.
        // The order is a chain: the card opens the list, BACK leaves it, and the menu is then
        // opened for CLOSE.
        for (const auto& [twice, then] : {std::pair("QUICK GAME", "BACK"), {"BACK", "PLAY"}, {"CLOSE", "PLAY"}}) {
            // The conversion to std::string makes this a comparison of text; two plain character
            // pointers would be compared by address.
            if (twice == std::string("CLOSE")) Tap(View().mainMenuBtn->Object());
            Wait(1);
            // Read before the first tap, since the second one has to hit the same spot when the
            // label may already be gone.
            const Vec2 point = TapPoint(twice).value();
            TapAt(point);
            Wait(gap);
            TapAt(point);
            Wait(1);
            ASSERT_TRUE(CanTap(then)) << twice << " after " << gap;
        }
    }
}

TEST_F(LobbyTest, AnErrorHidesThePlayButtonButNeverBringsItOverTheLeagues) {
    Enter();
    // The first pass runs in the bare lobby, where OK brings PLAY back. The second runs with the
    // list open, where it must stay hidden.
    for (const bool inList : {false, true}) {
        if (inList) OpenLeagues();
        ErrorCanvas::ShowOfflineConnection();
        Wait(1);
        EXPECT_FALSE(Shows("PLAY"));
        Tap("OK");
        Wait(1);
        EXPECT_EQ(CanTap("PLAY"), !inList);
    }
}

TEST_F(LobbyTest, AnErrorOverTheMenuOrAPopupLeavesThePlayButtonHiddenUntilThatCloses) {
    Enter({.flags = {"pf:onboardingComplete"}});
    // OK closes the error alone. PLAY has to wait for the back key to close what was opened
    // beneath it.
    for (const Ref<Button>& opener : {View().mainMenuBtn, View().widgetBtn, View().challengesBtn}) {
        SCOPED_TRACE(opener->Object().Name());
        Tap(opener->Object());
        Wait(1);
        ErrorCanvas::ShowOfflineConnection();
        Tap("OK");
        Wait(1);
        EXPECT_FALSE(Shows("PLAY"));
        GoBack();
        Wait(1);
        EXPECT_TRUE(CanTap("PLAY"));
    }

    // Here the order is reversed: the error stands first and the popup is requested meanwhile.
    // Clicking the button object directly does not depend on what covers it on the screen.
    ErrorCanvas::ShowOfflineConnection();
    View().challengesBtn->Click();
    Tap("OK");
    Wait(1);
    EXPECT_FALSE(Shows("PLAY")) << "below the popup that has waited";
    GoBack();
    Wait(1);
    EXPECT_TRUE(CanTap("PLAY"));
}

TEST_F(LobbyTest, StripAndListFollowTheMedalsIntoTheNextLeague) {
    Enter();
    LoggedEvents events;
    OpenLeagues();
    // The strip shows the price of the missing medals together: three of five are missing, hence 3
    // * price.
    const int price = LeagueManager::Info().next()->currencyCost();
    EXPECT_EQ(Slots(), "xxooo");
    EXPECT_TRUE(Shows(std::to_string(3 * price)));

    // A changed cost must appear without a notification: 3 * 37 = 111.
    LeagueManager::Info().next()->SetCurrencyCost(37);
    EXPECT_TRUE(Shows("111"));
    // This changes the count only, so the notification is posted by hand. The price was read
    // before the change to 37, and the check expects two medals at that first cost, not 74.
    PlayFabManager::LeagueAddMedals(1);
    NotificationManager::PostNotification(this, "leagueProgressUpdated", LeagueManager::LeagueProgressNotification());
    Wait(1);
    EXPECT_EQ(Slots(), "xxxoo");
    // Indexes start at 0: medals 0 to 2 are filled, so 3 is the next.
    EXPECT_EQ(Lobby().GetNextMedalInProgress()->index, 3);
    EXPECT_THAT(Texts(), IsSupersetOf({std::string("3/5"), std::to_string(2 * price)}));

    // Three medals and two more fill the five, and the sixth is surplus. The tiles move on early
    // while the strip still shows the full old row; only later does it change to the six empty
    // slots of league 4. The surplus is not carried over, hence "0/6".
    Grant(2);
    Grant(1);  // one too many
    Wait(0.2);
    NotificationManager::PostNotification(this, "leagueProgressUpdated", LeagueManager::LeagueProgressNotification());
    EXPECT_EQ(Tiles(), "---*n.......") << "told twice";
    EXPECT_EQ(Slots(), "xxxxx");
    EXPECT_FALSE(Lobby().GetNextMedalInProgress());
    Wait(3);
    EXPECT_EQ(Slots(), "oooooo");
    EXPECT_TRUE(Shows("0/6"));
    EXPECT_EQ(events.Last("eng_DifficultyUnlocked")["difficulty"], "difficultyLevel04");
    Tap(Tile(4));
    EXPECT_EQ(Table(), "FULL GAME to 50, round 1, difficulty 4");
}

TEST_F(LobbyTest, TheChallengesComeBackOnceAfterMedalsThatOpenNoLeague) {
    // One medal and two grants make three of five, so no league opens, and two grants in quick
    // succession must bring a single dialog. The later grant of two completes the five, and then
    // the dialog must stay away.
    Enter({.league = 3, .medals = 1});
    Grant(1);
    Grant(1);
    Wait(1.5);
    EXPECT_EQ(SceneObject::FindAll<ChallengesDialog>().size(), 1u);
    EXPECT_FALSE(Shows("PLAY"));
    GoBack();
    Wait(1.5);
    EXPECT_TRUE(CanTap("PLAY"));

    Grant(2);
    Wait(1.5);
    EXPECT_FALSE(SceneObject::Find<ChallengesDialog>());
}

TEST_F(LobbyTest, ASyncWithoutNewsMovesNothingAndReportsNothing) {
    for (const int league : {3, 12}) {
        Restart();
        Enter({.league = league});
        OpenLeagues();
        // Pulls the list away from its resting place, so that a sync which scrolled it back would
        // show. League 3 is dragged to the left and league 12, at the far end, to the right. The
        // long wait lets the movement die down before the position is taken.
        DragFrom(CentreOf(*View().difficultyStatusBlock), {league == 3 ? -500.0f : 500.0f, 0});
        Wait(4);
        LoggedEvents events;
        const Vec2 tile = CentreOf(*Tile(6));
        bool synced = false;
        PlayFabManager::Sync([&] { synced = true; });
        ASSERT_TRUE(WaitUntil([&] { return synced; }, 5));
        Wait(1);
        EXPECT_EQ(CentreOf(*Tile(6)), tile);
        EXPECT_EQ(events.Count("eng_DifficultyUnlocked"), 0);
    }
}

TEST_F(LobbyTest, TheStripRestsWithTheOwnLeagueItsMedalsAndTheNextInSight) {
    Enter();
    const auto isInside = [](Rect part) {
        // The strip's bounds are read at every call because the window changes shape between
        // calls. Only the horizontal extent is compared.
        const Rect strip = View()._itemUnlockProgressBlock->Object().WorldBounds();
        return part.min.x >= strip.min.x && part.max.x <= strip.max.x;
    };
    // League 11 is the highest that fits: the entries count from 0, so entries[league - 1] is the
    // player's own and entries[league] the next, which for 11 is the twelfth and last.
    for (const int league : {1, 6, 10, 11}) {
        PlayFabManager::LeagueInfo() = LeagueInfo(LeagueType{league}, 0);
        NotificationManager::PostNotification(LeagueManager::LeagueFullUpdated);
        const auto entries = SceneObject::FindAll<ItemUnlockProgress>();
        for (const Vec2 shape : {k4By3, k16By9, k20By9}) {
            SCOPED_TRACE(Format("league {0} at {1}", league, shape.x));
            SetWindow(shape);
            Wait(1);
            EXPECT_TRUE(isInside(entries[league - 1]->Object().WorldBounds()));
            EXPECT_TRUE(isInside(entries[league]->Object().WorldBounds()));
        }
    }
}

TEST_F(LobbyTest, TheOpenLeaguesKeepTheOwnOneInSightInEachWindowShape) {
    // Opening in the widest shape and then narrowing to 4:3 puts the last tile at risk of ending
    // up beyond the right edge.
    SetWindow(k20By9);
    Enter({.league = 12});
    OpenLeagues();
    for (const Vec2 shape : {k4By3, k16By9, k20By9}) {
        SetWindow(shape);
        Wait(1);
        EXPECT_LT(CentreOf(*Tile(12)).x, shape.x - 180);
    }
}

TEST_F(LobbyTest, TheTopLeagueStaysCurrent) {
    Enter({.league = 11, .medals = 18});
    // Exactly the missing medals lead from league 11 into 12. The notification after that must not
    // push the player further, and the top league has neither a next tile nor medal slots.
    Grant(LeagueManager::MedalsRemaining());
    Wait(3);
    NotificationManager::PostNotification(this, "leagueProgressUpdated", LeagueManager::LeagueProgressNotification());
    EXPECT_EQ(Tiles(), "-----------*");
    EXPECT_EQ(Slots(), "");
}

TEST_F(LobbyTest, ALeagueThatTheAccountBringsIsShown) {
    Enter();
    // The first case leads down from league 3 to 2, the second up to 4. Nothing waits between the
    // notification and the checks, so the lobby must update while it is being notified.
    for (const auto& [name, league, tiles, slots] :
         {std::tuple("leagueFullUpdated", LeagueType::difficultyLevel02, "-*n.........", "xooo"),
          std::tuple("leagueProgressUpdated", LeagueType::difficultyLevel04, "---*n.......", "xooooo")}) {
        PlayFabManager::LeagueInfo() = LeagueInfo(league, 1);
        NotificationManager::PostNotification(this, name, LeagueManager::LeagueProgressNotification());
        EXPECT_EQ(Tiles(), tiles);
        EXPECT_EQ(Slots(), slots);
    }
}

TEST_F(LobbyTest, InALeagueThatTheDataLacksNothingIsSoldAndPlayStillWorks) {
    Enter({.gems = 1000});
    // Neither id is among the twelve leagues. No tile is current then, the first counts as next, a
    // purchase leaves the 1000 gems untouched, and PLAY falls back to difficulty 1.
    PlayFabManager::LeagueInfo() = LeagueInfo("difficultyLevel40", "difficultyLevel41", 0);
    NotificationManager::PostNotification(LeagueManager::LeagueFullUpdated);
    OpenLeagues();
    EXPECT_EQ(Tiles(), "n...........");
    Tap(Tile(1)->Parent()->Child(1));
    ASSERT_TRUE(WaitFor("SPROUT DIFFICULTY"));
    Tap(SceneObject::FindNamed("BuyLeague"));
    ASSERT_TRUE(WaitUntilGone("SPROUT DIFFICULTY"));
    EXPECT_EQ(PlayFabManager::CoinBalance(), 1000);
    Tap("BACK");
    Tap("PLAY");
    EXPECT_EQ(Table(), "QUICK GAME to 25, round 1, difficulty 1");
}

using LobbyOnAWeekend = WithTournament<LobbyTest>;

TEST_F(LobbyOnAWeekend, ATournamentThatBeginsOverTheLeaguesWaitsBehindThemWithItsCardAndButtons) {
    const auto closePopups = [this](const char* until) {
        // The comma makes the loop wait before every look, the first included. It stops as soon as
        // the label can be tapped, because one press too many would leave the very screen the
        // caller wants; five presses are the limit.
        for (int presses = 0; Wait(1.5), !CanTap(until) && presses < 5; ++presses) GoBack();
        ASSERT_TRUE(CanTap(until)) << Join(Texts(), " | ");
    };
    // The program starts on the day before, so that the tournament begins while the list is open.
    Clock::SetUtcNow(week::kThursday);
    SetWindow(k4By3);
    PrepareAccount({.level = 5, .league = 3, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
    Preferences::SetInt("firstAdShown", 1);
    StartLoggedIn();
    closePopups("PLAY");
    OpenLeagues();
    MoveClockTo(week::kFriday);
    closePopups("BACK");
    SavePicture("weekend_leagues");
    EXPECT_FALSE(CanTap("PLAY"));
    EXPECT_FALSE(SceneObject::FindNamed("Tournament") || SceneObject::FindNamed("Seasons"));

    Tap("BACK");
    closePopups("PLAY");
    EXPECT_TRUE(SceneObject::FindNamed("Tournament") && SceneObject::FindNamed("Seasons"));
    // The cards change by themselves. One look per second for fifteen seconds goes into a set,
    // which drops repeats, so its size is the number of different cards.
    std::set<std::string> cards;
    for (int second = 0; second < 15; ++second) {
        LetPass(1);
        cards.insert(View().ScrollRectSnapCs->CurrentCard()->Name());
    }
    SavePicture("weekend_lobby");
    EXPECT_THAT(cards, testing::SizeIs(3));
}

TEST_F(LobbyTest, TheTopBarKeepsUpAndClearOfANotch) {
    Enter({.level = 17, .gems = 240});
    EXPECT_THAT(Texts(), IsSupersetOf({"17", "240"}));
    // A full threshold raises the level by one, from 17 to 18, and the reward takes the gems from
    // 240 to 245.
    LevelManager::AddExperience(LevelManager::xpThreshold());
    PlayFabManager::LogCoinReward("LevelUp", 5);
    Wait(1);
    EXPECT_THAT(Texts(), IsSupersetOf({"18", "245"}));

    Screen::Resize(k20By9, 0, 260);
    Wait(0.6);
    // With an inset of 260 in a width of 2400, the button's centre must lie left of 2088.
    EXPECT_LT(CentreOf(View().mainMenuBtn->Object()).x, 2400 - 260 - 52);
}

TEST_F(LobbyTest, TheFirstPopupOfAStartWaitsForTheSplashScreenToGiveWay) {
    PrepareAccount({.league = 2});
    Start();
    ASSERT_TRUE(WaitUntil(ChallengesDialog::IsShowing));
    // The wait ends when the dialog is first seen, so this looks at that very moment: the splash
    // screen is either gone or has already released the game.
    EXPECT_TRUE(!*SplashLoadScreen::inst || (*SplashLoadScreen::inst)->canStartGame);
}

TEST_F(LobbyTest, WithoutTheCloudOnlyTheStoreIsShut) {
    PrepareAccount({.league = 2});
    SetVariable("gameModeCount", "quick_and_full_hearts");
    services::LocalNetwork::SetCondition(services::Condition::Offline);
    ChallengesDialog::displayCount = 1;
    Start();
    ASSERT_TRUE(WaitUntil([&] { return CanTap("PLAY"); }));
    Tap(View().coinBtn->Object());
    Wait(0.5);
    EXPECT_TRUE(SceneObject::Find<InfoDialog>());
    Tap("OK");
    Tap("PLAY");
    EXPECT_EQ(Table(), "QUICK GAME to 25, round 1, difficulty 2");
    // The matcher also accepts an empty list: login failures may be reported here, but no other
    // error.
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Login process failed")));
}

TEST_F(LobbyTest, TheRulesCardOpensItsPageOnce) {
    Enter();
    LoggedEvents events;
    const Vec2 card = *TapPoint("HOW TO PLAY");
    TapAt(card);
    TapAt(card);
    Wait(1.5);
    EXPECT_THAT(Texts(), Contains(testing::StartsWith("The lowest score wins.")).Times(1));
    EXPECT_EQ(events.Count("ua_crossPromoTap"), 1);
    Tap("OK");
    Tap(View().ticketBtn->Object());
    EXPECT_TRUE(WaitFor("THIS BLOCK IS UNDER DEVELOPMENT.", 1));
}

TEST_F(LobbyTest, AGuidedStepFreesTheLobbyAndEndsAfterTheCardHasActed) {
    Enter();
    Lobby().SetInteractableView(false);
    EXPECT_FALSE(CanTap("PLAY") || CanTap("QUICK GAME"));
    // Empty means that the callback did not run, which a plain bool could not tell from false. The
    // callback notes whether the list was already active, and the comparison with true fails in
    // both other cases.
    std::optional<bool> cardHadActed;
    Lobby().SetFtueStep(TypeFtueTextBlock::lobby, [&] { cardHadActed = View().difficultyStatusBlock->ActiveSelf(); });
    Tap("QUICK GAME");
    EXPECT_EQ(cardHadActed, true);
}

TEST_F(LobbyTest, ALobbyThatHasGoneLeavesTheTableAlone) {
    Enter();
    // Two medals and three more complete the league, so its promotion is still under way when the
    // table opens.
    Grant(3);
    Wait(0.3);
    Tap("PLAY");
    Table();
    Wait(1);
    // These calls reach a lobby that has already given way to the table. The back key must still
    // open the table's own menu afterwards, recognised by RESUME.
    Lobby().SetInteractableView(true);
    Lobby().FtueBlockAfterChallenges();
    Lobby().ShowPlayButton();
    EXPECT_FALSE(Lobby().GetNextMedalInProgress());
    GoBack();
    EXPECT_TRUE(WaitFor("RESUME", 2));
}

TEST_F(LobbyTest, TheStopwatchKeepsItsTimeWhileStopped) {
    // The same call starts and stops the watch. Fifteen running frames add 500, the stopped ones
    // nothing, and the second pass continues from 500 to 1000 instead of starting at zero.
    for (const int total : {500, 1000}) {
        StaticTimer::StartTimer();
        Frames(15);
        StaticTimer::StartTimer();
        Frames(15);
        EXPECT_EQ(StaticTimer::GetTime(), total);
        Frames(15);
        EXPECT_EQ(StaticTimer::GetTime(), total);
    }
}

}  // namespace
