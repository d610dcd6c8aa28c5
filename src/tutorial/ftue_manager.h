#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;
class IWindowManager;
class TutorialManager;

// Leads a new player through the first screens. It answers as for a player who is past them.
class FtueManager {
public:
    static bool IsFtueNow() { return false; }
    static void StopFlags() {}

    static void CanShowFtue() {}  // switches it on

    void Initialize(IWindowManager&, TutorialManager&, IStatisticsManager&) { LogUtils::Log("Initialize Ftue", "red"); }
};
