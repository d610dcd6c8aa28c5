/*
 * Plays challenges the way a player does, by tapping through the lobby dialog, the toasts, the
 * store and the widget at the table. Statistics are raised directly to complete a goal, and the
 * clock is moved to end a recharge. After that the tests compare what is shown with the medals,
 * the coins and the state of the active challenge. Slow, failing or missing network, double taps
 * and kills are put in at the moments where something could be paid, given or lost twice.
 */
#include "analytics/system_info_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenges_breadcrumb.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/screens/progress_bar.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "services/cloud/cloud_session.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "store/purchase_manager.h"
#include "store/screens/store_canvas.h"
#include "support/logged_events.h"
#include "tutorial/ftue_manager.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/widgets/activity_overlay.h"

using namespace std::chrono_literals;
using enum ChallengeState;
using services::Condition;
using services::LocalNetwork;

namespace {

constexpr const char* kOffline =
    "This feature is unavailable while offline. Please check your internet connection or try again.";
// The title of the second challenge, by which tests recognize that it has started. It needs 15
// hearts.
constexpr const char* kSecond = "Let the others take 15 hearts";

class ChallengeScreensTest : public TableStage {
protected:
    static ActiveChallenge& Active() { return *ChallengeManager::Instance()->ActiveChallenge(); }
    static int Medals() { return LeagueManager::Info().medalCount; }
    static bool HasBadge() { return SceneObject::Find<ChallengesBreadcrumb>()->_contentContainer->ActiveSelf(); }
    // Raises whichever statistic the active challenge counts. After a collection that is the next
    // challenge's, so the moment of the call matters.
    static void Gain(int value) {
        (*StatisticsManager::instance)
            ->IncrementStatisticByKey(Active().challenge().parameters.at("statisticKey"), value);
    }

    // The dialog opens by itself at the first visit.
    void EnterLobby(const Account& account = {.league = 3}) {
        PrepareAccount(account);
        ReturnToLobby();
    }
    // Also used after a restart, to come back with the account as it was left. The lobby can show
    // up before the login is done, and buying or collecting needs the login, so both are awaited.
    // A failed ASSERT leaves just this helper, not the test.
    void ReturnToLobby() {
        Start();
        ASSERT_TRUE(WaitFor("CHALLENGE"));
        Await("the login", PlayFabManager::IsLoggedIn);
        Wait(0.5);
    }
    void CollectTheFirst() {
        Gain(1);
        Tap("COLLECT");
        ASSERT_TRUE(WaitFor("RECHARGING"));
    }
    // The place is looked up once and tapped twice, so the second tap hits whatever has appeared
    // there by then. Looking for the text again would fail when the first tap removed the button.
    void DoubleTap(std::string_view text) {
        Await(text, [&] { return CanTap(text); });
        const Vec2 point = *TapPoint(text);
        TapAt(point);
        TapAt(point);
    }
    // Passes with no errors at all, too.
    void ExpectOnlyOfflineErrors() {
        EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("No internet connection")));
    }
    void CloseDialog() {
        Tap(SceneObject::Find<ChallengesDialog>()->GetBtnClose()->Object());
        ASSERT_TRUE(WaitUntilGone("CHALLENGE"));
    }
};

TEST_F(ChallengeScreensTest, OneMedalForAChallengeAndTheNextStartsByItselfAfterItsRecharge) {
    EnterLobby();
    EXPECT_TRUE(Shows("Finish a game"));
    CloseDialog();
    EXPECT_FALSE(HasBadge());
    Gain(1);
    EXPECT_TRUE(WaitFor("CHALLENGE COMPLETED!"));
    EXPECT_TRUE(HasBadge());

    Tap("CHALLENGES");
    DoubleTap("COLLECT");
    // The recharge takes 300 seconds. About two have passed here, so moving the clock by 297
    // leaves one for the countdown to end by itself.
    ASSERT_TRUE(WaitFor("0:04:58"));
    // One medal in spite of the double tap.
    EXPECT_EQ(Medals(), 1);
    Clock::SetUtcNow(Clock::UtcNow() + 297s);
    EXPECT_TRUE(WaitFor("CHALLENGE RECHARGED!"));
    EXPECT_TRUE(WaitFor(kSecond));
    Gain(4);
    EXPECT_TRUE(WaitFor("4/15"));

    Gain(11);
    Tap("COLLECT");
    ASSERT_TRUE(WaitUntilGone("CHALLENGE")) << "for the medal's flight";
    ASSERT_TRUE(WaitFor("RECHARGING"));
    EXPECT_TRUE(WaitFor("End a round with no points", 3)) << "this recharge takes two seconds";
    EXPECT_EQ(Medals(), 2);
    Wait(0.5);
    // Going back during the recharge must close the dialog for good: two seconds later it hasn't
    // come up again.
    GoBack();
    Wait(2);
    EXPECT_FALSE(ChallengesDialog::IsShowing());
    EXPECT_FALSE(HasBadge());
    EXPECT_TRUE(CanTap("CHALLENGES"));
}

