/*
 * Turns game ends, statistic changes, level-ups, RV attempts, challenges and round results into
 * analytics events. Each holder subscribes in its constructor and does its work in callbacks, and
 * those given a statistics manager read their counts back from it. Counts mostly go out only at
 * chosen values, so the events mark thresholds rather than every step. Timing matters: the
 * game-end callback runs after the statistics have counted the game, the last-round summary
 * before, so the latter adds one itself. Where a notification's payload is read, one of another
 * type is dropped without an event.
 */
#include "analytics/events/game_event_holders.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/variable_manager.h"
#include "backend/play_fab_data_store.h"
#include "challenges/active_challenge.h"
#include "challenges/statistics/statistic_extension.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/hearts_game.h"
#include "game/model/game_data.h"
#include "lobby/levels/level_manager.h"
#include "lobby/levels/progress_events.h"
#include "round/powerups/powerup_manager.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "tutorial/ftue_manager.h"

namespace {

using Keys = StatisticsKeysHolder;
using Events = GameProcessEventsHolder;

// One row ties a statistic key to the event it feeds and the values worth reporting. LogMilestone
// appends the reached value to eventBase with an underscore, so a new row needs no further code.
struct Milestones {
    std::string_view statistic;
    const char* eventBase;
    std::vector<int> values;
};

// A statistic may have several rows: WATCH_RV_KEY feeds two events, and at 1 and 10 both fire,
// while at 3 only AdRvCompleted does. SendMilestoneEvents therefore has to go through the whole
// table and not stop at the first match.
const Milestones kMilestones[] = {
    {Keys::BREAK_HEARTS_KEY, Events::BreakHearts, {10, 100, 500, 1000, 2000}},
    {Keys::COLLECT_SPADES_KEY, Events::CollectSpades, {50, 500, 5000, 10000, 100000}},
    {Keys::COLLECT_CLUBS_KEY, Events::CollectClubs, {50, 500, 5000, 10000, 100000}},
    {Keys::COLLECT_DIAMONDS_KEY, Events::CollectDiamonds, {50, 500, 5000, 10000, 100000}},
    {Keys::COLLECT_HEARTS_KEY, Events::CollectHearts, {50, 500, 5000, 10000, 100000}},
    {Keys::COLLECT_FACES_KEY, Events::CollectFace, {100, 1000, 10000, 50000, 500000}},
    {Keys::COLLECT_ZERO_POINT_ROUNDS_IN_ROW_KEY, Events::Collect0RoundsRow, {1, 5, 10, 25, 100}},
    {Keys::COLLECT_ZERO_POINT_ROUNDS_KEY, Events::Collect0, {10, 25, 250, 500, 10000}},
    {Keys::SHOOT_THE_MOON_KEY, Events::ShootTheMoon, {1, 10, 50, 500, 5000}},
    {Keys::PLAY_QUEEN_OF_SPADES_LOSE_KEY, Events::QoSNoTrick, {1, 10, 50, 500, 5000}},
    {Keys::WIN_GAME_IN_ROW_KEY, Events::WinRow, {1, 5, 10, 25, 100}},
    {Keys::START_ROUNDS_WITH_2CLUBS_KEY, Events::StartRound, {10, 25, 250, 500, 10000}},
    {Keys::PLACE_AT_LEAST_2_KEY, Events::Win1and2, {1, 10, 50, 500, 5000}},
    {Keys::PLACE_AT_LEAST_2_IN_ROW_KEY, Events::Win1and2Row, {1, 5, 10, 25, 100}},
    {Keys::WATCH_RV_KEY, Events::WatchRV, {1, 10, 50, 500, 5000}},
    {Keys::WATCH_RV_KEY, Events::AdRvCompleted, {1, 3, 5, 10}},
};

bool IsAmong(int value, std::initializer_list<int> values) { return std::ranges::count(values, value) > 0; }

void LogMilestone(const char* eventBase, int value) { AnalyticsManager::LogEvent(Format("{0}_{1}", eventBase, value)); }

// Gives 0 when no game is running, so a 0 in an event means that the round wasn't known.
int CurrentRound() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game ? game->CurrentRound() : 0;
}

// The profile matters only while useUpdatedAI is on. With neither variable delivered, the defaults
// true and "competent" make this "competent", not "Legacy".
std::string AiPlayerId() {
    if (!VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAI, true)) return "Legacy";
    return VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAIProfile, "competent");
}

// Copies by position and doesn't sort, so the caller must pass the scores already in order. Fewer
// than four make at() throw std::out_of_range; a fifth would be ignored.
Json Ranked(const std::vector<int>& sorted) {
    return Json::From(RankedScoresAnalytic{sorted.at(0), sorted.at(1), sorted.at(2), sorted.at(3)});
}

}  // namespace

