#pragma once

#include "foundation/logging/log_utils.h"

// The player's level and league, which stay at their first.
class PlayerProgressionManager : public Trackable {
public:
    void Initialize() { LogUtils::Log("Initialize PlayerPro", "red"); }
};
