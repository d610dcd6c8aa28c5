/*
 * Drives two power-ups, a new hand before play and a blocker for the points of a round, on a whole
 * table with a network whose condition can be set. A test typically sets up the account with Own,
 * sits down, opens a power-up by its card and taps its button. It then checks that the balance
 * agrees with the cards, the points or the gems. Parameterised fixtures repeat this at several
 * window widths, or cut it short after a number of frames by a restart or by leaving the table.
 * The network condition and ReDealPowerUpView::Processing are shared state, so the order in which
 * they are changed and awaited matters.
 */
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "lobby/lobby_view.h"
#include "round/powerups/powerup_store_manager.h"
#include "round/powerups/re_deal.h"
#include "round/powerups/rewind_effect.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/heard.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::HasSubstr;
using enum PowerupType;

constexpr const char* kReDealHint = "Don't like your cards? Tap for a New Hand!";
constexpr const char* kBlockerHint = "Ouch! Tap this card to block the points you took.";

class PowerUps : public TableStage {
protected:
    // With three of each.
    void Own(bool explained = true, int gems = 20) {
        // Has to run before the table or the lobby is started. With explained set to false the two
        // onboarding flags are missing, which is how the shape tests get to see the hints.
        Account account{.level = 4, .gems = gems, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}};
        if (explained) account.flags = {"PU_Onboard_ReDeal", "PU_Onboard_PointBlocker"};
        PrepareAccount(account);
    }
    static int Balance(PowerupType type) { return ProviderManager::GetManager<IPowerupManager>()->GetBalance(type); }
    // The item id is what gets spent and the type is what gets counted, so both must name the same
    // power-up. With three owned and left at 1, ConsumeItem is called twice; the loop counts by
    // itself and does not read the balance again between the calls. Asking for more than is owned
    // spends nothing and waits for a balance that does not come.
    void UseUpAllBut(int left, const char* item, PowerupType type) {
        for (int uses = Balance(type); uses > left; --uses) PlayFabManager::ConsumeItem(item, {});
        Wait(0.3);
        PlayFabManager::ReloadInventory();
        Await("the inventory", [&] { return Balance(type) == left; });
    }

    void TapCard(std::string_view name) {
        // The object may exist before it can be tapped, so the wait is for a tap point and not
        // just for the name.
        Await(name, [&] { return TapPoint(SceneObject::FindNamed(name)).has_value(); });
        Wait(0.1);
        Tap(SceneObject::FindNamed(name));
        Wait(0.5);
    }
    void DoubleTap(std::string_view text) {
        // Looked up once, since the first tap may take the text away and the second has to hit the
        // same place regardless.
        const Vec2 point = CentreOf(*ObjectWith(text));
        TapAt(point);
        TapAt(point);
    }
    void AwaitNewHand() {
        // Both waits are needed: the flag is still down just after the tap, so waiting only for it
        // to be down would succeed before the sweep has begun.
        Await("the sweep", [] { return *ReDealPowerUpView::Processing; });
        Await("the new hand", [] { return !*ReDealPowerUpView::Processing; });
    }
    // Long frames hold up the deal more than they do the panel.
    void LagUntilThePanelIsBack() {
        // At most 100 steps of 0.2, which is 20 seconds of game time.
        for (int frames = 0; frames < 100 && *ReDealPowerUpView::Processing; ++frames) Running().Step(0.2);
        // Holds only in the gap where the panel has finished but the pass is not yet active, which
        // is the moment the callers want to tap in. A fatal assertion leaves just this helper; the
        // calling test runs on.
        ASSERT_FALSE(*ReDealPowerUpView::Processing || Game().IsPassActiveState());
    }
    // The human takes the queen and a heart, and with them goes from 6 to 20.
    void TakeFourteenPoints() {
        // One card each, so a single trick ends the round. The ace of spades wins it, taking 13
        // for the queen and 1 for the heart: 6 + 14 = 20.
        SitDown({.hands = {"AS", "QS", "KS", "2H"}, .gameScores = {6, 9, 12, 9}, .round = 2});
        PlayCard();
    }
    void UseTheLastNewHand() {
        SitDown();
        Await("the pass", [this] { return IsTimeToPass(); });
        // Leaves exactly one, so that the tap on USE below brings the balance to zero. The sweep
        // is not awaited here; callers do that in their own way.
        UseUpAllBut(1, "powerup.Redeal", ReDeal);
        TapCard("ReDealCard");
        Tap("USE");
    }
};