TEST_F(ChallengeScreensTest, AKillAtAnyMomentOfTheCollectionLeavesTheChallengeOrItsMedal) {
    EnterLobby({.league = 11});
    int collected = 0;
    // How many frames pass between the tap and the kill, from none to long after the collection
    // has finished.
    for (const int frames : {0, 1, 2, 3, 5, 40, 200}) {
        // An earlier kill may have left the challenge completed, and then it is collected as it
        // is.
        if (Active().state != Completed) Active().Complete(true);
        Tap("COLLECT");
        Frames(frames);
        RestartWithoutQuit();
        ReturnToLobby();
        // Adds 1 when the collection went through. The medals must keep step with this count:
        // neither lost with the challenge gone, nor given while it can still be collected.
        collected += Active().state != Completed;
        EXPECT_EQ(Medals(), collected) << frames;
    }
    // Without this the test would also pass if no collection ever got through.
    EXPECT_GT(collected, 0);
}

TEST_F(ChallengeScreensTest, GemsFinishAChallengeAndARechargeAndAreTakenOnce) {
    EnterLobby({.gems = 40, .league = 3});
    DoubleTap("COMPLETE");
    ASSERT_TRUE(WaitFor("COLLECT"));
    EXPECT_FALSE(Shows("CHALLENGE COMPLETED!"));
    Wait(0.5);
    // The challenge is already complete, so the statistic raised in this helper changes nothing
    // and the tap on COLLECT is what counts.
    CollectTheFirst();
    DoubleTap("2");
    ASSERT_TRUE(WaitFor(kSecond));
    Wait(1);
    EXPECT_EQ(Active().state, Started);
    // 15 for finishing the challenge and 2 for ending the recharge, each taken once although both
    // buttons were tapped twice.
    EXPECT_EQ(PlayFabManager::CoinBalance(), 40 - 15 - 2);
}

TEST_F(ChallengeScreensTest, ImpatientTapsOnCollectPayForNothing) {
    EnterLobby({.gems = 40, .league = 3});
    CollectTheFirst();
    Clock::SetUtcNow(Clock::UtcNow() + 300s);
    ASSERT_TRUE(WaitFor(kSecond));
    Gain(15);
    Await("the medal", [this] { return CanTap("COLLECT"); });
    // Taps go on at this spot while the screen changes beneath them. The button for the next
    // challenge, which costs gems, must not take a tap meant for COLLECT.
    const Vec2 point = *TapPoint("COLLECT");
    std::set<std::string> seen;
    Await("the next challenge", [&] {
        TapAt(point);
        // Collects the texts seen on the way, since the short recharge is over by the time of the
        // checks.
        for (const std::string& text : Texts()) seen.insert(text);
        return bool(Shows("COMPLETE"));
    });
    for (int i = 0; i < 8; ++i) {
        TapAt(point);
        Wait(0.1);
    }
    Wait(2);
    EXPECT_EQ(Active().state, Started);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 40);
    EXPECT_TRUE(seen.contains("RECHARGING"));
    EXPECT_FALSE(seen.contains("FREE")) << "nobody buys off a wait of seconds";
    // The button is held back just for the impatient taps and works again afterwards.
    EXPECT_TRUE(CanTap("COMPLETE"));
}

