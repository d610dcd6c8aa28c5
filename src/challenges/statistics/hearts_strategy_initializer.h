#pragma once

#include "engine/core.h"

// The points that the player was given, over all rounds. The profile shows their average.
constexpr const char* kRoundPointsStatistic = "TotalRoundPoints";

class IStatisticsManager;

// Turns some of the game's notifications into changes of statistics, for as long as it lives.
class IProgressTrackingStrategy : public Trackable {
public:
    virtual void Initialize(IStatisticsManager& statisticsManager) = 0;
};

class IStrategyInitializer {
public:
    virtual ~IStrategyInitializer() = default;
    virtual void Initialize(IStatisticsManager& statisticsManager) = 0;
};

// Makes and keeps a strategy for everything that is counted in Hearts.
class HeartsStrategyInitializer : public IStrategyInitializer {
public:
    void Initialize(IStatisticsManager& statisticsManager) override;

private:
    std::vector<std::unique_ptr<IProgressTrackingStrategy>> _strategies;
};
