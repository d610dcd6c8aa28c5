/*
 * Plays the store, the free store and the rewards behind them as a player would, tapping labels on
 * the running game, and checks the balances, popups, logged events and errors that follow. Store
 * tests start in the lobby, open a purchase through the screen or PurchaseManager, then disturb it
 * with a failing host, a moved clock, a scene change or a restart. Condition, clock and saved
 * files are shared by the whole game, so the order of those steps decides what is tested. The last
 * group works on rewards, perks and small shop classes directly, mostly without going through the
 * screen.
 */
#include "backend/account_keys.h"
#include "backend/back_end_stage.h"
#include "backend/catalog_records.h"
#include "backend/offer_records.h"
#include "backend/title_data.h"
#include "challenges/screens/challenges_dialog.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "engine/ui/button.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/session_manager.h"
#include "foundation/core/storage_manager.h"
#include "lobby/lobby_view.h"
#include "services/local_network.h"
#include "services/purchase_service.h"
#include "stage/table_stage.h"
#include "store/check_purchase.h"
#include "store/collect_reward_popup_controller.h"
#include "store/currency_manager.h"
#include "store/dormant/amazon_sku_info.h"
#include "store/dormant/store_manager_test.h"
#include "store/dormant/store_widgets.h"
#include "store/free_store_manager.h"
#include "store/offers/perk_manager.h"
#include "store/purchase_manager.h"
#include "store/screens/currency_button.h"
#include "store/screens/store_canvas.h"
#include "store/store_item_custom_data.h"
#include "store/ui_store_controler.h"
#include "support/logged_events.h"
#include "ui/house/house.h"
#include "ui/widgets/activity_overlay.h"

namespace {

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using services::PurchaseService;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Serves as the sign that the store is open: tests wait for it to appear after a tap and to go
// after a purchase or a cancel.
constexpr const char* kOpen = "Tap to close";
constexpr const char* kOffline =
    "This feature is unavailable while offline. Please check your internet connection or try again.";
constexpr const char* kProcessing = "Your transaction is processing. Please check back later";
// Costs 4 gems apiece, and a new account starts with 3 of them, so buying 3 spends 12 gems and
// leaves 6 in hand.
constexpr const char* kNewHand = "powerup.Redeal";

// Reads the balance the game holds, not the number drawn on the counter; tests that care about the
// counter look for its text instead.
int Gems() { return PlayFabManager::CoinBalance(); }

// Common steps for tests that run the game. A default account starts with 20 gems, the base of
// most sums below.
class StoreTest : public TableStage {
protected:
    StoreTest() {
        // Written in the constructor so that it is in place before a test starts the game.
        Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({"purchases": {"testOutcomes": true}})");
    }

