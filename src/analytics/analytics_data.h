#pragma once

#include <string>
#include <vector>

// The data of "FtueStepNotification".
struct FtueAnalyticData {
    int RoundNumber = 0;  // 0 outside a game
    std::string EventSource, SceneName;
};

struct RoundAndGameOverAnalyticsData {
    static constexpr const char* NotificationName = "RoundAndGameOverAnalyticsNotification";

    std::vector<int> listRoundScore, listGameScore;  // lowest first
    bool isLastRound = false;
    int playerRank = 0;  // 0 is first
};
