#include "analytics/client/analytics_event_queue.h"
#include "analytics/client/analytics_service.h"
#include "analytics/client/client_utilities.h"
#include "analytics/client/json_file_store.h"
#include "analytics/system_info_manager.h"
#include "analytics/variable_getters.h"
#include "analytics/variable_manager.h"
#include "analytics_test.h"
#include "engine/system/preferences.h"
#include "engine/system/system.h"
#include "services/local_network.h"
#include "support/engine_test.h"

namespace {

using Ombrix::Analytics;
using Ombrix::SystemInfoManager;
using Queue = Ombrix::Internal::Analytics::AnalyticsEventQueue;
using services::Condition;
using services::LocalNetwork;
using services::LocalStream;
using testing::_;
using testing::AllOf;
using testing::Contains;
using testing::ContainsRegex;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

class AnalyticsClient : public EngineTest {
protected:
    void Register() {
        Analytics::Initialize("app");
        Frames(4);
    }
    void WaitCoarsely(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) Running().Step(0.1);
    }
    static void LogMany(int count) {
        for (int i = 0; i < count; ++i) Analytics::LogEvent("many", {{"i", i}});
    }
    static std::vector<std::string> QueueFiles() {
        return Files::List(Ombrix::StorageManager::ResolvePath(Queue::QueueStoragePath));
    }
    static void WriteQueueFile(const std::string& name, std::string_view text) {
        Files::Write(Ombrix::StorageManager::ResolvePath(Queue::QueueStoragePath) / name, text);
    }
};
using Variables = AnalyticsClient;

TEST_F(Variables, ArriveWithTheRegistrationAndServeTheNextRunBeforeIt) {
    using enum ABTestPredefinedVariable;
    EXPECT_EQ(VariableManager::GetVariable(GameEndScore_Ftue, 50), 50);
    Register();
    Restart();
    EXPECT_FALSE(Analytics::IsReady());
    EXPECT_EQ(VariableManager::GetVariable(GameEndScore_Ftue, 50), 25);
    EXPECT_EQ(VariableManager::GetVariable(ChallengeConfigId, "none"), "Default");
    EXPECT_EQ(VariableManager::GetVariable("challengeConfigId", "none"), "none");  // with a Latin c
    EXPECT_EQ(VariableManager::GetVariable(HeartsClubExpBonus, 9.0f), 0.25f);
    EXPECT_TRUE(VariableManager::GetVariable(AddTutExpEnable, false));

    Analytics::SetForceDefaultValues(true);
    EXPECT_EQ(VariableManager::GetVariable(GameEndScore_Ftue, 50), 50);
}

TEST_F(Variables, OfAnotherTypeOrFormGiveTheDefault) {
    ScriptedService service("analytics");
    service.AlwaysAnswer(
        200, R"({"variables": [{"name": "text12", "type": "Int", "value": "12"}, {"name": "untyped", "value": ""},
        {"name": "flag", "type": 3, "value": "TRUE"}, {"name": "word", "type": "Int", "value": "many"},
        {"name": "number", "type": "String", "value": 5}]})");
    Register();
    EXPECT_EQ(Analytics::GetVariable("text12", 0), 12);
    EXPECT_EQ(Analytics::GetVariable("untyped", "default"), "");
    EXPECT_TRUE(Analytics::GetVariable("flag", false));
    EXPECT_THAT(TakeErrors(), IsEmpty());

    EXPECT_EQ(Analytics::GetVariable("text12", 1.5f), 1.5f);
    EXPECT_EQ(Analytics::GetVariable("word", 7), 7);
    EXPECT_EQ(Analytics::GetVariable("number", "default"), "default");
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("for text12. Requested type 'Float' does not match actual type 'Int'"), _, _));
}

