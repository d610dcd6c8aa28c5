#include "backend/account_records.h"
#include "backend/authorization_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "services/cloud/cloud_session.h"
#include "services/local_network.h"
#include "stage/table_stage.h"

using services::Condition;
using services::LocalNetwork;
using testing::ContainsRegex;
using testing::Each;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;
using testing::Values;

namespace {

// The whole game on its direct line to the cloud.
class BadCloud : public TableStage {
protected:
    // Logs in without any scene, sends all that is pending, and fetches what the cloud has then.
    GetPlayerCombinedInfoResultPayload CatchUp() {
        const auto login = PlayFabManager::Signin();
        EXPECT_TRUE(WaitUntil([&] { return login->complete; }));
        for (std::size_t pass = PlayFabDataStore::cloudRequestQueue().size() + 1; pass > 0; --pass) {
            PlayFabManager::Sync();
            Frames(10);
        }
        GetPlayerCombinedInfoResultPayload account;
        PlayFabManager::GetUserCombinedInfo({.GetUserInventory = true,
                                             .GetUserVirtualCurrency = true,
                                             .GetUserData = true,
                                             .GetPlayerStatistics = true},
                                            [&](const GetPlayerCombinedInfoResult* result, const PlayFabError*) {
                                                if (result) account = result->InfoResultPayload;
                                            });
        Frames(5);
        return account;
    }

    static std::map<std::string, int> StatisticsOf(const GetPlayerCombinedInfoResultPayload& account) {
        std::map<std::string, int> values;
        for (const StatisticValue& statistic : account.PlayerStatistics)
            values[statistic.StatisticName] = statistic.Value;
        return values;
    }
};

struct Outage {
    std::string name;
    Condition condition;
    bool fromTheStart;
};

void PrintTo(const Outage& outage, std::ostream* out) { *out << outage.name; }

class BadCloudGame : public BadCloud, public testing::WithParamInterface<Outage> {};

TEST_P(BadCloudGame, IsPlayedToItsEndAndAllOfItArrivesOnceAfterTheNextStart) {
    const auto fail = [] { LocalNetwork::SetCondition(services::CloudSession::kHost, GetParam().condition); };
    PrepareAccount({.gems = 20, .games = 10});
    if (GetParam().fromTheStart) fail();
    SitDown({.endScore = 7});
    PassThreeCards();
    PlayCard();
    PlayFabManager::Sync();
    Frames();
    fail();
    PlayToGameEnd();
    Wait(3);
    PlayFabManager::LogCoinReward("RewardedVideoAd", 7);
    PlayFabManager::SetFlag("Seen", true);
    PlayFabManager::UnlockItem("unlock.Redeal");
    Running().SetPaused(true);
    Running().SetPaused(false);
    Wait(2);

    std::map<std::string, int> played;
    for (const StatisticMap& table : {PlayFabDataStore::statistics(), PlayFabDataStore::statisticsQueue()})
        for (const auto& [name, value] : table) played[name] = PlayFabManager::GetStatistic(name);
    for (const auto& [name, value] : PlayFabDataStore::highScoreQueue())
        played[name] = PlayFabManager::GetHighScoreStatistic(name);
    played["experienceLevel"] = PlayFabManager::ExperienceLevel();
    played["experiencePoints"] = PlayFabManager::ExperiencePoints();
    const int sessions = PlayFabManager::sessionCount();
    TakeErrors();

    RestartWithoutQuit();
    const GetPlayerCombinedInfoResultPayload account = CatchUp();
    EXPECT_EQ(played["GameCompletionCounter"], 11);
    EXPECT_THAT(StatisticsOf(account), IsSupersetOf(played));
    EXPECT_EQ(account.UserVirtualCurrency.value().at("GM"), 20 + 7 + 5) << "with the new level's gems";
    EXPECT_EQ(account.UserData.value().at("sessionCount").Value, ToText(sessions));
    EXPECT_THAT(account.UserData.value().at("flags").Value, HasSubstr("Seen"));
    EXPECT_EQ(std::ranges::count(account.UserInventory, "unlock.Redeal", &ItemInstance::ItemId), 1);
}

INSTANTIATE_TEST_SUITE_P(, BadCloudGame,
                         Values(Outage{"Offline", Condition::Offline, true}, Outage{"Failing", Condition::Error, true},
                                Outage{"Slow", Condition::Slow, true}, Outage{"Silent", Condition::Silent, true},
                                Outage{"GoesOffline", Condition::Offline, false},
                                Outage{"BeginsToFail", Condition::Error, false},
                                Outage{"SlowsDown", Condition::Slow, false},
                                Outage{"FallsSilent", Condition::Silent, false}),
                         testing::PrintToStringParamName());

TEST_F(BadCloud, AKillInAnyFrameOfTheStartsLoginLosesNothingAndTheLogHasNoKeyToTheAccount) {
    PrepareAccount({.gems = 20, .developer = true});
    int runs = 0;
    for (bool isLoaded = false; !isLoaded; ++runs) {
        ASSERT_LT(runs, 30);
        bool hasBegun = false;
        Log::OnEntry().Add(this, [&](const LogEntry& entry) { hasBegun |= entry.text.ends_with("_Signin"); });
        NotificationManager::AddObserver("pfm:onClientLogin", this, [&](const Notification&) { isLoaded = true; });
        PlayFabManager::IncrementStatistic("Wins", 1);
        PlayFabManager::CollectCoinReward(1);
        Start();
        ASSERT_TRUE(WaitUntil([&] { return hasBegun; }));
        Frames(runs);
        RestartWithoutQuit();
    }
    const GetPlayerCombinedInfoResultPayload account = CatchUp();
    EXPECT_EQ(StatisticsOf(account)["Wins"], runs);
    EXPECT_EQ(account.UserVirtualCurrency.value().at("GM"), 20 + runs);
    EXPECT_THAT(Logged(), Each(Not(HasSubstr(AuthorizationManager::CustomID()))));
    EXPECT_THAT(Logged(), Each(Not(ContainsRegex("[0-9a-f]{64}")))) << "a session's ticket";
}

}  // namespace
