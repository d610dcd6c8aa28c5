/*
 * Plays the rewarded-video offer through the lobby and checks what it pays, when it counts as
 * refused and how soon it comes back. Most of the tests log an account in, wait for the offer's
 * title, read the promise off the screen and compare the balance with the 20 that a default
 * account starts with. The rule for coming back keeps its counters as JSON in the preferences,
 * which tests read as evidence or seed before the login. A restart without a quit stands for a
 * killed game, so a reward has to outlast the process.
 */
#include "backend/play_fab_manager.h"
#include "engagement/ads_stage.h"
#include "engagement/rvoffer/bonus_reward_offer_controller.h"
#include "engagement/rvoffer/bonus_reward_offer_view.h"
#include "engagement/rvoffer/rv_offer_controller.h"
#include "engagement/rvoffer/rv_offer_popup_controller.h"
#include "engine/system/preferences.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/core/window_manager.h"
#include "lobby/lobby_view.h"
#include "round/powerups/powerup_manager.h"
#include "services/local_network.h"
#include "support/logged_events.h"
#include "ui/dialogs/popup_manager.h"

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;

namespace {

constexpr const char* kOffer = "BONUS!";
constexpr const char* kCounters = "GameToLobbyTrigger";

class BonusOfferTest : public AdsStage {
protected:
    // The variable is set before the start, so that it is in force when the lobby first decides
    // about an offer. A failed ASSERT leaves this helper alone; the test that called it runs on
    // and is marked as failed.
    void EnterWithOffer(const Account& account = {}) {
        SetVariable("rvOfferAppOpen", "EverySession");
        StartAs(account);
        ASSERT_TRUE(WaitFor(kOffer, 5));
    }
    // Reads the amount from the screen: "Watch video and get 15 Gems" splits into six words, and
    // number 4, counted from 0, is "15". An offer of a power-up ends differently and leads to the
    // exception, which fails the test.
    int PromisedGems() const {
        for (const std::string& text : Texts())
            if (text.starts_with("Watch video and get") && text.ends_with(" Gems"))
                return static_cast<int>(ParseInteger(Split(text, ' ')[4]).value());
        throw std::runtime_error("no gems are offered");
    }
    // Both halves are needed: a popup can be current before it covers the button, and the button
    // can be blocked without one.
    bool IsLobbyFree() {
        return WaitUntil([&] { return CanTap("PLAY") && !PopupManager::Instance()->CurrentPopup(); }, 3);
    }
    // Parses the preference afresh at each call, so a test sees what is stored at that moment.
    static Json Counters() { return Json::Parse(Preferences::GetString(kCounters)); }
};

using BonusOfferRoad = InEveryShape<BonusOfferTest>;
INSTANTIATE_TEST_SUITE_P(, BonusOfferRoad, kWindowWidths);

TEST_P(BonusOfferRoad, AWatchedVideoPaysWhatWasPromisedOnce) {
    EnterWithOffer();
    LoggedEvents events;
    const int gems = PromisedGems();
    Await("the button", [&] { return CanTap("WATCH"); });
    // The point is kept from before the first tap, so that the second one hits the same spot even
    // if the button has gone. The pair must start one video and pay once.
    const Vec2 watch = *TapPoint("WATCH");
    TapAt(watch);
    TapAt(watch);
    SitThroughAd();
    EXPECT_EQ(events.Last("RV_Offer_VideoWatched")["Reward"], Format("Coins_{0}", gems));
    // A second after the video the balance is still 20: it is COLLECT that pays, not the end of
    // the ad.
    Wait(1);
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    Tap("COLLECT");
    EXPECT_TRUE(IsLobbyFree());
    RestartWithoutQuit();
    StartLoggedIn();
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20 + gems);
    EXPECT_FALSE(WaitFor(kOffer, 2)) << "one a day";
}

TEST_F(BonusOfferTest, AnUnlockedPowerUpIsAmongTheRewards) {
    constexpr const char* kNewHand = "Watch video and get 1 New Hand";
    StartAs({.level = 3, .items = {{"unlock.Redeal", 1}}});
    // The reward is drawn at random, so the offer is closed and reopened until New Hand comes up.
    // At a chance of one in three, thirty redraws all miss about five times in a million.
    for (int draw = 0; draw < 30 && !Shows(kNewHand); ++draw) {
        (*BonusRewardOfferController::Instance)->CloseView();
        Wait(0.5);
        PopupManager::Instance()->ShowPopup(std::make_shared<RVOfferPopupController>());
        Wait(0.5);
    }
    const auto powerUps = ProviderManager::GetManager<IPowerupManager>();
    // Read before the video, so that the last check measures the gain and not what the account
    // came with.
    const int before = powerUps->GetBalance(PowerupType::ReDeal);
    ASSERT_TRUE(Shows(kNewHand));
    Tap("WATCH");
    SitThroughAd();
    Tap("COLLECT");
    Wait(2);
    EXPECT_EQ(powerUps->GetBalance(PowerupType::ReDeal), before + 1);
}

