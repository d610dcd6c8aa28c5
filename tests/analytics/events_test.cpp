#include "analytics/analytics_data.h"
#include "analytics/events/first_time_event_holders.h"
#include "analytics/ftue_analytics.h"
#include "analytics/providers/apps_flyer_manager.h"
#include "analytics/providers/delta_dna_analytics_provider.h"
#include "analytics/providers/delta_dna_manager.h"
#include "analytics/providers/ombrix_analytics_manager.h"
#include "analytics_test.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "lobby/levels/level_manager.h"
#include "lobby/levels/progress_events.h"
#include "services/local_network.h"
#include "services/purchase_record.h"
#include "stage/table_stage.h"
#include "store/free_store_types.h"
#include "store/reward.h"
#include "support/logged_events.h"
#include "table/hearts_game_events.h"

namespace {

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using testing::_;
using testing::AllOf;
using testing::AnyOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;
using testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

struct PlainStatistics : IStatisticsManager {
    int GetStatisticByKey(const std::string& key) const override { return values.contains(key) ? values.at(key) : 0; }
    void IncrementStatisticByKey(const std::string& key, int value) override {
        values[key] += value;
        OnPositiveIncrementStatistic.Invoke(key, value);
    }
    void SetStatisticValueByKey(const std::string& key, int value) override {
        OnSetStatistic.Invoke(key, values[key] = value);
    }
    void SetHighScoreStatisticValueByKey(const std::string&, int) override {}
    void Synchronize() override {}

    std::map<std::string, int> values;
};

class AnalyticsEvents : public EngineTest {
protected:
    AnalyticsEvents() { manager.Initialize(statistics); }

    static void Post(std::string_view name, std::any data = {}) {
        NotificationManager::PostNotification(nullptr, name, std::move(data));
    }
    // Each as "name value parameters", and forgets them.
    std::string Said() {
        Names lines;
        for (const auto& [name, value, parameters] : std::exchange(events.all, {}))
            lines.push_back(name + (value ? Format(" {0}", *value) : "") +
                            (parameters.IsNull() ? "" : " " + parameters.Dump()));
        return Join(lines, "; ");
    }

    PlainStatistics statistics;
    AnalyticsManager manager;
    LoggedEvents events;
};

TEST_F(AnalyticsEvents, NamedEventsHaveTheirValuesAndOptionalParameters) {
    using A = AnalyticsManager;
    const std::pair<Callback, const char*> cases[] = {
        {[] { A::Log_Challenges_Recharge_Complete("coins", 61s); },
         R"(Challenge_Recharge 1 {"method":"coins","timeRemaining":2})"},
        {[] { A::Log_Challenges_Recharge_Complete("RV", 60s); },
         R"(Challenge_Recharge 1 {"method":"RV","timeRemaining":1})"},
        {[] { A::Log_Challenges_Recharge_Complete_TimeExpire("time"); }, R"(Challenge_Recharge 1 {"method":"time"})"},
        {[] { A::Log_Challenges_Completed("ch-R1:n:5", 5); }, R"(Challenge_Complete 5 {"id":"ch-R1"})"},
        {[] { A::SendAnalyticsPowerupUsed("mon_UsedBoost", "", ""); }, "mon_UsedBoost {}"},
        {[] { A::LogVideoWatched(CoinReward(60), false); },
         R"(VideoWatched 1 {"Reward":"Coins_60","Result":"dismissed","totalGameCount":0})"},
        {[] { A::LogVideoWatched(InstantCompleteReward(), true); },
         R"(VideoWatched 1 {"Reward":"InstantComplete","Result":"watched","totalGameCount":0})"},
        {[] { A::LogFreeStuffView(FreeStuffStuffDialogType::NoOfferWall, FreeStuffDialogResult::XP); },
         R"(FreeStuff_noOW_View {"Result":"XP"})"},
        {[] {
             A::LogRemoteEvents({{"first"}, {"second", Json::Object{{"a", 1}}}});
         },
         R"(first 1; second 1 {"a":1})"},
        {[] { A::LogEvent("empty", A::Parameters({})); }, "empty {}"},
    };
    for (const auto& [send, expected] : cases) {
        send();
        EXPECT_EQ(Said(), expected);
    }

    A::LogEvent("odd", A::Parameters({"a", 1, "b"}));
    EXPECT_EQ(Said(), "odd");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("even number")));
}

