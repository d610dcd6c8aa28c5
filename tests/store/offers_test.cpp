/*
 * Follows offers from a request to their end. A request waits in a queue until the cloud grants an
 * item with an expiration, and the manager announces offers that come and go through
 * notifications, which the fixture collects. Offers end by running out or by being consumed, and
 * both have to hold through reloads, restarts, kills and changes of account. One test calls the
 * cloud scripts directly, to see what they refuse.
 */
#include "backend/authorization_manager.h"
#include "backend/back_end_stage.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/util/date_utils.h"
#include "services/device_notifications.h"
#include "services/local_network.h"
#include "store/offers/active_offer_provider.h"
#include "store/offers/offer_data_extractor.h"
#include "store/offers/special_offer_manager_v2.h"
#include "store/offers/tournament_offer_activator.h"
#include "store/sale_assets.h"
#include "support/logged_events.h"

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Offers = SpecialOfferManagerV2;

namespace {

constexpr const char* kPack = "offer.tournament";

class OffersTest : public Stage {
protected:
    void Launch() {
        // Observers are added once the login has settled, so the news leaves out what loading the
        // account announces by itself.
        StartLoggedIn();
        Wait(0.3);
        for (const char* name : {"OfferCreatedNotification", "SpecialOfferExpired", "SpecialOfferExpiredById"})
            NotificationManager::AddObserver(name, this, [this, name](const Notification&) { news.push_back(name); });
    }
    void LaunchAs(const Account& account = {}) {
        PrepareAccount(account);
        Launch();
    }
    // The expiration is in whole seconds, so a test that compares ends has to start from this
    // field and not from the time it passed in. The spaces around the picture's name are there to
    // be trimmed.
    static RevampedInstanceCustomData PackFor(Duration time) {
        return {EnumGrandOfferType::TournamentOffer, "PACK", DateTimeHelper::ToUnixTimestamp(Clock::UtcNow() + time),
                R"({"difficulty":4,"prefabId":"CommonOffer"})", " popper "};
    }
    static auto Queue() { return OfferRequestContainer::GetOfferRequestQueue(); }
    void EmptyQueue() {
        // Long enough for a request that has failed to be tried again.
        ASSERT_TRUE(WaitUntil([] { return Queue().empty(); }, 40));
    }
    std::vector<std::string> TakeNews() { return std::exchange(news, {}); }

    std::vector<std::string> news;
};

TEST_F(OffersTest, AnOfferIsGrantedOnceOutlivesReloadsAndRunsOut) {
    SetVariable("saleExpireNotification", 3600);
    LaunchAs();
    const RevampedInstanceCustomData pack = PackFor(6h);
    const UtcTime end{std::chrono::seconds(pack.expiration)};
    Offers::SendRequestGenericNewOffer(pack);
    // The same pack is asked for a second time, by its item. One offer and one notification may
    // come of the two requests.
    Offers::SendRequestSpecialNewOffer(pack, kPack);
    EmptyQueue();
    EXPECT_THAT(TakeNews(), ElementsAre("OfferCreatedNotification"));
    ASSERT_THAT(Offers::ActiveOffers(), SizeIs(1));
    const ItemInstance offer = Offers::ActiveOffers()[0];
    EXPECT_EQ(offer.Expiration, end);
    EXPECT_TRUE(ActiveOfferProvider::CheckLocalOfferInstanceID(offer.ItemInstanceId));
    // The template comes from the prefabId in the pack's own data.
    EXPECT_EQ(RevampedSaleAssets::GetTemplateIdByInstance(offer), "CommonOffer");

    OfferDataExtractor data(offer);
    data.Extract();
    EXPECT_EQ(
        Format("{0}|{1}|{2}|{3}|{4}|{5}", data.GetTitleLabelText(), data.GetPurchaseItemId(), data.GetTitleImageId(),
               data.GetPopperSpriteId(), *data.GetDiscountPercent(), *data.GetDifficulty()),
        "Tournament Pack|bundle.tournament|BlueTopTitle|popper|50|4");

    Restart();
    using Reminder = services::DeviceNotifications::Entry;
    // The variable's 3600 seconds put the reminder one hour before the end, so five hours into an
    // offer of six.
    EXPECT_THAT(services::DeviceNotifications::Scheduled(),
                testing::Contains(testing::AllOf(testing::Field(&Reminder::title, "Tournament Pack"),
                                                 testing::Field(&Reminder::fireTime, Clock::ToLocal(end) - 1h))));
    Launch();
    PlayFabManager::ReloadInventory();
    Wait(0.3);
    // A reload takes the offer out and puts it in again, which looks like an end and a beginning.
    // SpecialOfferExpiredById is missing here, since the offer has not really run out.
    EXPECT_THAT(TakeNews(), ElementsAre("SpecialOfferExpired", "OfferCreatedNotification"));

    Clock::SetUtcNow(end);
    Wait(1.1);
    // Now it has, and the notification with the id comes too.
    EXPECT_THAT(TakeNews(), ElementsAre("SpecialOfferExpired", "SpecialOfferExpiredById"));
    // The ended offer must not return with the next inventory.
    PlayFabManager::ReloadInventory();
    Wait(0.3);
    EXPECT_FALSE(ActiveOfferProvider::HasAvailableOffers());
}

TEST_F(OffersTest, ARequestWaitsForTheNetworkAndOutlivesAKill) {
    LaunchAs();
    // Fails while the request is being sent, so the request has to stay in the queue.
    LocalNetwork::SetCondition("probe", Condition::Offline);
    Offers::SendRequestGenericNewOffer(PackFor(1h));
    Wait(1);
    LocalNetwork::SetCondition("probe", Condition::Working);
    Wait(20);
    // The network is back, but the next try is not due yet: after more than 20 seconds there is
    // still no offer.
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty());
    EmptyQueue();
    ASSERT_THAT(Offers::ActiveOffers(), SizeIs(1));

