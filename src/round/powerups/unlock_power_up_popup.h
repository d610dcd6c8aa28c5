#pragma once

#include "round/powerups/powerup_manager.h"
#include "ui/dialogs/idle_popup.h"

struct UnlockPowerUpUIPopupData : BaseUIPopupData {
    explicit UnlockPowerUpUIPopupData(PowerupType type = PowerupType::None) : PowerUp(type) {}

    PowerupType PowerUp;
};

class UnlockPowerUpUIPopup : public IdlePopup<UnlockPowerUpUIPopupData> {
public:
    explicit UnlockPowerUpUIPopup(IPowerupManager&) {}
};
