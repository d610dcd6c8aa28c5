#include "backend/back_end_stage.h"
#include "backend/dormant/play_fab_user_settings.h"
#include "backend/manager/rewards.h"
#include "backend/offer_records.h"
#include "backend/script_records.h"
#include "foundation/core/notification_manager.h"
#include "services/local_network.h"

using services::Condition;
using services::LocalNetwork;
using testing::_;
using testing::AllOf;
using testing::AnyOf;
using testing::Contains;
using testing::ContainsRegex;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::Pair;
using testing::SizeIs;
using testing::StartsWith;
using testing::UnorderedElementsAre;

namespace {

constexpr const char* kRedeal = "powerup.Redeal";  // a new account has 3, and 20 gems; one costs 4
constexpr const char* kQuickStore = "QuickStore.ReDeal.Default";

class BackEndGoodsTest : public BackEndStage {
protected:
    // The error, or "" for none.
    std::string Buy(int quantity, int price = 4) {
        std::string outcome = "no answer";
        Manager::PurchaseItem("", kRedeal, "GM", quantity, price,
                              [&](const Manager::Items& items, const Manager::Text& error) {
                                  outcome = error.value_or("");
                                  Store::AddInventoryItems(items);
                              });
        Settle();
        return outcome;
    }
};

const services::LocalHost artHost("art",
                                  [](const HttpRequest&) { return HttpResponse{.status = 200, .body = "pictures"}; });

TEST_F(BackEndGoodsTest, GemsBuyOneItemOrAnOrderAndTheBalanceOutlastsTheRun) {
    EXPECT_EQ(Buy(1), "Not logged in to playfab");
    LogIn();
    EXPECT_EQ(Buy(1), "");
    EXPECT_NE(Buy(1, 3), "");
    EXPECT_EQ(Buy(60), "Insufficient funds");
    Manager::CollectCoinReward(240);
    EXPECT_EQ(Buy(60), "");
    EXPECT_THAT(Sent("StartPurchase").back()["Items"].Dump(), ContainsRegex(":25.*:25.*:10}]"));
    Kill();
    EXPECT_EQ(Manager::CoinBalance(), 16);
    EXPECT_EQ(Manager::GetItemBalance(kRedeal), 64);
    EXPECT_THAT(TakeErrors(), Each(StartsWith("ERROR: ")));
}

TEST_F(BackEndGoodsTest, AKillBetweenAnyTwoFramesOfAPurchaseLeavesTheGemsOrTheGoods) {
    LogIn();
    Manager::CollectCoinReward(980);
    Settle();
    for (const int quantity : {1, 2}) {
        bool wasCutShort = true;
        for (int frames = 0; wasCutShort; ++frames) {
            const int before = Manager::GetItemBalance(kRedeal);
            Manager::PurchaseItem("", kRedeal, "GM", quantity, 4, [&](const auto&...) { wasCutShort = false; });
            Frames(frames);
            Kill();
            LogIn();
            const int bought = Manager::GetItemBalance(kRedeal) - before;
            EXPECT_THAT(bought, AnyOf(quantity, wasCutShort ? 0 : quantity));
            EXPECT_EQ(Manager::CoinBalance(), 1000 - 4 * (Manager::GetItemBalance(kRedeal) - 3));
        }
    }
}

TEST_F(BackEndGoodsTest, WhatIsBoughtOrUsedShowsAlsoIfTheAnswerIsLost) {
    LogIn();
    Manager::CollectCoinReward(4);
    Settle();
    for (const bool isCloudAway : {false, true}) {
        for (const auto& [request, change] :
             {std::pair("PurchaseItem", 1), {"ConfirmPurchase", 2}, {"ConsumeItem", -1}}) {
            const int before = Manager::GetItemBalance(kRedeal);
            lostAnswers = {request, isCloudAway ? "GetUserInventory" : ""};
            if (change > 0) {
                EXPECT_NE(Buy(change), "");
            } else {
                Manager::ConsumeItem(kRedeal, {});
                Settle();
            }
            lostAnswers.clear();
            if (isCloudAway) SyncNow();
            EXPECT_EQ(Manager::GetItemBalance(kRedeal), before + change) << request << ' ' << isCloudAway;
        }
    }
    EXPECT_EQ(Manager::CoinBalance(), 0);
    TakeErrors();
}

TEST_F(BackEndGoodsTest, TheLastUseTakesTheItemAlong) {
    LogIn();
    std::vector<std::string> outcomes;
    for (int use = 0; use < 4; ++use) {
        Manager::ConsumeItem(kRedeal, [&](const Manager::Text& error) {
            outcomes.push_back(error.value_or(ToText(Manager::GetItemBalance(kRedeal))));
        });
        Store::SetInventory(Store::inventory());  // as a reload does meanwhile
        Settle();
    }
    EXPECT_THAT(outcomes, ElementsAre("2", "1", "0", "Could not load requested item"));
    EXPECT_FALSE(Manager::IsPurchased(kRedeal));
}

TEST_F(BackEndGoodsTest, RewardsWaitForAWorkingCloudAndGoOneAPass) {
    Manager::CollectCoinReward(1);
    LogIn();
    for (const Condition condition : {Condition::Offline, Condition::Error, Condition::Silent}) {
        LocalNetwork::SetCondition(condition);
        Manager::LogCoinReward("RewardedVideoAd", 10);
        Settle();
    }
    LocalNetwork::SetCondition(Condition::Working);
    Manager::LogCoinReward("Debug", 2'000'000);  // refused, which is final
    Settle();
    for (const int balance : {31, 41, 51, 51}) {  // the first came with the login
        SyncNow();
        EXPECT_EQ(Manager::CoinBalance(), balance);
    }
    EXPECT_THAT(Store::cloudRequestQueue(), IsEmpty());
    EXPECT_THAT(TakeErrors(), SizeIs(4));
}

TEST_F(BackEndGoodsTest, WhatWasPaidAtTheQuitIsThereAfterTheNextLogin) {
    LogIn();
    lostRequests = {"onLogCoinReward", "onCollectCoinReward", "grantItem"};
    Manager::LogCoinReward("RewardedVideoAd", 10);
    Manager::CollectCoinReward(1);
    GrantItemReward(kRedeal, 1);
    Running().AnnounceQuit();
    Kill();
    LogIn();
    EXPECT_EQ(Manager::CoinBalance(), 31);
    EXPECT_EQ(Manager::GetItemBalance(kRedeal), 4);
}

TEST_F(BackEndGoodsTest, AnUnlockHoldsAtOnceAndIsTriedAgainWithTheNextPass) {
    LogIn();
    LocalNetwork::SetCondition(Condition::Error);
    std::optional<bool> confirmed;
    Manager::UnlockItems({"unlock.Redeal", "unlock.Redeal"}, [&](bool yes) { confirmed = yes; });
    Settle();
    Manager::ProcessUnlockQueue();
    Wait(5);
    EXPECT_EQ(confirmed, false);
    EXPECT_THAT(TakeErrors(), SizeIs(2));
    EXPECT_THAT(Manager::UnlockedItems(), ElementsAre("unlock.Redeal"));

    LocalNetwork::SetCondition(Condition::Working);
    SyncNow();
    Manager::ReloadInventory();
    Settle();
    Manager::UnlockItem("unlock.Redeal", [&](bool yes) { confirmed = yes; });
    EXPECT_EQ(confirmed, true);
    EXPECT_THAT(Manager::UnlockedItems(), ElementsAre("unlock.Redeal"));
    EXPECT_THAT(Sent("onUnlockItems"), SizeIs(3));
}

TEST_F(BackEndGoodsTest, ALongUnlockQueueGoesInBatches) {
    LogIn();
    forgedAnswers["onUnlockItems"] = Json::Object();
    for (int i = 0; i < 600; ++i) Store::unlockedItemQueue().push_back(ToText(i));
    Manager::ProcessUnlockQueue();
    Settle();
    ASSERT_THAT(Sent("onUnlockItems"), SizeIs(2));
    EXPECT_THAT(Sent("onUnlockItems")[0]["unlockIds"].Items(), SizeIs(500));
    EXPECT_THAT(Store::unlockedItems(), SizeIs(600));
}

TEST_F(BackEndGoodsTest, CatalogAndStoresAreFetchedUntilThatWorksAndThenKept) {
    const CatalogItem* item = nullptr;
    const auto take = [&](const CatalogItem* found) { item = found; };
    Manager::GetDefaultCatalogItem(kRedeal, take);
    EXPECT_EQ(item, nullptr);
    LogIn();
    Manager::GetDefaultCatalogItem(kRedeal, take);
    ASSERT_TRUE(item);
    EXPECT_EQ(CatalogItemCustomData::Parse(item->CustomData).rewardType, RewardType::ReDeal);
    Manager::Ids paid;
    Manager::GetRealMoneyCatalogItemIds([&](const Manager::Ids& ids) { paid = ids; });
    EXPECT_THAT(paid, AllOf(Contains("gems.1"), Not(Contains(kRedeal))));

    Manager::Stores stores;
    const auto keep = [&](const Manager::Stores& found) { stores = found; };
    Manager::GetStores({kQuickStore, "Nowhere", "BundleStoreExpanded_Default"}, keep);
    Settle();
    ASSERT_THAT(stores, SizeIs(2));
    EXPECT_EQ(stores[0]->storeId(), kQuickStore);
    EXPECT_EQ(Manager::GetAdditionalCoinsRequired(stores[0]->items().front()), 0);
    EXPECT_EQ(Manager::GetAdditionalCoinsRequired(stores[0]->items().back()), 20);
    Manager::GetStores({kQuickStore}, keep);
    EXPECT_THAT(stores, SizeIs(1));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed to get default catalog: Not logged in to playfab"),
                                          HasSubstr("Store Id = Nowhere  GetStore: ")));
}

