#pragma once

#include "foundation/logging/log_utils.h"

NAMED_ENUM(PowerupType, None, PointBlocker, ReDeal);

// Found through ProviderManager::GetManager. Without one, every power-up is locked.
class IPowerupManager {
public:
    virtual ~IPowerupManager() = default;
    virtual bool IsUnlocked(PowerupType powerupType) const = 0;
};

class IUnlockManager;
class IWindowManager;

// No level is gained, so no power-up gets unlocked.
class PowerupManager : public IPowerupManager, public Trackable {
public:
    PowerupManager(IWindowManager&, IUnlockManager&) {}
    void Initialize() { LogUtils::Log("Initialize PowerUp", "red"); }
    bool IsUnlocked(PowerupType) const override { return false; }
};