class PowerUpsInShape : public PowerUps, public testing::WithParamInterface<int> {
protected:
    // Done in the constructor, so the window has its width before the test body seats the player.
    PowerUpsInShape() { SetWindow({static_cast<float>(GetParam()), 1080}); }
    // The width goes into the name, as in new_hand_hint_1440, so the runs do not overwrite each
    // other's pictures.
    void Picture(const char* name) { SavePicture(Format("{0}_{1}", name, GetParam())); }
};

TEST_P(PowerUpsInShape, ANewHandIsExplainedPutBackUsedOnceAndPlayedOn) {
    Own(false);
    SitDown();
    ASSERT_TRUE(WaitFor(kReDealHint));
    Wait(1.5);
    Picture("new_hand_hint");
    const auto dealt = HandOf(0);
    Tap(CardOnScreen(dealt[3]));
    TapCard("ReDealCard");
    EXPECT_FALSE(Shows(kReDealHint));
    // Going back from the panel must cost nothing, hence the balance of three just below.
    GoBack();
    EXPECT_TRUE(WaitUntilGone("USE", 1));
    EXPECT_EQ(Balance(ReDeal), 3);

    TapCard("ReDealCard");
    // Two quick taps may pay only once: the balance goes from 3 to 2, not to 1.
    DoubleTap("USE");
    AwaitNewHand();
    EXPECT_EQ(Balance(ReDeal), 2);
    EXPECT_NE(HandOf(0), dealt);
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(HandOf(seat).size(), 13u);
    Wait(0.5);
    Picture("new_hand_dealt");
    PassThreeCards();
    PlayCard();
    EXPECT_FALSE(SceneObject::FindNamed("ReDealCard"));
    EXPECT_EQ(Game().CurrentRound(), 1);
}

TEST_P(PowerUpsInShape, ThePointBlockerIsExplainedAndTakesTheRoundsPointsOffOnce) {
    Own(false);
    TakeFourteenPoints();
    ASSERT_TRUE(WaitFor(kBlockerHint));
    TapCard("PointBlockerCard");
    DoubleTap("BLOCK 14 PTS");
    Wait(0.8);
    Picture("point_blocker_flight");
    // The board may not be left while the points are still being taken off.
    EXPECT_FALSE(CanTap("CONTINUE"));
    ContinueToNextRound();
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(6, 9, 12, 9));
    EXPECT_EQ(Balance(PointBlocker), 2);
    PassThreeCards();
    // The totals are read again after coming back: the 14 points must neither return nor be taken
    // off a second time.
    ComeBack(false);
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(6, 9, 12, 9));
}

INSTANTIATE_TEST_SUITE_P(Widths, PowerUpsInShape, testing::Values(1440, 1920, 2400));

TEST_F(PowerUps, ARoundWithoutPassingIsDealtAnewAndWaitsForContinue) {
    Own();
    SitDown({.round = 4});
    TapCard("ReDealCard");
    const auto dealt = HandOf(0);
    Tap("USE");
    AwaitNewHand();
    EXPECT_NE(HandOf(0), dealt);
    // Even without passing, the pass state is active after the deal and lasts until CONTINUE is
    // tapped.
    EXPECT_TRUE(Game().IsPassActiveState());
    Tap("CONTINUE");
    PlayCard();
}

// The first frames hold the probe and the payment; the later moments are the sweep and the new deal.
constexpr int kFramesBeforeKill[] = {0, 1, 2, 3, 4, 5, 60, 110};

// The parameter is the number of frames run between the tap on the power-up's button and the
// restart.
class KilledPowerUp : public PowerUps, public testing::WithParamInterface<int> {};

TEST_P(KilledPowerUp, ANewHandThatWasPaidForIsDealt) {
    Own();
    SitDown();
    TapCard("ReDealCard");
    const auto dealt = HandOf(0);
    TapAt(CentreOf(*ObjectWith("USE")));
    Frames(GetParam());
    RestartWithoutQuit();
    SitDown({.seed = 2});  // the same seed would deal the same cards again
    Await("the pass", [this] { return IsTimeToPass() && PlayFabManager::IsLoggedIn(); });
    // Either outcome is accepted as long as cards and balance agree: the old hand with all three
    // left, or a new one with two. A new hand for nothing fails, and so does a payment with the
    // old cards.
    EXPECT_EQ(Balance(ReDeal), HandOf(0) == dealt ? 3 : 2);
}

