#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

class IStatisticsManager;

namespace Tournament {

struct TournamentPlayerData;

struct TournamentAnalyticsPlayerPrefsGlossary {
    static constexpr const char *CREDITS_SPET = "ts_a:cs", *USED_POWER_UP = "ts_a:upu", *TIME_SPENT = "ts_a:tp",
                                *JOINT_COUNT = "ts_a:jc";
};

// Counts something from the join of a tournament on, and sums it over the season.
class BaseTournmanetMonitoring : public Trackable {
public:
    BaseTournmanetMonitoring();
    std::string EventName() const { return TypeName(typeid(*this)); }

protected:
    virtual void JoinTournamentListener() = 0;

    int counter = 0, accumulativeCounter = 0;
};

// The same, with both numbers kept on the device.
class SavingTournamentAnalytics : public BaseTournmanetMonitoring {
public:
    virtual void IncrementAccumulativeValue();
    virtual void ResetAccumulativeValue();
    virtual std::string SavedKey() const = 0;
    virtual int MonitoringValue() const { return counter; }
    virtual int AccumulativeValue() const { return accumulativeCounter; }

    void UploadSavedData(int saved) { counter = saved; }
    void SetAccumulativeValue(int value) { accumulativeCounter = value; }
    std::string SavingData() const { return ToText(counter); }
};

struct TournamentAnalyticStorage {
    static constexpr const char* AccumulativeValuePostfix = ":acc";

    static void SaveAnalyticProgression(const SavingTournamentAnalytics& monitor);
    static void SaveAnalyticAccumulation(const SavingTournamentAnalytics& monitor);
    static void UploadSavedAnalyticProgression(SavingTournamentAnalytics& monitor);
    static void UploadSavedAnalyticAccumulation(SavingTournamentAnalytics& monitor);
};

// The events about a collected tournament and a finished season. Before RunAnalytics, all that is counted is 0.
class TournamentAnalytics {
public:
    static constexpr const char* TournamentResultEventName = "tournament_Result";
    static constexpr const char* TournamentRankEventName = "tournament_rank_";
    static constexpr const char* TournamentSeasonResultEventName = "season_Crown_Result";
    static constexpr const char* TournamentSeasonResultEventNameWithLower = TournamentSeasonResultEventName;
    static constexpr const char* TournamentFinalRankParamName = "finalRank";
    static constexpr const char* TournamentFinalPointsParamName = "finalPoints";
    static constexpr const char* TournamentTimeSpentParamName = "timeSpent";
    static constexpr const char* TournamentPowerUpsUsedParamName = "powerUpsUsed";
    static constexpr const char* TournamentCoinsSpentParamName = "coinsSpent";
    static constexpr const char* TournamentFinalCrownPointsParamName = "finalCrownPoints";
    static constexpr const char* TournamentsNumberParamName = "tournaments";

    static void RunAnalytics(IStatisticsManager& statisticsManager);          // only the first call counts
    static void LogTournamentResult(const TournamentPlayerData& playerData);  // and adds it to the season's sums
    static void LogTournamentRank(const TournamentPlayerData& playerData);
    static void LogSeasonCrownResult();  // and clears the sums
    static void BeginSeason();           // with cleared sums, whether or not the last one's end was logged
    static std::string ConcatenateEventWithRank(int rank);

    // Names and values in turn.
    static Json::List GetTournamentResultParams(const TournamentPlayerData& playerData);
    static Json::List GetTournamentRankParams(const TournamentPlayerData& playerData);
    static Json::List GetTournamentSeasonResultParams();

private:
    static void RestoreMonitors();

    static inline Global<OrderedMap<std::string, std::shared_ptr<SavingTournamentAnalytics>>> monitorings;
    static inline Global<bool> s_alreadyRunned;
};

}  // namespace Tournament

using Tournament::TournamentAnalytics;