GamePlayAnalyticEventHolder::GamePlayAnalyticEventHolder(IStatisticsManager& statisticsManager)
    : _statisticsManager(&statisticsManager) {
    // This observer gets typed GameEndEventArgs, so OnGameEnd needs no payload check, unlike the
    // notification callbacks further down.
    Hearts::NotificationManager::AddObserverToEvent(HeartsGameEvents::GameEndEvent, this,
                                                    &GamePlayAnalyticEventHolder::OnGameEnd);
}

// The statistics have counted this game already.
void GamePlayAnalyticEventHolder::OnGameEnd(Sender, const GameEndEventArgs& args) {
    TrackGameCompletation();

    // Entry 0 is taken as the human player, and an empty list throws. Placement counts from 0,
    // hence the test against 0 for a win and the + 1 for matchRank below.
    const PlacementInfo& human = args.Placements.at(0);
    const bool won = human.Placement == 0;
    // Wins and losses are counted apart, so the number in the event is the how-manieth win or
    // loss, not the how-manieth game. A win, a loss and a win give Gameplay_game1_win,
    // Gameplay_game1_lose and Gameplay_game2_win.
    const int count = _statisticsManager->GetStatisticByKey(won ? Keys::TOTAL_WIN_COUNT_STATISTIC_KEY
                                                                : Keys::TOTAL_LOSE_COUNT_STATISTIC_KEY);
    if (IsAmong(count, {1, 2, 3, 4}))
        AnalyticsManager::LogEvent(Format("Gameplay_game{0}_{1}", count, won ? "win" : "lose"));

    AnalyticsManager::LogEvent("totalGames",
                               {{"totalGameCount", StatisticExtension::TotalStartedGameCount(*_statisticsManager)}});
    AnalyticsManager::LogEvent(
        "matchResult",
        {{"matchRank", human.Placement + 1}, {"matchRounds", CurrentRound()}, {"matchPoints", human.Score}});
}

// Relies on the finished game being in the total already. The count is padded to two digits: the
// fifth game sends Eng_GamesCompleted_05 and, if played on the day of the first session,
// Eng_GamesCompletedDay0_05 as well.
void GamePlayAnalyticEventHolder::TrackGameCompletation() const {
    const int completed = StatisticExtension::TotalCompletedGameCounter(*_statisticsManager);
    if (IsAmong(completed, {1, 5, 10, 15, 20, 30, 40, 50}))
        AnalyticsManager::LogEvent(Format("Eng_GamesCompleted_{0:D2}", completed));

    // Compares calendar days in UTC, not spans of 24 hours. With a first session at 23:50, a third
    // game finished at 00:10 no longer counts as day 0, though only 20 minutes have passed.
    const auto dateOf = [](UtcTime time) { return std::chrono::floor<std::chrono::days>(time); };
    if (IsAmong(completed, {3, 5, 10}) &&
        dateOf(Clock::UtcNow()) == dateOf(PlayFabDataStore::sessionInfo().firstSession)) {
        const std::string eventName = Format("Eng_GamesCompletedDay0_{0:D2}", completed);
        Log::Info("[LogGamesCompletedEvent] - eventName: " + eventName);
        AnalyticsManager::LogEvent(eventName);
    }
}

PowerUpAnalyticsEventHolder::PowerUpAnalyticsEventHolder(IStatisticsManager& statisticsManager)
    : _statisticsManager(&statisticsManager) {
    statisticsManager.OnPositiveIncrementStatistic.Add(this,
                                                       &PowerUpAnalyticsEventHolder::OnPositiveIncrementStatistic);
}

// Listens to every positive increment and picks out the power-up uses by key prefix. What follows
// the prefix must be the name of a PowerupType; an unknown name or None ends here without an
// event.
void PowerUpAnalyticsEventHolder::OnPositiveIncrementStatistic(const std::string& key, int) {
    constexpr std::string_view prefix = Keys::POWER_UP_USED;
    if (!key.starts_with(prefix)) return;
    const std::string name = key.substr(prefix.size());
    const PowerupType type = ParseEnum<PowerupType>(name).value_or(PowerupType::None);
    if (type == PowerupType::None) return;

    // The use is counted before it comes off the balance.
    const Ref<IPowerupManager> powerups = ProviderManager::GetManager<IPowerupManager>();
    // Sends the balance as it will be after this use: 3 in stock is reported as 2. With no
    // power-up manager the text is empty, which keeps a missing balance apart from a balance of 0.
    AnalyticsManager::SendAnalyticsPowerupUsed("mon_UsedBoost", name,
                                               powerups ? ToText(powerups->GetBalance(type) - 1) : "");
    // The count belongs to this key, so each power-up type has its own run of numbered events. The
    // fifth use of one type sends mon_UsedBoost_05 besides the plain event.
    if (const int used = _statisticsManager->GetStatisticByKey(key); IsAmong(used, {1, 2, 3, 4, 5, 10, 15}))
        AnalyticsManager::SendAnalyticsPowerupUsed(Format("mon_UsedBoost_{0:D2}", used), name);
}

