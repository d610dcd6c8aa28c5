#pragma once

#include "round/powerups/unlock_power_up_popup.h"

// Announces a power-up that has been unlocked. It closes without having been seen.
struct UnlockPowerupView {
    static void CreateAndShow(IPowerupManager&, const UnlockPowerUpUIPopupData&, const Callback& closed) { closed(); }
};