    // Also waits for the products, since the tests go on to tap prices and order by product id.
    void EnterLobby(const Account& account = {}) {
        StartAs(account);
        Await("the products", StoreManager::IsReady);
    }
    // Ends the game without letting it quit, so only what was already saved or sent survives.
    // Tests that want an orderly end call Restart() instead.
    void StartAgain() {
        RestartWithoutQuit();
        StartLoggedIn();
        Wait(0.5);
    }
    // Kept apart from OpenStore() for tests in which the tap must not lead to an open store. It
    // needs the lobby, where the button lives.
    void TapGems() { Tap(SceneObject::Find<LobbyView>()->coinBtn->Object()); }
    // A failed ASSERT here leaves only this helper; the calling test runs on. The pause lets the
    // store settle before the next tap.
    void OpenStore() {
        TapGems();
        ASSERT_TRUE(WaitFor(kOpen));
        Wait(0.7);
    }
    void DoubleTap(std::string_view text) {
        Await(text, [&] { return CanTap(text); });
        // Looked up once, before the first tap. The second tap then lands on the same spot even if
        // the first has already closed or moved the button, which is what a nervous finger does.
        const Vec2 point = *TapPoint(text);
        TapAt(point);
        TapAt(point);
    }
    // Waits first, so that a popup on its way out may finish and one wrongly queued has time to
    // appear.
    void ExpectNothingInTheWay() {
        Wait(0.5);
        EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
        EXPECT_FALSE(PopupManager::Instance()->CurrentPopup());
    }
    // Lets the video run to its end: the skip label must come and then go by itself. Going back
    // only after that closes the card as watched, not as skipped.
    void WatchVideo() {
        ASSERT_TRUE(WaitFor("SKIP, NO REWARD"));
        ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD"));
        GoBack();
        ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    }
    // The left one of the two.
    void TapWatchForGems() {
        ASSERT_TRUE(WaitFor("Earn 3 Gems!"));
        // The label is not the button, so the tap goes to the Button found under the label's
        // parent.
        Tap(ObjectWith("Earn 3 Gems!")->Parent()->GetBelow<Button>()->Object());
    }
};

// The parameter is the window's width at a height of 1080, giving shapes of 4:3, 16:9 and 20:9.
class StoreShapeTest : public StoreTest, public testing::WithParamInterface<int> {};

// Buys once from the first view of the store and once from the expanded one. Double taps on the
// price and on PAY must still count as a single order.
TEST_P(StoreShapeTest, GemsAndABundleAreBoughtOnceAndArriveOnTheCounter) {
    SetWindow({static_cast<float>(GetParam()), 1080});
    // Both unlocks are needed for the $6.99 card bought below; the test of the cards finds it
    // hidden while PointBlocker is locked.
    EnterLobby({.level = 4, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
    LoggedEvents events;
    OpenStore();
    SavePicture(Format("store_{0}", GetParam()));
    DoubleTap("$4.99");
    ASSERT_TRUE(WaitFor("Buy for $4.99?"));
    DoubleTap("PAY");
    ASSERT_TRUE(WaitFor("IT'S YOURS!"));
    // The counter already has the new sum while the thanks are still up: 20 gems plus 120.
    EXPECT_EQ(SceneObject::Find<CurrencyButton>()->currencyLabel->Text(), "140");
    ASSERT_TRUE(WaitUntilGone(kOpen, 3));
    EXPECT_TRUE(Shows("140"));
    EXPECT_EQ(events.Last("Store_Visited")["Result"], "purchased");
    EXPECT_TRUE(StorageManager::LocalFlag("PAID_USER"));

    OpenStore();
    Tap("MORE");
    Wait(1.2);
    // The expanded store must replace the first one, not lie on top of it.
    EXPECT_EQ(SceneObject::FindAll<StoreCanvas>().size(), 1u);
    EXPECT_FALSE(Shows("MORE"));
    SavePicture(Format("store_expanded_{0}", GetParam()));
    // Drags to the far end, where the dearest card must be within reach, and then back for the
    // $6.99 card.
    for (int drag = 0; drag < 3; ++drag) DragFrom(Screen::Size() / 2, {-500, 0});
    Wait(1.5);
    EXPECT_TRUE(CanTap("$39.99"));
    for (int drag = 0; drag < 3; ++drag) DragFrom(Screen::Size() / 2, {500, 0});
    Wait(1.5);
    Tap("$6.99");
    Tap("PAY");
    ASSERT_TRUE(WaitUntilGone(kOpen, 5));
    // 140 from the first purchase plus 120 from the second. A double charge would show here or in
    // the purchase count of 2.
    EXPECT_EQ(Gems(), 260);
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 13);
    EXPECT_EQ(PlayFabManager::GetStatistic("RMPurchaseCount"), 2);
    ExpectNothingInTheWay();
}
INSTANTIATE_TEST_SUITE_P(Shapes, StoreShapeTest, testing::Values(1440, 1920, 2400));

// Unlocks and the first ad change between visits without a restart, so each opening has to choose
// its cards anew.
TEST_F(StoreTest, ItsCardsFollowTheUnlocksAndTheFirstAd) {
    EnterLobby();
    LoggedEvents events;
    // Opens the store, checks which texts are there and which are not, and leaves it by a tap
    // beside it, so each call is one complete visit.
    const auto expectCards = [&](std::vector<std::string> shown, std::vector<std::string> hidden) {
        OpenStore();
        // A visit is logged with its result, which is known only at its end, so the open one is
        // added by hand: the first picture is store_visit_1.
        SavePicture(Format("store_visit_{0}", events.Count("Store_Visited") + 1));
        for (const std::string& text : shown) EXPECT_TRUE(Shows(text));
        for (const std::string& text : hidden) EXPECT_FALSE(Shows(text)) << text;
        // A tap on a card's amount must leave the store open; only the tap near the left edge, at
        // x = 20, may close it.
        TapAt(CentreOf(*ObjectWith("45")));
        Wait(0.4);
        ASSERT_TRUE(Shows(kOpen)) << "a card is not outside";
        TapAt({20, Screen::Height() / 2});
        ASSERT_TRUE(WaitUntilGone(kOpen, 1));
    };
    expectCards({"Welcome Box", "60", "$0.99", "$4.99"}, {"Fresh Start", "$2.99", "$6.99"});
    PlayFabManager::UnlockItem("unlock.Redeal");
    expectCards({"Fresh Start", "x6"}, {"Welcome Box", "$6.99"});
    PlayFabManager::UnlockItem("unlock.PointBlocker");
    expectCards({"Seedling Crate", "x4", "x3", "Gardener's Hamper"}, {"Fresh Start", "$2.99"});
    // Stands in for having seen an ad, and swaps Gardener's Hamper for the $2.99 card.
    Preferences::SetInt("firstAdShown", 1);
    expectCards({"$2.99", "Seedling Crate", "$4.99"}, {"Gardener's Hamper"});
    EXPECT_EQ(events.Count("Store_Visited"), 4);
    EXPECT_EQ(events.Last("Store_Visited")["Result"], "abandoned");
}

// The store stays open after each failure so that the player can try again, and the same price is
// tapped in every round. Only CANCEL closes it.
TEST_F(StoreTest, AFailedPaymentLeavesItOpenAndACancelClosesIt) {
    EnterLobby();
    OpenStore();
    Tap("$0.99");
    Tap("LET IT FAIL");
    ASSERT_TRUE(WaitFor("PaymentDeclined"));
    Wait(0.5);
    GoBack();
    // Taking the errors also empties the list, so each round below counts just its own two.
    EXPECT_EQ(TakeErrors().size(), 2u);

    for (const Condition condition : {Condition::Offline, Condition::Error, Condition::Silent}) {
        // Only the purchase host is disturbed, so the rest of the game is still online and the
        // message is the one about purchasing. With the whole network off, further down, the
        // general offline text comes instead.
        LocalNetwork::SetCondition(PurchaseService::kHost, condition);
        Tap("$0.99");
        ASSERT_TRUE(WaitFor("PurchasingUnavailable"));
        Wait(0.5);
        GoBack();
        Wait(0.3);
        EXPECT_EQ(TakeErrors().size(), 2u);
    }
    LocalNetwork::SetCondition(Condition::Offline);
    Tap("$0.99");
    ASSERT_TRUE(WaitFor(kOffline));
    Tap("OK");

    // Named without a host, the condition covers the purchase host too; otherwise the pay window
    // with its CANCEL would not come up.
    LocalNetwork::SetCondition(Condition::Working);
    Tap("$0.99");
    Tap("CANCEL");
    EXPECT_TRUE(WaitUntilGone(kOpen, 1));
    ExpectNothingInTheWay();
    EXPECT_EQ(Gems(), 20);
    EXPECT_FALSE(StorageManager::LocalFlag("PAID_USER"));
}

// The parameter is the product ordered while a late gems.1 is being delivered.
class LateDeliveryTest : public StoreTest, public testing::WithParamInterface<const char*> {};

// A delivery and a new order overlap. The delivery must be announced through the notification,
// while the new order's callback hears only of its own cancel.
TEST_P(LateDeliveryTest, WhatIsPaidLaterArrivesByItselfAndAnswersNoOtherOrder) {
    EnterLobby();
    std::string heard;
    NotificationManager::AddObserver(PurchaseManager::PurchaseCompletedNotification, this,
                                     [&](const Notification& n) { heard += n.Data<CatalogItem>().ItemId + ","; });
    OpenStore();
    Tap("$0.99");
    Tap("PAY LATER");
    ASSERT_TRUE(WaitFor(kProcessing));
    Tap("OK");
    ExpectNothingInTheWay();
    EXPECT_EQ(Gems(), 20);

    // It is on its way when the next order is placed.
    Clock::SetUtcNow(Clock::UtcNow() + PurchaseService::kPayLaterDelay);
    // Slows the delivery down so that it is still under way when the next order is made.
    LocalNetwork::SetCondition("cloud", Condition::Slow);
    // A filled transaction id marks that the delivery has begun; ordering earlier would miss the
    // overlap.
    Await("the delivery", [] { return !StoreManager::currentPurchaseTransactionId->empty(); });
    PurchaseManager::MakeInAppPurchase(GetParam(), "", "", [&](const PurchaseResult& result) {
        heard += result.isCancelled ? "cancelled," : "other,";
    });
    Await("the gems", [] { return Gems() == 40; });
    Wait(0.5);
    Tap("CANCEL");
    ExpectNothingInTheWay();
    // The exact text proves one announcement, one answer and their order. A second delivery or a
    // false success would add a word.
    EXPECT_EQ(heard, "gems.1,cancelled,");
}
// With gems.1 the open order and the delivery name the same product, so matching them by product
// id alone would answer the wrong one. With gems.2 the ids differ.
INSTANTIATE_TEST_SUITE_P(, LateDeliveryTest, testing::Values("gems.1", "gems.2"));

// The record of a pending payment becomes unreadable for a while. The failed read must be
// reported, but must not be taken for an empty list, or the paid gems would be lost.
TEST_F(StoreTest, OneFailedReadOfThePaymentsOnlyDelaysTheDelivery) {
    EnterLobby();
    OpenStore();
    Tap("$0.99");
    Tap("PAY LATER");
    Tap("OK");
    const Files::Path file = Files::PathOf(Folder::Persistent, "purchases.json"),
                      aside = Files::Path(file).concat(".aside");
    std::filesystem::rename(file, aside);
    std::filesystem::create_symlink("/proc/self/mem", file);  // a file whose start nobody can read
    // Longer than one retry interval, so at least one read meets the unreadable file.
    Wait(PurchaseService::kRetrySeconds + 1);
    EXPECT_FALSE(TakeErrors().empty());
    // Renaming onto the link replaces the link itself, which brings the true record back. Only
    // then is the clock moved, so the payment falls due when it can be read.
    std::filesystem::rename(aside, file);
    Clock::SetUtcNow(Clock::UtcNow() + PurchaseService::kPayLaterDelay);
    Await("the gems", [] { return Gems() == 40; });
}

// Other parts of the game close popups while the pay window waits. Neither may answer the order:
// its callback stays silent until PAY is tapped.
TEST_F(StoreTest, OnlyTheBuyerAnswersThePayWindow) {
    EnterLobby({.gems = 0});
    PlayFromLobby();
    std::string heard;
    PurchaseManager::MakeInAppPurchase(
        "gems.1", "", "", [&](const PurchaseResult& result) { heard += result.isSuccess() ? "bought," : "lost,"; });
    ASSERT_TRUE(WaitFor("Buy for $0.99?"));
    const Callback roundEnds = [] { Root().ClosePopUpsModals(); };
    // With 0 gems this purchase cannot be covered and turns to the store, a second way for the pay
    // window to be pushed aside.
    const Callback gemsAreShort = [] {
        PurchaseManager::PurchaseItemByGems({}, kNewHand, 1, "", "", {}, nullptr, false);
    };
    for (const Callback& closeAll : {roundEnds, gemsAreShort}) {
        closeAll();
        Wait(1);
        EXPECT_EQ(heard, "");
    }
    Tap("PAY");
    Await("the gems", [] { return Gems() == 20; });
    EXPECT_EQ(heard, "bought,");
}

// The payment succeeds but its delivery fails. The player is told that it is processing, and the
// gems come without a new order once the cloud works.
TEST_F(StoreTest, APaymentThatTheCloudDoesNotHearOfIsDeliveredWhenItIsBack) {
    EnterLobby();
    int expected = 20;
    for (const Condition condition : {Condition::Error, Condition::Silent}) {
        OpenStore();
        Tap("$0.99");
        ASSERT_TRUE(WaitFor("PAY"));
        // Set only after the pay window is up, so that the failure hits the delivery and not the
        // start of the order.
        LocalNetwork::SetCondition("cloud", condition);
        Tap("PAY");
        ASSERT_TRUE(WaitFor(kProcessing));
        Tap("OK");
        ExpectNothingInTheWay();
        LocalNetwork::SetCondition(Condition::Working);
        // Each round adds one gems.1: 20, 40, 60. The restart at the end must leave 60, so nothing
        // is delivered a second time.
        expected += 20;
        Await("the gems", [&] { return Gems() == expected; });
    }
    StartAgain();
    EXPECT_EQ(Gems(), 60);
}

// Repeats a purchase and kills the game one frame later each time, until one is answered before
// the kill. That covers the frames between the tap and the answer.
TEST_F(StoreTest, AKillInAnyFrameOfAPurchaseNeitherLosesNorDoublesIt) {
    EnterLobby({.gems = 100});
    int paid = 0;
    for (bool wasOver = false; !wasOver; ++paid) {
        PurchaseManager::MakeInAppPurchase("gems.1", "", "", [&](const PurchaseResult&) { wasOver = true; });
        Await("the window", [&] { return CanTap("PAY"); });
        // Clicked directly instead of tapped, so that the frames counted below start right at the
        // click.
        ObjectWith("PAY")->GetAbove<Button>()->Click();
        Frames(paid);
        StartAgain();
        // Each round must add exactly 20 gems, however early the kill: 120 after the first, 140
        // after the second. The payment counts from the click on, even with 0 frames run.
        ASSERT_EQ(Gems(), 100 + 20 * (paid + 1)) << "killed after " << paid;
        ASSERT_EQ(PlayFabManager::GetStatistic("RMPurchaseCount"), paid + 1);
    }
    // Guards the loop itself: had the first purchases been answered at once, hardly any frame
    // would have been tried.
    EXPECT_GT(paid, 2);

    // At 4 gems apiece, a purchase moves value from gems to items and leaves this sum alone.
    // Buying 2 takes 8 gems and adds 2 * 4, so a kill between the two halves would show as a
    // changed sum.
    const int worth = Gems() + 4 * PlayFabManager::GetItemBalance(kNewHand);
    for (int frames = 0, answers = 0; answers == 0; ++frames) {
        PurchaseManager::PurchaseItemByGems(
            {}, kNewHand, 2, "", "", [&](bool) { ++answers; }, nullptr, false);
        Frames(frames);
        StartAgain();
        ASSERT_EQ(Gems() + 4 * PlayFabManager::GetItemBalance(kNewHand), worth) << "killed after " << frames;
    }
    // 3 at the start plus 2 from one purchase: of all the attempts just one took effect.
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 5);
}

TEST_F(StoreTest, APaymentOutlivesItsSceneAndReachesOnlyTheAccountThatMadeIt) {
    // Left before the game starts, as if another account on this device had paid and not yet
    // received its goods.
    Files::Write(Files::PathOf(Folder::Persistent, "purchases.json"),
                 R"([{"transactionId": "t1", "productId": "gems.6", "account": "SOMEBODY-ELSE"}])");
    EnterLobby();
    OpenStore();
    Tap("$0.99");
    ASSERT_TRUE(WaitFor("PAY"));
    // The scene changes while the pay window is open; PAY is then tapped in the new scene.
    PlayFromLobby();
    Tap("PAY");
    // Waits for any change rather than for 40, so that a delivery of the other account's gems.6
    // fails on the sum below.
    Await("the gems", [] { return Gems() != 20; });
    ExpectNothingInTheWay();
    EXPECT_EQ(Gems(), 40);
    // The foreign record must also stay in the file, or its owner would never be served.
    EXPECT_THAT(*Files::Read(Files::PathOf(Folder::Persistent, "purchases.json")), HasSubstr("SOMEBODY-ELSE"));
}

// Prices seen in one run are kept for the next. With the purchase host offline the old price is
// still displayed, but an order is refused.
TEST_F(StoreTest, WithoutThePlatformNothingIsSoldAndThePricesAreTheLastOnes) {
    // Asked before the game has run, when no price has been saved yet.
    EXPECT_EQ(StoreManager::GetCachedPrice("gems.2"), "?");
    EnterLobby();
    Restart();
    LocalNetwork::SetCondition(PurchaseService::kHost, Condition::Offline);
    StartLoggedIn();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("PurchasingUnavailable")));
    EXPECT_EQ(StoreManager::PriceText("gems.2"), "$1.99");
    std::optional<PurchaseResult> result;
    PurchaseManager::MakeInAppPurchase("gems.2", "", "", [&](const PurchaseResult& given) { result = given; });
    // Read without a wait: the refusal has to come within the call itself, and value() throws if
    // it did not.
    EXPECT_EQ(result.value().ErrorType, PurchaseResult::Error::Unavailable);

    TapGems();
    ASSERT_TRUE(WaitFor(kOffline, 11));
    Tap("OK");
    ExpectNothingInTheWay();
    LocalNetwork::SetCondition(Condition::Working);
    // The products arrive without a restart once the network is back.
    Await("the products", StoreManager::IsReady);
    OpenStore();
}

