#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

struct GoalConfig {
    std::string newGoalTime = "10:00:00";
    int minPlayTimeInSeconds = 3600;
    JSON_FIELDS(newGoalTime, minPlayTimeInSeconds)
};

struct WeeklyGoalConfig {
    std::string newGoalTime = "00:00:00";
    int newGoalDay = 1;
    int minPlayTimeInSeconds = 3600;
    JSON_FIELDS(newGoalTime, newGoalDay, minPlayTimeInSeconds)
};

// The goals' set-up: the title data has one for everybody, and an account may have its own.
struct ClientConfig {
    std::string dailyGoalList;
    std::optional<GoalConfig> goalConfig;
    std::optional<WeeklyGoalConfig> weeklyConfig;
    JSON_FIELDS(dailyGoalList, goalConfig, weeklyConfig)
};