TEST_F(ChallengeScreensTest, WhatEndsByItselfWhileItIsBeingPaidForCostsNothing) {
    EnterLobby({.gems = 20, .league = 3});
    Trackable listener;
    int payments = 0;
    NotificationManager::AddObserver(PurchaseManager::PurchaseItemNotification, &listener,
                                     [&](const auto&) { ++payments; });
    // Taps the button while the cloud answers slowly, lets the challenge or recharge end by itself
    // 0.8 seconds later, and waits until the late answer must have come. The coins have to be
    // untouched.
    const auto payFor = [&](const char* button, const Callback& end) {
        LocalNetwork::SetCondition(services::CloudSession::kHost, Condition::Slow);
        Tap(button);
        Wait(0.8);
        end();
        Wait(6);
        EXPECT_EQ(PlayFabManager::CoinBalance(), 20) << button;
        LocalNetwork::SetCondition(Condition::Working);
    };
    payFor("COMPLETE", [] { Gain(1); });
    CollectTheFirst();
    payFor("2", [] { Active().CompleteRecharge(0); });
    // Proves that both purchases were really asked for. Without it, taps that did nothing would
    // pass as well.
    EXPECT_EQ(payments, 2);
}

TEST_F(ChallengeScreensTest, TooFewGemsBuyNothing) {
    // One gem short of the price of 15.
    EnterLobby({.gems = 14, .league = 3});
    Tap("COMPLETE");
    Wait(2);
    EXPECT_EQ(Active().state, Started);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 14);
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
}

TEST_F(ChallengeScreensTest, OfflineNothingIsBoughtCollectedOrRechargedUntilTheNetIsBack) {
    EnterLobby();
    // Taps a button without a network and expects the message and an unchanged state. The network
    // is back afterwards, so the steps between the calls can do their work.
    const auto refused = [&](std::string_view button) {
        const ChallengeState before = Active().state;
        LocalNetwork::SetCondition(Condition::Offline);
        Tap(button);
        ASSERT_TRUE(WaitFor(kOffline)) << button;
        Tap("OK");
        ASSERT_TRUE(WaitUntilGone(kOffline));
        EXPECT_EQ(Active().state, before);
        LocalNetwork::SetCondition(Condition::Working);
    };
    refused("COMPLETE");
    Gain(1);
    refused("COLLECT");
    CollectTheFirst();
    refused("2");

    LocalNetwork::SetCondition(Condition::Offline);
    // The recharge runs out while offline, which may not start the next challenge. It stands at
    // "Ready", and the start follows within a few seconds of the network's return.
    Clock::SetUtcNow(Clock::UtcNow() + 1h);
    Wait(1);
    LocalNetwork::SetCondition(Condition::Working);
    Wait(3);
    EXPECT_TRUE(Shows("Ready"));
    EXPECT_TRUE(WaitFor(kSecond, 2));
    ExpectOnlyOfflineErrors();
}

TEST_F(ChallengeScreensTest, ARechargeThatEndsWhileItIsBeingBoughtCostsNothingAndLeavesNoSpinner) {
    EnterLobby();
    CollectTheFirst();
    Wait(1);
    LocalNetwork::SetCondition(Condition::Slow);
    Tap("2");
    Active().CompleteRecharge(0);
    Wait(5);
    EXPECT_TRUE(Shows(kSecond));
    // A default account has 20 coins, so the 2 for the recharge were not taken.
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
}

TEST_F(ChallengeScreensTest, OnlyAVideoThatWasWatchedEndsTheRecharge) {
    EnterLobby();
    CollectTheFirst();
    Frames(2);
    LoggedEvents events;
    Tap("FREE");
    // Leaving the first video early gives nothing. The second one runs until its skip button
    // disappears, and closing it then ends the recharge.
    Tap("SKIP, NO REWARD");
    ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    EXPECT_EQ(Active().state, Charging);
    Tap("FREE");
    ASSERT_TRUE(WaitFor("SKIP, NO REWARD"));
    ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD"));
    GoBack();
    EXPECT_TRUE(WaitFor(kSecond));
    // The event is logged for both videos, so it can't tell whether the reward was earned.
    EXPECT_EQ(events.Count("VideoWatched"), 2);
    EXPECT_EQ(PlayFabManager::GetIntValue("rc:challengesRemaining"), 3);
}