TEST_F(BackEndGoodsTest, AScriptAlwaysAnswers) {
    std::vector<std::string> codes;
    const auto run = [&] {
        Manager::ExecuteCloudScript("noSuchScript", {}, [&](const ExecuteCloudScriptResult& result) {
            codes.push_back(result.Error.value().Error);
        });
    };
    run();
    EXPECT_THAT(codes, ElementsAre("NotLoggedInError"));
    LogIn();
    run();
    LocalNetwork::SetCondition(Condition::Silent);
    run();
    Settle();
    EXPECT_THAT(codes, ElementsAre(_, "UnknownRequest", "CloudScriptHTTPRequestError"));
}

TEST_F(BackEndGoodsTest, AGiftThatFailsIsNoSuccess) {
    LogIn();
    std::map<std::string, bool> worked;
    for (const char* id : {kRedeal, "nothing"})
        Manager::GrantItem(id, [&](const std::string& item, const PlayFabError* error) { worked[item] = !error; });
    for (const char* table : {"BonusRewardDropTableDefault", "none"})
        Manager::EvaluateRandomResultTable(table, [&, table](const DropTableResult* drop, const PlayFabError*) {
            worked[table] = drop && !drop->ResultItemId.empty();
        });
    const auto first = Manager::GetDailyGoalReward(), second = Manager::GetDailyGoalReward();
    Settle();
    EXPECT_THAT(worked, UnorderedElementsAre(Pair(kRedeal, true), Pair("nothing", false),
                                             Pair("BonusRewardDropTableDefault", true), Pair("none", false)));
    EXPECT_NE(first->result.value().grantedItemId, "");
    EXPECT_TRUE(second->error && !second->result);
    EXPECT_THAT(TakeErrors(), SizeIs(6));
}

