#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;
class PlayerProgressionManager;

class IUserInfo : public Trackable {
public:
    virtual void Initialize(IStatisticsManager& statisticsManager) = 0;
};

namespace HeartsUserInfo {

// What the screens may know of the player's progress.
class UserInfo : public IUserInfo {
public:
    void Initialize(IStatisticsManager&) override { LogUtils::Log("Initialize UserInfo", "red"); }

    Ref<PlayerProgressionManager> playerProgressionManager;
};

}  // namespace HeartsUserInfo