TEST_F(AnalyticsEvents, AFunnelStepIsSentOncePerInstallation) {
    for (int twice = 0; twice < 2; ++twice) {
        AnalyticsManager::SendAnalyticsSkillCheckRound(true, "QS AS AH");
        FtueAnalytics::Send_lobby_name_selection(2, "random");
    }
    EXPECT_THAT(events.Steps(), ElementsAre("game2_pass_complete", "lobby_instant_complete_3"));
    EXPECT_EQ(
        events.all[0].parameters.Dump(),
        R"({"comments":"skillCheck:  pass","stepNumber":"41","stepName":"game2_pass_complete","realtimeSinceStartup":0.0,"funnelVersion":2})");
    EXPECT_EQ(events.Count("skillCheck"), 2);

    Restart();
    LoggedEvents later;
    FtueAnalytics::Send_lobby_name_selection(0, "custom");
    EXPECT_THAT(later.all, IsEmpty());
}

TEST_F(AnalyticsEvents, FirstTimeStepsDependOnTheGamesStarted) {
    const std::tuple<int, FtueAnalyticData, const char*> cases[] = {
        {0, {1, "StartPass", "Game"}, ""},
        {0, {0, "ShowRules", "Common"}, "002_FTUE_ShowRules"},
        {1, {2, "StartPlay", "Game"}, "007_FTUE_R2_StartPlay"},
        {1, {2, "StartPlay", "Game"}, ""},
        {1, {3, "ReStartPass", "Game"}, "009_FTUE_R3_StartPass"},
        {1, {3, "RoundOver", "Game"}, ""},
        {1, {0, "CreatedName", "Lobby"}, ""},
        {2, {0, "CollectedMedal", "Common"}, ""},
        {2, {2, "StartPass", "Game"}, ""},
        {2, {1, "RoundOver", "Game"}, "021_FTUE_G2_R1_RoundOver"},
        {3, {1, "StartPass", "Game"}, ""},
    };
    for (const auto& [started, step, expected] : cases) {
        statistics.values["TotalGameStartedCount"] = started;
        Post("FtueStepNotification", step);
        EXPECT_EQ(Said(), expected) << started << step.EventSource;
    }
}

TEST_F(AnalyticsEvents, EveryMilestoneThatAnIncrementPassesIsSent) {
    const std::tuple<const char*, int, int, const char*> cases[] = {
        {"BreakHeartsCount", 9, 1, "BreakHearts_10"},
        {"BreakHeartsCount", 10, 1, ""},
        {"CollectSpadesCount", 40, 560, "CollectSpades_50; CollectSpades_500"},
        {"WatchRVCount", 0, 1, "WatchRV_1; ad_rv_completed_1"},
        {"WatchRVCount", 2, 1, "ad_rv_completed_3"},
        {"TotalWinCount", 0, 1, ""},
        {"PowerUpUsed_None", 0, 1, ""},
        {"PowerUpUsed_ReDeal", 4, 1,
         R"(mon_UsedBoost {"powerupType":"ReDeal"}; mon_UsedBoost_05 {"powerupType":"ReDeal"})"},
        {"PowerUpUsed_ReDeal", 5, 1, R"(mon_UsedBoost {"powerupType":"ReDeal"})"},
    };
    for (const auto& [key, before, delta, expected] : cases) {
        statistics.values[key] = before;
        statistics.IncrementStatisticByKey(key, delta);
        EXPECT_EQ(Said(), expected) << key;
    }
    for (const int rounds : {7, 10}) statistics.SetStatisticValueByKey("LastWinGameInRoundsNumber", rounds);
    EXPECT_EQ(Said(), "WinInRounds_10");
}

