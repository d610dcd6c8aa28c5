#include "backend/account_records.h"
#include "backend/manager/outbox.h"
#include "backend/manager/requests.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"

using namespace play_fab;

namespace {

Global<std::vector<WriteClientPlayerEventRequest>> pendingEvents;

void WriteEvent(const WriteClientPlayerEventRequest& request, Reply<EmptyResult> handler) {
    Send("WritePlayerEvent", Json::From(request), std::move(handler));
}

}  // namespace

int PlayFabManager::GetStatistic(std::string_view key) {
    return Sum(ValueOf(Store::statistics(), key), ValueOf(Store::statisticsQueue(), key));
}

void PlayFabManager::IncrementStatistic(std::string_view key, int value) {
    Outbox::Shared();
    int& pending = Change(Store::statisticsQueue())[std::string(key)];
    pending = Sum(pending, value);
}

void PlayFabManager::SetStatisticValue(std::string_view key, int value) {
    const std::string name(key);
    Outbox::Shared().Assign(name);
    Change(Store::statistics()).erase(name);
    Change(Store::statisticsQueue())[name] = value;
}

int PlayFabManager::GetHighScoreStatistic(std::string_view key) {
    return std::max(ValueOf(Store::statistics(), key), ValueOf(Store::highScoreQueue(), key));
}

void PlayFabManager::SetHighScoreStatistic(std::string_view key, int value) {
    Change(Store::highScoreQueue())[std::string(key)] = value;
}

int PlayFabManager::sessionCount() { return Sum(Store::sessionInfo().count, std::ssize(Store::sessionQueue())); }
UtcTime PlayFabManager::FirstSessionDateTime() { return Store::sessionInfo().firstSession; }

void PlayFabManager::RecordSession(UtcTime date) {
    Outbox::Shared();
    Change(Store::sessionQueue()).push_back({date});
}

int PlayFabManager::ExperienceLevel() { return Store::sessionInfo().experienceLevel; }
int PlayFabManager::ExperiencePoints() { return Store::sessionInfo().experiencePoints; }

void PlayFabManager::UpdateExperience(int level, int points) {
    SessionInfo& info = Change(Store::sessionInfo());
    info.experienceLevel = level;
    info.experiencePoints = points;
    UpdatePlayerExperience();
}

// The last value wins, so nothing goes before it is known that the account isn't further along than this device. What
// doesn't arrive is sent again by the next load or pass that finds the cloud behind.
void PlayFabManager::UpdatePlayerExperience() {
    if (!connection->hasHeardStatistics) return;
    UpdateUserStatistics({{"experiencePoints", ExperiencePoints()}, {"experienceLevel", ExperienceLevel()}},
                         [](const EmptyResult*, const PlayFabError* error) {
                             if (error) return Log::Warning("Error: " + error->ErrorMessage);
                             DebugLog("Successfully updated experience");
                         });
}

void PlayFabManager::LogLevelUp(int level, int xp) {
    ExecuteCloudScript("onLogLevelUp", Json::Object{{"level", level}, {"xp", xp}},
                       [](const ExecuteCloudScriptResult& result) {
                           if (result.Error) return Log::Error(result.Error->Message);
                           ReloadInventory();
                       });
}

void PlayFabManager::CompleteChallenge(const std::string& challengeId) {
    Change(Store::challengeQueue()).push_back(challengeId);
}

bool PlayFabManager::HasCompletedChallenge(std::string_view challengeId) {
    return Has(Store::challengeQueue(), challengeId) || Has(Store::completedChallenges(), challengeId);
}

PlayFabManager::Ids PlayFabManager::CompletedChallenges() {
    Ids ids = Store::challengeQueue();
    std::ranges::copy(Store::completedChallenges(), std::back_inserter(ids));
    return ids;
}

LeagueInfo& PlayFabManager::LeagueInfo() { return Store::leagueInfo(); }

void PlayFabManager::LeagueAddMedals(int count) {
    if (LeagueManager::IsNextLeagueAvailable()) Change(LeagueInfo()).medalCount = Sum(LeagueInfo().medalCount, count);
}

void PlayFabManager::LeagueLevelUp(const std::string& id) {
    Store::SetLeagueInfo(::LeagueInfo(id));
    NotificationManager::PostNotification(LeagueUpdatedNotification);
    Sync();
}

void PlayFabManager::LeagueReset(const std::string& current, const std::string& next) {
    Store::SetLeagueInfo({current, next, 0});
}

void PlayFabManager::LogEvent(const std::string& eventName, Json::Object args) {
    LogEvent(eventName, std::move(args), [eventName](const EmptyResult*, const PlayFabError* error) {
        if (error) return Log::Warning(Format("LogEvent: {0} => {1}", eventName, error->ErrorMessage));
        DebugLog("LogEvent: success");
    });
}

void PlayFabManager::LogEvent(const std::string& name, Json::Object parameters, Reply<EmptyResult> handler) {
    if (IsLoggedIn()) return WriteEvent({name, std::move(parameters)}, std::move(handler));
    Log::Info(Format("Attempted to send event '{0}' when not logged in, saving pending event", name));
    pendingEvents->push_back({name, std::move(parameters)});
}

const std::vector<WriteClientPlayerEventRequest>& PlayFabManager::PendingEvents() { return *pendingEvents; }
void play_fab::ForgetPendingEvents() { pendingEvents->clear(); }

void play_fab::LogPendingEvents() {
    for (const WriteClientPlayerEventRequest& request : std::exchange(*pendingEvents, {})) {
        WriteEvent(request, [name = request.EventName](const EmptyResult*, const PlayFabError* error) {
            if (!error) return Log::Info(Format("Succesfully sent pending event {0}", name));
            Log::Warning(Format("Error '{0}' while attempting to send pending event {1} ", error->ErrorMessage, name));
        });
    }
}
