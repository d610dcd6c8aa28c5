/*
 * Takes the club, a membership of 30 days, through offer, payment, use, lapse and renewal, mostly
 * by tapping what a player would tap. A test prepares the account and the preferences, launches,
 * and waits until both the club and the store are ready. After that it moves the clock, posts
 * notifications or breaks one of the local services to reach the state it needs. A membership
 * rests on an item in the account, while the mark of having been a member decides whether its end
 * brings a welcome back.
 */
#include "backend/authorization_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engagement/ads/ad_manager.h"
#include "engagement/window_shapes.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "services/device_notifications.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "store/club/benefits_controller.h"
#include "store/club/club_dialogs.h"
#include "store/club/club_popups.h"
#include "store/club/club_promo.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/club_widgets.h"
#include "store/club/subscription_analytics_controller.h"
#include "store/club/subscription_manual_controller.h"
#include "store/purchase_success_dialog.h"
#include "store/store_manager.h"
#include "support/logged_events.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/widgets/activity_overlay.h"

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using std::chrono::days;
using testing::ElementsAre;
using testing::HasSubstr;
using Getters = SubscriptionManagerAuxiliaryGetters;

namespace {

constexpr const char* kClubItem = "club.30days";
constexpr const char* kOffer = "Get Exclusive Boosts for 30 days!";

class ClubTest : public KeepsItsWindow<TableStage> {
protected:
    // Written in the constructor, so that the file is there before the body of a test launches
    // anything.
    ClubTest() {
        Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({"purchases": {"testOutcomes": true}})");
    }

    static ClubSubscriptionManager& Manager() { return *ClubSubscriptionManager::Instance(); }
    static SubscriptionManualController& Club() { return Manager().SubscriptionManualController(); }
    static bool IsOfferUp() { return bool(SceneObject::Find<SubscriptionManualOffer>()); }
    static bool HasCard() { return bool(SceneObject::Find<SubscriptionButtonView>()); }
    // Rounded up: a moment after paying, 29 days and 23:59:58 are left, and that still counts as
    // 30.
    static long DaysLeft() { return std::chrono::ceil<days>(Club().SubscribeTimeLeft()).count(); }
    // Jumps the clock and returns at once, so a test that expects the screen to follow has to wait
    // afterwards.
    static void Pass(Duration time) { Clock::SetUtcNow(Clock::UtcNow() + time); }