TEST_P(KilledPowerUp, PointsThatWerePaidForAreBlocked) {
    Own();
    TakeFourteenPoints();
    TapCard("PointBlockerCard");
    TapAt(CentreOf(*ObjectWith("BLOCK 14 PTS")));
    Frames(GetParam());
    ComeBack(false);
    Await("the pass", [this] { return IsTimeToPass() && PlayFabManager::IsLoggedIn(); });
    // The same bargain for points: with three blockers left the 14 points stand and the total is
    // 20, otherwise it has to be 6.
    EXPECT_EQ(Game().GetPlayerGamePoints()[0], Balance(PointBlocker) == 3 ? 20 : 6);
    // Rules out a second payment on coming back, which the line above would let through.
    EXPECT_GE(Balance(PointBlocker), 2);
}

INSTANTIATE_TEST_SUITE_P(Frames, KilledPowerUp, testing::ValuesIn(kFramesBeforeKill));

// The menu is opened so many frames into the show, and the cloud is slow, so that the table outlasts a forfeit.
class LeftPowerUp : public PowerUps, public testing::WithParamInterface<std::tuple<int, bool>> {
protected:
    static bool IsForfeit() { return std::get<1>(GetParam()); }
    void UseAndLeave(std::string_view useButton, PowerupType type) {
        TapAt(CentreOf(*ObjectWith(useButton)));
        // The power-up counts as paid once the balance drops from 3 to 2. Leaving starts only
        // after that, so the tests can demand the effect and need not allow for an unpaid case.
        Await("the payment", [&] { return Balance(type) == 2; });
        Frames(std::get<0>(GetParam()));
        LocalNetwork::SetCondition("cloud", Condition::Slow);
        Root().ToggleMainMenu();
        Tap(IsForfeit() ? "FORFEIT" : "LOBBY");
        // Forfeiting takes a second tap on a button with the same text, after a pause for it to
        // come up.
        if (IsForfeit()) {
            Wait(0.6);
            Tap("FORFEIT");
        }
        ASSERT_TRUE(WaitUntil([] { return bool(SceneObject::Find<LobbyView>()); }, 20));
        LocalNetwork::SetCondition(Condition::Working);
        Wait(3);
        // A game left for the lobby can be continued, a forfeited one cannot.
        EXPECT_EQ(bool(Shows("CONTINUE")), !IsForfeit());
        // Processing belongs to the class and not to one table, so a value left standing would
        // reach into the next game.
        EXPECT_FALSE(*ReDealPowerUpView::Processing || SceneObject::Find<ActivityOverlay>());
        PlayFromLobby();
        Await("the pass", [this] { return IsTimeToPass(); });
        // Still two: playing on or starting anew must not charge again.
        EXPECT_EQ(Balance(type), 2);
    }
};

TEST_P(LeftPowerUp, TheOldHandNeverComesBack) {
    Own();
    SitDown();
    TapCard("ReDealCard");
    const auto dealt = HandOf(0);
    UseAndLeave("USE", ReDeal);
    EXPECT_NE(HandOf(0), dealt);
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(HandOf(seat).size(), 13u);
    EXPECT_EQ(Game().CurrentRound(), 1);
    PassThreeCards();
    PlayCard();
}

TEST_P(LeftPowerUp, ThePointsStayBlockedAndReachNoOtherGame) {
    Own();
    TakeFourteenPoints();
    TapCard("PointBlockerCard");
    UseAndLeave("BLOCK 14 PTS", PointBlocker);
    // After a forfeit a new game starts with four zeros. Otherwise the old one goes on with the
    // scores from before the trick, and in round 3, since the points were taken in round 2.
    EXPECT_EQ(Game().GetPlayerGamePoints(), IsForfeit() ? std::vector<int>(4) : std::vector({6, 9, 12, 9}));
    EXPECT_EQ(Game().CurrentRound(), IsForfeit() ? 1 : 3);
}

// Four cases: 0 and 85 frames, each with leaving for the lobby and with a forfeit.
INSTANTIATE_TEST_SUITE_P(Frames, LeftPowerUp, testing::Combine(testing::Values(0, 85), testing::Bool()));