// Another popup takes over while the store is still loading. The abandoned load must then neither
// open the store nor report itself offline over the reward.
TEST_F(StoreTest, TheQueueCanCloseItWhileItLoads) {
    EnterLobby();
    LocalNetwork::SetCondition("cloud", Condition::Slow);
    TapGems();
    const auto popup = std::make_shared<CollectRewardPopupController>();
    popup->SetPopupData(CollectRewardPopupData(std::make_shared<ReDealReward>(kNewHand, 2)));
    PopupManager::ShowPopupWithPreviousClosing(popup);
    // As long as the other test allows for the offline message, so a late one would be caught.
    Wait(11);
    EXPECT_FALSE(Shows(kOpen) || Shows(kOffline));
    EXPECT_TRUE(Shows("+2"));
    DoubleTap("COLLECT");
    Wait(4);
    // 3 plus the 2 of the reward, paid once despite the double tap.
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 5);
    ExpectNothingInTheWay();
}

// Follows the order of answers and notifications in one text: the caller's answer first, then one
// notification per item, then the sum spent.
TEST_F(StoreTest, GemsBuyWhatTheyCoverAndOtherwiseOpenTheStore) {
    EnterLobby({.gems = 22});
    std::string heard;
    const auto answer = [&](bool bought) { heard += bought ? "yes," : "no,"; };
    NotificationManager::AddObserver(PurchaseManager::PurchaseItemNotification, this,
                                     [&](const Notification&) { heard += "item,"; });
    NotificationManager::AddObserver(PurchaseManager::CurrencySpentNotification, this, [&](const Notification& n) {
        heard += ToText(n.Data<PurchaseManager::CurrencySpent>().at("GM")) + ",";
    });
    PurchaseManager::PurchaseItemByGems({}, kNewHand, 3, "", "", answer, nullptr, false);
    ExpectNothingInTheWay();
    // Three items at 4 gems make 12 of the 22, leaving 10. The exchange also clears the text for
    // the next step.
    EXPECT_EQ(std::exchange(heard, ""), "yes,item,item,item,12,");
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 6);

    // Closing the store that came up instead must leave nothing behind and add no later answer.
    const auto expectStore = [&](std::string_view answers) {
        ASSERT_TRUE(WaitFor(kOpen));
        Wait(0.4);
        GoBack();
        ExpectNothingInTheWay();
        EXPECT_EQ(std::exchange(heard, ""), answers);
    };
    // None of these can be had for the 10 gems left. The store opens and the callback is not
    // called at all.
    for (const char* item : {"challenge.complete", "gems.1", "no.such.item"}) {
        PurchaseManager::PurchaseItemByGems({}, item, 1, "", "", answer, nullptr, false);
        expectStore("");
    }
    LocalNetwork::SetCondition("cloud", Condition::Error);
    PurchaseManager::PurchaseItemByGems({}, kNewHand, 1, "", "", answer, nullptr, false);
    // The gems would cover this item, but the cloud refuses. Here the caller does hear a no, and
    // the store opens as well.
    expectStore("no,");
    TakeErrors();

    LocalNetwork::SetCondition(Condition::Working);
    PurchaseManager::PurchaseItemInStoreByGems("QuickStore.ReDeal.Default", "pack.redeal.small", 1, answer, nullptr);
    ExpectNothingInTheWay();
    EXPECT_THAT(heard, testing::AllOf(testing::StartsWith("yes,"), testing::EndsWith(",10,")));
    // The pack costs the 10 gems that were left and brings 3 more items, 6 to 9.
    EXPECT_EQ(Gems(), 0);
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 9);
    CurrencyManager::ChangeTempModifier(-15);
    // A modifier of -15 on a balance of 0 must not show a debt; the result stops at 0.
    EXPECT_EQ(CurrencyManager::CurrentBalance(), 0);
}