TEST_F(AnalyticsEvents, TheEndOfAGameIsCountedByOutcomeAndByDay) {
    const struct {
        int completed, wins, losses, place;
        Duration sinceFirstSession;
        Names expected;
    } cases[] = {
        {1, 1, 0, 0, 1h, {"Eng_GamesCompleted_01", "Gameplay_game1_win"}},
        {3, 0, 3, 2, 11h, {"Eng_GamesCompletedDay0_03", "Gameplay_game3_lose"}},
        {5, 5, 0, 0, 13h, {"Eng_GamesCompleted_05"}},  // since yesterday evening
        {6, 5, 1, 1, 1h, {"Gameplay_game1_lose"}},
    };
    for (auto c : cases) {
        statistics.values = {
            {"GameCompletionCounter", c.completed}, {"TotalWinCount", c.wins}, {"TotalLoseCount", c.losses}};
        PlayFabDataStore::sessionInfo().firstSession = Clock::UtcNow() - c.sinceFirstSession;
        Hearts::NotificationManager::PostEventNotification(HeartsGameEvents::GameEndEvent, this,
                                                           {.Placements = {{.Score = 12, .Placement = c.place}}});
        EXPECT_EQ(events.Last("matchResult")["matchRank"], c.place + 1);
        c.expected.insert(c.expected.end(), {"totalGames", "matchResult"});
        EXPECT_EQ(events.Take(), c.expected);
    }
}

TEST_F(AnalyticsEvents, NotificationsAreReportedOnlyWithTheirOwnData) {
    for (const char* name :
         {"eng_gameOver", "mon_rvViewAttempt", "ChallengeCompleted", "ChallengePurchased", "FtueStepNotification"})
        Post(name, std::string("other"));
    EXPECT_EQ(Said(), "");

    Post("eng_gameOver", EndGameEventData{2, 5, true});
    EXPECT_EQ(Said(), R"(eng_gameOver {"gameResult":2,"difficultyInt":5,"xpResult":true})");
    Post("mon_rvViewAttempt", WatchRvAttemptEventData{false, "OFFER_RECHARGE"});
    EXPECT_EQ(Said(), R"(mon_rvViewAttempt {"resultRv":false,"rewardRv":"OFFER_RECHARGE"})");
    Post("ChallengePurchased", Duration(90s));
    EXPECT_EQ(Said(), R"(eng_ChallengeFinishRecharging {"timeRemaining":2})");
    for (const int level : {15, 16}) {
        LevelManager::newLvlForLevelUpNow = level;
        Post("LevelUpNow");
    }
    EXPECT_EQ(events.Last("fb_mobile_level_achieved").Dump(), R"({"fb_level":16,"af_level":"16","level":16})");
    EXPECT_THAT(events.Take(),
                ElementsAre("eng_levelAchieved_15", "fb_mobile_level_achieved", "fb_mobile_level_achieved"));
}

TEST_F(AnalyticsEvents, TheWaitForTheFirstVariablesCountsEachSecondOnce) {
    VariableReceiveEventHolder::StartTrackTime();
    VariableReceiveEventHolder::InitVariableLoadEventTracking();
    for (int pauses = 0; pauses < 3; ++pauses) {
        Running().Step(30);
        Post("ApplicationPause", true);
    }
    for (int twice = 0; twice < 2; ++twice) Ombrix::Analytics::onVariablesUpdated->Invoke();
    EXPECT_EQ(Said(), R"(configurationVariablesReceived {"gameTime":1.5})");
}

class AnalyticsProviders : public EngineTest {
protected:
    static DeltaDNAManager& DeltaDNA() { return DeltaDNAManager::Instance(); }
    void StartProviders() {
        FacebookManager::sharedManager();
        SceneObject& scene = SceneObject::Create("Scene");
        AppsFlyerManager::AddTo(scene);
        OmbrixAnalyticsManager::AddTo(scene);
        DeltaDNA().StartRoutine(DeltaDNA().InitDeltaDNA());
        Frames(6);
    }
    void Deliver() {
        Running().Step(20);
        Frames(3);
    }
};