TEST_F(ChallengeScreensTest, WhoQuitsOverAWatchedVideoHasEndedTheRecharge) {
    EnterLobby();
    CollectTheFirst();
    Tap("FREE");
    ASSERT_TRUE(WaitFor("SKIP, NO REWARD"));
    // The reward is due from here on, with the video still on the screen. The restart before it is
    // closed must not lose it.
    ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD"));
    Restart();
    StartLoggedIn();
    EXPECT_EQ(Active().state, Started);
}

TEST_F(ChallengeScreensTest, TheTopLeagueSellsNoFinishAndPaysAGemForAMedal) {
    EnterLobby({.league = 12});
    EXPECT_FALSE(Shows("COMPLETE"));
    Gain(1);
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("YOUR REWARD"));
    Wait(0.5);
    // The first COLLECT opened the reward and this one takes it. Two taps still give one gem, 20
    // to 21, and no medal.
    DoubleTap("COLLECT");
    Wait(1);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 21);
    EXPECT_EQ(Active().state, Charging);
    EXPECT_EQ(Medals(), 0);
}

TEST_F(ChallengeScreensTest, ASecondDialogLeavesTheFirstAloneAndItsHandlerRuns) {
    EnterLobby();
    std::string ran;
    ChallengesDialog::Show(ChallengesDialog::From::MainMenu, [&] { ran += "second,"; });
    Frames(2);
    EXPECT_TRUE(ChallengesDialog::IsShowing());
    ChallengesDialog::ForceDismiss([&] { ran += "forced,"; });
    // No dialog is open any more, but the handler must run all the same, or a caller waiting for
    // it would hang.
    ChallengesDialog::ForceDismiss([&] { ran += "none open"; });
    EXPECT_EQ(ran, "second,forced,none open");
    EXPECT_TRUE(WaitUntil([] { return !PopupManager::Instance()->CurrentPopup(); }, 1));
}

TEST_F(ChallengeScreensTest, TheLeastProgressIsARoundDotNotASliver) {
    ProgressBar& bar = ProgressBar::AddTo(SceneObject::Create("Screen"), {{232, 32}});
    // The bar is as high as its smallest width, which gives the round dot. A ratio of 0.001 is
    // widened to that, while 0 hides the line and counts as width 0.
    const float dot = bar.line->Size().y, full = bar.xLengthMax;
    for (const auto& [ratio, width] : {std::pair(0.0f, 0.0f), {0.001f, dot}, {0.5f, full / 2}, {1.0f, full}}) {
        bar.SetProgressBarValue(ratio);
        EXPECT_FLOAT_EQ(bar.line->ActiveSelf() ? bar.line->Size().x : 0, width) << ratio;
    }
}

TEST_F(ChallengeScreensTest, ToastsComeOneAfterAnother) {
    EnterLobby();
    Gain(1);
    Ombrix::SystemInfoManager::SetClipboardContents("id");
    // After 1.5 seconds the first toast still stands and the second waits. Half a second later the
    // second is up, and 1.4 seconds after that it has gone.
    Wait(1.5);
    EXPECT_TRUE(Shows("CHALLENGE COMPLETED!"));
    Wait(0.5);
    EXPECT_TRUE(Shows("Copied to clipboard!"));
    Wait(1.4);
    EXPECT_FALSE(Shows("Copied to clipboard!"));
}

// Whether FINISH NOW is tapped, or the countdown waited for.
class FirstChallengeTest : public ChallengeScreensTest, public testing::WithParamInterface<bool> {};