// The dialog makes way for the store and has to come back when the store closes, both after a
// cancelled purchase and after a visit to the expanded store. The same steps are run in the lobby
// and during a round.
TEST_F(StoreTest, TooFewGemsForAChallengeLeadToTheStoreAndBack) {
    EnterLobby({.gems = 0, .league = 3});
    const auto buyAndReturn = [&] {
        Tap("COMPLETE");
        ASSERT_TRUE(WaitFor(kOpen));
        Wait(1);
        // The scene's name keeps the picture from the lobby apart from the one taken in the round.
        SavePicture("store_over_" + Scenes::CurrentName());
        EXPECT_FALSE(ChallengesDialog::IsShowing());
        Tap("$0.99");
        Tap("CANCEL");
        EXPECT_TRUE(WaitFor("COMPLETE"));
        Wait(0.5);

        Tap("COMPLETE");
        Tap("MORE");
        ASSERT_TRUE(WaitUntilGone("MORE"));
        Wait(1);
        // Expanding replaces the store, which must not be mistaken for its closing and bring the
        // dialog back too early.
        EXPECT_FALSE(ChallengesDialog::IsShowing());
        GoBack();
        EXPECT_TRUE(WaitFor("COMPLETE", 3));
        Wait(0.5);
    };
    Tap("CHALLENGES");
    buyAndReturn();
    GoBack();
    ExpectNothingInTheWay();

    PlayFromLobby();
    Wait(6);
    ChallengesDialog::Show(ChallengesDialog::From::InGame, {});
    buyAndReturn();
    GoBack();
    // Playing on shows that the round still takes input after all these windows.
    PassThreeCards();
}

