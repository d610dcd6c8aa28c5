#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;

// Chooses and starts the system of challenges. None is active.
class GoalsSystemManager : public Trackable {
public:
    void Initialize(IStatisticsManager&) { LogUtils::Log("Initialize GoalsSystem", "red"); }
};

// Clears away challenges stored in an older form. None are stored.
class ChallengeUpdater {
public:
    static void CheckForClearLegacyData() {}
};
