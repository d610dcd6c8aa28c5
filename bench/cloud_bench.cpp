#include "backend/account_records.h"
#include "bench.h"
#include "foundation/core/launch_scene.h"
#include "foundation/core/notification_manager.h"
#include "returning_player.h"
#include "services/cloud/cloud_session.h"

namespace {

constexpr int kGamesADay = 4;

// A player's requests, with nothing else in the frames that answer them.
class Client {
public:
    explicit Client(Program& program) : _program(program) {}

    void PlayDay() {
        Send("LoginWithCustomID",
             Json::Object{{"TitleId", services::CloudSession::TitleId(false)},
                          {"CustomId", "bench"},
                          {"CreateAccount", true},
                          {"InfoRequestParameters", Json::From(PlayFabManager::StandardInfoRequestParams())}});
        Send("GetCatalogItems", {});
        Run("onClientLogin2", Json::Object{{"challenges", Progress({})}});
        for (int game = 0; game < kGamesADay; ++game) PlayGame(game == 0);
        Run("onLogCoinReward", Json::Object{{"source", "LevelUp"}, {"amount", 4}, {"rewardId", NewId()}});
        Send("PurchaseItem", Json::Object{{"ItemId", "powerup.Redeal"}, {"Price", 4}, {"VirtualCurrency", "GM"}});
    }

    std::vector<double> costs;

private:
    void PlayGame(bool completesChallenge) {
        Json changes;
        for (int i = 0; i < 60; ++i)
            changes.Add(Json::Object{{"key", Format("SomeStatisticCount{0}", i)}, {"value", i}});
        for (int sync = 0; sync < 4; ++sync) {
            const Json::List challenges(completesChallenge && sync == 0, "ch-" + NewId());
            Run("onSyncClient",
                Json::Object{{"progress", Progress(challenges)}, {"stats", changes}, {"statsId", NewId()}});
        }
        Send("WritePlayerEvent",
             Json::Object{{"EventName", "challenge_started"}, {"Body", Json::Object{{"ID", NewId()}}}});
    }

    static Json Progress(const Json::List& challenges) {
        return Json::Object{
            {"leagueType", "difficultyLevel05"}, {"leagueIndex", 5}, {"leagueMedals", 2}, {"challenges", challenges}};
    }
    std::string NewId() { return ToText(++_ids); }

    void Run(const std::string& script, const Json& parameter) {
        Send("ExecuteCloudScript", Json::Object{{"FunctionName", script}, {"FunctionParameter", parameter}});
    }
    void Send(const std::string& request, const Json& body) {
        bool worked = false;
        costs.push_back(bench::Milliseconds([&] {
            _session.Send(request, body, [&](const services::CloudAnswer& answer) {
                worked = !answer.error && !answer.data.Contains("Error");
            });
            _program.Step(bench::kFrame);
        }));
        if (!worked) throw std::runtime_error("the cloud didn't serve " + request);
    }

    Program& _program;
    services::CloudSession _session;
    int _ids = 0;
};

void MeasureRequests() {
    const bench::ScratchHome home;
    Program program(home.Options());
    Client client(program);
    for (int day = 0; day < 365; ++day) client.PlayDay();
    client.costs.clear();
    for (int day = 0; day < 100; ++day) client.PlayDay();
    bench::Report("cloud_request_ms", bench::Percentile(client.costs, 0.5), "ms");
    bench::Report("cloud_request_p99_ms", bench::Percentile(client.costs, 0.99), "ms");
    bench::Report("cloud_request_worst_ms", std::ranges::max(client.costs), "ms");
}

void MeasureLogin() {
    const bench::ScratchHome home;
    Program program(home.Options());
    Log::PrintFrom(LogKind::Error);
    bench::BecomeReturningPlayer();
    std::int64_t begun = 0, ended = 0;
    const Trackable listener;
    Log::OnEntry().Add(&listener, [&](const LogEntry& entry) {
        if (entry.text.ends_with("authorizationService.Start1")) begun = Clock::FrameCount();
    });
    PlayFabManager::onLogin->Add(&listener, [] {});
    NotificationManager::AddObserver(PlayFabManager::LoginNotification,
                                     [&](const Notification&) { ended = Clock::FrameCount(); });
    bench::GiveConsent();
    StartApplication();
    while (ended == 0 && Clock::RealTime() < 30) program.Step(bench::kFrame);
    if (begun == 0 || ended == 0) throw std::runtime_error("the start doesn't log in");
    bench::Report("login_frames", static_cast<double>(ended - begun), "frames");
}

const bench::Measurement requests("cloud_request_p99_ms", MeasureRequests);
const bench::Measurement login("login_frames", MeasureLogin);

}  // namespace
