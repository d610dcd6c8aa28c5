#include "lobby/levels/user_info.h"

#include "challenges/statistics/statistic_extension.h"
#include "foundation/core/constants.h"
#include "foundation/logging/log_utils.h"
#include "game/model/game_data.h"
#include "lobby/levels/level_manager.h"
#include "lobby/levels/player_progression_manager.h"
#include "store/offers/perk_manager.h"

namespace HeartsUserInfo {

UserInfo::UserInfo(PlayerProgressionManager& playerProgressionManager)
    : _playerProgressionManager(playerProgressionManager) {}

void UserInfo::Initialize(IStatisticsManager& statisticsManager) {
    _statisticsManager = statisticsManager;
    LogUtils::Log("Initialize UserInfo", "red");
}

int UserInfo::CurrentLevel() const { return _playerProgressionManager->CurrentLevel(); }

DifficultyPlayerInfo UserInfo::DifficultyPlayerInfo() const { return _playerProgressionManager->Difficulty(); }

int UserInfo::GetLossCountInLeague(std::string_view leagueId) const {
    return StatisticExtension::TotalLossCountInLeague(*_statisticsManager, std::string(leagueId));
}

int UserInfo::GetWinCountInLeague(std::string_view leagueId) const {
    return StatisticExtension::TotalWinCountInLeague(*_statisticsManager, std::string(leagueId));
}

void UserInfo::AddExp(int expAmount) { LevelManager::AddExperience(expAmount); }

std::vector<int> UserInfo::GetGameplayExpReward() const {
    const std::array rewards = _playerProgressionManager->GameRewards();
    return {rewards.begin(), rewards.end()};
}

int UserInfo::GetExpRewardByPlace(int place) const {
    const int reward = _playerProgressionManager->GameRewards().at(place);
    const int expBoost = GameData::currentGameInfoEndGame->expBoost;
    const float boosted = reward * (100 + expBoost) / 100.0f;
    float perks = 0;
    for (const ActivePerk& active : PerkManager::GetActivePerks(PerkType::XP)) perks += active.Perk()->Multiplier();
    const float result = std::abs(perks) > Constants::floatZero ? boosted * perks : boosted;
    Log::Info(Format("Place {0}: {1} XP, {2} with the league's {3}%, {4} with perks of {5}", place, reward, boosted,
                     expBoost, result, perks));
    return static_cast<int>(result);
}

}  // namespace HeartsUserInfo
