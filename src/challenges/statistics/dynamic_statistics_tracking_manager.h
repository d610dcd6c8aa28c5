#pragma once

#include "challenges/statistics/dynamic_statistics_tracker.h"

struct Notification;

// Named stopwatches for analytics: how much play lay between two level-ups, how much a challenge took. They live in
// the back end's mirror, and count games and purchases from the first call of any of these functions on.
class DynamicStatisticsTrackingManager {
public:
    static constexpr const char* ALL_TIME = "allTime";
    static constexpr const char* LEVEL = "level";
    static constexpr const char* CHALLENGE = "challenge";
    static constexpr const char* VARIABLE_UPDATE = "variablrUpdate";
    static constexpr const char* TOURNAMENT = "tournament";
    static constexpr const char* DAILY_GOAL = "dailyGoal";
    static constexpr const char* IAP = "iap";

    static void ActivateTracker(const std::string& trackerName);  // from nothing, also if it was running
    static void ActivateAllTimeTracker();                         // unless it is running
    static void RemoveTracker(const std::string& trackerName);
    // The stored record itself, for use on the spot. Never null with the fallback.
    static DynamicStatisticsTracker* GetTracker(const std::string& trackerName, bool fallbackToAllTime);
    static std::vector<std::string> ActiveTrackerNames();
    static std::vector<DynamicStatisticsTracker*> ActiveTrackers();

private:
    static void SetUp();
    static void OnGameEnded();
    static void OnPurchaseCompleted(const Notification& notification);
};