TEST_P(FirstChallengeTest, ANewPlayerIsLedThroughMedalAndFreeRechargeEvenOffline) {
    EnterLobby({.league = 3, .games = 1});
    CloseDialog();
    // Cleared both on the device and in the account's flags, so that neither copy marks a step as
    // done.
    for (const char* step : {"ftue:allEnd", "ftue:takeMedal", "ftue:freeChallenge", "ftue:enterName"}) {
        Preferences::DeleteKey(step);
        PlayFabManager::SetFlag(step, false);
    }
    // Called for its effect; the result is not used.
    FtueManager::CanShowFtue();
    ASSERT_TRUE(FtueManager::IsFtueNow());
    LocalNetwork::SetCondition(Condition::Offline);
    LoggedEvents events;
    // Offline, and still the medal and the free finish below work. The first steps are exempt from
    // the refusal that other collections get.
    Gain(1);
    Tap("CHALLENGES");
    DoubleTap("COLLECT");
    ASSERT_TRUE(WaitFor("FINISH NOW"));
    Wait(0.5);
    // Going back must not lead out of this step, as FINISH NOW is still needed below.
    GoBack();
    EXPECT_FALSE(Shows("FREE"));

    if (GetParam()) {
        DoubleTap("FINISH NOW");
    } else {
        // The other way through: the recharge of 300 seconds runs out without a tap. The same
        // checks follow for both.
        Clock::SetUtcNow(Clock::UtcNow() + 300s);
    }
    ASSERT_TRUE(WaitFor(kSecond));
    Wait(0.5);
    EXPECT_FALSE(Shows("COMPLETE"));
    EXPECT_EQ(SceneObject::FindAll<FtueObjectSelected>().size(), 1u);
    CloseDialog();

    // Other steps may be logged as well; these three must be among them.
    EXPECT_THAT(events.Steps(),
                testing::IsSupersetOf({"lobby_medal_collect", "lobby_instant_complete_1", "lobby_instant_complete_2"}));
    EXPECT_EQ(Medals(), 1);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    EXPECT_FALSE(FtueManager::NeedEnterName()) << "the lobby has taken over";
    EXPECT_TRUE(WaitUntil([] { return !PopupManager::Instance()->CurrentPopup(); }, 1));
    Wait(0.5);
    ExpectOnlyOfflineErrors();
}

// Runs the test twice, with false for the countdown and true for the tap.
INSTANTIATE_TEST_SUITE_P(, FirstChallengeTest, testing::Bool());

