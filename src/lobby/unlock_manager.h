#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;

// Found through ProviderManager::GetManager.
class IUnlockManager : public Trackable {};

// Unlocks features as the player's level rises. No level is gained, so all stay locked.
class UnlockManager : public IUnlockManager {
public:
    void Initialize(IStatisticsManager&) { LogUtils::Log("Initialize Unlock Manager", "red"); }
};
