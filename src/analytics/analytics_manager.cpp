#include "analytics/analytics_manager.h"

#include "analytics/system_info_manager.h"
#include "foundation/logging/log_utils.h"
#include "services/analytics_service.h"

using services::AnalyticsService;

void AnalyticsManager::Initialize(IStatisticsManager&) { LogUtils::Log("Initialize Analytic", "red"); }

void AnalyticsManager::Log_Launch() {
    const char* connectivity = Ombrix::SystemInfoManager::IsReachable() ? "Online" : "Offline";
    AnalyticsService::LogEvent("App_Launch",
                               {{"Connectivity", connectivity}, {"realTimeSinceStartup", Clock::RealTime()}});
}

void AnalyticsManager::SendAnalyticsGameMode(std::string_view leagueId, std::string_view gameModeName) {
    AnalyticsService::LogEvent("eng_gameCreated", {{"difficulty", leagueId}, {"gameMode", gameModeName}});
}