TEST_F(PowerUps, WithoutTheCloudNothingIsSpentAndTheBoardCanBeLeft) {
    Own();
    TakeFourteenPoints();
    TapCard("PointBlockerCard");
    // The panel stays open after each failure, and its button has to become usable again before
    // the next condition is tried.
    for (const Condition condition : {Condition::Error, Condition::Silent}) {
        LocalNetwork::SetCondition("cloud", condition);
        Tap("BLOCK 14 PTS");
        Await("another try", [this] { return CanTap("BLOCK 14 PTS"); });
    }
    // Being offline is answered by a message with OK instead, after which the tap near the corner
    // gets the panel out of the way.
    LocalNetwork::SetCondition(Condition::Offline);
    Tap("BLOCK 14 PTS");
    Tap("OK");
    Wait(0.5);
    TapAt({100, 100});
    ContinueToNextRound();
    // Nothing was paid, so the points count in full, 6 + 14 = 20, and all three blockers remain.
    EXPECT_EQ(Game().GetPlayerGamePoints()[0], 20);
    EXPECT_EQ(Balance(PointBlocker), 3);
    TakeErrors();
}

TEST_F(PowerUps, TheBoardIsNotLeftWhileTheBlockersCardIsUp) {
    Own();
    TakeFourteenPoints();
    Await("the board", [this] { return CanTap("CONTINUE"); });
    // Both points are worked out before the loop starts, so the tap on CONTINUE comes one step of
    // 0.05 after the one on the card, whatever the first has set off.
    for (const Vec2 point : {*TapPoint(SceneObject::FindNamed("PointBlockerCard")), *TapPoint("CONTINUE")}) {
        Input::PointerDown(point);
        Input::PointerUp(point);
        Running().Step(0.05);
    }
    // One second in which the board would have time to go; the block must still be on offer
    // afterwards.
    for (int frame = 0; frame < 20; ++frame) Running().Step(0.05);
    Tap("BLOCK 14 PTS");
    ContinueToNextRound();
    EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(6, 9, 12, 9));
    EXPECT_EQ(Balance(PointBlocker), 2);
}

TEST_F(PowerUps, TheCountFollowsAUseAndAPurchaseThoughNoInventoryComesAfterThem) {
    Own();
    SitDown();
    Await("the pass", [this] { return IsTimeToPass() && PowerupStoreManager::Current().IsReady(); });
    // Comes before the observer is added, because it waits for a reloaded inventory and the
    // observer makes the cloud fail.
    UseUpAllBut(1, "powerup.Redeal", ReDeal);
    Trackable listener;
    // From the first balance update on, the cloud answers with errors. The count therefore has to
    // reach zero without help from a later inventory.
    NotificationManager::AddObserver("ReDealBalanceUpdated", &listener, [](const Notification&) {
        LocalNetwork::SetCondition("cloud", Condition::Error);
    });

    TapCard("ReDealCard");
    Tap("USE");
    AwaitNewHand();
    ASSERT_EQ(Balance(ReDeal), 0);

    // The slow cloud lets the order for 10 gems set out; the errors that follow catch what is
    // asked after it. The three new hands must show up all the same.
    LocalNetwork::SetCondition("cloud", Condition::Slow);
    Tap("10");
    Wait(0.5);
    LocalNetwork::SetCondition("cloud", Condition::Error);  // the order is on its way
    ASSERT_TRUE(WaitUntilGone("POWER-UPS"));
    EXPECT_EQ(Balance(ReDeal), 3);
    EXPECT_TRUE(Shows("3"));
    TakeErrors();
}

TEST_F(PowerUps, CardsPickedFromTheOldHandAreNoPassWhileTheNewOneIsDealt) {
    Own();
    SitDown();
    Await("the pass", [this] { return IsTimeToPass(); });
    const auto dealt = HandOf(0);
    // Two picked here and a third after USE would add up to a full pass of three. The panel has to
    // show 0/3 once the new hand is there.
    for (int i : {0, 4}) Tap(CardOnScreen(dealt[i]));
    TapCard("ReDealCard");
    Tap("USE");
    Tap(CardOnScreen(dealt[8]));  // once the shade has gone, just before the sweep takes the cards
    LagUntilThePanelIsBack();
    Wait(0.1);
    EXPECT_TRUE(Shows("PASS 0/3"));
    PassThreeCards();
    PlayCard();
}