// Custom data comes either as a JSON object or as a string that holds JSON; the callers use both
// forms.
StoreItem Item(std::string id, std::string_view customData) { return {std::move(id), {}, Json::Parse(customData)}; }

// Among items of one segment, one whose unlock condition is met beats one without a condition, and
// the earlier wins a tie. So better takes the place of first, and tie loses. Items without a
// segment share one of their own, where nameless beats nameless too, while those with null data
// are each kept.
TEST_F(StoreTest, OneItemOfEachSegmentIsChosenAndAMalformedOneLeftOut) {
    EnterLobby({.level = 3, .items = {{"unlock.Redeal", 1}}});
    const PlayfabStore store({.Store = {
                                  Item("first", R"({"segment": "a"})"),
                                  Item("bare", "null"),
                                  Item("locked", R"({"segment": "b", "mustBeUnlocked": [3]})"),
                                  Item("broken", R"("{no json")"),
                                  Item("better", R"("{\"segment\": \"a\", \"mustBeUnlocked\": [2]}")"),
                                  Item("tie", R"({"segment": "a", "mustBeUnlocked": [2]})"),
                                  Item("wrong", R"({"mustBeUnlocked": "all"})"),
                                  Item("nameless", R"({"minVersion": "999.0.0"})"),
                                  Item("nameless too", "{}"),
                                  Item("bare too", "null"),
                              }});
    // The second pass must choose the same items without reporting the malformed ones again, so
    // two errors remain for both passes together.
    for (int time = 0; time < 2; ++time) {
        std::vector<std::string> ids;
        // The choice itself does not look at the version: an item that is too new is still chosen,
        // and has to be checked separately.
        for (const StoreItem& item : BundleStoreExpandedMethods::GetBestStoreItems(store))
            ids.push_back(item.ItemId + (StoreItemCustomDataManager::CheckItemVersion(item) ? "" : " (too new)"));
        EXPECT_THAT(ids, ElementsAre("better", "bare", "nameless (too new)", "bare too"));
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken"), HasSubstr("wrong")));
}

// Hands models straight to the canvas. An unknown template drops its card, while an unknown
// picture costs only the picture.
TEST_F(StoreTest, AnUnknownTemplateIsLeftOutAndAnUnknownPictureStaysEmpty) {
    EnterLobby();
    const auto model = [](std::string id, const char* catalogId, std::string_view customData) {
        return StorePlayFabDataModel{Item(id, customData), *PlayFabDataStore::GetItemFromDefaultCatalog(catalogId)};
    };
    std::vector models{model("lost", "gems.1", R"({"prefabId": "../nowhere"})"),
                       model("plain", "bundle.welcome", R"({"prefabId": "idStoreBundleCard", "iconName": "../x"})")};
    // gems.2 is not put first, so the cheapest item has to be found by price and not by position.
    for (const char* id : {"gems.5", "gems.2", "gems.3", "gems.4"})
        models.push_back(model(Format("a {0}", id), id, R"({"prefabId": "idStoreGemCard1"})"));
    StoreCanvas::LoadStore(models, {}, {}, nullptr);
    Wait(1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("lost"), HasSubstr("../x")));
    EXPECT_TRUE(Shows("Welcome Box") && Shows("$4.99"));
    EXPECT_FALSE(Shows("$0.99") || Shows("$9.99")) << "three small cards fit";
    // In cents: $1.99, the price of gems.2. The $0.99 product belonged to the model that was left
    // out.
    EXPECT_EQ((*UIStoreControler::storeCanvas)->GetCheapestStoreItem()->RealMoneyPrice(), 199u);
}

TEST_F(StoreTest, AStoreWithoutBundlesGivesWayToTheExpandedOne) {
    // Set before the game starts, so the store is opened with it from the first.
    SetVariable("store.main", "QuickStore.ReDeal.Default");
    EnterLobby();
    OpenStore();
    EXPECT_TRUE(Shows("Welcome Box"));
    // Already expanded, so there is nothing more to offer.
    EXPECT_FALSE(Shows("MORE"));
    EXPECT_EQ(SceneObject::FindAll<StoreCanvas>().size(), 1u);
    GoBack();
    ExpectNothingInTheWay();
    // Each also holds for an empty list; it only demands that any error there is be of this kind.
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("malformed"))) << "the packs' icons are not this store's";

    EXPECT_FALSE(BundleStoreExpandedMethods::IsConsised(PlayfabStore({.StoreId = "plain"})));
    PlayFabManager::GetStore("BundleStoreCheapCondensed_Default", [](const PlayfabStore* store) {
        EXPECT_TRUE(BundleStoreExpandedMethods::IsConsised(*store));
    });
    // Gives the callback time to run before the test ends.
    Wait(0.2);
}

