#pragma once

#include "engine/core.h"

class IStatisticsManager;
struct Notification;

// Turns "FtueStepNotification" into the numbered events of the first two games, each once per installation.
class FtueAnalyticsEventHolder : public Trackable {
public:
    explicit FtueAnalyticsEventHolder(IStatisticsManager& statisticsManager);
    static std::vector<std::string_view> EventNames();

private:
    void OnSendFtueStep(const Notification& notification);

    Ref<IStatisticsManager> _statisticsManager;
};

// Reports, once per installation, how long the first remote variables took to arrive.
class VariableReceiveEventHolder {
public:
    static constexpr const char* VARIABLR_IS_UPDATED_KEY = "svh:variableIsUpdatedKey";
    static constexpr const char* CONFIGURATION_VARIABLES_RECEIVED = "configurationVariablesReceived";

    static void StartTrackTime();
    static void InitVariableLoadEventTracking();

private:
    static void OnPauseChanged(const Notification& notification);
    static void AnalyticsOnVariablesUpdated();
};