    void Launch() {
        StartLoggedIn();
        Await("the club", [] { return Club().IsInitialized() && StoreManager::IsReady(); });
    }
    // One who has seen an ad, and the club's introduction.
    void PrepareRegular(const Account& account = {}) {
        // With both marks the club's card is in the lobby from the start. Without them there is no
        // card before the first ad, and the first launch after it opens the offer by itself, which
        // would cover what a test wants to tap.
        PrepareAccount(account);
        Preferences::SetInt("firstAdShown", 1);
        SubscriptionTriggerController::SetDialogueShown();
    }
    void StartAsRegular(const Account& account = {}) {
        PrepareRegular(account);
        Launch();
    }
    void StartAsMember() {
        // Both halves are needed: the item makes the player a member now, and the mark is what a
        // later lapse is judged by.
        SubscriptionManualController::SetWasSubscribed(true);
        StartAsRegular({.items = {{kClubItem, 1}}});
    }
    void OpenPayWindow() {
        Await("the club's card", [&] { return CanTap("DOVRANE CLUB"); });
        Tap("DOVRANE CLUB");
        Tap("JOIN NOW");
        ASSERT_TRUE(WaitFor("Buy for $2.99?"));
    }
    void Pay() {
        Tap("PAY");
        // Waiting for the end alone would succeed at once, before the dialog has come up.
        Await("the celebration", [] { return bool(SceneObject::Find<PurchaseSuccessDialog>()); });
        Await("its end", [] { return !SceneObject::Find<PurchaseSuccessDialog>(); });
    }
    void CloseOffer() {
        Await("the offer", IsOfferUp);
        Tap(SceneObject::Find<SubscriptionManualOffer>()->Object().FindChild("CloseButton"));
        Await("the offer's end", [] { return !IsOfferUp(); });
    }
    void DoubleTap(std::string_view text) {
        Await(text, [&] { return CanTap(text); });
        // The point is found once, before the first tap, so the second lands on the same spot even
        // if the button has gone or is covered by then.
        const Vec2 point = *TapPoint(text);
        TapAt(point);
        TapAt(point);
    }
    void WatchAd() {
        ASSERT_TRUE(WaitFor("HOUSE AD"));
        Wait(3.5);
        GoBack();
        ASSERT_TRUE(WaitUntilGone("HOUSE AD"));
    }
    // With no time left to wait, the next interstitial may come at once.
    static void MakeAdDue() { Preferences::SetFloat("adManager:timeBeforeLastInter", 0); }
};

using ClubRoad = InEveryShape<ClubTest>;
INSTANTIATE_TEST_SUITE_P(, ClubRoad, kWindowWidths);

TEST_P(ClubRoad, IsOfferedAfterAnAdAtTheTableAndOnceInTheLobby) {
    PrepareAccount();
    MakeAdDue();
    SetVariable("club_IntPromoFreq", "[1, 5]");
    Launch();
    EXPECT_FALSE(HasCard()) << "before the first ad";

    PlayFromLobby();
    WatchAd();
    ASSERT_TRUE(WaitFor(kOffer));
    // The deal goes on under the offer; after three seconds the offer must still be on top and
    // open to taps.
    Wait(3);
    EXPECT_TRUE(CanTap("JOIN NOW")) << "above the deal";
    EXPECT_EQ(Club().Location(), "InGamePromo");
    GoBack();
    // Shows that the table can be played once the offer is closed.
    PassThreeCards();

    // The first launch after the ad opens the offer in the lobby; the second leaves it at the
    // card.
    Restart();
    Launch();
    EXPECT_TRUE(WaitFor(kOffer));
    EXPECT_EQ(Club().Location(), "LobbyPromo");
    CloseOffer();
    Restart();
    Launch();
    Wait(1);
    EXPECT_FALSE(IsOfferUp());
    EXPECT_TRUE(HasCard()) << "its card";
}

TEST_F(ClubTest, OffersAfterAdsGrowRarerAndEndWithTheFirstPurchase) {
    SetVariable("club_IntPromoFreq", "[2, 3]");
    StartAsRegular();
    // Posts the end of an ad without showing one, so the time required between ads plays no part.
    const auto endAd = [] { NotificationManager::PostNotification(AdManager::InterstitialAdCompleted); };
    for (int ad = 1; ad <= 2; ++ad) endAd();
    EXPECT_FALSE(IsOfferUp()) << "in the lobby they only count";

    PlayFromLobby();
    std::vector<int> offeredAfter;
    for (int ad = 3; ad <= 9; ++ad) {
        endAd();
        // Looked at without a wait, because the offer goes up while the notification is being
        // posted.
        if (!IsOfferUp()) continue;
        offeredAfter.push_back(ad);
        // The ninth ad's offer stays open, to be bought from below.
        if (ad < 9) CloseOffer();
    }
    // Ads 1 and 2 were counted in the lobby, so the first at the table, number 3, brings an offer.
    // Three more are needed each time after that: 6 and 9.
    EXPECT_THAT(offeredAfter, ElementsAre(3, 6, 9));

    Tap("JOIN NOW");
    Pay();
    // One day more than a period, so the membership has surely lapsed.
    Pass(days(31));
    CloseOffer();  // welcomes back
    // Five ads are more than the three between offers, so a former member would have been asked
    // here if purchases did not end it.
    for (int ad = 0; ad < 5; ++ad) endAd();
    EXPECT_FALSE(IsOfferUp());
}

TEST_P(ClubRoad, IsJoinedOnceLapsesAndIsRenewed) {
    // Away from UTC, a reminder planned in the wrong kind of time would be two hours off.
    Clock::SetZone(2h);
    StartAsRegular();
    LoggedEvents events;
    DoubleTap("DOVRANE CLUB");
    // The second tap must not have opened another offer on top of the first.
    EXPECT_EQ(SceneObject::FindAll<SubscriptionManualOffer>().size(), 1u);
    for (const char* text : {"$2.99", "REDUCE CHALLENGE CHARGE TIME BY 50%", "25% XP POINT BOOST!"})
        EXPECT_TRUE(WaitFor(text));
    // Both taps together may lead to one purchase, hence 30 days and one event below.
    DoubleTap("JOIN NOW");
    Pay();
    EXPECT_EQ(DaysLeft(), 30);
    EXPECT_EQ(events.Count("subscription_Purchased"), 1);
    EXPECT_TRUE(Manager().CheckNoAdsBenefitsModifier());
    EXPECT_FALSE(HasCard());

    // An hour before the end, in local time: a membership that ends at 12:00 UTC is announced at
    // 13:00 in this zone.
    const LocalTime reminder = Clock::ToLocal(Club().SubscribeExpiredTime()) - 1h;
    Running().SetPaused(true);
    EXPECT_THAT(services::DeviceNotifications::Scheduled(),
                testing::Contains(testing::Field(&services::DeviceNotifications::Entry::fireTime, reminder)));
    Restart();
    Launch();
    Tap("30d LEFT");
    ASSERT_TRUE(WaitFor("30d left"));
    // Starts at 05:12:00 left. Three seconds later the label reads 05:11:57, within the four that
    // are allowed, which shows that it really runs.
    Clock::SetUtcNow(Club().SubscribeExpiredTime() - 5h - 12min);
    EXPECT_TRUE(WaitFor("05:11:57 left", 4));

    // Less than 5:12 was left, so six hours go past the end while the status dialog is open. It
    // has to close by itself and make room for the welcome back.
    Pass(6h);
    EXPECT_TRUE(WaitUntilGone("YOU ARE A MEMBER", 3));
    EXPECT_FALSE(Manager().CheckNoAdsBenefitsModifier());
    EXPECT_TRUE(WaitFor("WELCOME BACK"));
    CloseOffer();
    Restart();
    Launch();
    Tap("JOIN AGAIN");
    Pay();
    // Leaves just under a day of the renewed period, when the label is a running time instead of a
    // number of days.
    Pass(days(29) + 1min);
    Wait(1.1);
    // Tapped as an object, since its text changes every second.
    Tap(SceneObject::Find<SubscriptionStatus>()->Object());
    EXPECT_TRUE(WaitFor("YOU ARE A MEMBER"));
    Tap(SceneObject::Find<SubscriptionManualStatusDialog>()->Object().FindChild("CloseButton"));
    EXPECT_TRUE(WaitUntilGone("YOU ARE A MEMBER"));
    SavePicture("club_member");
}

TEST_P(ClubRoad, IsJoinedFromTheStoreWhichThenCloses) {
    StartAsRegular();
    Tap(SceneObject::FindNamed("Gems"));
    Tap("$2.99");
    Tap("JOIN NOW");
    Pay();
    // The store must have closed with the purchase, without a tap.
    EXPECT_FALSE(Shows("Tap to close"));
    Tap(SceneObject::FindNamed("Gems"));
    // Makes sure that the store is open again before the club's entry is looked for; otherwise its
    // absence would prove nothing.
    ASSERT_TRUE(WaitFor("Tap to close"));
    EXPECT_FALSE(Shows("Dovrane Club"));
}

TEST_P(ClubRoad, JoiningShortensTheRechargeUnderWay) {
    StartAsRegular({.league = 3});
    const auto active = [] { return ChallengeManager::Instance()->ActiveChallenge(); };
    // The challenge is completed by raising its own statistic by one, and collecting the reward
    // starts the recharge that is measured below.
    Tap("CHALLENGES");
    (*StatisticsManager::instance)->IncrementStatisticByKey(active()->challenge().parameters.at("statisticKey"), 1);
    Tap("COLLECT");
    Tap("JOIN TO RECHARGE CHALLENGES 50% FASTER!");
    Tap("JOIN NOW");
    EXPECT_GT(active()->ChargeTimeRemaining(), 280s);
    Pay();
    // Half of the 280 seconds or more is at least 140; the lower bound leaves room for the time
    // that paying takes.
    EXPECT_THAT(active()->ChargeTimeRemaining(), testing::AllOf(testing::Gt(130s), testing::Lt(150s)));
    EXPECT_TRUE(WaitFor("DOVRANE CLUB FASTER RECHARGE", 2));
}

TEST_P(ClubRoad, JoiningAfterAGameAddsToItsExperience) {
    PrepareRegular({.level = 30, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
    // One card each: the ace of hearts takes the four hearts, so its owner goes from 49 points to
    // 53 and the game ends after a single trick.
    SitDown({.hands = {"2H", "AH", "3H", "4H"}, .gameScores = {0, 49, 0, 0}});
    PlayToGameEnd();
    ASSERT_TRUE(WaitFor("MORE XP"));
    const int earned = PlayFabManager::ExperiencePoints();
    ASSERT_GT(earned, 0);
    Tap("JOIN");
    Tap("JOIN NOW");
    Pay();
    EXPECT_TRUE(WaitFor("Club bonus"));
    EXPECT_FALSE(Shows("MORE XP"));
    // The quarter is added afterwards to experience already paid out, rounded to a whole number:
    // 130 earned become 162.
    EXPECT_EQ(PlayFabManager::ExperiencePoints(), earned + std::lrint(earned * 0.25));
}

TEST_F(ClubTest, AMemberSeesNeitherAdsNorOffersEvenIfTheCloudFailsAfterTheLogin) {
    PrepareRegular({.items = {{kClubItem, 1}}});
    SubscriptionManualController::SetWasSubscribed(true);
    MakeAdDue();
    // The cloud breaks at the very moment the membership has been read, so whatever follows has to
    // manage with what is already loaded.
    NotificationManager::AddObserver(SubscriptionManualController::SUBSCRIPTION_ITEM_LOADED, [](const Notification&) {
        LocalNetwork::SetCondition("cloud", Condition::Error);
    });
    StartLoggedIn();
    EXPECT_TRUE(WaitFor("30d LEFT"));
    // For a member the call gives back no offer.
    EXPECT_FALSE(Club().ShowOffer({}, {}, ""));
    EXPECT_FALSE(SubscriptionPromoDurationController::ShowedEarlier());
    LocalNetwork::SetCondition("cloud", Condition::Working);
    // The broken cloud must have been reported, not passed over.
    EXPECT_FALSE(TakeErrors().empty());
    Wait(1);
    EXPECT_FALSE(Club().IsOfferShowed());
    PlayFromLobby();
    PassThreeCards();
    // An ad was due from the start and the table was reached, so membership alone held it back.
    EXPECT_EQ(AdManager::InterstitialsShownInSession(), 0);
}

TEST_F(ClubTest, APurchaseThatDoesNotGoThroughLeavesNothingBehind) {
    StartAsRegular();
    OpenPayWindow();
    // A purchase under way blocks further offers, even though the player is not a member yet.
    EXPECT_FALSE(Club().ShowOffer({}, {}, "")) << "while it is being bought";
    Tap("CANCEL");
    OpenPayWindow();
    Tap("LET IT FAIL");
    Tap("OK");
    Await("the lobby", [&] { return CanTap("DOVRANE CLUB"); });
    // The second half matters as much: a mark left by a failed purchase would make a stranger seem
    // a lapsed member.
    EXPECT_FALSE(Club().IsSubscribed() || Club().WasSubscribed());
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    TakeErrors();

    OpenPayWindow();
    Tap("PAY LATER");
    Tap("OK");
    // A payment put off gives nothing until it goes through, here once the clock is two minutes
    // on.
    EXPECT_FALSE(Club().IsSubscribed());
    Pass(2min);
    EXPECT_TRUE(WaitFor("30d LEFT"));
    EXPECT_TRUE(Club().WasSubscribed());
}

TEST_F(ClubTest, WithoutThePlatformThePurchaseEndsAndCanBeTriedAgain) {
    StartAsRegular();
    for (const Condition condition : {Condition::Offline, Condition::Error, Condition::Silent}) {
        LocalNetwork::SetCondition("purchases", condition);
        Await("the club's card", [&] { return CanTap("DOVRANE CLUB"); });
        Tap("DOVRANE CLUB");
        Tap("JOIN NOW");
        Await("the error", [&] { return CanTap("OK"); });
        Tap("OK");
        // Whatever the failure, the overlay must be gone, or the next condition in the loop could
        // not reach the card.
        EXPECT_FALSE(Club().IsSubscribed() || SceneObject::Find<ActivityOverlay>());
    }
    TakeErrors();
    LocalNetwork::SetCondition(Condition::Working);
    OpenPayWindow();
    // The pay window outlives the change of scene, so the payment arrives at the table and not in
    // the lobby where it was begun.
    PlayFromLobby();  // under the pay window
    Pay();
    EXPECT_EQ(DaysLeft(), 30);
    PassThreeCards();
}

TEST_F(ClubTest, WhoPaysWhileTheCloudIsAwayIsAMemberAfterTheNextLogin) {
    StartAsRegular();
    OpenPayWindow();
    // Broken after the pay window is up, so the payment itself succeeds and only the delivery
    // through the cloud fails.
    LocalNetwork::SetCondition("cloud", Condition::Offline);
    Tap("PAY");
    Await("the notice", [&] { return CanTap("OK"); });
    Tap("OK");
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
    // Ends without the usual quit, so the paid purchase must survive without any saving that is
    // done on leaving.
    RestartWithoutQuit();
    TakeErrors();
    Launch();
    EXPECT_TRUE(WaitFor("30d LEFT"));
    // Exactly one period: the purchase was neither lost nor delivered twice.
    EXPECT_EQ(DaysLeft(), 30);
}

TEST_F(ClubTest, AKillAtAnyMomentAfterPayingGivesOnePeriod) {
    StartAsRegular();
    bool wasOver = false;
    // Each round lets one frame more pass between paying and the kill, beginning with none, until
    // the kill comes after the celebration has opened. That puts a kill at every step of the
    // delivery.
    for (int frames = 0; !wasOver; ++frames) {
        // Keeps the loop from running forever if the celebration never comes.
        ASSERT_LT(frames, 30);
        SCOPED_TRACE(frames);
        // Called directly, because after the first round the player is a member and has no card to
        // tap.
        Club().PurchaseSubscribe({});
        Tap("PAY");
        Frames(frames);
        // Read before the restart, which takes the dialog away.
        wasOver = bool(SceneObject::Find<PurchaseSuccessDialog>());
        RestartWithoutQuit();
        Launch();
        Wait(0.5);
        // Periods add up over the rounds: 30 days after the kill at frame 0, 90 after the kill at
        // frame 2.
        EXPECT_EQ(DaysLeft(), 30 * (frames + 1));
        EXPECT_TRUE(Club().WasSubscribed());
    }
}

TEST_F(ClubTest, BenefitsApplyToMembersAndOnlyAsListed) {
    StartAsMember();
    struct Case {
        float share;
        int seconds, shortened, xp, bonus;
    };
    // Shortened times lose their fraction: 7201 s less a quarter is 5400.75, so 5400. Bonuses go
    // to the nearest whole number, and halves to the even one: 150 gives 37.5 and so 38, 130 gives
    // 32.5 and so 32. Shares of 0 and 1 are the ends of the range.
    for (const Case& each : {Case{0.5f, 3600, 1800, 0, 0}, Case{0.25f, 7201, 5400, 150, 38}, Case{0.25f, 0, 0, 130, 32},
                             Case{0, 60, 60, 99, 0}, Case{1, 60, 0, 99, 99}}) {
        SetVariable("heartsClubChallengeTimerReduction", each.share);
        SetVariable("heartsClubExpBonus", each.share);
        ChallengeReloadSpeedModifyData recharge(each.seconds);
        ExpBoostModifyData experience(each.xp);
        Manager().CheckBenefitModifier(recharge);
        Manager().CheckBenefitModifier(experience);
        EXPECT_EQ(recharge.reloadDuration, each.shortened);
        EXPECT_EQ(experience.bonus, each.bonus);
    }

    // Asks for the bonus on 100 points. The share is still 1 from the last case, so a bonus that
    // was granted would be 100.
    const auto ask = [] {
        ExpBoostModifyData query(100);
        Manager().CheckBenefitModifier(query);
        return std::tuple(query.subscribed, query.benefitInSubscription, query.bonus);
    };
    // Replaces the list of benefits as if the catalog had sent it; what was listed before no
    // longer counts.
    const auto list = [](const char* json) {
        const CatalogItem item{.CustomData = json};
        Manager().BenefitsController()->InitBenefitsFromCatalogItem(&item);
    };
    list(R"({"Benefits": ["RemoveAds"]})");
    // A member, but the bonus is not on the list, so there is none.
    EXPECT_EQ(ask(), std::tuple(true, false, 0));
    // Benefits may be listed by number too. This one takes the place of RemoveAds, and the bonus
    // then counts as listed.
    list(R"({"Benefits": [2]})");
    EXPECT_FALSE(Manager().CheckNoAdsBenefitsModifier());
    Pass(days(30));
    // The reverse of the case above: listed, but the membership is over. It takes both to get a
    // bonus.
    EXPECT_EQ(ask(), std::tuple(false, true, 0));
}

TEST_F(ClubTest, TimeLeftCountsDaysAndThenSeconds) {
    StartAsMember();
    const UtcTime end = Club().SubscribeExpiredTime();
    // From 24 hours up, the text is the whole days plus one: 29 days and 5 hours read "30d", and
    // exactly 24 hours read "2d". Below that it is a clock, and past the end it counts on without
    // a sign.
    const std::pair<Duration, const char*> cases[] = {
        {days(29) + 5h, "30d"}, {24h, "2d"}, {24h - 1s, "23:59:59"}, {0s, "00:00:00"}, {-61s, "00:01:01"}};
    for (const auto& [left, text] : cases) {
        Clock::SetUtcNow(end - left);
        EXPECT_EQ(Club().SubscribeTimeLeftAsString(), text);
        // At exactly zero the membership is already over.
        EXPECT_EQ(Club().IsSubscribed(), left > 0s);
    }
}

TEST_F(ClubTest, MembershipEndsWithTheAccountAndAnOfferThatIsRefusedHoldsNobodyUp) {
    StartAsMember();
    // A member is refused this offer, and the refused popup must leave the queue, or those behind
    // it would wait forever.
    PopupManager::Instance()->ShowPopup(std::make_shared<ResubscriptionDialogController>());
    Wait(0.2);
    EXPECT_FALSE(IsOfferUp() || PopupManager::IsAnyPopupInQueue());

    const std::string own = AuthorizationManager::CustomID();
    PlayFabManager::ReloginLoginWithCustomID("another-device", true, {});
    Wait(1);
    EXPECT_FALSE(Manager().CheckNoAdsBenefitsModifier());
    // No membership is not the same as an expired one: the other account must not be welcomed back
    // on account of the first one's past.
    EXPECT_FALSE(Club().IsSubscriptionExpired() || Club().IsOfferShowed()) << "this one has never been a member";
    PlayFabManager::ReloginLoginWithCustomID(own, false, {});
    EXPECT_TRUE(WaitFor("30d LEFT"));
}

TEST_F(ClubTest, AMemberIsNotWelcomedBackWhileTheAccountIsBeingLoaded) {
    StartAsMember();
    const std::string own = AuthorizationManager::CustomID();
    PlayFabManager::ReloginLoginWithCustomID("another-device", true, {});
    Wait(2);
    // The other account joins as well, so both sides of the switch are members. An offer could
    // then come only from the moment between them, when no item is loaded.
    Club().PurchaseSubscribe({});
    Pay();
    ASSERT_TRUE(Club().IsSubscribed());

    PlayFabManager::ReloginLoginWithCustomID(own, false, {});
    Wait(2);
    EXPECT_TRUE(Club().IsSubscribed());
    EXPECT_FALSE(Club().IsOfferShowed());
}

TEST_F(ClubTest, AfterALapseAtTheTableAdsComeBackButStayRare) {
    PrepareRegular({.items = {{kClubItem, 1}}});
    SubscriptionManualController::SetWasSubscribed(true);
    MakeAdDue();
    Launch();
    PlayFromLobby();
    PassThreeCards();
    // The membership ends in the middle of a game, and the welcome back comes up at the table.
    Pass(days(31));
    CloseOffer();
    for (int game = 0; game < 3; ++game) {
        AdManager::PrepareInterstitial(true);
        Wait(20);
        AdManager::ShowInterstitialAd({}, InterstitialPlacements::PreRoll, false);
        Wait(0.5);
        // An ad may or may not come; one that does has to be closed before the next attempt.
        if (Shows("HOUSE AD")) WatchAd();
    }
    // Three attempts some 20 seconds apart give one ad, so the pause between ads holds for a
    // former member too.
    EXPECT_EQ(AdManager::InterstitialsShownInSession(), 1);
}

TEST_F(ClubTest, WithoutAProductThereIsNoClub) {
    PrepareRegular();
    // No product at all, and one that the store does not know, must come to the same.
    for (const char* id : {"", "club.unknown"}) {
        SetVariable("heartsClubSubscriptionID", id);
        Launch();
        EXPECT_FALSE(HasCard());
        EXPECT_FALSE(Club().ShowOffer({}, {}, ""));
        EXPECT_FALSE(Manager().CheckCatalogItemOnSubscription({.ItemId = id, .Tags = {"SubscriptionManual"}}));
        // An item without the club's tag passes, so a missing club does not take other goods out
        // of the store.
        EXPECT_TRUE(Manager().CheckCatalogItemOnSubscription({.Tags = {"Bundle"}}));
        // The next product has to meet a fresh start, as the club is set up at launch.
        Restart();
    }
}

TEST_F(ClubTest, TheDialogStyleReplacesAllButTheWelcomeBack) {
    SetVariable("heartsClubPromoDialogType", "SubscriptionPopup");
    // Not a list of numbers: the start must report it exactly once and go on.
    SetVariable("club_IntPromoFreq", "often");
    StartAsRegular();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("SubscriptionInterstitialShowManager ERROR. Text = ")));
    int completions = 0;
    // The style is recognized by a child that it has: club_banner_back for the dialog, club_back
    // for the welcome back, which keeps its own look.
    EXPECT_TRUE(Club()
                    .ShowOffer(
                        {}, [&] { ++completions; }, "")
                    ->Object()
                    .FindChild("club_banner_back"));
    CloseOffer();
    // The callback runs once, when the offer is closed.
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(Club().ShowResubscribeOffer({}, {})->Object().FindChild("club_back"));
}

TEST_F(ClubTest, TheIntroductoryPeriodRunsOnceThroughRestarts) {
    SetVariable("subscriptionPromoDurationMinutes", 90);
    StartAsRegular();
    // One hour of the 90 minutes passes before the restart and half an hour after it. A period
    // begun anew by the restart would still be running then.
    Pass(1h);
    Restart();
    Launch();
    EXPECT_TRUE(Getters::CheckPromoOnDuration());
    int ends = 0;
    NotificationManager::AddObserver("PromoDurationEndEvent", [&](const Notification&) { ++ends; });
    Pass(30min);
    Wait(2.5);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(Getters::PromoDurationActive());

    SetVariable("dovraneClubBannerDisplayCount", 3);
    std::vector<bool> due;
    // With a count of 3 the third question gets a yes, and the fourth is a no again.
    for (int i = 0; i < 4; ++i) due.push_back(Manager().DovraneClubBannerPeriodController()->CheckOnShow());
    EXPECT_THAT(due, ElementsAre(false, false, true, false));
}

TEST_F(ClubTest, TheEndsOfItsSalesAreReported) {
    // Never called below: while it exists, it turns the posted notifications into logged events.
    const SubscriptionAnalyticsController analytics;
    LoggedEvents events;
    const auto post = [](const char* name, std::any data) {
        NotificationManager::PostNotification(nullptr, name, std::move(data));
    };
    const auto last = [&] { return events.Last("Monetize_Club_Offer_Consumed"); };
    post("SpecialOfferExpiredById", std::string("offer.tournament"));
    // The end of an offer that is not the club's must not be reported.
    EXPECT_TRUE(events.all.empty());
    post("SpecialOfferExpiredById", std::string("offer.dovraneclub.resub"));
    // What is not known about the sale is sent as null, so the fields stay the same.
    EXPECT_EQ(
        last().Dump(),
        R"({"Type":"Resubscribe","Result":"Expired","Location":null,"PurchaseTime":null,"AdPromoShowCount":null})");

    const SubSaleOfferAnalytics sale{{.ItemId = "offer.dovraneclub.new"}, "MainMenu"};
    post("itemdInstanceConsumed", sale);
    EXPECT_EQ(last()["Type"], "NewPlayer");
    // Until the offer has been noted as shown, "first time" is reported in place of the sale's own
    // location. After the note, the same sale gives "MainMenu".
    EXPECT_EQ(last()["Location"], "first time");
    post("Subscription_Offer_First_Time_shown", sale.offer.ItemId);
    post("itemdInstanceConsumed", sale);
    EXPECT_EQ(last()["Location"], "MainMenu");
}

}  // namespace