TEST_P(BonusOfferRoad, ABrokenOffVideoPaysNothingAndIsNoRefusal) {
    EnterWithOffer();
    Tap("WATCH");
    BreakVideoOff();
    EXPECT_TRUE(IsLobbyFree());
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20);
    // Breaking off a video closes the offer too, but it must not set the flag that makes later
    // waits longer.
    EXPECT_EQ(Counters()["IsNeedUseRefuselPenalty"], false);
}

TEST_F(BonusOfferTest, WithoutAVideoItCanStillBeRefused) {
    LocalNetwork::SetCondition("ads", Condition::Error);
    EnterWithOffer();
    Tap("WATCH");
    Await("the question", [&] { return CanTap("TRY AGAIN"); });
    // The first step back closes the question and uncovers the offer; the second one, below,
    // refuses the offer itself and does set the penalty.
    GoBack();
    Wait(1);
    EXPECT_TRUE(CanTap("WATCH"));
    GoBack();
    EXPECT_TRUE(IsLobbyFree());
    EXPECT_EQ(Counters()["IsNeedUseRefuselPenalty"], true);
}

TEST_F(BonusOfferTest, TheRewardOutlastsAnOfferThatIsClosedUnderItsVideo) {
    EnterWithOffer();
    const int gems = PromisedGems();
    Tap("WATCH");
    ASSERT_TRUE(WaitFor(kAd));
    // Closes the offer from code while the ad covers it, so the reward cannot depend on the popup
    // that started the video.
    PopupManager::Instance()->CurrentPopup()->ClosePopup();
    SitThroughAd();
    Tap("COLLECT");
    EXPECT_TRUE(IsLobbyFree());
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20 + gems);
}

TEST_F(BonusOfferTest, TheRewardOutlastsAChangeOfSceneUnderItsVideo) {
    EnterWithOffer();
    const int gems = PromisedGems();
    Tap("WATCH");
    ASSERT_TRUE(WaitFor(kAd));
    // Leaves the lobby under the running ad. COLLECT then has to appear at the table, and the
    // cards must still be playable after it.
    PlayFromLobby();
    SitThroughAd();
    Tap("COLLECT");
    PassThreeCards();
    EXPECT_EQ(PlayFabManager::CoinBalance(), 20 + gems);
}

TEST_F(BonusOfferTest, AKillForfeitsTheRewardOnlyBeforeItIsCollected) {
    // The loop needs the offer at each of its starts, which the daily cap would prevent.
    SetVariable("rvOfferDailyCap", "0");
    EnterWithOffer();
    int expected = 20;
    // The empty value is a kill without a tap on COLLECT; a number is the count of frames between
    // that tap and the kill. If each offer promised 10 gems, the expected balances would be 20,
    // 30, 40, 50 and 60.
    for (const std::optional<int> framesAfterCollect : {std::optional<int>(), {0}, {1}, {2}, {3}}) {
        ASSERT_TRUE(WaitFor(kOffer, 5));
        const int gems = PromisedGems();
        Tap("WATCH");
        SitThroughAd();
        ASSERT_TRUE(WaitFor("COLLECT"));
        if (framesAfterCollect) {
            Tap("COLLECT");
            Frames(*framesAfterCollect);
            expected += gems;
        }
        RestartWithoutQuit();
        StartLoggedIn();
        Running().Step(PlayFabManager::SyncTime);  // what didn't arrive is sent again with the next sync
        Wait(1);
        EXPECT_EQ(PlayFabManager::CoinBalance(), expected) << framesAfterCollect.value_or(-1);
    }
}

TEST_F(BonusOfferTest, APowerUpThatTheAccountHasNotUnlockedGivesWayToGems) {
    StartAs({.level = 3, .items = {{"unlock.Redeal", 1}}});
    PlayFabManager::ReloginLoginWithCustomID("another-device", true, {});
    Wait(2);
    // Makes sure that the second account lacks the unlock; otherwise New Hand would be a proper
    // reward and the loop would prove nothing.
    ASSERT_FALSE(ProviderManager::GetManager<IPowerupManager>()->IsUnlocked(PowerupType::ReDeal));
    BonusRewardOfferController& offer = **BonusRewardOfferController::Instance;
    for (int draw = 0; draw < 12; ++draw) {  // from the former account's table, a third of which is New Hand
        offer.ShowPopup([] {});
        Wait(0.3);
        // An offer of New Hand has no gem text, so PromisedGems would throw here. Twelve draws at
        // one in three miss it altogether in under one percent of runs.
        EXPECT_GT(PromisedGems(), 0);
        offer.CloseView();
        Wait(0.4);
    }
}

TEST_F(BonusOfferTest, ItComesBackInTheLobbyAfterTheSixthGameAlsoWhenTheLoginWasFirst) {
    PrepareAccount();
    // Seeds four finished games: the first pass of the loop makes five and brings no offer, the
    // second makes six and does.
    Preferences::SetString(kCounters, R"({"BaseFrequencyCounter": 4})");
    // Holds the probe back, so that the login is through before it.
    LocalNetwork::SetCondition("probe", Condition::Slow);
    StartLoggedIn();
    for (const bool isDue : {false, true}) {
        PlayFromLobby();
        Await("the deal", [&] { return IsTimeToPass(); });
        Root().windowManager->ForfeitGame();
        Await("the lobby", [] { return bool(SceneObject::Find<LobbyView>()); });
        EXPECT_EQ(bool(WaitFor(kOffer, 3)), isDue);
    }
}

