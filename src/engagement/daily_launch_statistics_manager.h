#pragma once

#include "foundation/logging/log_utils.h"

// Counts the days on which the game is started, for statistics that aren't kept.
class DailyLaunchStatisticsManager {
public:
    static void CreateSingleton() { LogUtils::Log("Initialize DailyLaunch", "red"); }
};
