/*
 * Plays the game from a first start up to the second game by tapping whatever a beginner would
 * tap, then checks league, pay, statistics and reported events. NextMove() finds the one thing to
 * tap, AwaitMove() lets time run until there is one or a card is due, and GoOnUntil() repeats both
 * until a condition holds. Two records are shared by all of this: the names of the moves made and
 * the texts seen while waiting. Both live as long as the test, so they run on through a restart
 * within it. Later tests use the same walk for guided passes, tips, the funnel and the hosted
 * games.
 */
#include "backend/play_fab_manager.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/statistics/statistic_extension.h"
#include "engagement/consent_service_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "game/rules/card_data.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "services/cloud/cloud_session.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/logged_events.h"
#include "table/cards/card.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"
#include "tournament/tournament_stage.h"
#include "tutorial/dormant/tutorial_finger_state_view.h"
#include "tutorial/first_game_funel_tracker.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"

namespace {

using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::IsSupersetOf;
using Names = std::vector<std::string>;

// Both lines serve as signs of where the player is: the first gives a step its name, the second
// must be on screen before the card is tapped.
constexpr const char *kMedalLine = "Challenge done! Collect your medal.",
                     *kCardLine = "Ready for another game? Tap this card to play!";

// Somebody who starts the game for the first time, and always does the one obvious thing.
class NewPlayer : public TableStage {
protected:
    // The name is what goes into `moves` and may differ from the text on the button. The point is
    // taken when the move is found, so it goes stale if the screen changes before the tap.
    struct Move {
        std::string name;
        Vec2 point;
    };

    static Ref<SceneObject> Named(std::string_view name) { return SceneObject::FindNamed(name); }
    // GameHeartsManager is asked only while a game is running, because && stops at the first
    // false.
    static bool IsAtTable() { return GameInstanceManager::RunningGame() && GameHeartsManager::Tutorial(); }
    // The second game is told by how it was started, not by a count. A guided game that was left
    // and resumed from the lobby can therefore qualify too, as a test below expects.
    static bool IsInSecondGame() { return IsAtTable() && !Root().IsGameStartedAsTutorial(); }
    // The order is that of GetAllCard2D(), so tests that expect several cards compare without
    // regard to order.
    static Names MarkedCards() {
        Names marked;
        for (const Ref<Card2D>& card : Root().GetAllCard2D())
            if (card->thisCardIsFlash) marked.push_back(card->cardData->ID());
        return marked;
    }

    // Several screens share a button text, so a heading decides first and the button's own text is
    // the fallback. With "LEVEL UP!" on screen a tap on "CONTINUE" is recorded as "level"; with
    // none of the four signs it stays "CONTINUE".
    std::string NameOfStep(const char* button) const {
        for (const auto& [sign, name] : {std::pair{"LEVEL UP!", "level"},
                                         {"EXPERIENCE", "experience"},
                                         {kMedalLine, "medal"},
                                         {"NEW DIFFICULTY!", "league"}})
            if (Shows(sign)) return name;
        return button;
    }

    // Anywhere but in the hand.
    std::optional<Move> NextMove() const {
        // The order is a priority: a button from this list is taken before the challenges dialog
        // is closed and before the card is tapped. A text that has no tap point at the moment is
        // passed over.
        for (const char* text : {"ACCEPT", "SKIP", "COLLECT", "FINISH NOW", "CONTINUE"})
            if (const auto point = TapPoint(text)) return Move{NameOfStep(text), *point};
        // The close button is looked up through its dialog, and only under this line. Without the
        // condition the walk could close the dialog before the medal has been collected.
        if (Shows("Here is your next one. Let's play!"))
            if (const auto point = TapPoint(SceneObject::Find<ChallengesDialog>()->GetBtnClose()->Object()))
                return Move{"close", *point};
        // The card may carry either caption, and whichever can be tapped is recorded under the
        // same name, so the expected list of moves doesn't depend on it.
        if (Shows(kCardLine))
            for (const char* mode : {"QUICK GAME", "PLAY HEARTS"})
                if (const auto point = TapPoint(mode)) return Move{"card", *point};
        // Nothing to tap means either that the game is still busy or that a card is due.
        // AwaitMove() and GoOnUntil() tell the two apart.
        return std::nullopt;
    }

    // In long frames: most of the way is waiting.
    void AwaitMove() {
        // 600 steps of 0.1 allow 60 seconds of game time for the next move. After that the player
        // counts as locked out and the test ends with an exception.
        for (int i = 0; i < 600; ++i) {
            // The look comes before the step, so a move that is there already costs no time.
            // Passing and playing count only at the table.
            if (NextMove() || (IsAtTable() && (IsTimeToPass() || IsTimeToPlay()))) return;
            Running().Step(0.1);
            // Texts are noted only after a step taken here. What comes and goes during a Wait()
            // elsewhere is missed, which is why some tests add Texts() themselves.
            for (const std::string& text : Texts()) seen.insert(text);
        }
        // The picture has to be taken before the throw, while the screen that holds the player up
        // is still there.
        SavePicture("first_days_stuck");
        throw std::runtime_error(
            Format("locked out after {0}; on screen: {1}", Join(moves, ", "), Join(Texts(), " | ")));
    }

