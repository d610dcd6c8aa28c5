#include "lobby/levels/player_progression_manager.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_utils.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"

namespace {

constexpr float kLoginWait = 1;

std::array<int, 4> ReadGameRewards() {
    std::array rewards{100, 80, 60, 20};
    try {
        Json::Parse(VariableManager::GetVariable(ABTestPredefinedVariable::GameplayExpReward, "[100,80,60,20]"))
            .ReadInto(rewards);
    } catch (const JsonError& error) {
        Log::Warning(Format("gameplayExpReward: {0}", error.what()));
    }
    return rewards;
}

}  // namespace

PlayerProgressionAbTestProvider::PlayerProgressionAbTestProvider()
    : _levelDefinitions(LevelManager::ChooseTable()), _gameRewards(ReadGameRewards()) {
    Log::Info(Json::From(_gameRewards).Dump());
}

void PlayerProgressionManager::Initialize() {
    LogUtils::Log("Initialize PlayerPro", "red");
    RoutineHost::Instance().StartRoutine(TakeSnapshot());
}

Routine PlayerProgressionManager::TakeSnapshot() {
    const double deadline = Clock::GameTime() + kLoginWait;
    while (!PlayFabManager::IsLoggedIn() && !Clock::HasReached(deadline, TimeBase::Game)) co_await NextFrame{};
    _playerProgressionAbTestProvider.emplace();
    _progressionData = Progress();
    difficultyPlayerInfo = Difficulty();
}

PlayerProgressionData PlayerProgressionManager::Progress() const {
    return _progressionData.value_or(PlayerProgressionData{LevelManager::awardedXP(), LevelManager::level()});
}

DifficultyPlayerInfo PlayerProgressionManager::Difficulty() const {
    if (difficultyPlayerInfo) return *difficultyPlayerInfo;
    const LeagueProgressNotification now = LeagueManager::LeagueProgressNotification();
    return {now.leagueType, now.medalCount};
}

std::array<int, 4> PlayerProgressionManager::GameRewards() const {
    return _playerProgressionAbTestProvider ? _playerProgressionAbTestProvider->GetGameRewardArray()
                                            : ReadGameRewards();
}

void PlayerProgressionManager::AddExperience(int value, const std::vector<LevelDefinition>& levels) {
    _progressionData = Progress();
    auto& [experience, currentLevel] = *_progressionData;
    int level = currentLevel;
    while (value >= 1 && !levels.empty()) {
        const int threshold = std::max(1, levels[std::min<std::size_t>(level, levels.size() - 1)].xpThreshold);
        const int add = std::min(threshold - experience, value);
        experience += add;
        value -= add;
        if (experience != threshold) continue;
        experience = 0;
        ++level;
    }
    ExperienceChanged.Invoke();
    if (std::exchange(currentLevel, level) != level) LevelUpped.Invoke();
}