TEST_F(PowerUps, ARoundWithoutAPassGoesOnAlthoughContinueIsTappedWhileTheNewHandIsDealt) {
    Own();
    SitDown({.round = 4});
    TapCard("ReDealCard");
    Tap("USE");
    LagUntilThePanelIsBack();
    // This tap falls before the pass state is active, as the helper has just checked. It must not
    // block the round, which the second tap moves on.
    Tap("CONTINUE");
    Wait(2);
    Tap("CONTINUE");
    PlayCard();
}

TEST_F(PowerUps, ANewHandIsOfferedAlsoIfTheMenuWasOpenedAsTheRoundBegan) {
    Own();
    for (const int next : {3, 4}) {  // the fourth has no pass
        SCOPED_TRACE(next);
        // Starts one round earlier with one card each, so that a single trick leads into the round
        // under test.
        SitDown({.hands = {"AS", "QS", "KS", "2H"}, .round = next - 1});
        PlayCard();
        Await("the score board", [this] { return CanTap("CONTINUE"); });
        Tap("CONTINUE");
        ASSERT_TRUE(WaitFor(Format("Round {0}", next)));
        // Opens the menu while the round title is still up.
        GoBack();
        Wait(3);  // the panel comes up below the menu
        Tap("RESUME");
        TapCard("ReDealCard");
        EXPECT_TRUE(CanTap("USE"));
        // The next turn of the loop seats the player anew and needs a fresh start.
        Restart();
    }
}

TEST_F(PowerUps, TheNewHandCardStaysWithTheHandWhenTheWindowChanges) {
    Own();
    SitDown();
    Await("the pass", [this] { return IsTimeToPass(); });
    Wait(1);
    // Narrowed while the table is already up, so the card has to follow the hand to its new place.
    SetWindow({1440, 1080});
    Wait(1);
    const float last = CentreOf(*CardOnScreen(HandOf(0).front())).x;
    const float card = CentreOf(*SceneObject::FindNamed("ReDealCard")).x;
    EXPECT_GT(card, last);
    // The card has to lie to the right of the hand's front card and with its centre more than 60
    // inside the right edge, so below 1380.
    EXPECT_LT(card, 1440 - 60);
}

TEST_F(PowerUps, TheLastNewHandBringsUpTheStoreAndAPackIsPaidOnce) {
    Own();
    UseTheLastNewHand();
    ASSERT_TRUE(WaitFor("POWER-UPS"));
    Wait(0.5);
    GoBack();
    ASSERT_TRUE(WaitUntilGone("POWER-UPS"));
    // With none left the card shows a plus instead of a count.
    EXPECT_TRUE(Shows("+"));

    TapCard("ReDealCard");
    // One purchase despite two taps: the gems go from 20 to 10 and the balance from 0 to 3.
    DoubleTap("10");
    ASSERT_TRUE(WaitFor("IT'S YOURS!"));
    // Taps beside the middle until whatever lies over the table is gone and the pass can be used.
    Await("the table", [this] {
        TapAt({100, 500});
        Wait(0.3);
        return CanTap("PASS 0/3");
    });
    EXPECT_EQ(Balance(ReDeal), 3);
    EXPECT_EQ(PlayFabDataStore::currencies().at("GM"), 10);
    TapCard("ReDealCard");
    EXPECT_TRUE(CanTap("USE"));
}

TEST_F(PowerUps, TheLastNewHandIsDealtBeforeMoreAreOffered) {
    // Run with normal and with long frames, since the deal and the panel do not slow down alike.
    // Preferences are cleared and the game restarted each time, so the second run does not inherit
    // the first one's state.
    for (const double frame : {kFrame, 0.2}) {
        SCOPED_TRACE(frame);
        Preferences::DeleteAll();
        Restart();
        Own();
        UseTheLastNewHand();
        for (double waited = 0; waited < 20 && !Shows("POWER-UPS"); waited += frame) Running().Step(frame);
        EXPECT_TRUE(Shows("POWER-UPS"));
        // By the time the store appears the new hand must be complete and the pass open.
        EXPECT_TRUE(Game().IsPassActiveState());
        EXPECT_EQ(HandOf(0).size(), 13u);
    }
}