TEST_F(Variables, OfThePlayersSettingsKeepTheShippedType) {
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"),
                 R"({"analytics": {"variables": {"heartsClubExpBonus": 2, "new": 3}}})");
    Register();
    EXPECT_EQ(Analytics::GetVariable("heartsClubExpBonus", 0.5f), 2);
    EXPECT_EQ(Analytics::GetVariable("new", 0), 3);
}

TEST_F(Variables, AnAnswerReplacesAllThatWereStoredUnlessItHasNone) {
    const std::pair<const char*, std::vector<std::string>> runs[] = {
        {R"([{"name": "a", "value": "1"}, {"name": "b", "value": "2"}])", {"a | String | 1", "b | String | 2"}},
        {"[]", {"a | String | 1", "b | String | 2"}},
        {R"([{"name": "b", "value": "3"}, {"name": "b", "type": "Int", "value": 4}])", {"b | Int | 4"}},
    };
    for (const auto& [sent, stored] : runs) {
        ScriptedService service("analytics");
        service.AlwaysAnswer(200, std::string(R"({"variables": )") + sent + "}");
        std::string heard;
        Analytics::onVariablesUpdated->Add(this, [&] { heard += "updated "; });
        Analytics::onInitializationComplete->Add(this, [&] { heard += Analytics::IsReady() ? "ready" : "early"; });
        Register();
        EXPECT_EQ(heard, sent == std::string("[]") ? "ready" : "updated ready");
        Restart();
        EXPECT_EQ(Analytics::GetVariableList(), stored);
    }
}

TEST_F(Variables, TheConsolesOverridesAreKeptAndCountInDebugModeOnly) {
    VariableManager::Pin("gameEndScore", 40);
    EXPECT_TRUE(VariableManager::SetABTestDataContainer({"gameEndScore", AbTestVariableType::Int, "7"}));
    EXPECT_FALSE(VariableManager::SetABTestDataContainer({"gameEndScore", AbTestVariableType::Int, 8}));
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", 1), 40);
    VariableManager::RemoveItem("absent");
    EXPECT_EQ(Json::Parse(Preferences::GetString("DebugABTestSave")).Dump(),
              R"([{"variableName":"gameEndScore","variableType":0,"value":"7"}])");

    Restart();
    TestFlightUtility::SetIsTestFlightBuildOverride(true);
    VariableManager::Pin("gameEndScore", "remote");
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", 1), 7);
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", "default"), "default");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("variable name = gameEndScore")));
    VariableManager::RemoveItem("gameEndScore");
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", "default"), "remote");
}

TEST_F(Variables, DamagedStoresCostAnErrorEach) {
    Preferences::SetString("DebugABTestSave", "[{");
    Preferences::SetString("ombrix.internal.analytics.storedVariables", "[1]");
    Preferences::SetString("ombrix.internal.analytics.savedAttributes", "5");
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", 1), 1);
    Register();
    EXPECT_EQ(VariableManager::GetVariable("gameEndScore", 1), 50);
    EXPECT_THAT(TakeErrors(), SizeIs(3));
}

TEST_F(Variables, TheGettersValidateAndKeepTheirFirstAnswer) {
    const struct {
        std::string (*get)();
        const char* key;
        std::vector<std::pair<const char*, const char*>> cases;
    } getters[] = {
        {AB_rvOfferRefusalPenalty::GetRvOfferRefusalPenalty,
         "rvOfferRefusalPenalty",
         {{"[2, 4]", "[2, 4]"}, {"2,4", ""}, {"[]", ""}, {"[,]", ""}, {"[1,-1]", ""}, {" [1]", ""}}},
        {AB_rvOfferBaseFrequency::GetRVOfferBaseFrequency, "rvOfferBaseFrequency", {{" +07", "7"}, {"-1", ""}}},
        {AB_rvOfferDailyCap::GetRvOfferDailyCap, "rvOfferDailyCap", {{"0", "0"}, {"3000000000", ""}}},
        {AB_RVOfferAppOpen::GetRVOfferAppOpen, "rvOfferAppOpen", {{"EveryDay", "EveryDay"}, {"everyday", ""}}},
        {AB_leaguesTypeSkin::GetLeaguesTypeSkin, "leaguesTypeSkin", {{"reskinA", "reskinA"}, {"reskinB", "default"}}},
    };
    for (const auto& getter : getters)
        for (const auto& [value, expected] : getter.cases) {
            RestartWithoutQuit();
            VariableManager::Pin(getter.key, value);
            EXPECT_EQ(getter.get(), expected) << value;
            VariableManager::Pin(getter.key, getter.cases[0].first);
            EXPECT_EQ(getter.get(), expected) << value;
        }
    for (const auto& [value, expected] : {std::pair{"variantC", "disable"}, {"variantA", "variantA"}}) {
        VariableManager::Pin("typeTutorialSlides", value);
        EXPECT_EQ(AB_typeTutorialSlides::GetTypeTutorialSlides(), expected);
    }
}

