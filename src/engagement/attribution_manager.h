#pragma once

#include "foundation/logging/log_utils.h"

// For the permission to track, which no device here asks for.
class AttributionManager {
public:
    void Initialize() { LogUtils::Log("Initialize Atrubution manager", "red"); }
};
