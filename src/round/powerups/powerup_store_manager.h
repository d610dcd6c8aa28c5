#pragma once

#include "foundation/logging/log_utils.h"

class IPowerupManager;

// Sells packs of power-ups. It has none in stock.
class PowerupStoreManager {
public:
    explicit PowerupStoreManager(IPowerupManager&) {}
    void Initialize() { LogUtils::Log("Initialize PowerStoreMAnager", "red"); }
};