TEST_F(AnalyticsClient, RegistersWithWhatItKnowsAndRetriesWithGrowingPauses) {
    ScriptedService service("analytics");
    service.answer = [&](const auto&) {
        const std::size_t attempt = service.requests.size();
        if (attempt == 8) return HttpResponse{200, "{}"};
        if (attempt == 3) return HttpResponse{200, R"({"error": {"code": 503, "error": "busy"}})"};
        return HttpResponse{attempt % 2 ? 0 : 500, "", "down"};
    };
    int failuresHeard = 0;
    Analytics::onFailInitializationComplete->Add(this, [&] { ++failuresHeard; });
    Register();
    Analytics::SetAttribute("source", "test");
    Analytics::SetPlayerId("P1");
    ASSERT_TRUE(WaitUntil(Analytics::IsReady, 100));

    EXPECT_THAT(service.Pauses(), ElementsAre(1, 2, 4, 8, 16, 30, 30));
    EXPECT_EQ(failuresHeard, 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("envelope error")));
    EXPECT_EQ(service.requests[0].url, "https://scripted.test/dev/prod");
    Json expected = Json::Object{{"applicationId", "app"},
                                 {"installationId", Analytics::InstallationId()},
                                 {"bundleId", "com.ombrix.hearts"},
                                 {"bundleVersion", System::GameVersion()},
                                 {"device", "Handheld"},
                                 {"deviceType", "Phone"},
                                 {"platform", "Android"}};
    EXPECT_EQ(service.requests.front().body.Dump(), expected.Dump());
    expected.Set("playerId", "P1");
    expected.Set("attributes", Json::Object{{"source", "test"}});
    EXPECT_EQ(service.requests.back().body.Dump(), expected.Dump());
}

TEST_F(AnalyticsClient, GivesUpOnAnAnswerThatWontGetBetter) {
    for (const auto& [status, body, code] : {std::tuple{404, "", "404"},
                                             {200, "<html>", "1000001"},
                                             {200, "null", "1000001"},
                                             {200, R"({"error": {"code": 400}})", "400"}}) {
        Restart();
        ScriptedService service("analytics");
        service.AlwaysAnswer(status, body);
        Register();
        Wait(3);
        EXPECT_THAT(service.requests, SizeIs(1));
        EXPECT_FALSE(Analytics::IsReady());
        EXPECT_THAT(TakeErrors(), Contains(HasSubstr(std::string(R"(unrecoverable error: {"code":)") + code)));
    }
    EXPECT_THAT(NamesIn("appAnalytics"), IsEmpty());
}

TEST_F(AnalyticsClient, ASilentServiceIsAskedAgain) {
    LocalNetwork::SetCondition("analytics", Condition::Silent);
    Register();
    LocalNetwork::SetCondition(Condition::Working);
    EXPECT_TRUE(WaitUntil(Analytics::IsReady, 35));
}

