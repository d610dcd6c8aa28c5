#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;
class PlayerProgressionManager;

class IUserInfo : public Trackable {
public:
    virtual void Initialize(IStatisticsManager& statisticsManager) = 0;
    virtual int GetExpRewardByPlace(int place) const = 0;       // 0 is first
    virtual std::vector<int> GetGameplayExpReward() const = 0;  // of the four places
};

namespace HeartsUserInfo {

// What the screens may know of the player's progress.
class UserInfo : public IUserInfo {
public:
    void Initialize(IStatisticsManager&) override { LogUtils::Log("Initialize UserInfo", "red"); }
    int GetExpRewardByPlace(int) const override { return 0; }  // there are no levels to rise through
    std::vector<int> GetGameplayExpReward() const override { return std::vector(4, 0); }

    Ref<PlayerProgressionManager> playerProgressionManager;
};

}  // namespace HeartsUserInfo