TEST_F(PowerUps, WhoeverBuysNewHandsDuringTheDealIsNotOfferedMore) {
    Own(true, 200);
    UseTheLastNewHand();
    Await("the sweep", [] { return *ReDealPowerUpView::Processing; });
    // Returns before the pass is active, so the purchase below is made while the deal is still
    // going on.
    LagUntilThePanelIsBack();
    Tap(SceneObject::FindNamed("ReDealCard"));
    Tap("10");
    Await("the pack", [] { return Balance(ReDeal) == 3; });
    Await("the way back", [this] {
        GoBack();
        return CanTap("PASS 0/3");
    });
    Wait(1);
    // The balance is three again when the deal ends, so the offer meant for an empty balance must
    // not appear.
    EXPECT_FALSE(Shows("POWER-UPS"));
}

TEST_F(PowerUps, APackIsNeitherLostNorDoubledByASilentCloudOrAKill) {
    Own(true, 200);
    const auto gems = [] { return PlayFabManager::CoinBalance(); };
    const auto awaitTable = [this] {
        Await("the pass", [this] { return IsTimeToPass() && PowerupStoreManager::Current().IsReady(); });
    };
    SitDown();
    awaitTable();
    UseUpAllBut(0, "powerup.Redeal", ReDeal);
    TapCard("ReDealCard");
    LocalNetwork::SetCondition("cloud", Condition::Silent);
    // The silent cloud never confirms, so after the excuse the table must be usable again with no
    // overlay left behind.
    DoubleTap("10");
    Await("the excuse", [this] { return CanTap("OK"); });
    Tap("OK");
    Await("the table", [this] { return CanTap("PASS 0/3"); });
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    LocalNetwork::SetCondition(Condition::Working);
    TakeErrors();

    // Each turn orders a pack, runs one frame more than the turn before and then comes back. While
    // the balance is zero no gems may be missing; as soon as it is not, the loop ends and the pack
    // must have cost 10 gems once, 200 to 190. The message says frames - 1 because the count has
    // already gone up by then.
    for (int frames = 0; Balance(ReDeal) == 0; ++frames) {
        ASSERT_EQ(gems(), 200) << "killed after " << frames - 1;
        // Allows the orders with 0 to 4 frames; if none of them brought the pack, the test stops
        // here.
        ASSERT_LT(frames, 5);
        TapCard("ReDealCard");
        // Clicks the button above the label directly, so the frames are counted from the order
        // itself.
        ObjectWith("10")->GetAbove<Button>()->Click();
        Frames(frames);
        ComeBack(false);
        awaitTable();
    }
    EXPECT_EQ(Balance(ReDeal), 3);
    EXPECT_EQ(gems(), 190);
}

TEST_F(PowerUps, BlockersAreBoughtOverTheBoardAndUsedThere) {
    Own(true, 50);
    TakeFourteenPoints();
    UseUpAllBut(0, "powerup.PointBlocker", PointBlocker);
    TapCard("PointBlockerCard");
    DoubleTap("22");
    ASSERT_TRUE(WaitFor("IT'S YOURS!"));
    ASSERT_TRUE(WaitUntilGone("POWER-UPS", 5));
    EXPECT_EQ(PlayFabManager::CoinBalance(), 28);

    TapCard("PointBlockerCard");
    // Slowed down so that the payment is still open when GoBack is called.
    LocalNetwork::SetCondition("cloud", Condition::Slow);
    Tap("BLOCK 14 PTS");
    Wait(0.5);
    GoBack();
    Wait(0.5);
    EXPECT_FALSE(Shows("RESUME")) << "there is no way out while it is being paid";
    ContinueToNextRound();
    EXPECT_EQ(Game().GetPlayerGamePoints()[0], 6);
    // The pack for 22 gems brought five blockers, and one of them was used.
    EXPECT_EQ(Balance(PointBlocker), 4);
}

TEST_F(PowerUps, TooFewGemsForBlockersOpenTheStoreOverTheBoardAndThePacksWaitBelowIt) {
    Own();
    TakeFourteenPoints();
    UseUpAllBut(0, "powerup.PointBlocker", PointBlocker);
    TapCard("PointBlockerCard");
    // The account has 20 gems, too few for the pack at 40, so the store opens instead and the
    // balance stays at zero.
    Tap("40");
    Await("the store", [this] { return Shows("Tap to close"); });
    Wait(1);
    EXPECT_FALSE(CanTap("CONTINUE"));
    EXPECT_TRUE(CanTap("$1.99"));
    EXPECT_EQ(Balance(PointBlocker), 0);

    Tap("$4.99");
    Tap("PAY");
    ASSERT_TRUE(WaitUntilGone("Tap to close", 5));
    // The packs were waiting below the store, so the same one can be tapped again, now with enough
    // gems, and gives ten.
    Tap("40");
    Await("the pack", [] { return Balance(PointBlocker) == 10; });
    ContinueToNextRound();
}