TEST_F(BackEndGoodsTest, TournamentCallsLeaveOutWhatIsNotGivenAndSendScoresAsText) {
    LogIn();
    Manager::GetActiveTournament("active", "A", "B", {}, {}, {});
    Manager::JoinTournament("join", "A", "t1", "r1", 25, Json::Object{{"name", "N"}}, {});
    Manager::GetTournamentReward("out", {}, {});
    EXPECT_EQ(Sent("active").at(0).Dump(), R"({"ab":"A","experience":"B"})");
    EXPECT_EQ(Sent("join").at(0).Dump(),
              R"({"ab":"A","score":"25","info":{"name":"N"},"id":"t1","rewardsConfigId":"r1"})");
    EXPECT_TRUE(Sent("out").at(0).IsNull());
}

TEST_F(BackEndGoodsTest, AnOfferComesBackWithWhatItWasAskedForWith) {
    LogIn();
    const OfferRequestData request{
        {.offerType = EnumGrandOfferType::DUS, .expiration = 5'000'000'000}, "offer.1", true};
    std::optional<RevampedInstanceCustomData> granted;
    int failures = 0;
    const auto onAnswer = [&](const OfferRequestData&, const OfferContainer* container, bool success) {
        if (success) granted = RevampedInstanceCustomData::Parse(container->NewOffers.at(0).CustomData);
        failures += !success;
    };
    forgedAnswers["grantSpecificOffer"] =
        Json::Parse(R"({"NewOffers":[{"CustomData":{"offerType":"DUS","expiration":"5000000000"}}]})");
    lostAnswers = {"grantGenericOffer"};
    Manager::GrantSpecificOfferCommand(request, onAnswer);
    Manager::GrantGenericOfferCommand(request, onAnswer);
    Settle();
    EXPECT_EQ(Sent("grantSpecificOffer").at(0)["instanceMetadata"]["offerType"], "DUS");
    EXPECT_EQ(Json::From(granted), Json::From(request.revampedInstanceCustomData));
    EXPECT_EQ(failures, 1);
}

TEST_F(BackEndGoodsTest, AConsumedOfferIsAnnouncedAfterTheMirrorHasChanged) {
    LogIn();
    std::vector<int> balances;
    NotificationManager::AddObserver("pfm:itemdInstanceConsumed", this,
                                     [&](const Notification&) { balances.push_back(Manager::CoinBalance()); });
    for (const char* answer : {R"({"error":"gone","VirtualCurrency":{"GM":1}})", R"({"VirtualCurrency":{"GM":70}})"}) {
        forgedAnswers["onConsumeOffer"] = Json::Parse(answer);
        Manager::ConsumeOffer({.ItemId = "offer.1"});
        Settle();
    }
    EXPECT_THAT(balances, ElementsAre(70));
}

TEST_F(BackEndGoodsTest, OfferViewsAreCountedInTheAccount) {
    LogIn();
    PlayFabUserSettings::IncrementSpecialOfferViews({"offer.1"});
    SyncNow();
    PlayFabUserSettings::IncrementSpecialOfferViews({"offer.1"});
    EXPECT_EQ(PlayFabUserSettings::GetSpecialOfferViews({"offer.1"}), 2);
    EXPECT_EQ(PlayFabUserSettings::GetSpecialOfferViews({"offer.2"}), 0);
}

TEST_F(BackEndGoodsTest, APushTokenIsUploadedOnceAndNeverLogged) {
    LogIn();
    Manager::OnGCMRegistration("secret-token");
    Settle();
    Manager::OnGCMRegistration("");
    Settle();
    EXPECT_THAT(Sent("AndroidDevicePushNotificationRegistration"), SizeIs(1));
    EXPECT_THAT(Logged(), Each(Not(HasSubstr("secret-token"))));
}

TEST_F(BackEndGoodsTest, ABundleIsDownloadedOnceIfTheAppIsNewEnough) {
    LogIn();
    const auto missing = Manager::GetAssetBundle(AssetBundleInfo{"none", "0.1"});
    Settle();
    EXPECT_TRUE(missing->complete && !missing->assetBundle);
    EXPECT_THAT(TakeErrors(), SizeIs(1));

    forgedAnswers["GetContentDownloadUrl"] = Json::Object{{"URL", "local://art/spring"}};
    EXPECT_TRUE(Manager::GetAssetBundle(AssetBundleInfo{"spring", "999"})->complete);
    const AssetBundleInfo spring{"spring", "0.1"};
    const auto first = Manager::GetAssetBundle(spring), second = Manager::GetAssetBundle(spring);
    ASSERT_TRUE(WaitUntil([&] { return second->complete; }));
    ASSERT_TRUE(first->assetBundle);
    EXPECT_EQ(first->assetBundle->bytes, "pictures");
    EXPECT_EQ(second->assetBundle, first->assetBundle);
    EXPECT_EQ(Json(Sent("GetContentDownloadUrl")).Dump(), R"([{"Key":"none_Android"},{"Key":"spring_Android"}])");
}

}  // namespace
