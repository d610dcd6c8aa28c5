/*
 * Plays games with a clock the tests move and local services they can slow, silence or break, and
 * checks when an ad appears, what it holds up and what is reported afterwards. A typical test sets
 * variables, account and service conditions first, then starts the game, passes time, asks for an
 * ad and sits through it. Interstitials are governed by a wait that survives restarts, while
 * rewarded videos report through callbacks that a fixture writes down in order. Tests on a Road
 * suite run once for each window width.
 */
#include "analytics/analytics_manager.h"
#include "analytics/ombrix_analytics.h"
#include "analytics/system_info_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engagement/ads/ad_settings.h"
#include "engagement/ads/first_time_ads_ab_controller.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "engagement/ads_stage.h"
#include "engagement/dormant/ad_revenue.h"
#include "engagement/dormant/ad_unavailable_dialog.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "foundation/core/notification_manager.h"
#include "services/local_network.h"
#include "store/purchase_manager.h"
#include "ui/widgets/activity_overlay.h"

using namespace std::chrono_literals;
using enum InterstitialPlacements;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;

namespace {

// Holds the wait between runs. Without it a start begins a fresh wait, and 0 makes an ad due at
// once.
constexpr const char* kWaitKey = "adManager:timeBeforeLastInter";

class InterstitialTest : public AdsStage {
protected:
    // On a device that has never waited for an ad.
    void Enter(const Account& account = {}) {
        PrepareAccount(account);
        Preferences::DeleteKey("adManager:exitTime");
        Preferences::DeleteKey(kWaitKey);
        StartLoggedIn();
    }
    // Asks for an interstitial and tells whether one was shown. A refusal has to answer during the
    // call. With no answer yet, an ad must be on screen, and closing it brings the answer. The
    // callback shares ownership of the answer, so it may run after the call has returned.
    bool IsGranted(InterstitialPlacements placement = PreRoll, bool force = false) {
        const auto answer = std::make_shared<std::optional<bool>>();
        AdManager::ShowInterstitialAd([answer](bool shown) { *answer = shown; }, placement, force);
        // This asks whether there is an answer, not what it says: a stored false counts as one, so
        // a refusal does not wait for an ad.
        if (!*answer) SitThroughAd();
        // Loads a replacement, so that the next request is decided by the rules and not by an
        // empty slot.
        AdManager::PrepareInterstitial(false);
        Frames(3);
        return answer->value();
    }
};

using InterstitialRoad = InEveryShape<InterstitialTest>;
INSTANTIATE_TEST_SUITE_P(, InterstitialRoad, kWindowWidths);

TEST_P(InterstitialRoad, TheFirstComesAtTheStartOfTheTenthGameAndHoldsTheDeal) {
    Enter({.games = 9});
    Pass(2h);
    // Two hours outlast the wait, so only the count of nine games can refuse here.
    EXPECT_FALSE(IsGranted());

    int completed = 0;
    NotificationManager::AddObserver(AdManager::InterstitialAdCompleted, this, [&](auto&) { ++completed; });
    PlayFromLobby();
    ASSERT_TRUE(WaitFor(kAd));
    Wait(1);
    GoBack();  // too early
    Wait(8);
    // After nine seconds and an attempt to go back, the ad still holds the screen awake and the
    // passing of cards waits. It counts as shown only once it has been closed.
    EXPECT_TRUE(Shows("Keep your low spades"));
    EXPECT_TRUE(System::KeepsScreenAwake());
    EXPECT_FALSE(IsTimeToPass());
    EXPECT_FALSE(AdManager::FirstAdShown());

    SitThroughAd();
    EXPECT_EQ(completed, 1);
    EXPECT_TRUE(AdManager::FirstAdShown());
    EXPECT_FALSE(System::KeepsScreenAwake());
    PassThreeCards();
    EXPECT_TRUE(AdManager::HasInterstitial()) << "the next one is loaded";
}

TEST_F(InterstitialTest, TheyKeepTheirDistanceAndTheirPlace) {
    Enter();
    // The first wait is 1500 seconds: 1490 are too few, and ten more are enough. The refused
    // request for RoundOver in between does not use up the ad that is due.
    Pass(1490s);
    EXPECT_FALSE(IsGranted());
    Pass(10s);
    EXPECT_FALSE(IsGranted(RoundOver));
    EXPECT_TRUE(IsGranted());
    // After an ad the wait is 3600 seconds, so 3590 are too few, but a forced request ignores the
    // wait. The three granted requests make up the count at the end.
    Pass(3590s);
    EXPECT_FALSE(IsGranted());
    EXPECT_TRUE(IsGranted(PreRoll, true));
    Pass(3600s);
    EXPECT_TRUE(IsGranted());
    EXPECT_EQ(AdManager::InterstitialsShownInSession(), 3);
}

TEST_F(InterstitialTest, OnlyTimeInTheGameCountsTowardsTheNext) {
    Enter();
    Pass(500s);
    Running().SetPaused(true);
    Pass(5h);
    Running().SetPaused(false);
    // Of the first 1500 seconds 500 are gone. The five paused hours take nothing off, and the
    // tolerance leaves room for the time the steps themselves take.
    EXPECT_NEAR(AdManager::GetInterstitialTime(), 1000, 10);

    Pass(400s);
    Restart();
    LocalNetwork::SetCondition("ads", Condition::Silent);  // a run without the service leaves the wait alone
    StartLoggedIn();
    Restart();
    // Another 400 seconds leave 600 of the 1000. An absence of 29 days keeps that remainder, while
    // one of 31 days starts a new session with the full 1500.
    Pass(29 * 24h);
    StartLoggedIn();
    EXPECT_FALSE(AdManager::SessionState());
    EXPECT_NEAR(AdManager::GetInterstitialTime(), 600, 10);

    Restart();
    Pass(31 * 24h);
    StartLoggedIn();
    EXPECT_TRUE(AdManager::SessionState());
    EXPECT_EQ(AdManager::GetInterstitialTime(), 1500);
}

TEST_F(InterstitialTest, NeitherAKillNorAnEndWhileMinimisedBringsTheNextForward) {
    Enter();
    Pass(1500s);
    ASSERT_TRUE(IsGranted());
    // No orderly quit happens here, so the 3600 seconds must already have been stored when the ad
    // was shown.
    RestartWithoutQuit();
    StartLoggedIn();
    EXPECT_NEAR(AdManager::GetInterstitialTime(), 3600, 10);

    Pass(600s);
    Running().SetPaused(true);
    Pass(5h);
    // The run ends while paused. Only the 600 seconds before the pause may count, which leaves
    // 3000 of 3600; counting the five hours would leave nothing.
    Restart();
    StartLoggedIn();
    EXPECT_NEAR(AdManager::GetInterstitialTime(), 3000, 20);
}

TEST_F(InterstitialTest, AMemberSeesNoneAndAfterTheLapseTheyAreAsRareAsEver) {
    LocalNetwork::SetCondition("ads", Condition::Slow);  // so the club is known first
    Enter({.items = {{"club.30days", 1}}});
    Wait(4);
    AdManager::PrepareInterstitialBetweenAds("");
    Wait(2);
    // With an ad loaded, the refusal below comes from the membership and not from a lack of ads.
    // Even force does not get round it.
    ASSERT_TRUE(AdManager::HasInterstitial());
    EXPECT_FALSE(IsGranted(PreRoll, true));

    // One day more than the club lasts. The time spent as a member earns nothing: the wait starts
    // at the full 1500 seconds after the lapse.
    Pass(31 * 24h);
    Await("the lapse", [] { return !(*AdManager::sharedManager)->AdsDisable(); });
    EXPECT_FALSE(IsGranted(RoundOver));
    EXPECT_FALSE(IsGranted());
    EXPECT_EQ(AdManager::GetInterstitialTime(), 1500);
}

TEST_F(InterstitialTest, TheWaitFollowsTheLevel) {
    Enter({.level = 3});
    Preferences::DeleteKey("adManager:exitTime");
    // At level 3 the second of three entries applies, 45. A list with one entry gives that entry,
    // and the empty or unreadable ones after it leave the answer at 20. All five together log a
    // single error.
    const std::pair<const char*, float> cases[] = {{"[60,45,30]", 45}, {"[20]", 20}, {"", 20}, {"[]", 20}, {"x", 20}};
    for (const auto& [list, seconds] : cases) {
        SetVariable("Ads_FirstShowDelayListInSeconds", list);
        // A new value takes effect through this event, so it has to follow each SetVariable.
        Ombrix::Analytics::onVariablesUpdated->Invoke();
        EXPECT_EQ(AdManager::GetInterstitialTime(), seconds) << list;
    }
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_P(InterstitialRoad, OneBetweenRoundsKeepsTheNextRoundWaiting) {
    SetVariable("Ads_ShowRoundOverAds", true);
    // With the ad before the game switched off, the one that is due is left for the break between
    // rounds.
    SetVariable("Ads_ShowPreRollAds", false);
    PrepareAccount();
    // Must be written before the game starts, so that the start finds no wait left.
    Preferences::SetFloat(kWaitKey, 0);
    SitDown({.hands = {"2C", "3C", "4C", "5C"}});
    PlayRound();
    Await("the score board", [&] { return CanTap("CONTINUE"); });
    Tap("CONTINUE");
    ASSERT_TRUE(WaitFor(kAd));
    Wait(5);
    EXPECT_FALSE(IsTimeToPass());
    SitThroughAd();
    PassThreeCards();
    EXPECT_EQ(Game().CurrentRound(), 2);
}

TEST_F(InterstitialTest, WithoutOneTheGameGoesOnAndLoadsBackOff) {
    Enter();
    Pass(2h);
    LocalNetwork::SetCondition("ads", Condition::Error);
    std::vector<long> requests;
    AnalyticsManager::OnEventLogged->Add(this, [&](std::string_view name, auto&&...) {
        // Kept in sixtieths of a second of game time.
        if (name == "ad_LoadInterstitial") requests.push_back(std::lround(Clock::GameTime() * 60));
    });
    EXPECT_TRUE(IsGranted());  // it was loaded before
    Pass(2h);
    // Each of these also asks for a new load. The gaps below show that such requests neither add
    // an attempt nor cut a delay short.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(IsGranted());
    for (int second = 0; second < 95; ++second) {
        Running().Step(1);
        Frames(2);
    }
    std::vector<long> gaps;
    // Whole-number division drops the odd frames: 121 sixtieths become 2 seconds.
    for (std::size_t i = 1; i < requests.size(); ++i) gaps.push_back((requests[i] - requests[i - 1]) / 60);
    // The delay doubles from 2 to 16 seconds and then stays at about 30. These six gaps take some
    // 90 seconds, which fits into the 95 steps; a seventh would need about 120.
    EXPECT_THAT(gaps, ElementsAre(2, 4, 8, 16, testing::AnyOf(30, 31), testing::AnyOf(30, 31)));

    LocalNetwork::SetCondition("ads", Condition::Working);
    // Long enough for the longest delay to run out, so a load is tried again and succeeds.
    Running().Step(30);
    Frames(3);
    EXPECT_TRUE(IsGranted());
}

using BannerRoad = InEveryShape<AdsStage>;
INSTANTIATE_TEST_SUITE_P(, BannerRoad, kWindowWidths);

TEST_P(BannerRoad, WhenSwitchedOnItLiesOverTheSeatAcrossAndLeavesWithTheRound) {
    SetVariable("Ads_BannerAdsEnabled", true);
    PrepareAccount();
    SitDown({.hands = {"2C 6C", "3C 7C", "4C 8C", "5C 9C"}});
    ASSERT_TRUE(WaitFor("HOUSE AD"));
    PlayCard("2C");
    // Each hand starts with two cards, so one left in the last seat means that all four have
    // played.
    Await("the trick", [] { return HandOf(3).size() == 1; });
    Wait(0.4);
    // One card still held by the seat across and the one it has just played. The top edge of both
    // must stay under the banner, which takes its height off the top at 540: a height of 100 would
    // put the limit at 440.
    for (const Ref<SceneObject>& card : {CardOnScreen("8C"), CardOnScreen("4C")})
        EXPECT_LT(card->WorldBounds().max.y, 540 - AdManager::GetBannerHeight());
    SavePicture("banner");
    Ombrix::SystemInfoManager::SetClipboardContents("id");
    Wait(0.5);
    EXPECT_LT(ObjectWith("Copied to clipboard!")->Parent()->WorldBounds().max.y, 540 - AdManager::GetBannerHeight());
    PlayRound();
    EXPECT_TRUE(WaitUntilGone("HOUSE AD"));
    ContinueToNextRound();
    EXPECT_TRUE(WaitFor("HOUSE AD"));
    PassThreeCards();
    SavePicture("banner_pass");
}

class VideoTest : public AdsStage {
protected:
    // Turns each callback into a line of text, so that one comparison checks number, order and
    // content. A video watched for an amount of 1 becomes "True 1", one broken off "False 0".
    void Offer() {
        const auto completed = [this](bool watched, int amount) {
            heard.push_back(Format("{0} {1}", watched, amount));
        };
        video = RewardedAdsAttemptableDialog::Init(
            AdManager::RewardedAdLocation::OFFER_COINS, 3, 2, completed, [this] { heard.push_back("failed"); }, true);
    }
    static bool IsSpinning() { return bool(SceneObject::Find<ActivityOverlay>()); }

    // Turns false once the dialog is gone, as it is after a video is broken off; a further video
    // then needs a new Offer.
    Ref<RewardedAdsAttemptableDialog> video;
    std::vector<std::string> heard;
};

using VideoRoad = InEveryShape<VideoTest>;
INSTANTIATE_TEST_SUITE_P(, VideoRoad, kWindowWidths);

TEST_P(VideoRoad, EachIsReportedOnceHoweverOftenItIsAskedFor) {
    StartAs({});
    Offer();
    video->TryShowAds();
    video->TryShowAds();
    BreakVideoOff();
    EXPECT_FALSE(video);

    Offer();  // its replacement isn't loaded yet
    video->TryShowAds();
    ASSERT_TRUE(WaitFor(kAd));
    Wait(5.5);
    // Neither asking again nor releasing the dialog while the ad runs may lose the report or
    // double it. The three seconds after the ad give a late second report time to show up.
    video->TryShowAds();
    video->Release();
    SitThroughAd();
    Wait(3);
    EXPECT_THAT(heard, ElementsAre("False 0", "True 1"));
    // The video that was broken off counts as well.
    EXPECT_EQ(AdManager::RewardedShownInSession(), 2);
    EXPECT_FALSE(IsSpinning());
}

TEST_F(VideoTest, TheTableClosingItsDialogsBreaksNoVideoOff) {
    StartAs({.gems = 0});
    PlayFromLobby();
    Offer();
    video->TryShowAds();
    ASSERT_TRUE(WaitFor(kAd));
    // Both calls come while the video is on screen, the purchase with no gems to pay for it. The
    // reward must still arrive, and only once.
    Root().ClosePopUpsModals();
    PurchaseManager::PurchaseItemByGems({}, "powerup.Redeal", 1, "", "", {}, nullptr, false);
    SitThroughAd();
    EXPECT_THAT(heard, ElementsAre("True 1"));
}

TEST_P(VideoRoad, OfflineThePlayerMayTryThreeTimesAndStillAfterThat) {
    constexpr const char* kNoConnection = "There is no connection right now. Please come back a little later.";
    StartAs({});
    LocalNetwork::SetCondition("probe", Condition::Offline);
    Offer();
    video->TryShowAds();
    Wait(1.5);
    // The first try is still under way here, so the spinner shows and the question does not.
    EXPECT_TRUE(IsSpinning());
    EXPECT_FALSE(Shows("TRY AGAIN"));
    for (int attempt = 0; attempt < 3; ++attempt) {
        // Checked before each tap: a failed try that can still be repeated is not reported. Only
        // the third repeat ends in the notice.
        EXPECT_THAT(heard, ElementsAre());
        Tap("TRY AGAIN");
        Wait(0.5);
    }
    ASSERT_TRUE(WaitFor(kNoConnection));
    EXPECT_FALSE(Shows("TRY AGAIN"));
    EXPECT_FALSE(IsSpinning());

    video->onClosedByPlayer.Add(this, [this] { heard.push_back("closed"); });
    Wait(0.5);
    GoBack();
    ASSERT_TRUE(WaitUntilGone(kNoConnection));
    LocalNetwork::SetCondition(Condition::Working);
    // The same dialog serves again after its failure and its closing, and the reward follows the
    // two earlier reports.
    video->TryShowAds();
    SitThroughAd();
    EXPECT_THAT(heard, ElementsAre("failed", "closed", "True 1"));
}

TEST_F(VideoTest, ASilentServiceEndsInTheQuestionAndReleasingTakesTheSpinnerAway) {
    LocalNetwork::SetCondition("ads", Condition::Silent);
    StartAs({});
    Offer();
    video->TryShowAds();
    Tap("TRY AGAIN");
    ASSERT_TRUE(IsSpinning());
    // Disposing in the middle of a retry ends it quietly: the spinner goes, and neither callback
    // is heard in the seconds after.
    RewardedAdsAttemptableDialog::Dispose();
    Wait(3);
    EXPECT_FALSE(IsSpinning());
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(VideoTest, TheUnavailableNoticeTriesAgainAndEnds) {
    AdUnavailableDialog::Show([this] { heard.push_back("ended"); }, [this] { heard.push_back("again"); });
    Tap("TRY AGAIN");
    // One tap runs both callbacks, the retry before the end.
    EXPECT_THAT(heard, ElementsAre("again", "ended"));
}

using AdRulesTest = Stage;

TEST_F(AdRulesTest, TheGateOpensWithTheGameThatItsVariableNames) {
    // The counts change after Initialize and the gate follows them, so it keeps using this object.
    // Declared first, it is destroyed last.
    StatisticsManager statistics;
    FirstTimeAdsABController gate;
    gate.Initialize(statistics);
    // "9.0" opens the gate with the tenth game and "0.3" with the second, while "-5.2" gives the
    // first. Text of another shape, such as "0.3.1", "a.b" or none, gives the third. Each case is
    // tried one game early and on the game itself.
    const std::pair<const char*, int> cases[] = {{"9.0", 10}, {"0.3", 2}, {"-5.2", 1}, {"0.3.1", 3},
                                                 {"3", 3},    {"a.b", 3}, {"", 3}};
    for (const auto& [text, firstGame] : cases) {
        SetVariable("Ads_FirstShowRound", text);
        Ombrix::Analytics::onVariablesUpdated->Invoke();
        for (const int started : {firstGame - 1, firstGame}) {
            statistics.SetStatisticValueByKey("TotalGameStartedCount", started);
            EXPECT_EQ(gate.IsFirstShowRoundValid(), started == firstGame) << text << ", " << started;
        }
    }
}

TEST_F(AdRulesTest, UnitsAreFoundByLocationAndTestUnitsLeftOut) {
    AdNetworkConfiguration config;
    // With a location listed twice, the lookup gives the later unit, but the list of zones keeps
    // both. The test unit is in neither, so looking it up gives an empty string and logs an error.
    config.android.rewardedVideoAds = {{"OFFER_COINS", "a"}, {"TEST_ONE", "t"}, {"OFFER_COINS", "b"}};
    const AdUnitConfiguration units(config);
    EXPECT_EQ(units.GetValue(AdManager::RewardedAdLocation::OFFER_COINS), "b");
    EXPECT_THAT(units.AllRewardedZones(), ElementsAre("a", "b"));
    EXPECT_EQ(units.GetValue("TEST_ONE"), "");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("GetValue failed for id: TEST_ONE")));
}

TEST_F(AdRulesTest, TheLastTenPricesAndTheHighestAreKept) {
    for (const double price : {50, 1, 2}) AdCPMData::AddDataToCPMList(price);
    // The sum is divided by five even with three prices: 53 / 5 = 10.6.
    EXPECT_DOUBLE_EQ(AdCPMData::GetTrailing5Int_CPM(), 10.6);
    EXPECT_FALSE(AdCPMData::CanSendAvarage(5));
    // Eleven prices are one too many, so the 50 drops out and 1 to 10 remain. Their sum of 55
    // divided by the 11 asked for gives 5. The highest price is kept apart from the list, and both
    // outlast the restart.
    for (int price = 3; price <= 10; ++price) AdCPMData::AddDataToCPMList(price);
    Restart();
    EXPECT_DOUBLE_EQ(AdCPMData::GetAverage(11), 5);
    EXPECT_EQ(AdCPMData::GetHighestInt_CPM(), 50);
}

}  // namespace
