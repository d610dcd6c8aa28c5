#pragma once

#include "round/powerups/powerup_manager.h"
#include "ui/dialogs/popup_manager.h"

class UnlockPowerupView;

struct UnlockPowerUpUIPopupData : BaseUIPopupData {
    explicit UnlockPowerUpUIPopupData(PowerupType type = PowerupType::None) : PowerUp(type) {}

    PowerupType PowerUp;
};

// Stands in the queue once for each power-up that waits to be unlocked. Offline, it unlocks without a dialog.
class UnlockPowerUpUIPopup : public BaseUIPopup<UnlockPowerUpUIPopupData> {
public:
    explicit UnlockPowerUpUIPopup(IPowerupManager& powerUpManager) : _powerUpManager(powerUpManager) {}

    void SetPopupData(const UnlockPowerUpUIPopupData* data) override;
    void CheckIsCanBeShown(IUIPopupManager& manager) override;
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;

private:
    Ref<IPowerupManager> _powerUpManager;
    std::deque<UnlockPowerUpUIPopupData> _dataQueue;
    Ref<UnlockPowerupView> _view;
};