// The widgets are spawned bare and given labels by hand, so each can be checked on its own.
TEST_F(StoreTest, TheSmallWidgetsShowAndOpenWhatTheyStandFor) {
    EnterLobby();
    const auto labelOn = [](Component& widget) -> Label& { return house::AddText(widget.Object(), "", {}); };
    auto& balance = Spawn<CurrencyButton>();
    balance.currencyLabel = labelOn(balance);
    auto& oldPrice = Spawn<OldOfferPriceText>();
    oldPrice.oldOfferID = "gems.2";
    oldPrice.oldPriceLabel = labelOn(oldPrice);
    auto& discount = Spawn<StoreDiscountLabel>();
    discount.bannerLabel = labelOn(discount);
    discount.singleLine = true;
    discount.SetDiscountText("20%\nOFF");
    auto& hours = Spawn<XPRewardControl>();
    hours._rewardLabel = labelOn(hours);
    hours.SetReward(std::make_shared<XPBonusReward>(120));
    Button& button = Spawn<StoreButton>().Object().Add<Button>();
    // Lets the widgets start up before the reward arrives, so the counter has to follow a change:
    // 20 + 3 = 23. Elsewhere 120 minutes become 2 HRS and the line break becomes a space.
    Frames(2);
    CoinReward(3).Collect();
    Wait(0.5);
    EXPECT_THAT((std::vector{balance.currencyLabel->Text(), oldPrice.oldPriceLabel->Text(),
                             discount.bannerLabel->Text(), hours._rewardLabel->Text()}),
                ElementsAre("23", "$1.99", "20% OFF", "2 HRS"));

    button.Click();
    ASSERT_TRUE(WaitFor(kOpen));
    Wait(0.7);
    // Locked while the store is open and released after it closes.
    EXPECT_FALSE(button.Interactable());
    GoBack();
    ASSERT_TRUE(WaitUntilGone(kOpen, 1));
    Wait(0.2);
    EXPECT_TRUE(button.Interactable());
}

// The answer is still outstanding when the scene that asked for it ends. Both halves must arrive
// all the same: 8 gems gone and 2 items added.
TEST_F(StoreTest, AGemPurchaseOutlivesItsScene) {
    EnterLobby();
    LocalNetwork::SetCondition("cloud", Condition::Slow);
    PurchaseManager::PurchaseItemByGems({}, kNewHand, 2, "", "", {}, nullptr, false);
    PlayFromLobby();
    Wait(10);
    EXPECT_EQ(Gems(), 12);
    EXPECT_EQ(PlayFabManager::GetItemBalance(kNewHand), 5);
    ExpectNothingInTheWay();
}

// A restore between the payment and its delivery must not take the purchase out of the count.
TEST_F(StoreTest, ALateDeliveryIsCountedAlsoAfterARestore) {
    EnterLobby();
    OpenStore();
    Tap("$0.99");
    Tap("PAY LATER");
    Tap("OK");
    PurchaseManager::RestorePurchase();
    Clock::SetUtcNow(Clock::UtcNow() + PurchaseService::kPayLaterDelay);
    Await("the gems", [] { return Gems() == 40; });
    ExpectNothingInTheWay();
    EXPECT_EQ(PlayFabManager::GetStatistic("RMPurchaseCount"), 1);
}

// The video outlasts the scene that started it and still pays. Coming back, the free store must
// not think a video is still running, or the second one would never start.
TEST_F(StoreTest, TheFreeStoreWorksAgainAfterItsSceneEndedUnderAVideo) {
    EnterLobby();
    Tap("FREE STORE");
    TapWatchForGems();
    ASSERT_TRUE(WaitFor("SKIP, NO REWARD"));
    PlayFromLobby();
    Wait(8);
    GoBack();
    ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    Tap("COLLECT");
    ExpectNothingInTheWay();
    EXPECT_EQ(Gems(), 23);
    Root().HardGoLobby();
    Wait(3);
    Tap("FREE STORE");
    TapWatchForGems();
    EXPECT_TRUE(WaitFor("SKIP, NO REWARD"));
}

// Each way of ending the dialog must pay 3 gems exactly once. The order matters: the first four
// ways happen in a round, the fifth leads to the lobby, and the last restarts the game from there.
TEST_F(StoreTest, ARewardIsPaidOnceHoweverItsDialogEnds) {
    const std::pair<const char*, Callback> ways[] = {
        {"a tap", [this] { Tap("COLLECT"); }},
        {"the end of the round", [] { Root().ClosePopUpsModals(); }},
        {"a tap, and the end of the round",
         [this] {
             // No wait between the two, so the dialog is ended twice while the first end is still
             // being handled.
             Tap("COLLECT");
             Root().ClosePopUpsModals();
         }},
        {"the queue", [] { PopupManager::Instance()->CurrentPopup()->ClosePopup(); }},
        {"the end of the scene",
         [this] {
             Root().HardGoLobby();
             Await("the lobby", [] { return bool(SceneObject::Find<LobbyView>()); });
         }},
        {"the end of the game",
         [this] {
             Restart();
             StartLoggedIn();
             // Runs the restarted game for one sync period before the balance is compared.
             Running().Step(PlayFabManager::SyncTime);
         }},
    };
    EnterLobby();
    PlayFromLobby();
    for (const auto& [way, end] : ways) {
        const int before = Gems();
        CollectRewardPopupController::QueueAfterVideo(std::make_shared<CoinReward>(3), false);
        ASSERT_TRUE(WaitFor("COLLECT"));
        Wait(0.5);
        end();
        Wait(1);
        EXPECT_FALSE(Shows("COLLECT"));
        EXPECT_EQ(Gems(), before + 3) << way;
    }
}

// The reward is fixed by the first tap, even when the second arrives before the video begins.
TEST_F(StoreTest, TheFirstOfTwoQuickTapsNamesTheReward) {
    EnterLobby();
    Tap("FREE STORE");
    ASSERT_TRUE(WaitFor("Earn 3 Gems!"));
    Wait(0.5);
    // Both points are taken beforehand, so nothing runs between the two taps.
    const Vec2 gems = CentreOf(ObjectWith("Earn 3 Gems!")->Parent()->GetBelow<Button>()->Object());
    const Vec2 experience = *TapPoint("WATCH");
    // Delays the start of the video, leaving a gap for the second tap.
    LocalNetwork::SetCondition("probe", Condition::Slow);
    TapAt(gems);
    TapAt(experience);
    WatchVideo();
    Tap("COLLECT");
    Wait(1);
    // 20 + 3: the gems of the first tap, not the experience of the second.
    EXPECT_EQ(Gems(), 23);
}

