#include "analytics/analytics_manager.h"
#include "analytics/system_info_manager.h"
#include "backend/account_keys.h"
#include "backend/account_records.h"
#include "backend/manager/outbox.h"
#include "backend/manager/requests.h"
#include "backend/script_records.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/date_utils.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"

using namespace play_fab;

namespace {

constexpr float kNextLoadSeconds = 2;

struct SyncLoop {
    RoutineHandle syncCoroutine;
    bool syncNow = false, isPaused = false;
    bool isExchanging = false;  // a load or a pass; they take turns, since both carry the pending changes
    bool hasMissedPass = false;
    bool hasMissedLoad = false;  // a pass brings neither gems nor goods, so one that gets through is followed by a load
    bool hasMissedGoods = false;
    TimerHandle nextLoad;
    std::vector<Callback> syncNotificationHandlers;
};
Global<SyncLoop> loop;

// What went out with a load or a pass. Only that is confirmed by the answer.
struct Sent {
    LeagueInfo progressBeforeUpdate = Store::leagueInfo();
    Store::Ids challenges = Store::challengeQueue();
    StatisticMap highScores{};
    Json::Object settings{};
    std::string statisticsId{}, sessionsId{};
    bool isBehind = false;  // an old parcel went again, and newer changes may wait behind it
};

struct EventsToRecordResult {
    std::vector<EventToRecord> events;
    JSON_FIELDS(events)
};

void Post(std::string_view name, std::any data = {}) {
    NotificationManager::PostNotification(&PlayFabManager::sharedManager(), name, std::move(data));
}

// --- What is sent

Json KeysAndValues(const StatisticMap& values) {
    Json list = Json::List();
    for (const auto& [name, value] : values) list.Add(Json::Object{{"key", name}, {"value", value}});
    return list;
}

Json Progress(const Sent& sent) {
    const League* league = sent.progressBeforeUpdate.current();
    const LeagueType type = league ? league->type : LeagueType::difficultyLevel01;
    return Json::Object{{"leagueType", EnumName(type)},
                        {"leagueMedals", sent.progressBeforeUpdate.medalCount},
                        {"leagueIndex", static_cast<int>(type)},
                        {"challenges", Json::From(sent.challenges)}};
}

void AddStatistics(Json::Object& parameters, Sent& sent) {
    Outbox& outbox = Outbox::Shared();
    sent.isBehind = outbox.HasSealedStatistics() || outbox.HasSealedSessions();
    if (const Outbox::StatisticsParcel* parcel = outbox.NextStatistics()) {
        parameters["stats"] = KeysAndValues(parcel->values);
        parameters["statsId"] = sent.statisticsId = parcel->id;
    }
    for (const auto& [name, value] : Store::highScoreQueue())
        sent.highScores[name] = PlayFabManager::GetHighScoreStatistic(name);
    if (!sent.highScores.empty()) parameters["highScores"] = KeysAndValues(sent.highScores);
}

// The first, the second and the last of them; the second counts for all between.
Json CompressedSessions(std::vector<Session> sessions) {
    std::ranges::sort(sessions, {}, &Session::date);
    Json list = Json::List();
    for (std::size_t i = 0, n = sessions.size(); i < n; ++i) {
        if (i > 1 && i < n - 1) continue;
        list.Add(Json::Object{{"date", FormatDate(sessions[i].date, "yyyy'-'MM'-'dd'T'HH':'mm':'ss'.'fff'Z'")},
                              {"count", i == 1 && n >= 3 ? n - 2 : 1}});
    }
    return list;
}

Json::Object LoadParameters(Sent& sent) {
    Json::Object parameters{{"bundleVersion", Ombrix::SystemInfoManager::BundleVersion()},
                            {"clientVersion", PlayFabManager::clientVersion()},
                            {"isNewAccount", connection->isNewAccount},
                            {"challenges", Progress(sent)}};
    AddStatistics(parameters, sent);
    return parameters;
}

Json::Object SyncParameters(Sent& sent) {
    Json::Object parameters;
    sent.settings = Store::settingsQueue();
    if (!sent.settings.empty()) parameters["settings"] = sent.settings;
    parameters["progress"] = Progress(sent);
    AddStatistics(parameters, sent);
    if (const Outbox::SessionsParcel* parcel = Outbox::Shared().NextSessions()) {
        const Session* first = Store::sessionQueue().data();
        parameters["sessions"] = CompressedSessions({first, first + parcel->count});
        parameters["sessionsId"] = sent.sessionsId = parcel->id;
    }
    return parameters;
}

// --- What comes back

// Whoever is further along is right.
void TakeExperience(const StatisticMap& statistics) {
    const int level = std::max(1, ValueOf(statistics, "experienceLevel"));
    const int points =
        LevelManager::CheckExpByOverflowSync(ValueOf(statistics, "experiencePoints"), level, "SyncjPlayFabData");
    SessionInfo& info = Store::sessionInfo();
    const std::pair here{info.experienceLevel, info.experiencePoints}, there{level, points};
    connection->hasHeardStatistics = true;
    if (here > there) PlayFabManager::UpdatePlayerExperience();
    if (here >= there) return;
    Change(info).experienceLevel = level;
    info.experiencePoints = points;
    if (level > here.first) Post(LevelManager::LevelUpdatedNotificaton);
    Post(LevelManager::ExperienceUpdatedNotifiation);
}

void UpdateStatistics(const Sent& sent, const StatisticMap& statistics) {
    Outbox::Shared().ConfirmStatistics(sent.statisticsId, statistics);
    for (const auto& [name, value] : sent.highScores)
        if (statistics.contains(name) && ValueOf(Store::highScoreQueue(), name) <= value)
            Change(Store::highScoreQueue()).erase(name);
    TakeExperience(statistics);
}

void UpdateSettings(const Sent& sent, const Json::Object& settings) {
    Change(Store::settings()) = settings;
    for (const auto& [name, value] : sent.settings)
        if (const Json* pending = Store::settingsQueue().Find(name); pending && *pending == value)
            Change(Store::settingsQueue()).erase(name);
}

void UpdateChallenges(const Sent& sent, const LeagueProgress& progress) {
    if (Store::leagueInfo() != sent.progressBeforeUpdate) return;
    Store::SetLeagueInfo({LeagueManager::ParseLeagueType(progress.leagueType), progress.leagueMedals});
    std::erase_if(Change(Store::challengeQueue()), [&](const std::string& id) { return Has(sent.challenges, id); });
    Change(Store::completedChallenges()) = progress.completedChallenges;
    Post(LeagueManager::LeagueProgressUpdated, LeagueManager::LeagueProgressNotification());
}

void UpdateSessions(const Sent& sent, const Sessions& sessions) {
    Outbox::Shared().ConfirmSessions(sent.sessionsId);
    SessionInfo& info = Change(Store::sessionInfo());
    info.count = sessions.count;
    info.firstSession = sessions.firstSession.value_or(info.firstSession);
    info.lastSession = sessions.lastSession.value_or(info.lastSession);
}

Json EntryOf(const UserDataMap& userData, std::string_view key) {
    const UserDataRecord* record = userData.Find(key);
    return record ? Json(record->Value) : Json();
}

void LoadSessions(const UserDataMap& userData) {
    SessionInfo& info = Change(Store::sessionInfo());
    // Whether the cloud's count includes an unconfirmed parcel, only the next pass can tell.
    if (!Outbox::Shared().HasSealedSessions()) info.count = EntryOf(userData, "sessionCount").Or(info.count);
    info.firstSession = EntryOf(userData, "firstSession").Or(info.firstSession);
    info.lastSession = EntryOf(userData, "lastSession").Or(info.lastSession);
}

void LoadCurrencies(const CurrencyMap& currencies) {
    Change(Store::currencies()) = currencies;
    for (const auto& [code, balance] : currencies) Post(PlayFabManager::CurrencyUpdatedNotification, code);
}

void LoadLeague(const Sent& sent, const UserDataMap& userData) {
    const Json name = EntryOf(userData, "leagueType");
    if (name.IsNull() || Store::leagueInfo() != sent.progressBeforeUpdate) return;
    const LeagueInfo league(LeagueManager::ParseLeagueType(name.ToText()), EntryOf(userData, "leagueMedals").As<int>());
    DebugLog(Format("Updating league from {0} to {1}", Store::leagueInfo().currentId, league.currentId));
    DebugLog(Format("datastore medal count is {0}, leaguemanager medal count is {1} server medal count is {2}",
                    Store::leagueInfo().medalCount, LeagueManager::Info().medalCount, league.medalCount));
    Store::SetLeagueInfo(league);
    Post(LeagueManager::LeagueFullUpdated, LeagueManager::LeagueProgressNotification());
}

void LoadChallenges(const UserDataMap& userData) {
    Change(Store::completedChallenges()) =
        Json::Parse(EntryOf(userData, "collectedChallenges").Or("[]")).As<Store::Ids>();
}

// Each of these returns whether the cloud has confirmed anything. One part that makes no sense doesn't stop the others.

bool TakeLoadAnswer(const Sent& sent, const ExecuteCloudScriptResult& answer) {
    if (answer.Error) {
        Log::Error(Format("Error executing onClientLogin: {0}", Json::From(answer).Dump()));
        return false;
    }
    DebugLog("onClientLogin succeeded: " + answer.FunctionResult.Dump());
    const auto result = answer.FunctionResult.As<OnClientLoginResult>();
    constexpr const char* where = "onClientLogin2";
    if (result.UserData) Guard(where, [&] { LoadSessions(*result.UserData); });
    if (result.UserVirtualCurrency) LoadCurrencies(*result.UserVirtualCurrency);
    if (result.UserData) Guard(where, [&] { LoadLeague(sent, *result.UserData); });
    if (result.UserData) Guard(where, [&] { LoadChallenges(*result.UserData); });
    if (result.OffersCatalog) Change(Store::offersCatalog()) = *result.OffersCatalog;
    if (result.UserInventory) PlayFabManager::UpdateInventory(*result.UserInventory);
    if (result.Statistics) UpdateStatistics(sent, *result.Statistics);
    Post(PlayFabManager::OnClientLoginNotification, result);
    if (result.Statistics) AccountKeys::DataWasLoaded();
    return result.Statistics.has_value();
}

bool TakeSyncAnswer(const Sent& sent, const ExecuteCloudScriptResult& answer) {
    if (answer.Error) {
        Log::Error(Format("onSyncClient error: {0}\n{1}", answer.Error->Message, answer.Error->StackTrace));
        return false;
    }
    DebugLog(answer.FunctionResult.Dump());
    const auto result = answer.FunctionResult.As<OnSyncClientResult>();
    if (result.settings) UpdateSettings(sent, *result.settings);
    if (result.progress) Guard("onSyncClient", [&] { UpdateChallenges(sent, *result.progress); });
    if (result.sessions) UpdateSessions(sent, *result.sessions);
    if (result.Statistics) UpdateStatistics(sent, *result.Statistics);
    if (std::exchange(loop->hasMissedLoad, false)) PlayFabManager::StartLoadUserData({});
    if (std::exchange(loop->hasMissedGoods, false)) PlayFabManager::ReloadInventory();
    return result.Statistics && (result.sessions || sent.sessionsId.empty());
}

// --- The routines

Routine Exchange(const char* script, Json::Object (*parametersFor)(Sent&),
                 bool (*takeAnswer)(const Sent&, const ExecuteCloudScriptResult&), bool SyncLoop::*mark) {
    while (loop->isExchanging) co_await NextFrame{};
    Sent sent;
    const Json parameters = parametersFor(sent);
    const auto done = std::make_shared<WaitForPlayFabCompletion>();
    loop->isExchanging = true;
    PlayFabManager::ExecuteCloudScript(script, parameters, [=](const ExecuteCloudScriptResult& answer) {
        loop->isExchanging = false;
        done->Complete();
        bool& hasMissed = (*loop).*mark;
        hasMissed = true;  // unless the answer can be read
        hasMissed = !takeAnswer(sent, answer);
        if (!hasMissed && sent.isBehind) loop->syncNow = true;
    });
    co_await done;
}

Routine SyncCoroutine() {
    while (true) {
        const double fireTime = Clock::GameTime() + PlayFabManager::SyncTime;
        while (loop->isPaused || !(loop->syncNow || Clock::HasReached(fireTime, TimeBase::Game))) co_await NextFrame{};
        loop->syncNow = false;
        co_await Exchange("onSyncClient", SyncParameters, TakeSyncAnswer, &SyncLoop::hasMissedPass);
        SyncCloudRequestQueue();
        UploadFlagsData();
        PlayFabManager::ProcessUnlockQueue();
        for (const Callback& handler : std::exchange(loop->syncNotificationHandlers, {})) Inform(handler);
        NotificationManager::PostNotification(PlayFabManager::SyncCompletedNotification);
    }
}

// Meanwhile the player sees an empty account, and what they did in it would count for nothing.
void LoadAgainSoon() {
    loop->nextLoad.Cancel();
    loop->nextLoad = Timers::After(&PlayFabManager::sharedManager(), kNextLoadSeconds, [] {
        if (AccountKeys::AwaitsLoad()) PlayFabManager::StartLoadUserData({});
    });
}

}  // namespace