    // `make` is handed every move that isn't a card.
    void GoOnUntil(const std::function<bool()>& arrived, const std::function<void(const Move&)>& make = {}) {
        // `arrived` is asked only when there is something to do, and before it is done. A caller
        // therefore gets the table with the pass or the turn still open; a condition that holds
        // only between two moves goes unnoticed.
        for (AwaitMove(); !arrived(); AwaitMove()) {
            if (const auto move = NextMove()) {
                // A screen that keeps coming back would otherwise loop for ever, since each tap
                // ends the wait in AwaitMove(). With 61 moves recorded the next one throws; passes
                // and played cards don't count.
                if (moves.size() > 60) throw std::runtime_error("going round in circles: " + Join(moves, ", "));
                // The name is recorded before the move is made, so it is in the list even if
                // `make` kills the game.
                moves.push_back(move->name);
                // A given `make` replaces the tap, so it has to tap by itself or the same move is
                // found again.
                make ? make(*move) : TapAt(move->point);
                // Gives the tapped button time to go. Without the pause the next look could find
                // it again and record one move twice.
                Wait(0.3);
            } else if (IsTimeToPass()) {
                // Without a script nothing is marked and the list is empty, as in the test without
                // any service, so PassThreeCards() has to manage with no names.
                PassThreeCards(MarkedCards());
            } else {
                PlayCard();
            }
        }
    }
    // It stops at the next open pass of any round, and at once if one is open already. The test of
    // four rounds uses it once per round for that reason.
    void GoToFirstPass() {
        GoOnUntil([this] { return IsAtTable() && IsTimeToPass(); });
    }
    // It stops with the pass still open, so the hand is as it was dealt, which
    // ExpectSecondGameInLeague() relies on.
    void GoToSecondGame(const std::function<void(const Move&)>& make = {}) {
        GoOnUntil([this] { return IsInSecondGame() && IsTimeToPass(); }, make);
    }

    // Takes any of the StatisticExtension counters and applies it to the current statistics, so
    // that a test can compare plain numbers.
    static int Games(const auto& counter) { return counter(**StatisticsManager::instance); }
    // Must run before the pass, because the cards it looks for include those a player would give
    // away. League 2 becomes "difficultyLevel02" through the two-digit format. Two started games
    // also mean that no restart on the way was counted as a new game.
    void ExpectSecondGameInLeague(int league) {
        EXPECT_FALSE(FtueManager::IsFtueNow());
        EXPECT_EQ(LeagueManager::Info().currentId, Format("difficultyLevel{0:00}", league));
        EXPECT_EQ(LeagueManager::Info().medalCount, 0);
        EXPECT_THAT(HandOf(0), IsSupersetOf({"QS", "AS", "AH", "2D"}));
        EXPECT_TRUE(Root().menuBtn->ActiveSelf());
        EXPECT_EQ(Games(StatisticExtension::TotalStartedGameCount), 2);
    }

    // Games, level and coins must match exactly, so a second payment after a restart would show as
    // more than 25 coins. The experience has only an upper limit.
    void ExpectFirstGamePaidOnce() {
        EXPECT_EQ(Games(StatisticExtension::TotalCompletedGameCounter), 1);
        EXPECT_EQ(LevelManager::level(), 2);
        EXPECT_LE(LevelManager::awardedXP(), 60);
        EXPECT_EQ(PlayFabManager::CoinBalance(), 25);
    }

