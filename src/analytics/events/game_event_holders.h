#pragma once

#include "engine/core.h"
#include "engine/system/json.h"
#include "foundation/core/sender.h"

class IStatisticsManager;
struct GameEndEventArgs;
struct Notification;
struct RoundAndGameOverAnalyticsData;

// Each of these turns what happens in play into analytics events, from its making to its end.

// The result of a game, and how many there have been.
class GamePlayAnalyticEventHolder : public Trackable {
public:
    explicit GamePlayAnalyticEventHolder(IStatisticsManager& statisticsManager);

private:
    void OnGameEnd(Sender, const GameEndEventArgs& args);
    void TrackGameCompletation() const;

    Ref<IStatisticsManager> _statisticsManager;
};

class PowerUpAnalyticsEventHolder : public Trackable {
public:
    explicit PowerUpAnalyticsEventHolder(IStatisticsManager& statisticsManager);

private:
    void OnPositiveIncrementStatistic(const std::string& key, int delta);

    Ref<IStatisticsManager> _statisticsManager;
};

// Milestones of the lifetime statistics and of the level, and what the screens after a game report.
class StatisticAnalyticEventHolder : public Trackable {
public:
    explicit StatisticAnalyticEventHolder(IStatisticsManager& statisticsManager);
    void Dispose();  // stops following the statistics

private:
    void SendMilestoneEvents(const std::string& key, int delta);
    void SendWinInRoundsEvent(const std::string& key, std::int64_t);
    void SendGameOverEvent(const Notification& notification);
    void SendWatchRvAttemptEvent(const Notification& notification);
    void SendLevelEvents(const Notification&);

    Ref<IStatisticsManager> _statisticsManager;
};

class ChallengeAnalyticsHolder : public Trackable {
public:
    static constexpr const char* ChallengeCompletionMethodPlaying = "playing";
    static constexpr const char* ChallengeCompletionMethodSpentCoins = "spentCoins";

    ChallengeAnalyticsHolder();

private:
    void OnSendCompleteChallenge(const Notification& notification);
    void OnChallengePurchased(const Notification& notification);
};

// Lowest first.
struct RankedScoresAnalytic {
    int Rank1 = 0, Rank2 = 0, Rank3 = 0, Rank4 = 0;
    JSON_FIELDS(Rank1, Rank2, Rank3, Rank4)
};

// A summary of every round, and of the game after its last.
class RoundAndGameOverAnalytics : public Trackable {
public:
    explicit RoundAndGameOverAnalytics(IStatisticsManager& statisticsManager);

private:
    void RoundOverTrackingEvent(const Notification& notification);
    void SendAnalyticsRoundOver(const RoundAndGameOverAnalyticsData& data) const;
    void SendAnalyticsGameOver(const RoundAndGameOverAnalyticsData& data) const;

    Ref<IStatisticsManager> _statisticsManager;
};