TEST_F(AnalyticsProviders, EachKeepsOnlyItsOwnAlsoOfWhatCameBeforeItsStart) {
    for (const char* name :
         {"mon_UsedBoost", "mon_UsedBoost_05", "Collect0RoundsRow_1", "AB_Test_x", "xDDNA_", "DDNA_x",
          "ProblematicMoveEvent-NeedMoreInfo", "021_FTUE_G2_R1_RoundOver", "tournament_rank_41plus"})
        AnalyticsManager::LogEvent(name);
    StartProviders();
    Deliver();

    EXPECT_THAT(NamesIn("appEvents"), AllOf(SizeIs(9), Contains("appActivated"), Not(Contains("xDDNA_"))));
    EXPECT_THAT(NamesIn("firebase"), AllOf(SizeIs(8), Not(Contains("ProblematicMoveEvent-NeedMoreInfo"))));
    EXPECT_THAT(NamesIn("appsFlyer"), ElementsAre("mon_UsedBoost_05", "021_FTUE_G2_R1_RoundOver"));
    EXPECT_THAT(NamesIn("deltaDNA"), ElementsAre("gameStarted", "mon_UsedBoost", "tournament_rank_41plus"));
    EXPECT_THAT(NamesIn("appAnalytics"),
                UnorderedElementsAre("mon_UsedBoost", "Collect0RoundsRow_1", "tournament_rank_41plus", "SessionStart",
                                     "InstallAttribution"));
    ASSERT_THAT(PlayFabManager::PendingEvents(), SizeIs(1));
    EXPECT_EQ(PlayFabManager::PendingEvents()[0].EventName, "AB_Test_x");
}

TEST_F(AnalyticsProviders, EachGetsItsOwnFormAndOneFailureStopsNoOther) {
    StartProviders();
    AnalyticsManager::LogEvent("ad_rv_completed_1", 2.5f, {{"i", 3}, {"f", 2.5f}, {"b", true}});
    EXPECT_EQ(RecordsIn("appEvents").back()["value"], 2.5);
    EXPECT_EQ(ParametersIn("appsFlyer", "ad_rv_completed_1").Dump(), R"({"i":"3","f":"2.5","b":"True"})");

    AnalyticsManager::LogEvent("ad_rv_completed_3", {{"none", nullptr}});
    Frames(3);
    EXPECT_EQ(ParametersIn("firebase", "ad_rv_completed_1").Dump(), R"({"i":3,"f":2.5,"b":"True"})");
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("Could not log event ad_rv_completed_3 through AppsFlyerAnalyticsProvider"), _));
    EXPECT_THAT(NamesIn("appsFlyer"), SizeIs(1));
    for (const char* stream : {"appEvents", "firebase"})
        EXPECT_EQ(ParametersIn(stream, "ad_rv_completed_3")["none"], "(null)");
}

TEST_F(AnalyticsProviders, TheSocialNetworkHearsOfTheStartAndOfEachReturn) {
    StartProviders();
    Running().SetPaused(true);
    EXPECT_THAT(NamesIn("appEvents"), ElementsAre("appActivated"));
    Running().SetPaused(false);
    EXPECT_THAT(NamesIn("appEvents"), ElementsAre("appActivated", "appActivated"));
}

TEST_F(AnalyticsProviders, AFailedDependencyCheckSkipsEveryEventWithAWarning) {
    LocalNetwork::SetCondition("firebase", Condition::Error);
    AnalyticsManager::LogEvent("before");
    Frames(3);
    LocalNetwork::SetCondition(Condition::Working);
    AnalyticsManager::LogEvent("after");
    EXPECT_THAT(NamesIn("firebase"), IsEmpty());
    EXPECT_EQ(std::ranges::count(Logged(), "Firebase failed to initialize. Skipping LogEvent"), 2);
}

