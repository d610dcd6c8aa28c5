#pragma once

#include <string_view>

class IStatisticsManager;

// The game's side of analytics. Only the launch and new games are reported.
class AnalyticsManager {
public:
    void Initialize(IStatisticsManager& statisticsManager);

    static void Log_Launch();
    static void SendAnalyticsGameMode(std::string_view leagueId, std::string_view gameModeName);
    static void SendAnalyticsDifficultyUnlocked(std::string_view /*leagueId*/) {}
    static void SendAnalyticsSkillCheckRound(bool /*isCorrect*/, std::string_view /*cards*/) {}
};
