#include "tutorial/ftue_manager.h"

#include "backend/play_fab_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "engine/system/preferences.h"
#include "foundation/logging/log_utils.h"
#include "tutorial/tutorial_manager.h"

namespace {

constexpr const char* kEnabled = "ftue:canShowFtue";

}  // namespace

void FtueManager::Initialize(IWindowManager&, TutorialManager& tutorialManager, IStatisticsManager& statisticsManager) {
    const bool scriptsAreOver = !tutorialManager.IsTutorialGame() && !tutorialManager.IsSkillCheckRound();
    if (scriptsAreOver || StatisticExtension::TotalStartedGameCount(statisticsManager) >= 2) StopAllFtue();
    LogUtils::Log("Initialize Ftue", "red");
}

void FtueManager::CanShowFtue() { SaveFlag(kEnabled); }

void FtueManager::StopFlags() {
    SetEndNeedSelectedTakeReward();
    SetEndNeedPushFreeChallenge();
    SetEndNeedEnterName();
    SetEndNeedTakeLeague();
}

void FtueManager::StopAllFtue() {
    SetEndFtue();
    StopFlags();
}

void FtueManager::SaveFlag(const std::string& key) {
    if (!Preferences::HasKey(key)) Preferences::SetInt(key, 1);
    if (!PlayFabManager::GetFlag(key)) PlayFabManager::SetFlag(key, true);
}

bool FtueManager::IsHaveFlag(const std::string& key) {
    if (!PlayFabManager::GetFlag(kEnabled) || !Preferences::HasKey(kEnabled)) return false;
    if (!Preferences::HasKey(key) && !PlayFabManager::GetFlag(key)) return true;
    SaveFlag(key);
    return false;
}