    LoggedEvents events;
    // Consuming ends an offer before its time and is logged as a purchase.
    PlayFabManager::ConsumeOffer(Offers::ActiveOffers()[0]);
    Wait(0.3);
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty());
    EXPECT_EQ(events.Count("tournamentOfferPurchased"), 1);

    Offers::SendRequestGenericNewOffer(PackFor(1h));
    // Killed soon after the request, without waiting for an answer. The offer must be there after
    // the next launch all the same.
    Frames();
    RestartWithoutQuit();
    Launch();
    EXPECT_THAT(Offers::ActiveOffers(), SizeIs(1));
}

TEST_F(OffersTest, ARefusedRequestIsGivenUpAfterSixTriesAndTheNextGoesOut) {
    LaunchAs();
    Offers::DebugCallGrantOffer();  // of a type for which there is no item
    // Failures are counted in the preferences under the request's id, so the id is taken while the
    // request is still at the head of the queue.
    const std::string id = Queue()[0].id;
    Offers::SendRequestGenericNewOffer(PackFor(1h));
    int mostFailures = 0;
    ASSERT_TRUE(WaitUntil([&] {
        mostFailures = std::max(mostFailures, Preferences::GetInt(id));
        return Queue().empty();
    }));
    // The sixth failure removes the request together with its count, so 5 is the highest that can
    // be seen from outside.
    EXPECT_EQ(mostFailures, 5);
    EXPECT_FALSE(Preferences::HasKey(id));
    // The request behind it was held up, but not lost.
    EXPECT_THAT(Offers::ActiveOffers(), SizeIs(1));
}

TEST_F(OffersTest, OneWithoutAnEndIsDroppedAtOnce) {
    Offers& manager = Spawn<Offers>();
    // A second manager does not stay; the first goes on alone.
    EXPECT_FALSE(Ref(Spawn<Offers>()));
    const std::string later = ToText(DateTimeHelper::UnixTimestamp() + 60);
    // A missing expiration and one of zero both count as no end, and such offers are dropped. The
    // third, a minute ahead, is kept.
    manager.CheckOfferState({.NewOffers = {{.ItemInstanceId = "none"},
                                           {.ItemInstanceId = "zero", .CustomData = {{"expiration", "0"}}},
                                           {.ItemInstanceId = "later", .CustomData = {{"expiration", later}}}}});
    EXPECT_THAT(Offers::ActiveOffers(), ElementsAre(testing::Field(&ItemInstance::ItemInstanceId, "later")));
}