TEST_F(AnalyticsProviders, EventsAreFittedToDeltaDNA) {
    const std::array<const char*, 3> cases[] = {
        {"Store_Free", "{}", ""},
        {"Store_Visited", R"({"Result":"r","StoreType":"t"})", R"(storeViewed {"storeType":"t","storeResult":"r"})"},
        {"ReviewMe", R"({"Trigger":"t","Result":"r"})", R"(reviewMe {"reviewMeTrigger":"t","reviewMeResult":"r"})"},
        {"gameFiveEnd", R"({"a":1})", "gameFiveEnd {}"},
        {"fb_mobile_level_achieved", R"({"level":4})",
         R"(levelUp {"userLevel":4,"gameTimeToLevelUp":0.0,"realTimeToLevelUp":0.0})"},
        {"subscription_Purchased", R"({"productId":"p"})", R"(subscription_Purchased {"productID":"p"})"},
        {"subscription_TrialCancelled", R"({"timeLeft":1,"timeSinceSubscribed":2})",
         R"(subscription_TrialCancelled {"timeLeft":1})"},
        {"RoundOver", R"({"RankedScores":{"Rank1":0,"Rank2":4,"Rank3":9,"Rank4":13},"IsFTUE":true})",
         R"(roundOver {"rankedScores":"rank1:0; rank2:4; rank3:9; rank4:13;","isFTUE":true})"},
        {"Ad_InterstitialConsumed", R"({"Cause":"Expired"})", ""},
        {"Ad_InterstitialConsumed", R"({"Cause":"Shown","totalGameCount":9})",
         R"(adShow {"adType":"INTERSTITIAL","adSessionCount":0,"totalGameCount":9})"},
        {"VideoWatched", R"({"Result":"dismissed"})", ""},
        {"VideoWatched", R"({"Result":"watched","Reward":"r","totalGameCount":9})",
         R"(adShow {"adType":"REWARDED_VIDEO","rewardName":"r","adSessionCount":0,"totalGameCount":9,"roundCount":0})"},
        {"Challenge_Skipped", R"({"ChallengeID":"a"})",
         R"(challengeComplete {"challengeID":"a","gameTime":0.0,"challengeCompletionMethod":"spentCoins"})"},
        {"Challenge_Complete", R"({"id":"a"})", ""},
        {"Challenge_Complete", R"({"id":"b"})",
         R"(challengeComplete {"challengeID":"b","gameTime":0.0,"challengeCompletionMethod":"playing"})"},
        {"Challenge_Recharge", "{}", R"(challengeFinishRecharging {"timeRemaining":0,"challengeRechargeMethod":""})"},
        {"ftueFunnel",
         R"({"roundScores":{"rank1":3},"randomTaps":1,"result":"r","stepNumber":"1","stepName":"s","realtimeSinceStartup":5,"funnelVersion":2})",
         R"(ftueFunnel {"stepNumber":"1","stepName":"s","realtimeSinceStartup":5,"funnelVersion":2,"result":"r","roundScores_rank1":3})"},
    };
    DeltaDNAEventFactory factory;
    for (const auto& [name, parameters, expected] : cases) {
        const auto event = factory.CreateEvent(name, Json::Parse(parameters).Members());
        EXPECT_EQ(event ? event->Name + " " + Json(event->Parameters).Dump() : "", expected) << name;
    }
    EXPECT_THROW(factory.CreateEvent("ReviewMe", {{"Trigger", "t"}}), std::out_of_range);
}

TEST_F(AnalyticsProviders, SegmentationIsPolledWithGrowingPausesUntilItIsReady) {
    ScriptedService service("deltaDNA");
    service.answer = [&](const ScriptedService::Request& request) {
        if (request.body["decisionPoint"] != "isInitialized") {
            service.requests.pop_back();
            return HttpResponse{200, "{}"};
        }
        const Json finished = service.requests.size() == 4 ? Json(true) : Json(1);
        return HttpResponse{200, R"({"parameters": {"initializationFinished": )" + finished.Dump() + "}}"};
    };
    StartProviders();
    for (int tenths = 0; tenths < 1000; ++tenths) Running().Step(0.1);
    EXPECT_THAT(service.Pauses(), ElementsAre(6, 12, 24));
    EXPECT_THAT(Logged(), Contains(StartsWith("DDNA segmentation seems to be ready!")));
}