// Goes through a skipped video, a watched one for gems and a watched one for experience. Skipping
// closes the free store, pays nothing and logs an error.
TEST_F(StoreTest, TheFreeStorePaysForAWatchedVideoOnly) {
    EnterLobby();
    LoggedEvents events;
    Tap("FREE STORE");
    TapWatchForGems();
    Tap("SKIP, NO REWARD");
    ASSERT_TRUE(WaitUntilGone("Earn 3 Gems!"));
    ExpectNothingInTheWay();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Free store Video Ad")));
    EXPECT_EQ(events.Count("FreeStuff_noOW_View"), 2);

    Tap("FREE STORE");
    TapWatchForGems();
    WatchVideo();
    ASSERT_TRUE(WaitFor("YOUR REWARD"));
    // Still 20, because the gems arrive with COLLECT and not with the end of the video; the double
    // tap then pays 3 once.
    EXPECT_EQ(Gems(), 20);
    DoubleTap("COLLECT");
    ExpectNothingInTheWay();
    EXPECT_TRUE(Shows("23"));
    EXPECT_EQ(events.Last("Store_Free")["AdsViewed"], 2);

    Tap("FREE STORE");
    DoubleTap("WATCH");
    WatchVideo();
    ASSERT_TRUE(WaitFor("1 HR"));
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("00:59:58"));
    SavePicture("lobby_double_experience");
    StartAgain();
    Tap("FREE STORE");
    // The running bonus survived the kill, so the offer is now a renewal.
    ASSERT_TRUE(WaitFor("Double XP Renewal"));
    // Passes the end of the hour while the free store is open; its text must change back within a
    // second.
    Clock::SetUtcNow(Clock::UtcNow() + 1h);
    EXPECT_TRUE(WaitFor("Double XP for 1 hour!", 1));
    EXPECT_EQ(Gems(), 23);
}

// Quits at three moments between earning a reward and collecting it. Each time the next start must
// bring the 3 gems.
TEST_F(StoreTest, AnEarnedRewardIsPaidAlsoToWhoQuitsBeforeSeeingIt) {
    const Callback watch = [this] {
        Tap("FREE STORE");
        TapWatchForGems();
        ASSERT_TRUE(WaitFor("SKIP, NO REWARD"));
        ASSERT_TRUE(WaitUntilGone("SKIP, NO REWARD"));
    };
    const std::pair<const char*, Callback> moments[] = {
        {"the video is over", watch},
        {"its card is closing",
         [&] {
             watch();
             GoBack();
         }},
        {"its offer is still open",
         [] { CollectRewardPopupController::QueueAfterVideo(std::make_shared<CoinReward>(3), true); }},
    };
    EnterLobby();
    for (const auto& [moment, earn] : moments) {
        const int before = Gems();
        earn();
        Restart();
        StartLoggedIn();
        Wait(1);
        EXPECT_EQ(Gems(), before + 3) << moment;
    }
}

TEST_F(StoreTest, TheFreeStoreComesByItselfInEveryThirdSession) {
    PrepareAccount();
    FreeStoreManager::SetLastSessionDisplayed(0);
    StartLoggedIn();  // which brings the variant
    // Set again so that the sessions below count from the same point, whatever that first login
    // did to it.
    FreeStoreManager::SetLastSessionDisplayed(0);
    Frames();
    std::string shown;
    for (int session = 0; session < 4; ++session) {
        StartAgain();
        shown += Shows("Earn 3 Gems!") ? "x" : "-";
        if (Shows("Earn 3 Gems!")) GoBack();
        ExpectNothingInTheWay();
    }
    // Shown, two sessions without, shown again: every third one.
    EXPECT_EQ(shown, "x--x");

    // With a variant it does not know, the game offers no free store at all.
    SetVariable("freeStoreVariant", "Unknown");
    StartAgain();
    EXPECT_FALSE(Shows("FREE STORE"));
}

// Tests of rewards, perks and small shop classes on the back end's stage, which can lose single
// answers, kill the game and log in again.
class GoodsRewardTest : public BackEndStage {};

TEST_F(GoodsRewardTest, CatalogItemsTurnIntoRewards) {
    LogIn();
    const auto bundle = [](std::vector<std::string> items, OrderedMap<std::string, unsigned> currencies) {
        return CatalogItem{.Bundle = CatalogItemBundleInfo{std::move(items), std::move(currencies)}};
    };
    // Equal items are added up into one reward, and different power-ups too: one of each becomes 2
    // of the first kind. Unknown items and the currency CN give nothing, and an item without a
    // bundle is read from its custom data.
    const std::pair<CatalogItem, std::string> cases[] = {
        {bundle({kNewHand, kNewHand, kNewHand}, {{"GM", 50}}), "ReDeal 3,Coins 50,"},
        {bundle({"powerup.PointBlocker", kNewHand}, {}), "PointBlocker 2,"},
        {bundle({"no.such.item"}, {{"CN", 5}}), ""},
        {{.CustomData = R"({"rewardType": 8, "rewardAmount": 250})"}, "XP 250,"},
    };
    for (const auto& [item, expected] : cases) {
        std::string rewards;
        for (const auto& reward : Reward::FromCatalogItem(item))
            rewards += Format("{0} {1},", EnumName(reward->type), reward->amount());
        EXPECT_EQ(rewards, expected);
    }
    // Missing or incomplete custom data throws instead of giving an empty reward.
    for (const char* data : {R"({"rewardType": 1})", "{}", ""})
        EXPECT_ANY_THROW(Reward::FromCatalogItem({.CustomData = data})) << data;
}

TEST_F(GoodsRewardTest, PowerUpsArriveOnceThroughALostAnswerOrAKill) {
    LogIn();
    // The request gets through and is carried out, but the game never hears so. It has to ask
    // again without being granted the items twice.
    lostAnswers.insert("grantItem");
    ReDealReward(kNewHand, 2).Collect();
    Settle();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Item id= powerup.Redeal not granted")));
    lostAnswers.clear();
    SyncNow();
    EXPECT_EQ(Sent("grantItem").size(), 2u);
    // 3 + 2 although the request was sent twice; a second grant would make 7.
    EXPECT_EQ(Manager::GetItemBalance(kNewHand), 5);

    LocalNetwork::SetCondition(Condition::Silent);
    ReDealReward(kNewHand, 1).Collect();
    Frames();
    // The request was never answered and has to survive the kill. After the login it is sent once
    // more and the queue ends empty.
    Kill();
    LogIn();
    SyncNow();
    EXPECT_EQ(Manager::GetItemBalance(kNewHand), 6);
    EXPECT_TRUE(Store::cloudRequestQueue().empty());
}