StatisticAnalyticEventHolder::StatisticAnalyticEventHolder(IStatisticsManager& statisticsManager)
    : _statisticsManager(&statisticsManager) {
    using Self = StatisticAnalyticEventHolder;
    statisticsManager.OnPositiveIncrementStatistic.Add(this, &Self::SendMilestoneEvents);
    statisticsManager.OnSetStatistic.Add(this, &Self::SendWinInRoundsEvent);
    NotificationManager::AddObserver(Events::GameOver, this, &Self::SendGameOverEvent);
    NotificationManager::AddObserver(Events::RvViewAttempt, this, &Self::SendWatchRvAttemptEvent);
    NotificationManager::AddObserver(LevelManager::LevelUpNowNotificaton, this, &Self::SendLevelEvents);
}

// Removes only the two statistics subscriptions; the notification observers are not touched here.
// A null manager has nothing to unsubscribe from.
void StatisticAnalyticEventHolder::Dispose() {
    if (!_statisticsManager) return;
    _statisticsManager->OnPositiveIncrementStatistic.RemoveOwner(this);
    _statisticsManager->OnSetStatistic.RemoveOwner(this);
}

// Reports each milestone passed by this very increment. The statistic already includes delta, so
// the value before was progress - delta. Going from 39 to 52 with delta 13 reports 50, since 52 -
// 50 = 2 is below 13. A further 13 gives 65, where 65 - 50 = 15 isn't, so 50 isn't sent again. One
// large step can report several milestones.
void StatisticAnalyticEventHolder::SendMilestoneEvents(const std::string& key, int delta) {
    for (const Milestones& milestones : kMilestones) {
        if (milestones.statistic != key) continue;
        const int progress = _statisticsManager->GetStatisticByKey(key);
        for (const int milestone : milestones.values)
            if (milestone <= progress && progress - milestone < delta) LogMilestone(milestones.eventBase, milestone);
    }
}

// Follows set statistics rather than increments, because this key holds the length of a won game
// and not a running total. The same length may therefore be reported again after a later win.
void StatisticAnalyticEventHolder::SendWinInRoundsEvent(const std::string& key, std::int64_t) {
    if (key != Keys::LAST_WIN_GAME_IN_ROUNDS_KEY) return;
    if (const int rounds = _statisticsManager->GetStatisticByKey(key); IsAmong(rounds, {3, 4, 5, 6, 10}))
        LogMilestone(Events::WinInRounds, rounds);
}

// The pointer form of any_cast gives null instead of throwing when the payload has another type,
// so such a notification is ignored.
void StatisticAnalyticEventHolder::SendGameOverEvent(const Notification& notification) {
    if (const auto* game = std::any_cast<EndGameEventData>(&notification.data))
        AnalyticsManager::LogEvent(Events::GameOver, {{"gameResult", game->PlayerPlacement},
                                                      {"difficultyInt", game->Difficulty},
                                                      {"xpResult", game->WatchedRvForDoubleXP}});
}

void StatisticAnalyticEventHolder::SendWatchRvAttemptEvent(const Notification& notification) {
    if (const auto* attempt = std::any_cast<WatchRvAttemptEventData>(&notification.data))
        AnalyticsManager::LogEvent(Events::RvViewAttempt,
                                   {{"resultRv", attempt->Result}, {"rewardRv", attempt->Reward}});
}

void StatisticAnalyticEventHolder::SendLevelEvents(const Notification&) {
    // The level comes from LevelManager and not from the notification, so it has to be set before
    // LevelUpNowNotificaton is posted.
    const int level = *LevelManager::newLvlForLevelUpNow;
    // Levels 3 to 15 each get a milestone event, later ones only at the listed values. Level 16
    // sends just the event below, which goes out for every level.
    if ((level >= 3 && level <= 15) || IsAmong(level, {20, 25, 30, 40, 50})) LogMilestone(Events::LevelAchieved, level);
    AnalyticsManager::LogEvent("fb_mobile_level_achieved",
                               {{"fb_level", level}, {"af_level", ToText(level)}, {"level", level}});
}

