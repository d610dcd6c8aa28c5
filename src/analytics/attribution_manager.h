/*
 * Writes one log line when initialized and keeps no state.
 */
#pragma once

#include "foundation/logging/log_utils.h"

class AttributionManager {
public:
    void Initialize() { LogUtils::Log("Initialize Atrubution manager", "red"); }
};
