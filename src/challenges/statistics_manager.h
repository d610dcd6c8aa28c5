#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager : public Trackable {};

// The player's statistics. Nothing is counted.
class StatisticsManager : public IStatisticsManager {
public:
    void Initialize() { LogUtils::Log("Initialize statisticmanager", "red"); }
};
