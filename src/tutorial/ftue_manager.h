#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;
class IWindowManager;
class TutorialManager;

// Leads a new player through the first screens. No step is due without the mark "ftue:canShowFtue", which CanShowFtue
// does not set yet.
class FtueManager {
public:
    static bool IsFtueNow() { return IsHaveFlag("ftue:allEnd"); }
    static bool NeedShowStepNewGame() { return IsHaveFlag("ftue:showNewGame"); }
    static bool NeedSelectedTakeReward() { return IsHaveFlag("ftue:takeMedal"); }
    static bool NeedPushFreeChallenge() { return IsHaveFlag("ftue:freeChallenge"); }
    static bool NeedEnterName() { return IsHaveFlag("ftue:enterName"); }
    static bool NeedTakeLeague() { return IsHaveFlag("ftue:league"); }

    static void SetEndFtue() { SaveFlag("ftue:allEnd"); }
    static void SetEndShowStepNewGame() { SaveFlag("ftue:showNewGame"); }
    static void SetEndNeedSelectedTakeReward() { SaveFlag("ftue:takeMedal"); }
    static void SetEndNeedPushFreeChallenge() { SaveFlag("ftue:freeChallenge"); }
    static void SetEndNeedEnterName() { SaveFlag("ftue:enterName"); }
    static void SetEndNeedTakeLeague() { SaveFlag("ftue:league"); }
    static void StopFlags() {}

    static void CanShowFtue() {}  // switches it on

    void Initialize(IWindowManager&, TutorialManager&, IStatisticsManager&) { LogUtils::Log("Initialize Ftue", "red"); }

private:
    // A step that is done has its flag on the device and in the account.
    static void SaveFlag(const std::string& key);
    static bool IsHaveFlag(const std::string& key);  // the step is still due
};