TEST_F(AnalyticsClient, EventsReachTheStreamInOrderUnderTheIdOfTheirTime) {
    Analytics::LogEvent("early", {{"n", 1}});
    Register();
    Analytics::SetPlayerId("P1");
    Analytics::SetPlayerId("P1");
    Wait(21);
    EXPECT_THAT(NamesIn("appAnalytics"), ElementsAre("early", "SessionStart", "PlayerId_Updated"));
    EXPECT_THAT(QueueFiles(), IsEmpty());

    const Json::List records = RecordsIn("appAnalytics");
    EXPECT_EQ(records[0]["partitionKey"], Analytics::InstallationId());
    EXPECT_THAT(
        records[0]["data"].Dump(),
        ContainsRegex(
            R"(^\{"eventName":"early","eventDate":"2025-01-15T12:00:00\.[0-9]{3}Z","eventData":\{"n":1\},"applicationId":"app",.*"platform":"Android"\}$)"));
    EXPECT_EQ(records[2]["partitionKey"], "P1");
    EXPECT_EQ(records[2]["data"]["playerId"], "P1");

    Restart();
    Register();
    Wait(16);
    EXPECT_THAT(NamesIn("appPerformanceMetrics"),
                ElementsAre("NewInstall", "AnalyticsServiceInitialization", "AnalyticsServiceInitialization"));
}

TEST_F(AnalyticsClient, WhatIsLoggedOfflineSurvivesTheQuitAndArrivesOnce) {
    LocalNetwork::SetCondition(Condition::Offline);
    Register();
    Running().SetPaused(true);
    EXPECT_THAT(QueueFiles(), ElementsAre("2025-01-15T12-00-00-0000.json"));
    Running().SetPaused(false);
    LogMany(102);
    EXPECT_THAT(QueueFiles(), ElementsAre(_, "2025-01-15T12-00-00-0001.json"));
    EXPECT_EQ(Queue::Count(), 1);

    Restart();
    WriteQueueFile("0-cut-off.json", "[\"{");
    Register();
    Wait(1);
    EXPECT_THAT(TakeErrors(), ElementsAre(_, HasSubstr("Unexpected empty file")));
    EXPECT_EQ(std::ranges::count(NamesIn("appAnalytics"), "many"), 102);
    EXPECT_THAT(QueueFiles(), IsEmpty());
}

TEST_F(AnalyticsClient, AFailingUploadBacksOffKeepsItsFileAndGoesOnWhenTheNetworkChanges) {
    ScriptedService streams("streams");
    streams.answer = [&](const ScriptedService::Request& request) {
        if (request.body["stream"] == "appAnalytics") return HttpResponse{500};
        streams.requests.pop_back();
        return HttpResponse{200};
    };
    Register();
    WaitCoarsely(216.5);
    EXPECT_THAT(streams.Pauses(), ElementsAre(1, 2, 4, 8, 16, 30, 30, 30, 30, 60, 1, 2));
    EXPECT_THAT(Logged(), Contains("LogRecords: HTTP 500"));
    WaitCoarsely(15);
    EXPECT_THAT(QueueFiles(), SizeIs(1));

    streams.AlwaysAnswer(200, R"({"failed": 1})");
    LocalNetwork::SetCondition("device", Condition::Offline);
    Frames(4);
    EXPECT_THAT(QueueFiles(), IsEmpty());
    EXPECT_THAT(Logged(), Contains("LogRecords: Failed to write 1 records"));
}

TEST_F(AnalyticsClient, WithoutAFolderToWriteInRecordsGoFromMemory) {
    Files::Write(Ombrix::StorageManager::ResolvePath(Queue::QueueStoragePath), "a file in the folder's place");
    Register();
    LogMany(250);
    Wait(21);
    EXPECT_THAT(TakeErrors(), Not(IsEmpty()));
    const Json::List records = RecordsIn("appAnalytics");
    ASSERT_THAT(records, SizeIs(251));
    EXPECT_EQ(records.back()["parameters"]["i"], 249);
    EXPECT_THAT(Queue::GetInMemoryQueue(), IsEmpty());
}

