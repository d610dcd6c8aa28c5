#pragma once

#include <string>

class IStatisticsManager;
class IWindowManager;
class TutorialManager;

// Which of the steps that lead a new player through the lobby are still due. None is before CanShowFtue.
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
    static void StopFlags();  // all but the flow itself and the way into the next game

    static void CanShowFtue();  // switches it on

    // Ends the flow for a player who is past the first games.
    void Initialize(IWindowManager&, TutorialManager& tutorialManager, IStatisticsManager& statisticsManager);

    // Sets a mark on the device and in the account, wherever it is missing.
    static void SaveFlag(const std::string& key);

private:
    static void StopAllFtue();
    static bool IsHaveFlag(const std::string& key);  // the step is still due
};
