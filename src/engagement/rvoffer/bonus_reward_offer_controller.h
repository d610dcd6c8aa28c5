#pragma once

#include "foundation/logging/log_utils.h"

class IPowerupManager;
class IStatisticsManager;
class IWindowManager;

// Offers a bonus for watching a video. There are no videos.
class BonusRewardOfferController {
public:
    BonusRewardOfferController(IWindowManager&, IStatisticsManager&, IPowerupManager&) {}
    void Initialize() { LogUtils::Log("Initialize BonusRewardController", "red"); }
};
