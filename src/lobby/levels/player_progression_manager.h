#pragma once

#include "engine/core.h"
#include "lobby/levels/level_definition.h"

enum class LeagueType;

struct PlayerProgressionData {
    int Experience = 0;
    int CurrentLevel = 1;
};

struct DifficultyPlayerInfo {
    LeagueType currentLeagueType{};
    int currentOpenMedal = 0;
};

// The level table and the experience for each place, as the remote configuration has them when it is made.
class PlayerProgressionAbTestProvider {
public:
    PlayerProgressionAbTestProvider();

    const std::vector<LevelDefinition>& GetLevelDefinitionList() const { return _levelDefinitions; }
    const std::array<int, 4>& GetGameRewardArray() const { return _gameRewards; }

private:
    std::vector<LevelDefinition> _levelDefinitions;
    std::array<int, 4> _gameRewards;
};

class IPlayerProgressionManager : public Trackable {
public:
    Event<> LevelUpped, ExperienceChanged;

    virtual int Experience() const = 0;
    virtual int CurrentLevel() const = 0;
    virtual void Initialize() = 0;
    virtual void AddExperience(int value, const std::vector<LevelDefinition>& levels) = 0;  // to the snapshot only
    virtual void Synchronize() = 0;
};

// A snapshot of the player's progress, taken at the login or a second after the start. Until then it answers with the
// values of the moment. The true progress is LevelManager's and LeagueManager's.
class PlayerProgressionManager : public IPlayerProgressionManager {
public:
    int Experience() const override { return Progress().Experience; }
    int CurrentLevel() const override { return Progress().CurrentLevel; }
    void Initialize() override;
    void AddExperience(int value, const std::vector<LevelDefinition>& levels) override;
    void Synchronize() override {}

    DifficultyPlayerInfo Difficulty() const;
    std::array<int, 4> GameRewards() const;

private:
    Routine TakeSnapshot();
    PlayerProgressionData Progress() const;

    std::optional<PlayerProgressionData> _progressionData;
    std::optional<DifficultyPlayerInfo> difficultyPlayerInfo;
    std::optional<PlayerProgressionAbTestProvider> _playerProgressionAbTestProvider;
};
