#include "engagement/ads/first_time_ads_ab_controller.h"

#include "analytics/ombrix_analytics.h"
#include "analytics/variable_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/extensions.h"
#include "game/engine/hearts_game.h"
#include "table/game_instance_manager.h"

void FirstTimeAdsABController::Initialize(IStatisticsManager& statisticsManager) {
    _statisticsManager = statisticsManager;
    Ombrix::Analytics::onVariablesUpdated->Add(this, &FirstTimeAdsABController::CheckVariable);
}

void FirstTimeAdsABController::CheckVariable() {
    using enum ABTestPredefinedVariable;
    _interstitials = CheckVariableInner(VariableManager::GetVariable(Ads_FirstShowRound, "0.3"), "Inter");
    _banner = CheckVariableInner(VariableManager::GetVariable(Ads_BannerFirstShowRound, "0.3"), "Banner");
    AdLogCommand::Instance().AddLog("[AD] FirstTimeAdsABController Init");
}

std::optional<FirstTimeAdsABController::Threshold> FirstTimeAdsABController::ParseConfig(std::string_view text) {
    const std::vector<std::string_view> pieces = Split(text, '.');
    if (pieces.size() != 2) return std::nullopt;
    const std::optional<int> games = ParseInt(pieces[0]), rounds = ParseInt(pieces[1]);
    if (!games || !rounds) return std::nullopt;
    return Threshold{*games, *rounds};
}

FirstTimeAdsABController::Threshold FirstTimeAdsABController::CheckVariableInner(std::string_view text,
                                                                                 std::string_view kind) {
    const auto [games, rounds] = ParseConfig(text).value_or(Threshold{DefaultGameCount, DefaultRoundCount});
    AdLogCommand::Instance().AddLog(
        Format("CheckVariableInner {0} gameCount = {1} --- roundCount{2}", kind, games, rounds));
    return {std::max<std::int64_t>(games + 1, 0), rounds};
}

bool FirstTimeAdsABController::IsFirstShowRoundValidImpl(Threshold threshold) const {
    const Ref<GameInstanceManager> table = GameInstanceManager::Instance();
    const int round = table && table->CurrentGame() ? table->CurrentGame()->CurrentRound() : 0;
    const int started = StatisticExtension::TotalStartedGameCount(*_statisticsManager);
    AdLogCommand::Instance().AddLog(
        Format("[AD] TotalGameCount = {0} : AB_gameCount= {1} \n CurrentRound={2} : AB_roundCount={3}", started,
               threshold.gameCount, round, threshold.roundCount));
    if (started != threshold.gameCount) return started > threshold.gameCount;
    return threshold.roundCount == 0 || round > threshold.roundCount;
}
