#pragma once

#include "ui/dialogs/idle_popup.h"

class IPowerupManager;

struct UnlockPowerUpUIPopupData : BaseUIPopupData {};

class UnlockPowerUpUIPopup : public IdlePopup<UnlockPowerUpUIPopupData> {
public:
    explicit UnlockPowerUpUIPopup(IPowerupManager&) {}
};