TEST_F(BonusOfferTest, TheDailyCapEndsWithTheYear) {
    // Two hours later it is 1 January, 01:00 UTC. The day of the year falls from 365 to 1, so a
    // cap that waited for a higher number would keep the offer away.
    Clock::SetUtcNow(std::chrono::sys_days(2025y / 12 / 31) + 23h);
    EnterWithOffer();
    Restart();
    Pass(2h);
    StartLoggedIn();
    EXPECT_TRUE(WaitFor(kOffer, 5));
}

TEST_F(BonusOfferTest, TheDailyCapEndsWithTheDayAlsoInAGameThatStaysOpen) {
    // With a base of 0 one finished game is enough, which leaves the daily cap as the rule that
    // decides.
    SetVariable("rvOfferBaseFrequency", "0");
    EnterWithOffer();
    Tap("WATCH");
    BreakVideoOff();
    // The steps add up: the first game ends an hour after the offer, the second 25 hours after it,
    // without a restart between them.
    for (const Duration later : {1h, 24h}) {
        Pass(later);
        PlayFromLobby();
        Await("the deal", [&] { return IsTimeToPass(); });
        Root().windowManager->ForfeitGame();
        Await("the lobby", [] { return bool(SceneObject::Find<LobbyView>()); });
        EXPECT_EQ(bool(WaitFor(kOffer, 3)), later == 24h);
    }
}

TEST_F(BonusOfferTest, NoTapReachesTheLobbyBetweenTheVideoAndItsReward) {
    EnterWithOffer();
    Tap("WATCH");
    ASSERT_TRUE(WaitFor(kAd));
    Await("the end of the countdown", [&] { return !Shows(kBreakOff); });
    // Once the countdown is over the button for breaking off is gone, and going back closes a
    // video that has earned its reward.
    GoBack();
    // Looks at the lobby after each step up to the reward, so that even a short gap between the
    // two screens is caught.
    for (; !Shows("COLLECT"); Frames()) ASSERT_FALSE(CanTap("CHALLENGES"));
}

TEST_F(BonusOfferTest, RefusalsStretchTheWaitAndAWatchedVideoEndsThat) {
    StartAs({});
    // Passes through a game, so that the last change of state leads from a game to the main menu,
    // as after a real round.
    for (const auto state :
         {AppController::ApplicationState::GameInProgress, AppController::ApplicationState::MainMenu})
        AppController::SharedController()->UpdateCurrentState(state);
    IRVOfferConfig config;
    config.BaseFrequencyVariable.InitVariable("2");
    config.RefusalPenaltyVariable.InitVariable("[0, 1, 2]");
    NotificationManager::SharedManager() = {};  // only the rule under test hears of these games
    const RVOfferController cap;
    AfterGameToLobbyTrigger trigger(cap);

    // With a base of 2 the offer is due at the third game, so a stored 2 leaves one to go.
    Preferences::SetString(kCounters, R"({"BaseFrequencyCounter": 2})");
    NotificationManager::PostNotification("GameEndedNotification");  // before the login: wipes nothing
    trigger.InitOfferTrigger(config);
    std::vector<int> waits;
    for (const bool watches : {false, false, false, false, true, true}) {
        int& games = waits.emplace_back();
        // The bound of 9 ends the loop if the trigger never fires; the wrong count then shows up
        // in the list.
        for (; !trigger.IsOfferTriggered() && games < 9; ++games)
            NotificationManager::PostNotification("GameEndedNotification");
        trigger.ShowOffer();
        watches ? trigger.AcceptSuccess() : trigger.AcceptDecline();
    }
    // A wait is the base of 2, plus the penalty, plus one. The first is 1 because of the seeded 2.
    // The refusals then add 0, 1, 2 and again 2, since the last penalty goes on holding: 3, 4, 5,
    // 5. The watched video drops the penalty, and the wait is back at 3.
    EXPECT_THAT(waits, ElementsAre(1, 3, 4, 5, 5, 3));
}

TEST(BonusPicture, GemsGetTheLargestHeapThatTheyReach) {
    BonusRewardOfferConfig config;
    // The sizes are out of order on purpose, so the choice cannot rest on their position in the
    // list.
    for (const int size : {100, 200, 50}) config.rewardItemAssetDatas.push_back({RewardType::Coins, "", "", size});
    // An amount of 150 has reached 100 but not 200 and gets the 100 heap. An amount of 20 reaches
    // none and gets the smallest.
    for (const auto& [amount, heap] : {std::pair{20, 50}, {100, 100}, {150, 100}, {500, 200}})
        EXPECT_EQ(config.For(RewardType::Coins, amount)->maxAmount, heap);
    EXPECT_EQ(config.For(RewardType::ReDeal, 1), nullptr);
}

}  // namespace
