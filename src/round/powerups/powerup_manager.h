#pragma once

#include "engine/core.h"

NAMED_ENUM(PowerupType, None, PointBlocker, ReDeal);

// Found through ProviderManager::GetManager. Without one, every power-up is locked.
class IPowerupManager {
public:
    virtual ~IPowerupManager() = default;
    virtual bool IsUnlocked(PowerupType powerupType) const = 0;
};