TEST_F(OffersTest, ATournamentBringsOneOfferAlsoAfterARestart) {
    const UtcTime saturday = std::chrono::sys_days(2025y / 1 / 18);
    Clock::SetUtcNow(saturday);
    LaunchAs({.level = 5});
    Wait(1);
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty()) << "switched off";

    SetVariable("crownTourneyOfferEnabled", true);
    // The tournament is looked at on launch, so a changed variable or date takes a restart to
    // show.
    const auto comeBack = [&] {
        Restart();
        Launch();
        Wait(1);
    };
    comeBack();
    ASSERT_THAT(Offers::ActiveOffers(), SizeIs(1));
    // Sixty hours from midnight on Saturday is Monday noon, UTC.
    EXPECT_EQ(Offers::ActiveOffers()[0].Expiration, saturday + 60h);
    PlayFabManager::ConsumeOffer(Offers::ActiveOffers()[0]);
    Wait(0.3);
    comeBack();
    // The tournament is still on, but its offer has been had.
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty());

    // The mark goes and comes back with the account.
    const std::string own = AuthorizationManager::CustomID();
    PlayFabManager::ReloginLoginWithCustomID("another-device", true, {});
    Wait(1);
    // The other account has had no offer, so the mark of the first must not stay on the device for
    // it.
    EXPECT_FALSE(Preferences::HasKey(TournamentOfferActivator::TournamentOfferStorageKey));
    PlayFabManager::ReloginLoginWithCustomID(own, false, {});
    Wait(1);
    comeBack();
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty());

    // Saved before the tournament is known.
    Restart();
    TournamentOfferActivator::Instance().Init();
    // Called without a login, when there is no tournament to save the mark for. It must not wipe
    // out the mark that is already there.
    TournamentOfferActivator::Instance().DeactivateOffer();
    comeBack();
    EXPECT_THAT(Offers::ActiveOffers(), IsEmpty());

    // A week later there is another tournament, and the old mark no longer counts.
    Clock::SetUtcNow(saturday + std::chrono::days(7));
    comeBack();
    EXPECT_THAT(Offers::ActiveOffers(), SizeIs(1));
}

using OfferScriptsTest = BackEndStage;

TEST_F(OfferScriptsTest, RefuseWhatIsNotAnOfferOfThisPlayer) {
    LogIn();
    // Gives the script's own error if it failed, otherwise the error in its result, and "done" if
    // there is neither. Parameters are written with single quotes to spare the escapes.
    const auto run = [&](const char* script, const std::string& parameter) {
        std::string outcome;
        Manager::ExecuteCloudScript(
            script, Json::Parse(ReplaceAll(parameter, "'", "\"")), [&](const ExecuteCloudScriptResult& result) {
                outcome = result.Error ? result.Error->Error : result.FunctionResult["error"].Or("done");
            });
        // The callback writes to a local variable, so it has to run before this returns.
        Settle();
        return outcome;
    };
    // Compared at the end, to show that none of the calls gave or took anything.
    const std::string before = InCloud()["UserInventory"].Dump();
    const std::string powerUp = Store::InventoryItemForId("powerup.Redeal")->ItemInstanceId;
    // The player does own this item, but it is no offer and may not be consumed as one.
    EXPECT_EQ(run("onConsumeOffer", "{'ItemInstanceId':'" + powerUp + "'}"), "The player has no such offer");
    EXPECT_EQ(run("grantSpecificOffer", "{'offerId':'club.30days','instanceMetadata':{}}"), "ItemNotFound");
    EXPECT_NE(run("onGrantDebugOffer", "{'offerId':'offer.tournament'}"), "done");
    // In the past, not a number, and too far ahead to be a date.
    for (const std::string expiration : {"-1", "'soon'", "9000000000000000000"})
        EXPECT_EQ(run("grantGenericOffer",
                      "{'instanceMetadata':{'offerType':'TournamentOffer','expiration':" + expiration + "}}"),
                  "InvalidParams");
    // The change itself is accepted; it is the next grant that finds no item under the new
    // configuration.
    EXPECT_EQ(run("setOffersConfigId", "{'offersConfigId':'Other'}"), "done");
    EXPECT_EQ(run("grantGenericOffer", "{'instanceMetadata':{'offerType':'TournamentOffer'}}"), "ItemNotFound");
    EXPECT_EQ(InCloud()["UserInventory"].Dump(), before);
}

TEST_F(OffersTest, ADeveloperGetsOneForItsUsualTime) {
    LaunchAs({.developer = true});
    const auto grant = PlayFabManager::GrantOffer(kPack);
    // The grant is filled in later, so its result may be read only after the wait.
    Wait(0.5);
    ASSERT_THAT(grant->result, SizeIs(1));
    // No end was asked for, so the twelve hours come with the item.
    EXPECT_EQ(*grant->result[0].Expiration - *grant->result[0].PurchaseDate, 12h);
    EXPECT_TRUE(ActiveOfferProvider::HasSaleOfferActive());
}

TEST_F(OffersTest, EveryNamedPictureExistsAndOtherNamesGiveNone) {
    for (const NamedPictures& pictures :
         {NamedPictures(GameAssetConfig::Get()), NamedPictures(RevampedSaleAssets::Get())}) {
        for (const SceneAssetData& asset : pictures.assetList)
            EXPECT_GT(pictures.GetAssetSprite(asset.AssetName()).Size().x, 0);  // a missing one logs an error
        // A name is looked up in the list and not used as a path, so one that points outside gives
        // nothing.
        EXPECT_FALSE(pictures.GetAssetSprite("../logo"));
    }
}

}  // namespace