bool play_fab::HasMissedPass() { return loop->hasMissedPass; }
void play_fab::ReloadAfterNextPass() { loop->hasMissedGoods = true; }

void play_fab::StartSyncLoop() { loop->syncCoroutine = PlayFabManager::sharedManager().StartRoutine(SyncCoroutine()); }

void play_fab::StopSyncLoop() {
    loop->syncCoroutine.Stop();
    if (!loop->syncNotificationHandlers.empty()) loop->syncNow = true;  // they still wait for their pass
}

void PlayFabManager::Sync(Callback handler) {
    if (handler) loop->syncNotificationHandlers.push_back(std::move(handler));
    loop->syncNow = true;
}

void PlayFabManager::SetSyncPaused(bool paused) { loop->isPaused = paused; }

void PlayFabManager::StartLoadUserData(Callback handler) {
    GetDefaultCatalog([handler = std::move(handler)](const std::vector<CatalogItem>*) {
        AuthorizationLogCommponent::Instance().AddLog("StartLoadUserData");
        sharedManager().StartRoutine(LoadUserData(handler));
    });
}

Routine PlayFabManager::LoadUserData(Callback handler) {
    AuthorizationLogCommponent::Instance().AddLog("onClientLogin");
    co_await Exchange("onClientLogin2", LoadParameters, TakeLoadAnswer, &SyncLoop::hasMissedLoad);
    if (AccountKeys::AwaitsLoad()) LoadAgainSoon();
    if (handler) AuthorizationLogCommponent::Instance().AddLog("onClientLogin Finished, go back");
    Inform(handler);
    GetPlayerTags([](const GetPlayerTagsResult* result, const PlayFabError*) {
        if (result) Store::SetPlayerTags(result->Tags);
        GetPlayerEvents({});
    });
}

void PlayFabManager::GetPlayerEvents(Callback handler) {
    constexpr const char* script = "getEventsToRecord";
    ExecuteCloudScript(script, Json::Object(), [handler = std::move(handler)](const ExecuteCloudScriptResult& result) {
        if (result.Error) {
            Log::Error(Format("getEventsToRecord error: {0}\n{1}", result.Error->Message, result.Logs.Dump()));
        } else {
            Guard(script,
                  [&] { AnalyticsManager::LogRemoteEvents(result.FunctionResult.As<EventsToRecordResult>().events); });
        }
        Inform(handler);
    });
}

int PlayFabManager::clientVersion() {
    unsigned short first = 0, second = 0, third = 0;
    const std::string version = Ombrix::SystemInfoManager::BundleVersion();
    if (std::sscanf(version.c_str(), "%hu.%hu.%hu", &first, &second, &third) < 3) return 0x10501;
    return first << 16 | second << 8 | third;
}