TEST_F(PowerUps, AStoreThatIsMissingKeepsAllOfThemShut) {
    // Set before the start, because the stores are looked up then. One unknown id is enough to
    // keep the manager from being ready, and a later call to show the store just logs an error.
    SetVariable("powerupQuickStoreId", "Nowhere");
    StartAs({});
    Wait(1);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Not found some store(s)")));
    PowerupStoreManager::Current().ShowLowBalanceStore(ReDeal, nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Store not ready!")));
}

struct PowerUpsWithoutStores : PowerUps {
    void FailAtTheLogin() {
        Own();
        Start();
        // The callbacks in onLogin are seen to arrive and then to be gone, which marks the login
        // as handled. Only then does the cloud start to fail, so the player is logged in but the
        // stores are missing. Setting the error earlier would fail the login itself.
        ASSERT_TRUE(WaitUntil([] { return !PlayFabManager::onLogin->IsEmpty(); }, 10));
        ASSERT_TRUE(WaitUntil([] { return PlayFabManager::onLogin->IsEmpty(); }, 10));
        LocalNetwork::SetCondition("cloud", Condition::Error);
        Wait(5);
        ASSERT_FALSE(PowerupStoreManager::Current().IsReady());
        LocalNetwork::SetCondition(Condition::Working);
        TakeErrors();
    }
};

TEST_F(PowerUpsWithoutStores, TheyAreFetchedAgainAfterTheNextSync) {
    FailAtTheLogin();
    // A sync alone has to bring the stores in, without a new login or a game.
    PlayFabManager::Sync();
    EXPECT_TRUE(WaitUntil([] { return PowerupStoreManager::Current().IsReady(); }, 10));
}

TEST_F(PowerUpsWithoutStores, TheyAreFetchedAgainForTheNextGame) {
    FailAtTheLogin();
    // Here no sync is asked for; starting a game has to be enough, and both packs must be on sale
    // at the table.
    PlayFromLobby();
    Await("the pass", [this] { return IsTimeToPass(); });
    UseUpAllBut(0, "powerup.Redeal", ReDeal);
    TapCard("ReDealCard");
    EXPECT_TRUE(CanTap("10") && CanTap("40"));
}

TEST_F(PowerUps, APowerUpEarnedEarlierIsUnlockedInTheLobbyOnce) {
    Heard heard;
    // Level 3 without the unlock item: the power-up has been earned but not yet handed over, so
    // the lobby has to do it.
    StartAs({.level = 3});
    ASSERT_TRUE(WaitFor("UNLOCKED!"));
    EXPECT_TRUE(Shows("New Hand") && Shows("x3"));
    EXPECT_THAT(heard.Paths(), testing::Contains("sounds/power_done"));
    Tap("COLLECT");
    ASSERT_TRUE(WaitUntilGone("UNLOCKED!"));
    // After the restart the unlock and its three new hands must still be there, but the
    // announcement must not come again.
    RestartWithoutQuit();
    StartLoggedIn();
    Wait(2);
    EXPECT_FALSE(Shows("UNLOCKED!"));
    EXPECT_TRUE(ProviderManager::GetManager<IPowerupManager>()->IsUnlocked(ReDeal));
    EXPECT_EQ(Balance(ReDeal), 3);
}

TEST_F(PowerUps, TheRewindEffectRunsBetweenItsTwoCalls) {
    // No table exists yet, so there is no effect in the scene, and the call must do no more than
    // log that.
    RewindEffectManager::StartRewind();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no manager in scene")));
    SitDown();
    // Searches among all objects, because the effect is inactive until StartRewind.
    const auto effect = SceneObject::Find<RewindDistort>(Among::All);
    EXPECT_FALSE(effect->IsActiveAndEnabled());
    RewindEffectManager::StartRewind();
    EXPECT_TRUE(effect->IsActiveAndEnabled());
    RewindEffectManager::EndRewind();
    EXPECT_FALSE(effect->IsActiveAndEnabled());
}

}  // namespace
