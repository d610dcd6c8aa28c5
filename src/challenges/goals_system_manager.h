/*
 * Gives goal managers a common frame, and the running one an owner. The base holds the flag and
 * the statistics, while the derived class supplies its kind and what activation does.
 */
#pragma once

#include "engine/core.h"

class ChallengeManager;
class IStatisticsManager;

NAMED_ENUM(EnumGoalSystemType, challanges, dailyGoals, temporaryGoals);
enum class EnumGoalsSystem { None, GoalsSystem };

// A kind of goals for the player. Challenges are the only one.
class GoalManagerBase : public Trackable {
public:
    explicit GoalManagerBase(IStatisticsManager& statisticsManager);

    void Activate();
    bool IsActivated() const { return _isActivated; }
    // Dereferences without a check, so the statistics manager has to be alive whenever this is
    // called.
    IStatisticsManager& StatisticsManager() const { return *_statisticsManager; }
    virtual EnumGoalSystemType SystemType() const = 0;

private:
    virtual void ActivateGoalSystem() = 0;

    Ref<IStatisticsManager> _statisticsManager;
    bool _isActivated = false;
};

// Starts the goals, and keeps their manager.
class GoalsSystemManager : public Trackable {
public:
    GoalsSystemManager();
    // Defined in the source file, as the constructor is: ChallengeManager is only declared here,
    // and unique_ptr needs the complete type to delete it.
    ~GoalsSystemManager() override;

    void Initialize(IStatisticsManager& statisticsManager);

    EnumGoalsSystem GoalsSystemType() const { return _runningGoalSystem; }
    ::ChallengeManager* ChallengeManager() const { return _challengeManager.get(); }  // null until initialised

private:
    std::unique_ptr<::ChallengeManager> _challengeManager;
    EnumGoalsSystem _runningGoalSystem = EnumGoalsSystem::GoalsSystem;
};
