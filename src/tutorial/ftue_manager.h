#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;
class IWindowManager;
class TutorialManager;

// Leads a new player through the first screens. It answers as for a player who is past them.
class FtueManager {
public:
    static bool IsFtueNow() { return false; }
    static bool NeedShowStepNewGame() { return false; }
    static bool NeedSelectedTakeReward() { return false; }
    static bool NeedPushFreeChallenge() { return false; }
    static bool NeedEnterName() { return false; }
    static bool NeedTakeLeague() { return false; }

    static void SetEndFtue() {}
    static void SetEndShowStepNewGame() {}
    static void SetEndNeedSelectedTakeReward() {}
    static void SetEndNeedPushFreeChallenge() {}
    static void SetEndNeedEnterName() {}
    static void SetEndNeedTakeLeague() {}
    static void StopFlags() {}

    static void CanShowFtue() {}  // switches it on

    void Initialize(IWindowManager&, TutorialManager&, IStatisticsManager&) { LogUtils::Log("Initialize Ftue", "red"); }
};