TEST_F(AnalyticsProviders, AnImageMessageIsShownUnlessAFilterSaysNo) {
    struct NoSales : IDeltaDNAImageMessageFilter {
        std::optional<bool> ShouldDisplayImageMessageOfType(const std::optional<std::string>& type) override {
            return type == "sale" ? std::optional(false) : std::nullopt;
        }
    };
    ScriptedService service("deltaDNA");
    StartProviders();
    DeltaDNA().AddImageMessageFilter(std::make_shared<NoSales>());
    Names dismissed;
    DeltaDNA().ImageMessageDismissed.Add(this,
                                         [&](const auto& type) { dismissed.push_back(type.value_or("no type")); });
    service.AlwaysAnswer(200, R"({"actions": [{"image": 1, "parameters": {"imageMessageType": "sale"}},
        {"image": 2, "parameters": {"imageMessageType": "news"}}, {"image": 3}]})");
    DeltaDNA().RecordEvent("trigger", {});
    Frames(2);
    EXPECT_THAT(dismissed, ElementsAre("news", "no type"));
}

TEST_F(AnalyticsProviders, APurchaseIsReportedWithoutItsReceipt) {
    const services::PurchaseEventArgs purchase{"gems",   "store.gems", std::string(100, 't'), "USD", 4'990'000, "T1",
                                               "secret", "secret"};
    StartProviders();
    NotificationManager::PostNotification(nullptr, "StoreManagerProductPurchased", 5);
    NotificationManager::PostNotification(nullptr, "StoreManagerProductPurchased", purchase);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Could not fetch a StoreProduct for gems!")));
    EXPECT_EQ(
        ParametersIn("appsFlyer", "af_purchase").Dump(),
        R"({"af_currency":"USD","af_content_id":"store.gems","af_revenue":"3.493","af_param_1":"4.99","af_quantity":"1"})");
    const Json transaction = ParametersIn("deltaDNA", "transaction");
    EXPECT_EQ(transaction["transactionName"], "IAP - " + std::string(66, 't'));
    EXPECT_EQ(transaction["productsSpent"]["realCurrency"]["amount"], 499);
    EXPECT_THAT(transaction.Dump() + Join(Logged(), ""), Not(HasSubstr("secret")));

    const CatalogItem bundle{.Bundle = CatalogItemBundleInfo{{"item"}, {{"GM", 30}}}};
    EXPECT_EQ(
        DeltaDNAManager::Transaction(purchase, &bundle).at("productsReceived").Dump(),
        R"({"virtualCurrencies":[{"name":"GM","type":"VIRTUAL_CURRENCY","amount":30}],"items":[{"name":"item","type":"ITEM","amount":1}]})");
}

TEST_F(AnalyticsProviders, AttributionAndLongPausesReachOurOwnService) {
    using Data = AppsFlyerManager::Values;
    StartProviders();
    for (const Data& data :
         {Data{}, Data{{"af_status", "Non-organic"}}, Data{{"af_status", "Non-organic"}, {"media_source", "poster"}}})
        AppsFlyerTrackerCallbacks::OnReceivedConversionData->Invoke(data);
    for (const int seconds : {299, 301}) {
        Running().SetPaused(true);
        Clock::SetUtcNow(Clock::UtcNow() + std::chrono::seconds(seconds));
        Running().SetPaused(false);
        Running().Step(seconds);  // in a window, the first frame is as long as the break
    }
    Deliver();
    Frames(10);
    Names said;
    for (const Json& record : RecordsIn("appAnalytics"))
        said.push_back(record["parameters"]["AttributionSource"].Or(record["parameters"]["SessionType"].ToText()));
    EXPECT_THAT(said, UnorderedElementsAre("Launch", "Organic", "poster", "Resume"));
}

TEST_F(AnalyticsProviders, OurOwnServiceHearsWhoPlaysAlsoAfterASwitchOfAccounts) {
    StartProviders();
    for (const char* account : {"first", "second"}) {
        PlayFabManager::ReloginLoginWithCustomID(account, true, {});
        Wait(0.5);
        EXPECT_EQ(Preferences::GetString("Ombrix.AnalyticsService.storedPlayerId"), PlayFabManager::PlayFabId());
    }
}

