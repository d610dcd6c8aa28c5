#pragma once

#include "engine/core.h"

struct DifficultyPlayerInfo;
class IStatisticsManager;
class PlayerProgressionManager;

struct ExperienceData {
    int CurrentExperience = 0;
    int ExperienceThreshold = 0;
};

// What the screens may know of the player's progress.
class IUserInfo : public Trackable {
public:
    virtual int CurrentLevel() const = 0;  // at the start of the program
    virtual ExperienceData CurrentExpData() const = 0;
    virtual float ActiveExpMultiplier() const = 0;
    virtual ::DifficultyPlayerInfo DifficultyPlayerInfo() const = 0;
    virtual int GetLossCountInLeague(std::string_view leagueId) const = 0;
    virtual int GetWinCountInLeague(std::string_view leagueId) const = 0;
    virtual void Initialize(IStatisticsManager& statisticsManager) = 0;
    virtual void AddExp(int expAmount) = 0;
    virtual std::vector<int> GetGameplayExpReward() const = 0;  // of the four places
    // With the bonus of the league just played, and the perks. 0 is first.
    virtual int GetExpRewardByPlace(int place) const = 0;
};

namespace HeartsUserInfo {

class UserInfo : public IUserInfo {
public:
    explicit UserInfo(PlayerProgressionManager& playerProgressionManager);

    int CurrentLevel() const override;
    ExperienceData CurrentExpData() const override { return {}; }
    float ActiveExpMultiplier() const override { return 1; }
    ::DifficultyPlayerInfo DifficultyPlayerInfo() const override;
    int GetLossCountInLeague(std::string_view leagueId) const override;
    int GetWinCountInLeague(std::string_view leagueId) const override;
    void Initialize(IStatisticsManager& statisticsManager) override;
    void AddExp(int expAmount) override;
    std::vector<int> GetGameplayExpReward() const override;
    int GetExpRewardByPlace(int place) const override;

private:
    Ref<IStatisticsManager> _statisticsManager;
    Ref<PlayerProgressionManager> _playerProgressionManager;
};

}  // namespace HeartsUserInfo
