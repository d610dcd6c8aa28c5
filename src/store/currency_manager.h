#pragma once

#include "foundation/logging/log_utils.h"

// The player's gems. There are none to earn or spend.
class CurrencyManager {
public:
    void Initialize() { LogUtils::Log("Initialize Currency Manager", "red"); }
};