// A longer bonus replaces a shorter one instead of adding to it: 10 and then 60 minutes end in one
// hour, not in 70 minutes.
TEST_F(GoodsRewardTest, DoubleExperienceRunsFromNowSurvivesAKillAndExpiresOnTime) {
    XPBonusReward(10).Collect();
    XPBonusReward(60).Collect();
    const UtcTime end = Clock::UtcNow() + 1h;
    PerkManager::UsePerk(PerkManager::PerkWithId(XPBonusReward::PerkId), 30);
    Frames();
    Kill();
    // Read right after the kill, so the perk comes from what was saved, with its end unchanged.
    ASSERT_EQ(PerkManager::GetActivePerks(PerkType::XP).size(), 1u);
    EXPECT_EQ(PerkManager::ActivePerks()[0]->expiryDate, end);

    LoggedEvents events;
    Spawn<PerkManager>();  // a second one gives way
    // One second before the end the perk must still run; the wait of 1.1 seconds then crosses it.
    Clock::SetUtcNow(end - 1s);
    Frames();
    EXPECT_EQ(PerkManager::ActivePerks().size(), 1u);
    Wait(1.1);
    EXPECT_TRUE(PerkManager::ActivePerks().empty());
    // Counted once although a second manager was spawned, and logged with the 30 and the single
    // use noted before the kill.
    EXPECT_EQ(events.Count("PerkExpired"), 1);
    EXPECT_EQ(events.Last("PerkExpired"), Json::Parse(R"({"perk.offer.xp.double": 30, "Uses": 1})"));
}

TEST_F(GoodsRewardTest, DoubleExperienceStaysWithItsAccount) {
    // Swaps the account keys and tells the listeners, as a change of account does; the perk must
    // vanish with its owner and return with him.
    const auto switchAccount = [](const char* from, const char* to) {
        AccountKeys::Exchange(from, to);
        AccountKeys::OnSwitched->Invoke();
    };
    XPBonusReward(60).Collect();
    switchAccount("MINE", "OTHER");
    EXPECT_FALSE(FreeStoreManager::XpBonusPerk());
    switchAccount("OTHER", "MINE");
    EXPECT_TRUE(FreeStoreManager::XpBonusPerk());
}

TEST_F(GoodsRewardTest, APerkNeedsADefinitionAndADuration) {
    const auto perks = Json::Parse(R"([{"id": "ever", "properties": {"duration": -1}}, {"id": "instant"},
        {"id": "open"}, {"id": "later", "filters": {"leagueLevel": "difficultyLevel09"}}])");
    // Replaces the known perks, so the experience perk collected next has no definition and is
    // refused.
    Manager::TitleData().perks = std::make_shared<std::vector<Perk>>(perks.As<std::vector<Perk>>());
    XPBonusReward(60).Collect();
    EXPECT_TRUE(PerkManager::ActivatePerk("ever"));
    EXPECT_FALSE(PerkManager::ActivatePerk("instant"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("PerkId not found"), HasSubstr("Unknown perk: instant")));
    // Neither the perk already active nor the one held back by its league filter is on offer.
    EXPECT_THAT(PerkManager::AvailablePerks(), ElementsAre(testing::Field(&Perk::id, "open")));

    Frames();
    Kill();
    Clock::SetUtcNow(Clock::UtcNow() + std::chrono::years(100));
    // A duration of -1 means no end: it still runs after 100 years, both when loaded and after the
    // frames that remove expired perks.
    EXPECT_TRUE(PerkManager::ActivePerkWithId("ever"));
    Frames(2);
    EXPECT_TRUE(PerkManager::ActivePerkWithId("ever"));
}

TEST_F(GoodsRewardTest, TheShopWithoutAPlatformIsReadyAtOnceAndHasNothing) {
    auto& shop = Spawn<StoreManagerTest>();
    shop.requestProductData({}, {});
    EXPECT_TRUE(StoreManager::IsReady());
    std::string heard;
    const auto answer = [&](const StorePurchaseResult& result) {
        heard += result.ErrorMessage.value_or(", cancelled");
    };
    shop.purchaseConsumableProduct("gems.1", answer);
    shop.restoreCompletedTransactions(answer);
    // Both answers come within the calls. The restore carries no message, so the fallback text is
    // added for it.
    EXPECT_EQ(heard, "Missing product, cancelled");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("gems.1")));
}

TEST_F(GoodsRewardTest, ALinkOfferOpensItsAddressIfThatIsOneOfTheWeb) {
    std::vector<std::string> opened;
    System::SetUrlOpener([&](const std::string& url) { opened.push_back(url); });
    for (const char* url : {"https://example.org/offer", "file:///etc/passwd"}) {
        const Json data = Json::Object{{"openUrl", Json::Object{{"url", url}, {"buttonText", "VISIT"}}}};
        // The catalog is replaced in each round, so the new card finds that round's address under
        // the same id.
        Store::offersCatalog() = {{.ItemId = "link", .CustomData = data.Dump()}};
        auto& card = Spawn<UrllOfferButton>();
        card.itemInstance = ItemInstance{"link"};
        card.buttonLabel = house::AddText(card.Object(), "", {});
        Frames(2);
        EXPECT_EQ(card.buttonLabel->Text(), "VISIT");
        card.PurchaseProduct();
    }
    // Only the https address is passed on; the file address is refused although its card looks the
    // same.
    EXPECT_THAT(opened, ElementsAre("https://example.org/offer"));
    TakeErrors();
}

TEST_F(GoodsRewardTest, ProductsAndLabelsOfOtherShops) {
    // Given in cents, and the last zero is kept.
    EXPECT_EQ(StoreProduct(CatalogItem{.VirtualCurrencyPrices = {{"RM", 190}}}).priceString, "1.90");
    const auto skus = AmazonSkuInfo::fromList({Json::Parse(R"({"title": "A", "price": 2, "price_amount_micros": 7})")});
    // A price that is a number and not a text counts as empty, so only the title and the micros
    // remain: A and 7.
    EXPECT_EQ(skus.at(0).title + skus[0].price + ToText(skus[0].priceAmountMicros), "A7");

    auto& bonus = Spawn<StoreBonusLabel>();
    bonus.bonusText = house::AddText(bonus.Object(), "", {});
    // The doubled backslash puts a backslash and an n into the format, not a line break; the label
    // has to turn them into one.
    bonus.bonusTextFormat = "{0}\\nMORE";
    bonus.UpdateBonusLabel({.bonusText = "20%"});
    EXPECT_EQ(bonus.bonusText->Text(), "20%\nMORE");
    // The second text is now wanted but the data has none, so the label hides itself.
    bonus.useText2 = true;
    bonus.UpdateBonusLabel({.bonusText = "20%"});
    EXPECT_FALSE(bonus.Object().ActiveSelf());
}

}  // namespace