using AnalyticsOnStage = TableStage;

TEST_F(AnalyticsOnStage, APlayedGameIsInTheStreamsAndNothingLeavesTheMachine) {
    Names leaving;
    const auto watchNetwork = [&] {
        Http::SetTransport([&](const HttpRequest& request, const HttpReply&) { leaving.push_back(request.url); });
    };
    watchNetwork();
    SetVariable("gameEndScore_Ftue", 1);
    StartLoggedIn();
    Tap("SKIP");
    PassThreeCards();
    PlayToGameEnd();
    const int points = Game().GetPlayerGamePoints()[0];
    Wait(1);
    Restart();
    watchNetwork();
    Start();
    Wait(3);

    for (const char* stream : {"appAnalytics", "firebase", "appEvents"}) {
        SCOPED_TRACE(stream);
        Names steps;
        for (const Json& record : RecordsIn(stream))
            if (record["name"] == "ftueFunnel") steps.push_back(record["parameters"]["stepName"].ToText());
        EXPECT_THAT(steps, IsSupersetOf({"app_launch", "launch_scene", "round_1_pass_complete"}));
        EXPECT_THAT(std::set(steps.begin(), steps.end()), SizeIs(steps.size()));
        for (const char* name : {"RoundOver", "GameOver", "matchResult", "totalGames"})
            EXPECT_THAT(NamesIn(stream), Contains(name));
        EXPECT_EQ(ParametersIn(stream, "matchResult")["matchPoints"], points);
        EXPECT_EQ(ParametersIn(stream, "matchResult")["matchRounds"], 1);
    }
    const Json round = ParametersIn("appAnalytics", "RoundOver"), game = ParametersIn("appAnalytics", "GameOver");
    EXPECT_EQ(round["IsLastRound"], true);
    EXPECT_EQ(round["AiPlayerId"], "competent");
    EXPECT_EQ(round["Difficulty"], "difficultyLevel01");
    EXPECT_GT(round["GameDuration"].As<int>(), 10);
    EXPECT_EQ(game["RankedScores"].Dump(), round["RankedScores"].Dump());
    EXPECT_EQ(game["PlayerRank"], ParametersIn("appAnalytics", "matchResult")["matchRank"]);
    EXPECT_EQ(ParametersIn("deltaDNA", "gameOver")["completedGameCount"], game["CompletedGameCount"]);
    EXPECT_EQ(ParametersIn("firebase", "App_Launch")["Connectivity"], "Online");

    EXPECT_THAT(NamesIn("appAnalytics"), Each(Not(AnyOf("App_Launch", HasSubstr("_FTUE_")))));
    EXPECT_THAT(NamesIn("deltaDNA"), Each(Not(AnyOf("App_Launch", "GameOver", StartsWith("Gameplay_game")))));
    EXPECT_THAT(NamesIn("appsFlyer"),
                AllOf(Contains("Eng_GamesCompleted_01"),
                      Each(AnyOf(HasSubstr("_FTUE_"), StartsWith("Gameplay_game"), StartsWith("Eng_Games")))));
    for (const char* once : {"003_FTUE_R1_StartPass", "010_FTUE_G1_GameOver", "configurationVariablesReceived"})
        EXPECT_EQ(std::ranges::count(NamesIn("firebase"), once), 1) << once;

    std::string written = Join(Logged(), "\n");
    for (const char* stream :
         {"appAnalytics", "appPerformanceMetrics", "appEvents", "appsFlyer", "deltaDNA", "firebase"})
        written += Json(RecordsIn(stream)).Dump();
    const std::string customId = Preferences::GetString("authorizationCustomID");
    ASSERT_THAT(customId, Not(IsEmpty()));
    EXPECT_EQ(written.find(customId), std::string::npos);
    EXPECT_THAT(leaving, IsEmpty());
}

}  // namespace
