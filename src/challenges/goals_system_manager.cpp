/*
 * Creates the challenge manager and activates it. Activate sets the flag before it calls the
 * derived ActivateGoalSystem, so code that runs in there already finds IsActivated true.
 */
#include "challenges/goals_system_manager.h"

#include "challenges/challenge_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"

GoalManagerBase::GoalManagerBase(IStatisticsManager& statisticsManager) : _statisticsManager(statisticsManager) {}

void GoalManagerBase::Activate() {
    _isActivated = true;
    ServiceLogCommand::Instance().AddLog("GoalsSystem Chosen:", SystemType());
    ActivateGoalSystem();
}

GoalsSystemManager::GoalsSystemManager() = default;
GoalsSystemManager::~GoalsSystemManager() = default;

void GoalsSystemManager::Initialize(IStatisticsManager& statisticsManager) {
    _challengeManager = std::make_unique<::ChallengeManager>(statisticsManager);
    // A step of its own, because a virtual call from the base's constructor would not reach
    // ChallengeManager.
    _challengeManager->Activate();
    LogUtils::Log("Initialize GoalsSystem", "red");
}
