/*
 * Sends an analytics event when a video offered for a reward was watched or dismissed. The counts
 * of games and rounds are added only if their source exists, so an event from outside a game has
 * no "roundCount".
 */
#include "analytics/analytics_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "game/engine/hearts_game.h"
#include "store/reward.h"
#include "table/game_instance_manager.h"

namespace {

std::string TextOf(const Reward& reward) {
    switch (reward.type) {
        // Only coins and XP carry their amount: 50 coins give "Coins_50".
        case RewardType::Coins: return Format("Coins_{0}", reward.amount());
        case RewardType::XPBonus: return Format("XP_{0}_minutes", reward.amount());
        case RewardType::GameDoubleXP:
        case RewardType::LevelUpDoubleCoins:
        case RewardType::InstantComplete:
        case RewardType::PointBlocker:
        case RewardType::GoldenHand:
        // The enumerator's name is what gets reported, so renaming one changes the analytics data.
        case RewardType::ReDeal: return EnumName(reward.type);
        default: return "Unknown";
    }
}

}  // namespace

void AnalyticsManager::LogVideoWatched(const Reward& reward, bool completed) {
    Json::Object parameters{{"Reward", TextOf(reward)}, {"Result", completed ? "watched" : "dismissed"}};
    // Without statistics the count is left out, since 0 would look like a player with no finished
    // games.
    if (const auto statistics = *StatisticsManager::instance)
        parameters["totalGameCount"] = StatisticExtension::TotalCompletedGameCounter(*statistics);
    if (const HeartsGame* game = GameInstanceManager::RunningGame()) parameters["roundCount"] = game->CurrentRound();
    LogEvent("VideoWatched", 1.0f, parameters);
}