TEST_F(ChallengeScreensTest, AtTheTableTheWidgetFollowsOneChallengeAfterAnother) {
    PrepareAccount({.league = 3});
    // With 2H 3C 4C the player has the lowest card of both suits and takes no trick. The four
    // hearts go to the others, which makes the 4/15 below.
    SitDown({.hands = {"2H 3C 4C", "AH 5C 6C", "3H 7C 8C", "4H 9C JC"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    ASSERT_TRUE(WaitFor("Finish a game"));
    Gain(1);
    DoubleTap("COLLECT");
    ASSERT_TRUE(WaitFor("RECHARGING"));
    EXPECT_EQ(Medals(), 1);
    EXPECT_TRUE(Root().mainMenuIsOpen) << "the game waits";
    CloseDialog();
    EXPECT_TRUE(Shows("Next challenge in"));

    Clock::SetUtcNow(Clock::UtcNow() + 300s);
    // At the table the next challenge waits for this tap.
    Tap("START");
    ASSERT_TRUE(WaitFor("0/15"));
    PlayCard(LegalCards().front());
    PlayRound();
    Await("the hearts", [] { return Active().ProgressString() != "0/15"; });
    EXPECT_EQ(Active().ProgressString(), "4/15");
    EXPECT_TRUE(WaitUntilGone(kSecond)) << "it leaves with the scores";
}

TEST_F(ChallengeScreensTest, AtTheTableTheGemsLeadToTheDialogAndAreSpentOnlyThere) {
    PrepareAccount({.league = 3});
    SitDown({.hands = {"2C 3C", "5C 6C", "7C 8C", "9C JC"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    // On the widget the price only leads to the dialog. The second tap may land on the dialog's
    // own button and must not buy, so the coins stay at 20 until COMPLETE takes 15.
    DoubleTap("15");
    ASSERT_TRUE(WaitFor("COMPLETE"));
    Wait(2);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    Tap("COMPLETE");
    EXPECT_TRUE(WaitUntil([] { return PlayFabManager::CoinBalance() == 5; }, 5));
    EXPECT_TRUE(WaitFor("COLLECT"));
}

TEST_F(ChallengeScreensTest, TheStoreAtTheTableHoldsTheGameAndLeadsBackToTheChallengeButNeverOverTheScores) {
    const auto storeIsOpen = [] { return bool(SceneObject::Find<PresentableStore>()); };
    const auto openStore = [&] {
        Tap("COMPLETE");
        Await("the store", storeIsOpen);
        Wait(1);
    };
    const auto leaveStore = [&] {
        GoBack();
        Await(
            "the store's end", [&] { return !storeIsOpen(); }, 2);
    };
    // With 14 gems COMPLETE can't be paid and opens the store instead.
    PrepareAccount({.gems = 14, .league = 3});
    SitDown({.hands = {"2C 3C", "5C 6C", "7C 8C", "9C JC"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    PlayCard("2C");
    Tap("15");
    openStore();
    const int trick = Game().CurrentTrick();
    // Ten seconds are plenty for the other players to move, so an unchanged trick shows that the
    // game is held.
    Wait(10);
    EXPECT_EQ(Game().CurrentTrick(), trick);
    leaveStore();
    EXPECT_TRUE(ChallengesDialog::IsShowing());

    openStore();
    // Closes the store and the dialog beneath it together. Leaving the store must not bring the
    // dialog back in this case.
    Root().ClosePopUpsModals();
    Wait(1);
    EXPECT_FALSE(storeIsOpen() || ChallengesDialog::IsShowing());

    PlayCard("3C");
    Await("the scores", [this] { return CanTap("CONTINUE"); });
    GoBack();
    Tap("CHALLENGES");
    openStore();
    // The scores are due by now, so the way back from the store ends at them and not at the
    // dialog.
    leaveStore();
    EXPECT_FALSE(ChallengesDialog::IsShowing());
    EXPECT_TRUE(CanTap("CONTINUE"));
}

TEST_F(ChallengeScreensTest, TheTopLeaguesGemIsHandedOverBeforeTheScores) {
    PrepareAccount({.league = 12});
    // One card each, so the round is over after a single trick and the scores are due while the
    // reward is still open.
    SitDown({.hands = {"2C", "5C", "7C", "9C"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    Gain(1);
    PlayCard();
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("YOUR REWARD"));
    // The reward may stay open for long without the scores coming up over it. They appear after
    // the dialog is closed.
    Wait(10);
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("RECHARGING"));
    EXPECT_FALSE(Shows("ROUND 1"));
    CloseDialog();
    Await("the scores", [this] { return CanTap("CONTINUE"); });
    EXPECT_FALSE(ChallengesDialog::IsShowing());
    EXPECT_EQ(PlayFabManager::CoinBalance(), 21);
}

TEST_F(ChallengeScreensTest, AChallengeThatAGameCompletesWaitsInTheLobbyAndItsMedalOpensALeague) {
    // The ace takes four hearts, which brings the second player from 49 to 53 and lets the game
    // end with this round.
    SitDown({.hands = {"2H", "AH", "3H", "4H"}, .gameScores = {0, 49, 0, 0}});
    PlayToGameEnd();
    EXPECT_TRUE(WaitFor("CHALLENGE COMPLETED!"));
    Root().HardGoLobby();
    ASSERT_TRUE(WaitFor("CHALLENGE"));
    Tap("COLLECT");
    // On a new account a single medal is enough for the next league.
    EXPECT_TRUE(WaitUntil([] { return LeagueManager::Info().currentId == "difficultyLevel02"; }));
}

TEST_F(ChallengeScreensTest, TheGamesMenuOpensTheChallengeAndTheGameGoesOnAfterIt) {
    PrepareAccount({.league = 3});
    SitDown({.hands = {"2C 3C", "5C 6C", "7C 8C", "9C JC"}});
    Await("the login", PlayFabManager::IsLoggedIn);
    Gain(1);
    Tap(Root().menuBtn);
    Tap("CHALLENGES");
    ASSERT_TRUE(WaitFor("CHALLENGE"));
    Wait(0.5);
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("RECHARGING"));
    CloseDialog();
    EXPECT_EQ(Medals(), 1);
    EXPECT_TRUE(Root().menuBtn->ActiveSelf());
    // Playing on to the end of the round shows that closing the dialog has released the game.
    PlayRound();
}

}  // namespace