    // Names in the order of the taps, from every run within the test. A test that wants only the
    // latest run has to clear it.
    Names moves;
    // A set, so a text that stays for many steps counts once. Restart() doesn't empty it; a test
    // that compares cases clears it in between.
    std::set<std::string> seen;
};

// The parameter is the width of the window, and it also decides how long the first game is.
class FirstDays : public NewPlayer, public testing::WithParamInterface<int> {};

// Walks the whole way at three widths and then compares the moves, the texts seen and the reported
// events with what one smooth run must leave behind.
TEST_P(FirstDays, TheWayLeadsFromAnEmptyFolderIntoTheSecondGame) {
    SetWindow({static_cast<float>(GetParam()), 1080});
    LoggedEvents events;
    // Set before Start(). Only the run at 1920 keeps the ordinary end score and so plays several
    // rounds; the other two end with the first.
    if (GetParam() != 1920) SetVariable("gameEndScore_Ftue", 1);  // one whole game is enough
    // With the consent withdrawn the question must come up first, which is why "ACCEPT" leads the
    // expected moves.
    ConsentServiceManager::SetHasGdprConsent(false);
    Start();
    GoToSecondGame();

    ExpectSecondGameInLeague(2);
    ExpectFirstGamePaidOnce();
    // How often a bare "CONTINUE" turns up is left open, so these go before the exact comparison.
    // Those under a known heading already have another name and stay.
    std::erase(moves, "CONTINUE");
    EXPECT_THAT(moves,
                ElementsAre("ACCEPT", "SKIP", "level", "experience", "medal", "league", "FINISH NOW", "close", "card"));
    EXPECT_THAT(seen, IsSupersetOf({"The two of clubs must be played first",
                                    "The highest card of the original suit played takes the trick"}));
    // The pass has to come before the events are compared, since the expected steps end with
    // game2_pass_complete.
    PassThreeCards({"QS", "AS", "AH"});
    EXPECT_FALSE(Root().GetTutorialManager()->IsSkillCheckRound());
    // Every step of the way, once and in order. The round that ends a game reports no end of its own.
    const bool isWhole = GetParam() == 1920;
    // The expression has to match the whole line, so an extra, missing or swapped step fails. In
    // the whole game the repeated group leaves room for a third to fifth round, as the length
    // depends on the play. In the short game the middle part drops out and round_1_pass_complete
    // is followed directly by game_over.
    EXPECT_THAT(Join(events.Steps(), " "),
                testing::MatchesRegex(
                    "app_launch launch_scene game_1_start popup_intro popup_intro_card1 popup_complete "
                    "round_1_start round_1_pass_start round_1_pass_complete " +
                    std::string(isWhole ? "round_1_over round_1_over_complete round_2_start round_2_pass_complete "
                                          "round_2_over round_2_over_complete round_3_start (round_[345]_[a-z]+ )*"
                                        : "") +
                    "game_over game2_over_dialog game_over_level_up game_over_xp game_over_dismissed lobby_opened "
                    "lobby_medal_collect lobby_progression_unlock lobby_instant_complete_1 lobby_instant_complete_2 "
                    "lobby_reached game2_start game2_pass_complete"));
    // These belong to the end of a round that doesn't end the game, or to later rounds. In a game
    // of one round none of them may be sent, not even the one for the end of round one.
    for (const char* name : {"005_FTUE_R1_RoundOver", "006_FTUE_R2_StartPass", "007_FTUE_R2_StartPlay",
                             "008_FTUE_R2_RoundOver", "009_FTUE_R3_StartPass"})
        EXPECT_EQ(events.Count(name), isWhole ? 1 : 0) << name;
    // These don't depend on the length of the game and are due exactly once at every width.
    for (const char* name : {"004_FTUE_R1_StartPlay", "010_FTUE_G1_GameOver", "011_FTUE_G1_DismissEarnedXP",
                             "012_FTUE_G1_DismissGameSummary", "014_FTUE_Lobby_CollectedMedal",
                             "016_FTUE_Lobby_FinishRecharge", "020_FTUE_G2_R1_StartPlay"})
        EXPECT_EQ(events.Count(name), 1) << name;
    for (const char* name :
         {"firstOpen", "viewFTUE", "closeFTUE", "roundOneStart", "roundOnePass", "matchOverResults", "matchOverNewGame",
          "gameTwoStart", "002_FTUE_ShowRules", "003_FTUE_R1_StartPass", "019_FTUE_G2_R1_StartPass"})
        EXPECT_EQ(events.Count(name), 1) << name;
    // The second game has begun but not ended, so its end must not be reported yet.
    EXPECT_EQ(events.Count("gameTwoEnd"), 0);
}

// 1920 has to stay among the widths, because the test compares with it to choose the run of full
// length.
INSTANTIATE_TEST_SUITE_P(, FirstDays, testing::Values(1440, 1920, 2400));

// Whatever happens on the way. The first game is one round long here.

class FirstDaysMishap : public NewPlayer {
protected:
    // Done in the constructor, so the short game is set before the body of any test calls Start().
    FirstDaysMishap() { SetVariable("gameEndScore_Ftue", 1); }
};

// Each step has to stand a back key before the tap, three taps on one spot and a back key after
// it, and the game must still be paid once.
TEST_F(FirstDaysMishap, EscapeAndDoubleTapsAtEveryStep) {
    Start();
    GoToSecondGame([&](const Move& move) {
        GoBack();
        // The second tap follows the first without a pause, the third comes 0.15 later. All go to
        // the point found before the back key, so that key must not have moved or closed the step.
        for (const double pause : {0.0, 0.15, 0.0}) {
            TapAt(move.point);
            Wait(pause);
        }
        // The card leads out of the lobby into the second game, so no back key is sent after it.
        if (move.name != "card") GoBack();
    });
    ExpectSecondGameInLeague(2);
    ExpectFirstGamePaidOnce();
}

TEST_F(FirstDaysMishap, OfflineFromTheStartAndNothingIsLostWhenTheCloudIsBack) {
    // Only the host of the cloud session is cut off. The test without any service further down
    // names no host and cuts off all of them.
    LocalNetwork::SetCondition(services::CloudSession::kHost, Condition::Offline);
    Start();
    GoToSecondGame();
    ExpectSecondGameInLeague(2);
    // Removes the errors that were logged while offline before the second part begins.
    TakeErrors();

    Restart();
    StartLoggedIn();
    // The first game pays 25 coins, so more than 20 shows that the pay has reached the balance.
    // Two sync periods are allowed for it.
    EXPECT_TRUE(WaitUntil([] { return PlayFabManager::CoinBalance() > 20; }, 2 * PlayFabManager::SyncTime));
    EXPECT_EQ(LeagueManager::Info().currentId, "difficultyLevel02");
    // The same check as after a smooth run: bringing the offline result to the cloud must neither
    // lose the pay nor double it.
    ExpectFirstGamePaidOnce();
}

// The first run is killed with the question open and unanswered, so the second has to ask again
// and must then go the ordinary way.
TEST_F(FirstDaysMishap, AKillUnderTheQuestionOfConsentBringsTheQuestionBack) {
    ConsentServiceManager::SetHasGdprConsent(false);
    Start();
    Await("the question", [this] { return CanTap("ACCEPT"); });
    Wait(2);
    RestartWithoutQuit();
    Start();
    GoToSecondGame();
    // The first run made no move through GoOnUntil(), so the list holds only the second. One
    // "ACCEPT" means that the question came back and, once answered, stayed away.
    EXPECT_EQ(std::ranges::count(moves, "ACCEPT"), 1);
    EXPECT_EQ(std::ranges::count(moves, "SKIP"), 1);
    ExpectSecondGameInLeague(2);
    ExpectFirstGamePaidOnce();
}

// With all that the lobby brings up by itself, which the back key must get rid of.
TEST_F(FirstDaysMishap, OnATournamentWeekendTheWayGoesOnThroughAResumedGameAndAChosenLeague) {
    // Presses back until the wanted button is free. The comma puts Wait(2) before each look, the
    // first included, so that windows which open by themselves have time to appear. After six
    // presses a seventh failed look throws.
    const auto reach = [this](const char* text) {
        for (int presses = 0; Wait(2), !CanTap(text); ++presses) {
            if (presses == 6) throw std::runtime_error("the lobby stays covered: " + Join(Texts(), " | "));
            GoBack();
        }
        Tap(text);
    };
    // The clock is set before Start(), so the lobby finds a tournament weekend from the first
    // moment.
    Clock::SetUtcNow(week::kFriday);
    SetVariable("gameEndScore_Quick", 1);
    Start();
    GoToSecondGame();
    ExpectSecondGameInLeague(2);
    PassThreeCards();
    PlayCard();
    // Tricks are counted from 0, so 1 is the second trick. One trick is complete by then, and the
    // hand noted below differs from the one that was dealt.
    Await("the second trick", [] { return Game().CurrentTrick() == 1 && IsTimeToPlay(); });
    const Names hand = HandOf(0);
    GoBack();
    Tap("LOBBY");

    reach("CONTINUE");
    Await("the table", [] { return IsAtTable() && IsTimeToPlay(); });
    // An equal hand shows that the lobby led back into the same game and didn't deal a new one.
    EXPECT_EQ(HandOf(0), hand);
    EXPECT_EQ(Root().AIDifficultyInfo, 2);
    PlayToGameEnd();
    GoOnToPodium();
    // The last button of the podium can be either, and the test goes on from both.
    Tap(CanTap("CONTINUE") ? "CONTINUE" : "LOBBY");

    reach("FULL GAME");
    Wait(1);
    Tap(Named("difficultyLevel01")->Child(0));
    Await("the table", [this] { return IsAtTable() && IsTimeToPass(); });
    // The league is still 2, so a 1 here can only come from the choice made in the lobby.
    EXPECT_EQ(Root().AIDifficultyInfo, 1);
    // The full game keeps its own end score of 50; the variable that shortens the quick game must
    // not reach it.
    EXPECT_EQ(Game().Model().GameEndScore(), 50);
    // Three started games are the guided one, the quick one and the full one; resuming the quick
    // one adds nothing. The full game is still running, so only two are complete.
    EXPECT_EQ(Games(StatisticExtension::TotalStartedGameCount), 3);
    EXPECT_EQ(Games(StatisticExtension::TotalCompletedGameCounter), 2);
}

// The game is given up after the pass, at the first turn to play. The way to the second game stays
// open, but the league stays at 1 and the level at 1, where a finished game leads to 2 and 2.
TEST_F(FirstDaysMishap, AForfeitEarnsNothingAndStillLeadsOn) {
    Start();
    GoOnUntil([] { return IsAtTable() && IsTimeToPlay(); });
    Root().ForfeitGame();
    Wait(1);
    GoToSecondGame();
    ExpectSecondGameInLeague(1);
    EXPECT_EQ(LevelManager::level(), 1);
}

// A guided game is interrupted three times: killed at the pass, killed in the third trick and left
// for the lobby. It has to be the same game all along.
TEST_F(FirstDaysMishap, AGuidedGameThatIsKilledGoesOnAndOneThatIsLeftWaitsBehindTheCard) {
    Start();
    GoToFirstPass();
    RestartWithoutQuit();
    Start();
    GoOnUntil([] { return IsAtTable() && Game().CurrentTrick() == 2 && IsTimeToPlay(); });
    const Names hand = HandOf(0);
    RestartWithoutQuit();
    Start();
    GoOnUntil([] { return IsAtTable() && IsTimeToPlay(); });
    // GoOnUntil() stops at the first turn without playing, so the hand must be exactly the one
    // from before the kill.
    EXPECT_EQ(HandOf(0), hand);
    EXPECT_TRUE(Root().IsGameStartedAsTutorial());

    Root().HardGoLobby();
    Wait(1);
    // The way now leads through the lobby, and the resumed game no longer counts as started as a
    // tutorial, so IsInSecondGame() accepts it. The unchanged hand and the single started game
    // show that it is still the first one.
    GoOnUntil([] { return IsInSecondGame() && IsTimeToPlay(); });
    EXPECT_EQ(HandOf(0), hand);
    EXPECT_FALSE(FtueManager::IsFtueNow());
    EXPECT_EQ(Games(StatisticExtension::TotalStartedGameCount), 1);
}

TEST_F(FirstDaysMishap, WithoutAnyServiceThereAreNoScriptsButTheLobbyIsStillShown) {
    // No host is named, so every service is offline, the one that would deliver the scripts
    // included.
    LocalNetwork::SetCondition(Condition::Offline);
    Start();
    GoToFirstPass();
    // Without scripts no card is marked for the pass, and the walk goes on with an empty list.
    EXPECT_THAT(MarkedCards(), ElementsAre());
    GoToSecondGame();
    EXPECT_THAT(moves, IsSupersetOf({"experience", "medal", "league", "FINISH NOW", "card"}));
    EXPECT_FALSE(FtueManager::IsFtueNow());
    TakeErrors();
}

// One plan for killing the game, used as the parameter of the test below.
struct Kill {
    const char* from;  // the first move after which the game is killed; from then on it is after each
    double seconds;    // after the tap
};

class FirstDaysKilled : public FirstDaysMishap, public testing::WithParamInterface<Kill> {};

TEST_P(FirstDaysKilled, TheGameGoesOnAndPaysOnce) {
    // The steps after which the game has been killed already; an empty set means that the first
    // kill is still to come.
    std::set<std::string> survived;
    Start();
    GoToSecondGame([&](const Move& move) {
        TapAt(move.point);
        // With "experience" as the start, the moves before it are only tapped, because the set is
        // empty and the names differ. From "experience" on the set is filled and each new name
        // leads to a kill. The card is left out, as it opens the second game.
        if (move.name == "card" || (survived.empty() && move.name != GetParam().from)) return;
        // A step that comes back after its kill is only tapped. Without this the game would be
        // killed at the same place again and again and never get on.
        if (!survived.insert(move.name).second) return;
        Wait(GetParam().seconds);
        RestartWithoutQuit();
        Start();
    });
    ExpectSecondGameInLeague(2);
    ExpectFirstGamePaidOnce();
}

INSTANTIATE_TEST_SUITE_P(, FirstDaysKilled,
                         testing::Values(Kill{"SKIP", 0}, Kill{"SKIP", 4}, Kill{"experience", 1},
                                         Kill{"CONTINUE", 2.5}));

// At the table.

using GuidedGame = NewPlayer;

// The slides hold up the deal until the last has been reached; only then may any slide be closed.
TEST_F(GuidedGame, SlidesThatCannotBeSkippedHoldTheGameUntilTheLastIsClosed) {
    SetVariable("typeTutorialSlides", "variantA");
    LoggedEvents events;
    Start();
    ASSERT_TRUE(WaitFor("FOLLOW SUIT"));
    Wait(2);
    GoBack();
    // The button is on screen but not ready yet, so its centre is touched directly. Neither this
    // nor the back key may close the slides.
    TapAt(CentreOf(*ObjectWith("CLOSE")));
    // The point is kept so that both taps hit the same spot, even if the arrow moves with the
    // first.
    const Vec2 next = PointOn(Named("arrow_right"));
    TapAt(next);
    TapAt(next);
    Wait(1);
    EXPECT_TRUE(Shows("AVOID POINTS")) << "a double tap turns one slide";
    EXPECT_FALSE(CanTap("CLOSE"));
    EXPECT_FALSE(Game().HasDealt());

    // From the second slide on to the third and back to the second, where "CLOSE" was refused
    // before. Having reached the last slide once is enough to make it work.
    Tap(Named("arrow_right"));
    Wait(0.5);
    Tap(Named("arrow_left"));
    Wait(0.5);
    Tap("CLOSE");
    Await("the pass", [this] { return IsTimeToPass(); });
    EXPECT_THAT(events.Steps(), IsSupersetOf({"popup_intro_card1", "popup_intro_card2", "popup_intro_card3"}));

    RestartWithoutQuit();
    moves.clear();
    Start();
    GoToFirstPass();
    EXPECT_THAT(moves, ElementsAre()) << "they are shown once";
}

// Names that the game doesn't know must switch nothing on: no slides, no marked cards and no hint.
TEST_F(GuidedGame, AnUnknownVariantIsAnOrdinaryGame) {
    SetVariable("typeTutorialSlides", "variantC");
    SetVariable("typeRailsTutorial", "variantB");
    Start();
    GoToFirstPass();
    // Elsewhere the hint is due within 4 seconds, so its absence means something only after that
    // time.
    Wait(4);
    EXPECT_THAT(moves, testing::Not(testing::Contains("SKIP")));
    EXPECT_THAT(MarkedCards(), ElementsAre());
    EXPECT_FALSE(Shows("Select this card"));
    Root().GetTutorialManager()->SetEndTutorialGame();
    EXPECT_FALSE(Root().GetTutorialManager()->IsSkillCheckRound());
}

// Follows the script through three passes and into the fourth round, which has none, and checks
// each time what is marked, given and received.
TEST_F(GuidedGame, FourRoundsAreDealtAndPassedByTheScript) {
    // Each pair holds the cards to give and the cards that come back, one pair per round. The
    // third begins with the queen of spades, which the loop uses to expect her warning.
    const std::pair<Names, Names> passes[] = {{{"KS", "AS", "KH"}, {"QD", "KD", "2C"}},
                                              {{"KS", "AS", "JH"}, {"JC", "JD", "QD"}},
                                              {{"JD", "QD", "QH"}, {"QS", "10D", "JH"}}};
    // A round holds 26 points, 13 for the queen and 13 for the hearts, so four rounds bring nobody
    // above 104 and the game can't end early.
    SetVariable("gameEndScore_Ftue", 200);
    LoggedEvents events;
    Start();
    for (const auto& [given, received] : passes) {
        GoToFirstPass();
        EXPECT_THAT(MarkedCards(), testing::UnorderedElementsAreArray(given));
        ASSERT_TRUE(WaitFor("Select this card", 4));
        for (const std::string& id : given) Tap(CardOnScreen(id));
        Tap("PASS 3/3");
        // The warning may come in the third round only. In the others WaitFor() uses its 2 seconds
        // to show that it stays away.
        EXPECT_EQ(bool(WaitFor("You were passed the queen of spades. Take care!", 2)), received[0] == "QS");
        Wait(3.5);
        EXPECT_FALSE(Shows("Select this card"));
        Await("the passed cards", [] { return !Game().IsPassActiveState(); });
        EXPECT_THAT(HandOf(0), IsSupersetOf(received));
        EXPECT_THAT(MarkedCards(), ElementsAre());
    }
    // Rounds are counted from 1, unlike tricks. The fourth has no pass, so the next stop is the
    // turn to play.
    GoOnUntil([] { return Game().CurrentRound() == 4 && IsTimeToPlay(); });
    EXPECT_THAT(HandOf(0), IsSupersetOf({"9C", "AC", "3D", "KH"}));
    EXPECT_TRUE(seen.contains("No passing this round"));
    EXPECT_THAT(events.Steps(), IsSupersetOf({"round_1_over", "round_2_start", "round_3_over", "round_4_start"}));
    EXPECT_EQ(events.Count("roundThreeEnd"), 1);
}

// Checks when the arrow and its text come: after a pause with nothing picked, not while the player
// is picking, at once for a pass that is too early, and not any more when three are picked.
TEST_F(GuidedGame, WhoeverHesitatesIsShownTheNextCardToPass) {
    const auto arrowIsOn = [](const char* id) { return CardOnScreen(id)->FindChild("Above")->Child(0).ActiveSelf(); };
    Start();
    GoToFirstPass();
    ASSERT_TRUE(WaitFor("Select this card", 4));
    EXPECT_TRUE(arrowIsOn("KH"));

    // Leaves KH as the only marked card that is still to be picked, so the arrow can point to
    // nothing else.
    for (const char* id : {"KS", "AS"}) Tap(CardOnScreen(id));
    // Shorter than the pause that brings the hint, so the two taps must have put it off.
    Wait(2.5);
    EXPECT_FALSE(Shows("Select this card") || arrowIsOn("KS") || arrowIsOn("KH"));
    Tap("PASS 2/3");
    Wait(0.4);
    EXPECT_TRUE(Shows("Select this card") && arrowIsOn("KH")) << "at once, for a pass that isn't ready";

    Tap(CardOnScreen("KH"));
    // Longer than the 4 seconds within which the hint came at first, so it would be back by now if
    // three picked cards didn't end it.
    Wait(5);
    EXPECT_FALSE(Shows("Select this card"));
}

TEST_F(GuidedGame, ATapWhereTheArrowPointsPicksTheNextCardWhateverIsPickedAlready) {
    // Returns the middle of the lower edge of the arrow in screen coordinates, which is the spot a
    // player would touch. It is empty while no marked card shows an arrow.
    const auto arrowTip = []() -> std::optional<Vec2> {
        for (const std::string& id : MarkedCards())
            if (const Ref<SceneObject> arrow = CardOnScreen(id)->FindChild("Above")->Child(0); arrow->ActiveSelf())
                return arrow->ToScreen({arrow->LocalRect().Centre().x, arrow->LocalRect().min.y});
        return std::nullopt;
    };
    SetWindow(k4By3);  // where the least of each card shows
    Start();
    GoToFirstPass();
    // The cards picked beforehand: none, each of the three alone, and a pair that leaves the
    // middle one.
    for (const Names& picked : {Names{}, {"KS"}, {"AS"}, {"KH"}, {"KS", "KH"}}) {
        SCOPED_TRACE(Join(picked, " "));
        for (const std::string& id : picked) Tap(CardOnScreen(id));
        // Starts with the cards that are picked already. With KS and KH the count is 2, so one tap
        // at the arrow must lead to "PASS 3/3".
        for (int count = std::ssize(picked); count < 3; ++count) {
            Await(
                "the arrow", [&] { return arrowTip().has_value(); }, 5);
            TapAt(*arrowTip());
            ASSERT_TRUE(WaitFor(Format("PASS {0}/3", count + 1), 1));
        }
        // At this point all three marked cards are picked. Tapping each again puts it back, so
        // that the next case begins with none.
        for (const std::string& id : MarkedCards()) Tap(CardOnScreen(id));
    }
}

// Tips.

class Tips : public NewPlayer {
protected:
    // A whole deal.
    static constexpr const char *kClubs = "2C 3C 4C 5C 6C 7C 8C 9C 10C JC QC KC AC",
                                *kLow = "2D 3D 4D 5D QS 3S 4S 5S 2H 3H 4H 5H 6H",
                                *kMiddle = "6D 7D 8D 9D 10D JD QD KD AD 6S 7S 8S 9S",
                                *kHigh = "10S JS 2S KS AS 7H 8H 9H 10H JH QH KH AH";