TEST_F(AnalyticsClient, OnlyTheFirstFailureOfAnOutageOfTheDiskIsLogged) {
    const Files::Path folder = Ombrix::StorageManager::ResolvePath(Queue::QueueStoragePath);
    const auto flush = [] {
        LogMany(1);
        Queue::FlushToDisk();
    };
    Register();
    for (int outage = 0; outage < 2; ++outage) {
        std::filesystem::remove_all(folder);
        Files::Write(folder, "a file in the folder's place");
        for (int time = 0; time < 3; ++time) flush();
        EXPECT_THAT(TakeErrors(), SizeIs(1));
        Files::Delete(folder);
        flush();
    }
}

TEST_F(AnalyticsClient, TheOldestGiveWayInQueuesAndStreams) {
    LocalNetwork::SetCondition(Condition::Offline);
    for (std::size_t i = 0; i < Queue::MaxFiles; ++i) WriteQueueFile(Format("2024-{0:D3}.json", i), "[]");
    Register();
    Queue::FlushToDisk();
    EXPECT_THAT(QueueFiles(),
                AllOf(SizeIs(Queue::MaxFiles), Not(Contains("2024-000.json")), Contains(StartsWith("2025"))));

    // Records that gave way during an upload aren't cleared a second time after it.
    const std::size_t uploading = Queue::GetPerformanceQueue().size();
    for (std::size_t i = 0; i < Queue::MaxRecordsInMemory; ++i)
        Queue::Add(Ombrix::Internal::Analytics::PerformanceEvent{});
    Queue::ClearPerformanceQueue(uploading);
    EXPECT_THAT(Queue::GetPerformanceQueue(),
                AllOf(SizeIs(Queue::MaxRecordsInMemory), Each(Not(HasSubstr("NewInstall")))));

    for (int i = 0; i < 8; ++i)
        LocalStream::Append("big", {Json(Json::List{i, std::string(LocalStream::kFileSize / 3, 'x')})});
    const Json::List kept = LocalStream::Read("big");
    ASSERT_THAT(kept, SizeIs(4));
    EXPECT_EQ(kept.front()[0], 4);
    EXPECT_EQ(kept.back()[0], 7);
}

TEST_F(AnalyticsClient, TheDeviceReportsEachChangeOfItsNetworkOnce) {
    EXPECT_TRUE(SystemInfoManager::IsReachable());
    int changes = 0;
    SystemInfoManager::OnReachabilityChanged->Add(this, [&] { ++changes; });
    for (const Condition condition : {Condition::Slow, Condition::Offline, Condition::Offline, Condition::Error}) {
        LocalNetwork::SetCondition(condition);
        Frames(2);
        EXPECT_EQ(SystemInfoManager::IsReachable(), condition != Condition::Offline);
    }
    EXPECT_EQ(changes, 2);
}

TEST_F(AnalyticsClient, TheDeviceIsAPhoneWithAClipboardAndAVersion) {
    EXPECT_TRUE(SystemInfoManager::IsPhone() && SystemInfoManager::IsRunTimeGooglePlay());
    EXPECT_EQ(SystemInfoManager::PlatformIdentifer(), "goog");
    std::string announced;
    SystemInfoManager::OnCopiedToClipboard->Add(
        this, [&](const std::string& text) { announced = text + System::Clipboard(); });
    SystemInfoManager::SetClipboardContents("id");
    EXPECT_EQ(announced, "idid");
    EXPECT_FALSE(SystemInfoManager::CheckMinimumBundleVersion(std::nullopt));
    EXPECT_TRUE(SystemInfoManager::CheckMinimumBundleVersiovnV2(""));
    EXPECT_FALSE(SystemInfoManager::CheckMinimumBundleVersiovnV2("900"));
}

}  // namespace