ChallengeAnalyticsHolder::ChallengeAnalyticsHolder() {
    NotificationManager::AddObserver("ChallengeCompleted", this, &ChallengeAnalyticsHolder::OnSendCompleteChallenge);
    NotificationManager::AddObserver("ChallengePurchased", this, &ChallengeAnalyticsHolder::OnChallengePurchased);
}

void ChallengeAnalyticsHolder::OnSendCompleteChallenge(const Notification& notification) {
    // The payload is a pointer to the challenge, so any_cast gives a pointer to that pointer. Only
    // the outer one is checked; whoever posts the notification must not put a null challenge in
    // it.
    const auto* data = std::any_cast<ActiveChallenge*>(&notification.data);
    if (!data) return;
    const ActiveChallenge& challenge = **data;
    const char* method = challenge.Skipped() ? ChallengeCompletionMethodSpentCoins : ChallengeCompletionMethodPlaying;
    AnalyticsManager::LogEvent("eng_ChallengeComplete", {{"challengeID", challenge.challengeId},
                                                         {"gameCount", challenge.gameCount},
                                                         {"challengeCompletionMethod", method}});
}

void ChallengeAnalyticsHolder::OnChallengePurchased(const Notification& notification) {
    // Rounds up to whole minutes: 61 seconds are reported as 2, and anything above zero as at
    // least 1.
    if (const auto* remaining = std::any_cast<Duration>(&notification.data))
        AnalyticsManager::LogEvent("eng_ChallengeFinishRecharging",
                                   {{"timeRemaining", std::chrono::ceil<std::chrono::minutes>(*remaining).count()}});
}

RoundAndGameOverAnalytics::RoundAndGameOverAnalytics(IStatisticsManager& statisticsManager)
    : _statisticsManager(&statisticsManager) {
    NotificationManager::AddObserver(RoundAndGameOverAnalyticsData::NotificationName, this,
                                     &RoundAndGameOverAnalytics::RoundOverTrackingEvent);
}

void RoundAndGameOverAnalytics::RoundOverTrackingEvent(const Notification& notification) {
    const auto* data = std::any_cast<RoundAndGameOverAnalyticsData>(&notification.data);
    // Both senders dereference the GameHeartsManager instance without asking again, so this check
    // must stay ahead of them.
    if (!data || !GameHeartsManager::Instance()) return;
    SendAnalyticsRoundOver(*data);
    // The last round sends two events, its own summary first and then that of the game.
    if (data->isLastRound) SendAnalyticsGameOver(*data);
}

// Takes the time and the scores of this round alone; the game summary uses those of the whole
// game. playerRank counts from 0 and is sent from 1. currentGameInfoForPlay must be set by now, as
// leagueId is read through it unchecked.
void RoundAndGameOverAnalytics::SendAnalyticsRoundOver(const RoundAndGameOverAnalyticsData& data) const {
    const GameHeartsManager& table = *GameHeartsManager::Instance();
    AnalyticsManager::SendAnalyticsRoundOver({
        {"PlayerLevel", LevelManager::level()},
        {"RoundCount", CurrentRound()},
        {"GameDuration", table.roundAndGameTimer.GetRoundTime()},
        {"PlayerRank", data.playerRank + 1},
        {"AiPlayerId", AiPlayerId()},
        {"Difficulty", GameData::currentGameInfoForPlay->leagueId},
        {"DifficultyValue", table.AIDifficultyInfo},
        {"IsLastRound", data.isLastRound},
        {"IsFTUE", FtueManager::IsFtueNow()},
        {"RankedScores", Ranked(data.listRoundScore)},
    });
}

// The statistics haven't counted this game yet.
void RoundAndGameOverAnalytics::SendAnalyticsGameOver(const RoundAndGameOverAnalyticsData& data) const {
    const GameHeartsManager& table = *GameHeartsManager::Instance();
    // CompletedGameCount adds the game just ending to the total: with 4 counted so far it sends 5.
    // If the statistics ever came to count the game before this notification, the + 1 would have
    // to go.
    AnalyticsManager::SendAnalyticsGameOver({
        {"PlayerLevel", LevelManager::level()},
        {"RoundCount", CurrentRound()},
        {"GameDuration", table.roundAndGameTimer.GetGameTime()},
        {"PlayerWon", data.playerRank == 0},
        {"IsFTUE", FtueManager::IsFtueNow()},
        {"CompletedGameCount", StatisticExtension::TotalCompletedGameCounter(*_statisticsManager) + 1},
        {"PlayerRank", data.playerRank + 1},
        {"Difficulty", GameData::currentGameInfoForPlay->leagueId},
        {"DifficultyValue", table.AIDifficultyInfo},
        {"AiPlayerId", AiPlayerId()},
        {"RankedScores", Ranked(data.listGameScore)},
    });
}