    // The tips are reset after the account is prepared and before the table opens, so that each
    // can be due from the first card on.
    void SitDownWithAllTips(const TableSetup& setup) {
        PrepareAccount();
        TipsManager::RESET();
        SitDown(setup);
    }
};

// The tip holds the finished trick on the table, and it may come only once on a device, also after
// coming back.
TEST_F(Tips, TheFirstTrickStaysOnTheTableUntilItsTipIsTappedAway) {
    const char* tip = "The highest card of the original suit played takes the trick";
    const TableSetup setup{.hands = {"AC 3D 4D", "5C 5D 6D", "6C 7D 8D", "7C 9D JD"}};
    SitDownWithAllTips(setup);
    PlayCard("AC");
    ASSERT_TRUE(WaitFor(tip));
    Wait(3);
    // Three cards per hand leave 10 of the 13 tricks behind, so the first one here has number 10.
    // The number must not change while the tip is up.
    EXPECT_EQ(Game().CurrentTrick(), 10);
    // The winning ace stays bright, and a beaten card is darkened.
    EXPECT_TRUE(Root().GetCard2dByID("5C")->IsDarkened());
    EXPECT_FALSE(Root().GetCard2dByID("AC")->IsDarkened());

    TapAt({300, 500});
    ASSERT_TRUE(WaitUntilGone(tip, 0.5));
    ASSERT_TRUE(WaitFor("You won the trick - choose a card to lead the next trick", 3));
    PlayCard("3D");

    ComeBack(false);
    GoOnUntil([this] { return CanTap("CONTINUE"); });
    EXPECT_FALSE(seen.contains(tip)) << "once on a device";
}

// Each case is a small deal played to its end, followed by a comparison of the tips that came up
// with those that should.
TEST_F(Tips, EachComesAtItsMomentAndAtNoOther) {
    const char *queenCosts = "The queen of spades costs whoever takes her 13 points",
               *safe = "A higher spade is out: play your queen safely now",
               *anyCard = "You have none of this suit: play any card",
               *hearts = "Try to avoid hearts: each one costs 1 point";
    // Player 1 leads, so hand 0 plays last. In the first case KS is out and the queen can go under
    // it. In the second the lead is a diamond, so the tip about a missing suit comes and the safe
    // queen does not, although KS is out. In the third both diamonds of hand 0 beat the others, so
    // it must take a heart and is warned.
    const std::pair<std::array<std::string, 4>, Names> cases[] = {
        {{"QS", "KS", "2S", "3S"}, {safe, queenCosts}},
        {{"QS", "2D", "KS", "3D"}, {anyCard, queenCosts}},
        {{"AD KD", "2D 4D", "5H 6H", "3D 6D"}, {hearts}},
        {{"AD", "2D", "5H", "3D"}, {}},  // nothing is left to avoid
        {{"4D", "AD", "5H", "3D"}, {}},
    };
    SetVariable("typeRailsTutorial", "disable");
    for (const auto& [hands, expected] : cases) {
        SCOPED_TRACE(hands[0] + hands[1]);
        Restart();
        // The texts of the case before would otherwise count for this one, as Restart() leaves
        // them in place.
        seen.clear();
        SitDownWithAllTips({.hands = hands, .leader = 1});
        Await("my turn", IsTimeToPlay);
        Wait(0.5);
        // A tip that is up at the turn is noted here, since GoOnUntil() may find the turn ready
        // and take no step that would record it.
        for (const std::string& text : Texts()) seen.insert(text);
        GoOnUntil([this] { return CanTap("CONTINUE"); });
        Names shown;
        // Builds the list in this fixed order, not in the order of appearance, so the expected
        // lists have to be written in the same order.
        for (const char* tip : {safe, anyCard, queenCosts, hearts})
            if (seen.contains(tip)) shown.push_back(tip);
        EXPECT_EQ(shown, expected);
    }
}

// Hand 0 has no clubs while player 1 holds them all. In the first trick cards with points are
// barred, so the tip that any card may go has to wait for the second.
TEST_F(Tips, InTheFirstTrickNotEveryCardMayBePlayedAndAfterwardsTheTipGoesWithTheTurn) {
    const char* anyCard = "You have none of this suit: play any card";
    const auto left = [] {
        return TipsManager::Instance()->ShowingsLeft(TipsManager::Counter::countShowNoHaveStartSuit);
    };
    SitDownWithAllTips({.hands = {kLow, kClubs, kMiddle, kHigh}, .round = 4});
    Await("my turn", IsTimeToPlay);
    Wait(0.5);
    EXPECT_FALSE(Shows(anyCard));
    const int before = left();
    PlayCard("2D");

    // A touch would close the tip, but this finger is down before it comes.
    const Vec2 finger = PointOnCard("3D");
    // The finger stays down from here until the card is dropped, so the tip appears during a touch
    // that began before it.
    Input::PointerDown(finger);
    ASSERT_TRUE(WaitFor(anyCard));
    // The tip has a limited number of showings, and this one must use up exactly one.
    EXPECT_EQ(left(), before - 1);
    Await("my turn", IsTimeToPlay);
    // Lifts the card by 420 units, far enough to play it. The factor turns units into pixels, so
    // the way is equally long in any window.
    Input::PointerMove(finger + Vec2(0, 420) * Screen::PixelsPerUnit());
    Frames();
    Input::PointerUp(finger + Vec2(0, 420) * Screen::PixelsPerUnit());
    EXPECT_TRUE(WaitUntilGone(anyCard, 1));
    EXPECT_THAT(HandOf(0), testing::Not(testing::Contains("3D")));
}

// Both tips are due at the start of the fourth round: it has no pass, and the player holds the two
// of clubs. They must follow each other and never be up together.
TEST_F(Tips, NoPassingIsSaidBeforeTheLead) {
    const char *noPassing = "No passing this round", *lead = "The two of clubs must be played first";
    SitDownWithAllTips({.hands = {kClubs, kLow, kMiddle, kHigh}, .round = 4});
    ASSERT_TRUE(WaitFor(noPassing));
    Wait(3);
    EXPECT_TRUE(Shows(noPassing));
    EXPECT_FALSE(Shows(lead));
    EXPECT_TRUE(WaitFor(lead, 5));
    EXPECT_FALSE(Shows(noPassing));
}

TEST_F(Tips, WithoutTheScriptsOnlyATrickWithoutPointsIsPraised) {
    SetVariable("typeRailsTutorial", "disable");
    // The ace wins either way. A left neighbour without clubs throws a heart into the trick, so it
    // isn't praised; with 5C it holds no points and is.
    for (const auto& [left, praised] : {std::pair{"5H 6H", false}, {"5C 5D", true}}) {
        Restart();
        SitDownWithAllTips({.hands = {"AC 4D", left, "6C 7D", "7C 9D"}});
        PlayCard("AC");
        Await("my lead", IsTimeToPlay);
        Wait(0.5);
        EXPECT_EQ(bool(Shows("You won the trick - choose a card to lead the next trick")), praised) << left;
    }
}

TEST_F(GuidedGame, TheFunnelFollowsFiveGamesOfTheFirstRunOnly) {
    using Funnel = FirstGameFunelTracker;
    // Runs the tracker through whole games without a table: four rounds each, then the button for
    // a new game.
    const auto play = [](int games) {
        for (int game = 0; game < games; ++game) {
            Funnel::OpenFirstGame();
            for (int round = 0; round < 4; ++round) {
                Funnel::AddNumberRound();
                Funnel::SelectFreeCard();
            }
            Funnel::ClickNewGameOnMatchOverResults();
        }
    };
    StartAs({});
    // Without its key the tracker starts as on a device where the game has never run.
    Preferences::DeleteKey("KeyFtueForFunelTracker");
    {
        LoggedEvents events;
        // One game more than the five that are followed, so that anything sent for the sixth would
        // break the counts of one.
        play(6);
        for (const char* name : {"firstOpen", "roundThreeStart", "gameThreeStart", "gameFourEnd", "gameFiveEnd"})
            EXPECT_EQ(events.Count(name), 1) << name;
        // Both counts must be 0 for the sum to be 0; these two names are not sent at all.
        EXPECT_EQ(events.Count("gameOneEnd") + events.Count("roundFourStart"), 0);
        // The button reports each of its six clicks in the first run, also the one after the
        // followed games. After the restart below it reports none.
        EXPECT_EQ(events.Count("matchOverNewGame"), 6);
    }
    Restart();
    StartLoggedIn();
    LoggedEvents events;
    play(1);
    EXPECT_EQ(events.Count("firstOpen") + events.Count("matchOverNewGame"), 0);
}

// The games with the host, which nothing asks for.

class HostedGame : public NewPlayer {
protected:
    // SitDown() brings up the table with an ordinary game. Its saved state is cleared before the
    // restart, so that the scripted game takes its place and isn't mixed with it.
    void Begin(const HeartsDataModelAsset& (*script)()) {
        SitDown();
        Await("the pass", [this] { return IsTimeToPass(); });
        Preferences::SetInt("debugAlwaysBestCardsOnHand", 1);  // with all that the scripts want first
        SaveManager::ClearGameInfoStatic();
        Root().RestartGame();
        Frames(1);
        GameInstanceManager::Instance()->StartGame(GameRequest(script().Model()));
    }
    static float FingerAlpha() { return SceneObject::Find<TutorialFingerStateView>(Among::All)->Alpha(); }
    // Sorted, so tests can list the expected cards in the order of their names, such as AS, KD,
    // KH.
    static Names Glowing() {
        Names ids;
        for (const Ref<Card2D>& card : Root().GetAllCard2D())
            if (card->Object().FindChild("Body")->FindChild("Halo")->ActiveSelf()) ids.push_back(card->cardData->ID());
        std::ranges::sort(ids);
        return ids;
    }
};

// The host's greeting holds the game up, then halo and finger point to the one card to play. Both
// go while the card is held and return when it drops back.
TEST_F(HostedGame, TheHostGreetsSpeaksAndPointsInTheFirst) {
    Begin(GameInstanceManager::HeartsLocalGameOneData);
    ASSERT_TRUE(WaitFor("Hi, I'm Marisel. Let's play Hearts!"));
    Wait(1);
    // Round 0 means that no round has begun, so the greeting still holds the game after a second.
    EXPECT_EQ(Game().CurrentRound(), 0);
    Tap("CONTINUE");

    ASSERT_TRUE(WaitFor("Play a card, and make sure to match the suit."));
    Await("my turn", IsTimeToPlay);
    Wait(0.5);
    EXPECT_THAT(Glowing(), ElementsAre("KC"));
    EXPECT_EQ(FingerAlpha(), 1);
    SavePicture("host_points");

    // Lifted by 40 only, which is too little to play the card. The returned position is needed to
    // let go at the same place.
    const Vec2 finger = HoldCard("KC", {0, 40});
    Wait(0.5);
    EXPECT_THAT(Glowing(), ElementsAre());
    EXPECT_EQ(FingerAlpha(), 0);
    Input::PointerUp(finger);
    Wait(1.5);
    EXPECT_THAT(Glowing(), ElementsAre("KC")) << "it has dropped back";
    EXPECT_EQ(FingerAlpha(), 1);

    PlayCard("KC");
    ASSERT_TRUE(WaitFor("Great job! The highest club card took the pile."));
    Wait(0.3);
    EXPECT_THAT(Glowing(), ElementsAre());
    EXPECT_EQ(FingerAlpha(), 0);
}

// The halo stays on the cards that are still to be picked. The finger appears only when all three
// are picked and the button is next.
TEST_F(HostedGame, TheSecondShowsWhatToPassAndThenTheButton) {
    const char* praise = "Great choices! Now pass them to the player on your left.";
    const auto pick = [this](const char* id) {
        Tap(CardOnScreen(id));
        Wait(0.6);
    };
    Begin(GameInstanceManager::HeartsLocalGameTwoData);
    ASSERT_TRUE(WaitFor("Rounds start by passing 3 cards. Pass high cards."));
    Await("the pass", [this] { return IsTimeToPass(); });
    Wait(1);
    EXPECT_THAT(Glowing(), ElementsAre("AS", "KD", "KH"));
    SavePicture("host_pass");

    pick("AS");
    pick("KD");
    EXPECT_THAT(Glowing(), ElementsAre("KH"));
    EXPECT_FALSE(Shows(praise) || FingerAlpha() > 0);
    pick("KH");
    EXPECT_TRUE(Shows(praise));
    EXPECT_EQ(FingerAlpha(), 1);
    SavePicture("host_pass_ready");
    // A second tap puts the card back, so its halo returns and the finger has to leave the button
    // again.
    pick("KD");
    EXPECT_THAT(Glowing(), ElementsAre("KD"));
    EXPECT_EQ(FingerAlpha(), 0);

    pick("KD");
    Tap("PASS 3/3");
    ASSERT_TRUE(WaitFor("Cards worth points can't be played on the first round."));
    EXPECT_THAT(Glowing(), ElementsAre());
    EXPECT_EQ(FingerAlpha(), 0);
    PlayCard();
    EXPECT_TRUE(WaitFor("Because you played the highest card, you play first."));
    PlayCard();
    // The number is read from the model, so the text is checked against the end score that the
    // game really uses.
    EXPECT_TRUE(WaitFor(Format("Game ends when one player gets {0} hearts.", Game().Model().GameEndScore())));
}

// Both marks are set through PlayFabManager alone and have to take effect. Only the one of the
// first game may also turn up in the local preferences.
TEST_F(GuidedGame, AMarkInEitherStoreCountsAndOnlyTheFirstGamesIsCopied) {
    SetVariable("typeRailsTutorial", "variantA");
    StartLoggedIn();
    Await("the table", IsAtTable);
    // Belongs to the table that is open now, so it must not be used after the restart below.
    const TutorialManager& tutorial = *Root().GetTutorialManager();
    PlayFabManager::SetFlag("isTutorialGame", true);
    EXPECT_TRUE(tutorial.IsSkillCheckRound());
    EXPECT_TRUE(Preferences::HasKey("isTutorialGame"));
    PlayFabManager::SetFlag("skillCheckRound", true);
    EXPECT_FALSE(tutorial.IsSkillCheckRound());
    EXPECT_FALSE(Preferences::HasKey("skillCheckRound"));

    EXPECT_TRUE(FtueManager::IsFtueNow());
    Wait(1);
    Restart();
    StartLoggedIn();
    EXPECT_FALSE(FtueManager::IsFtueNow() || FtueManager::NeedPushFreeChallenge()) << "both games are behind";
}

}  // namespace
