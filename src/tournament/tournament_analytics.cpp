#include "tournament/tournament_analytics.h"

#include "analytics/analytics_manager.h"
#include "backend/account_keys.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "challenges/statistics/statistics_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_managers.h"
#include "foundation/util/extensions.h"
#include "foundation/util/game_play_tick_timer.h"
#include "round/powerups/powerup_manager.h"
#include "tournament/tournament_manager.h"
#include "tournament/tournament_season.h"

namespace Tournament {
namespace {

using Glossary = TournamentAnalyticsPlayerPrefsGlossary;
using Storage = TournamentAnalyticStorage;

const AccountKeys analyticsKeys({"ts_a:cs", "ts_a:cs:acc", "ts_a:upu", "ts_a:upu:acc", "ts_a:tp", "ts_a:tp:acc",
                                 "ts_a:jc", "ts_a:jc:acc"});

void Trace(const std::string& line) { TournamentAnalyticsLog::Instance().AddLog("[TournamentAnalytics] " + line); }

void Send(const std::string& event, const Json::List& parameters) {
    const EventParameters values = AnalyticsManager::Parameters(parameters);
    AnalyticsManager::LogEvent(event, values);
    AnalyticsLogManager::Instance().AddTournamnetFBAnalytics(event, values.ToJson().Members());
}

std::string Listed(const Json::List& parameters) {
    std::string text;
    for (const Json& item : parameters) text += item.ToText() + " ";
    return text;
}

int StoredNumber(const std::string& key) { return ParseInt(Preferences::GetString(key)).value_or(0); }

class CoinsSpentMonitoring : public SavingTournamentAnalytics {
public:
    explicit CoinsSpentMonitoring(IStatisticsManager& statistics) : _statistics(statistics) {}
    std::string SavedKey() const override { return Glossary::CREDITS_SPET; }
    int MonitoringValue() const override { return SpentEver() - counter; }

private:
    int SpentEver() const { return _statistics->GetStatisticByKey(StatisticsKeysHolder::TOTAL_SPENT_GEMS_KEY); }
    void JoinTournamentListener() override {
        counter = SpentEver();
        Storage::SaveAnalyticProgression(*this);
        Trace(Format("CoinsSpentMonitoring initial coins onJoinTournament: {0}", counter));
    }

