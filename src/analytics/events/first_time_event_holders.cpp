/*
 * Sends analytics events for the steps of a new player's first games, and for the arrival of the
 * configuration variables. A step notification is compared with a fixed table by scene, event
 * source, round and number of games started, and the matching events are logged if FtueAnalytics
 * still wants them. The second part adds up how long the player has waited for the variables, at
 * each pause and once more on arrival, and sends the total with the event.
 */
#include "analytics/events/first_time_event_holders.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/ftue_analytics.h"
#include "analytics/ombrix_analytics.h"
#include "backend/play_fab_data_store.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/event_names.h"

namespace {

using Names = FtueStatisticEventNameHolder;
using Trackers = DynamicStatisticsTrackingManager;

// One row of the table: the event to send and the situation that calls for it.
struct Step {
    std::string_view eventName, source;
    int game = 0, round = 0;  // 0 outside a game

    bool Is(const FtueAnalyticData& data, int gamesStarted) const {
        // Steps outside a game match in the Common scene until a second game has been started; the
        // round isn't looked at.
        if (game == 0) return data.SceneName == Names::Common && gamesStarted < 2 && data.EventSource == source;
        // Both the game and the round have to fit: the row {2, 1} matches round 1 once two games
        // have been started. In round 3 the source merely has to contain the row's text, elsewhere
        // it has to equal it.
        return data.SceneName == Names::Game && gamesStarted == game && data.RoundNumber == round &&
               (round == 3 ? Contains(data.EventSource, source) : data.EventSource == source);
    }
};

// Rows without numbers are steps outside a game. The order here is also the order in which
// EventNames lists them.
constexpr Step kSteps[] = {
    {Names::FTUE_ShowLoginScreen, Names::SourceLoginScreen},
    {Names::FTUE_ShowRules, Names::SourceShowRules},
    {Names::FTUE_R1_StartPass, Names::SourceStartPass, 1, 1},
    {Names::FTUE_R1_StartPlay, Names::SourceStartPlay, 1, 1},
    {Names::FTUE_R1_RoundOver, Names::SourceRoundOver, 1, 1},
    {Names::FTUE_R2_StartPass, Names::SourceStartPass, 1, 2},
    {Names::FTUE_R2_StartPlay, Names::SourceStartPlay, 1, 2},
    {Names::FTUE_R2_RoundOver, Names::SourceRoundOver, 1, 2},
    {Names::FTUE_R3_StartPass, Names::SourceStartPass, 1, 3},
    {Names::FTUE_G1_GameOver, Names::SourceGameOver},
    {Names::FTUE_G1_DismissEarnedXP, Names::SourceDismissEarnedXP},
    {Names::FTUE_G1_DismissGameSummary, Names::SourceDismissGameSummary},
    {Names::FTUE_Lobby_DismissLoginScreen, Names::SourceDismissLoginScreen},
    {Names::FTUE_Lobby_CollectedMedal, Names::SourceCollectedMedal},
    {Names::FTUE_Lobby_CollectedDifficulty, Names::SourceCollectedDifficulty},
    {Names::FTUE_Lobby_FinishRecharge, Names::SourceFinishRecharge},
    {Names::FTUE_Lobby_CreatedName, Names::SourceCreatedName},
    {Names::FTUE_Lobby_TappedPlayHearts, Names::SourceTappedPlayHearts},
    {Names::FTUE_G2_R1_StartPass, Names::SourceStartPass, 2, 1},
    {Names::FTUE_G2_R1_StartPlay, Names::SourceStartPlay, 2, 1},
    {Names::FTUE_G2_R1_RoundOver, Names::SourceRoundOver, 2, 1},
};

// How much of this run's time has already gone into the tracker.
Global<Duration> countedSinceStart;

// Adds the time that the tracker doesn't have yet, and returns all that it has.
Duration CountWaitForVariables() {
    const auto sinceStart = std::chrono::round<Duration>(std::chrono::duration<double>(Clock::RealTime()));
    DynamicStatisticsTracker& tracker = *Trackers::GetTracker(Trackers::VARIABLE_UPDATE, true);
    // Adds just the part since the last call. With calls at 40 and 100 seconds after the start,
    // the first adds 40 and the second 60, because the exchange leaves 40 behind as the new mark.
    tracker.GameTimePassed += sinceStart - std::exchange(*countedSinceStart, sinceStart);
    PlayFabDataStore::MarkDirty(PlayFabDataStore::dynamicStatistics());
    return tracker.GameTimePassed;
}

}  // namespace

FtueAnalyticsEventHolder::FtueAnalyticsEventHolder(IStatisticsManager& statisticsManager)
    : _statisticsManager(&statisticsManager) {
    NotificationManager::AddObserver(StatisticEventsHolder::FtueStepNotification, this,
                                     &FtueAnalyticsEventHolder::OnSendFtueStep);
}

std::vector<std::string_view> FtueAnalyticsEventHolder::EventNames() {
    std::vector<std::string_view> names;
    for (const Step& step : kSteps) names.push_back(step.eventName);
    return names;
}

void FtueAnalyticsEventHolder::OnSendFtueStep(const Notification& notification) {
    // The pointer form of any_cast gives null for a notification with another kind of data, which
    // is then ignored.
    const auto* data = std::any_cast<FtueAnalyticData>(&notification.data);
    if (!data) return;
    const int gamesStarted = StatisticExtension::TotalStartedGameCount(*_statisticsManager);
    ServiceLogCommand::Instance().AddLog("vFtueAnalyticsEventHolder GameCount", gamesStarted);
    // Goes through the whole table without stopping at a match. NeedSendEvent comes last in the
    // condition, so it is asked just about steps that fit the situation.
    for (const Step& step : kSteps)
        if (step.Is(*data, gamesStarted) && FtueAnalytics::NeedSendEvent(step.eventName))
            AnalyticsManager::LogEvent(step.eventName);
}

void VariableReceiveEventHolder::StartTrackTime() {
    // The key in the preferences means that the variables have been dealt with, so neither the
    // tracker nor the observers below are needed.
    if (!Preferences::HasKey(VARIABLR_IS_UPDATED_KEY)) Trackers::ActivateTracker(Trackers::VARIABLE_UPDATE);
}

void VariableReceiveEventHolder::InitVariableLoadEventTracking() {
    if (Preferences::HasKey(VARIABLR_IS_UPDATED_KEY)) return;
    Ombrix::Analytics::onVariablesUpdated->Add(nullptr, &AnalyticsOnVariablesUpdated);
    NotificationManager::AddObserver(SystemEventsHolder::ApplicationPause, OnPauseChanged);
}

void VariableReceiveEventHolder::OnPauseChanged(const Notification& notification) {
    const bool* paused = std::any_cast<bool>(&notification.data);
    // Only going into the pause counts; the notification for resuming carries false. Adding the
    // time now puts it in the tracker even if the run ends before the variables arrive.
    if (!paused || !*paused) return;
    ServiceLogCommand::Instance().AddLog("[DDNA EVENT GAME TIME LOG]", Clock::RealTime());
    CountWaitForVariables();
}

void VariableReceiveEventHolder::AnalyticsOnVariablesUpdated() {
    if (!FtueAnalytics::NeedSendEvent(VARIABLR_IS_UPDATED_KEY)) return;
    // Converts to fractional minutes, so a wait of 90 seconds is sent as 1.5.
    const std::chrono::duration<double, std::ratio<60>> minutes = CountWaitForVariables();
    AnalyticsManager::LogEvent(CONFIGURATION_VARIABLES_RECEIVED, {{"gameTime", minutes.count()}});
}
