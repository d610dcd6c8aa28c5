/*
 * Passes the player's counters on to PlayFabManager and tells listeners about changes. The
 * constructor only publishes the global instance; Initialize then creates the strategies that do
 * the counting. Each write is traced in debug mode, then forwarded, and any event is raised last,
 * so a listener that reads the counter finds the new value.
 */
#include "challenges/statistics/statistics_manager.h"

#include "backend/play_fab_manager.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "challenges/statistics/hearts_strategy_initializer.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/session_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"

namespace {

void Trace(std::string_view title, const std::string& key, int value) {
    if (AppController::IsDebug()) StatisticLogCommand::Instance().AddLog(title, Format("{0} : {1}", key, value));
}

}  // namespace

// A second manager is reported but still replaces the first as the global instance.
StatisticsManager::StatisticsManager() {
    if (*instance) Log::Error("Something tried to create a second StatisticsManager - expect to see bugs");
    instance = this;
}

// Defined here because destroying _strategies needs the full IStrategyInitializer, which the
// header only declares.
StatisticsManager::~StatisticsManager() = default;

void StatisticsManager::Initialize() {
    _strategies = std::make_unique<HeartsStrategyInitializer>();
    _strategies->Initialize(*this);
    if (AppController::IsDebug()) {
        NotificationManager::AddObserver(DebugIncrementNotification, this, [this](const Notification& notification) {
            // The pointer form of any_cast gives null when the data is not exactly a std::string,
            // so a string literal sent as the key is ignored.
            if (const auto* key = std::any_cast<std::string>(&notification.data)) IncrementStatisticByKey(*key, 1);
        });
    }
    if (SessionManager::IsFirstSession())
        DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::LEVEL);
    LogUtils::Log("Initialize statisticmanager", "red");
}

int StatisticsManager::GetStatisticByKey(const std::string& key) const { return PlayFabManager::GetStatistic(key); }

void StatisticsManager::IncrementStatisticByKey(const std::string& key, int value) {
    Trace("Add Statistic Parameter", key, value);
    PlayFabManager::IncrementStatistic(key, value);
    // An increment of 0 or below is still forwarded but raises no event.
    if (value > 0) OnPositiveIncrementStatistic.Invoke(key, value);
}

void StatisticsManager::SetStatisticValueByKey(const std::string& key, int value) {
    Trace("Set Statistic Parameter", key, value);
    PlayFabManager::SetStatisticValue(key, value);
    // Raised on every call, even when the value is the same as before.
    OnSetStatistic.Invoke(key, value);
}

void StatisticsManager::SetHighScoreStatisticValueByKey(const std::string& key, int value) {
    // Traced even if the value is then dropped. With a best of 50 waiting, 40 and 50 are ignored
    // and 60 is stored. No event is raised in either case.
    Trace("Set Hight Statistic Parameter", key, value);
    // The caller could compare with the confirmed best only; a better one may be waiting for the sync.
    if (value > PlayFabManager::GetHighScoreStatistic(key)) PlayFabManager::SetHighScoreStatistic(key, value);
}
