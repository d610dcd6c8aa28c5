#pragma once

#include "foundation/core/window_manager.h"
#include "round/powerups/powerup_manager.h"

// The manager of a player who has unlocked every power-up, and owns none.
struct UnlockedPowerups {
    struct : UnlockManager {
        bool IsUnlocked(UnlockType) const override { return true; }
    } unlocks;
    WindowManager windows;
    PowerupManager manager{windows, unlocks};
};