    Ref<IStatisticsManager> _statistics;
};

// Counts from 0 in every tournament, while the player is in it.
class TallyMonitoring : public SavingTournamentAnalytics {
protected:
    void Begin(const char* line) {
        counter = 0;
        Preferences::DeleteKey(EventName());
        Storage::SaveAnalyticProgression(*this);
        Trace(Format(line, counter, accumulativeCounter));
    }
    void Count(const char* line) {
        if (!TournamentManager::Instance().IsJoinedToTournament()) return;
        ++counter;
        Storage::SaveAnalyticProgression(*this);
        Trace(Format(line, counter));
    }
};

class PowerUpsSpentMonitoring : public TallyMonitoring {
public:
    PowerUpsSpentMonitoring() {
        for (const auto type : {PowerupType::None, PowerupType::PointBlocker, PowerupType::ReDeal})
            NotificationManager::AddObserver(PowerupManager::BalanceUpdatedNotification(type), this,
                                             [this](const Notification&) { Count("UsedPowerUpListener count: {0}"); });
    }
    std::string SavedKey() const override { return Glossary::USED_POWER_UP; }

private:
    void JoinTournamentListener() override {
        Begin("PowerUpsSpentMonitoring initial use onJoinTournament: {0} accumulated: {1}");
    }
};

class TimeSpentMonitoring : public TallyMonitoring {
public:
    TimeSpentMonitoring() {
        GamePlayTickTimer::Instance().AddTickListener({this, [this] { Count("TimerTickListener minutes: {0}"); }}, 60,
                                                      true);
    }
    std::string SavedKey() const override { return Glossary::TIME_SPENT; }

private:
    void JoinTournamentListener() override {
        Begin("TimeSpentMonitoring initial minutes onJoinTournament: {0} accumulated: {1}");
    }
};

// Its count is the season's sum. Both keys are written, and the plain one is believed.
class JoinTournamentMonitoring : public SavingTournamentAnalytics {
public:
    std::string SavedKey() const override { return Glossary::JOINT_COUNT; }
    int AccumulativeValue() const override { return counter; }
    void IncrementAccumulativeValue() override {}
    void ResetAccumulativeValue() override {
        counter = 0;
        Storage::SaveAnalyticProgression(*this);
        SavingTournamentAnalytics::ResetAccumulativeValue();
    }

private:
    void JoinTournamentListener() override {
        ++counter;
        Storage::SaveAnalyticProgression(*this);
        Storage::SaveAnalyticAccumulation(*this);
        Trace(Format("JoinTournamentListener count: {0}", counter));
    }
};

}  // namespace

BaseTournmanetMonitoring::BaseTournmanetMonitoring() {
    NotificationManager::AddObserver(TournamentNotifications::TOURNAMENT_JOIN, this,
                                     [this](const Notification&) { JoinTournamentListener(); });
}

void SavingTournamentAnalytics::IncrementAccumulativeValue() {
    const int before = std::exchange(accumulativeCounter, accumulativeCounter + MonitoringValue());
    Storage::SaveAnalyticAccumulation(*this);
    Trace(Format("IncrementAccumulativeValue {0} -> {1}", before, accumulativeCounter));
}

void SavingTournamentAnalytics::ResetAccumulativeValue() {
    accumulativeCounter = 0;
    Storage::SaveAnalyticAccumulation(*this);
    Trace(Format("ResetAccumulativeValue {0}", AccumulativeValue()));
}

void TournamentAnalyticStorage::SaveAnalyticProgression(const SavingTournamentAnalytics& monitor) {
    Preferences::SetString(monitor.SavedKey(), monitor.SavingData());
}

void TournamentAnalyticStorage::SaveAnalyticAccumulation(const SavingTournamentAnalytics& monitor) {
    Preferences::SetString(monitor.SavedKey() + AccumulativeValuePostfix, ToText(monitor.AccumulativeValue()));
}

void TournamentAnalyticStorage::UploadSavedAnalyticProgression(SavingTournamentAnalytics& monitor) {
    monitor.UploadSavedData(StoredNumber(monitor.SavedKey()));
}

void TournamentAnalyticStorage::UploadSavedAnalyticAccumulation(SavingTournamentAnalytics& monitor) {
    monitor.SetAccumulativeValue(StoredNumber(monitor.SavedKey() + AccumulativeValuePostfix));
}

void TournamentAnalytics::RunAnalytics(IStatisticsManager& statisticsManager) {
    if (std::exchange(*s_alreadyRunned, true)) return;
    auto& monitors = *monitorings;
    monitors[TournamentCoinsSpentParamName] = std::make_shared<CoinsSpentMonitoring>(statisticsManager);
    monitors[TournamentPowerUpsUsedParamName] = std::make_shared<PowerUpsSpentMonitoring>();
    monitors[TournamentTimeSpentParamName] = std::make_shared<TimeSpentMonitoring>();
    monitors[TournamentsNumberParamName] = std::make_shared<JoinTournamentMonitoring>();
    RestoreMonitors();
    AccountKeys::OnSwitched->Add(nullptr, RestoreMonitors);
}

void TournamentAnalytics::RestoreMonitors() {
    for (const auto& [name, monitor] : *monitorings) {
        Storage::UploadSavedAnalyticProgression(*monitor);
        Storage::UploadSavedAnalyticAccumulation(*monitor);
    }
}

void TournamentAnalytics::LogTournamentResult(const TournamentPlayerData& playerData) {
    const Json::List parameters = GetTournamentResultParams(playerData);
    const TournamentManager& manager = TournamentManager::Instance();
    Trace(Format("LogTournamentResult {0} totalCrownPoints: {1} totalCrowns: {2}", Listed(parameters),
                 manager.CrownPoints(), manager.GetTotalEarnedCrownsInSeason()));
    Send(TournamentResultEventName, parameters);
    for (const auto& [name, monitor] : *monitorings) monitor->IncrementAccumulativeValue();
}

void TournamentAnalytics::LogTournamentRank(const TournamentPlayerData& playerData) {
    const std::string name = ConcatenateEventWithRank(playerData.place);
    const Json::List parameters = GetTournamentRankParams(playerData);
    Trace("LogTournamentRank " + name + " " + Listed(parameters));
    Send(name, parameters);
}

void TournamentAnalytics::LogSeasonCrownResult() {
    const Json::List parameters = GetTournamentSeasonResultParams();
    Trace("LogSeasonCrownResult " + Listed(parameters));
    Send(TournamentSeasonResultEventName, parameters);
    BeginSeason();
}

void TournamentAnalytics::BeginSeason() {
    for (const auto& [name, monitor] : *monitorings) monitor->ResetAccumulativeValue();
}

std::string TournamentAnalytics::ConcatenateEventWithRank(int rank) {
    int first = 4;
    if (rank < first) return Format("{0}0{1}", TournamentRankEventName, rank);
    for (const int last : {5, 10, 20, 30, 40}) {
        if (rank <= last) return Format("{0}{1:D2}_{2:D2}", TournamentRankEventName, first, last);
        first = last + 1;
    }
    return Format("{0}{1}plus", TournamentRankEventName, first);
}

Json::List TournamentAnalytics::GetTournamentResultParams(const TournamentPlayerData& playerData) {
    Json::List parameters = GetTournamentRankParams(playerData);
    parameters.insert(parameters.begin(), {TournamentFinalRankParamName, playerData.place});
    return parameters;
}

Json::List TournamentAnalytics::GetTournamentRankParams(const TournamentPlayerData& playerData) {
    Json::List parameters{TournamentFinalPointsParamName, playerData.score};
    for (const char* name :
         {TournamentCoinsSpentParamName, TournamentPowerUpsUsedParamName, TournamentTimeSpentParamName}) {
        const auto* monitor = monitorings->Find(name);
        parameters.insert(parameters.end(), {name, monitor ? (*monitor)->MonitoringValue() : 0});
    }
    return parameters;
}

Json::List TournamentAnalytics::GetTournamentSeasonResultParams() {
    Json::List parameters{TournamentFinalCrownPointsParamName, TournamentSeason::FinalCrownPoints()};
    for (const char* name : {TournamentTimeSpentParamName, TournamentsNumberParamName, TournamentCoinsSpentParamName,
                             TournamentPowerUpsUsedParamName}) {
        const auto* monitor = monitorings->Find(name);
        parameters.insert(parameters.end(), {name, monitor ? (*monitor)->AccumulativeValue() : 0});
    }
    return parameters;
}

}  // namespace Tournament
