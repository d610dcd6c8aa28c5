#include "round/powerups/unlock_power_up_popup.h"

#include "round/powerups/unlock_powerup_view.h"
#include "ui/widgets/probe_network.h"

void UnlockPowerUpUIPopup::SetPopupData(const UnlockPowerUpUIPopupData* data) {
    if (data) _dataQueue.push_back(*data);
}

void UnlockPowerUpUIPopup::CheckIsCanBeShown(IUIPopupManager& manager) {
    const int queued = manager.GetInQueuePopupsCount<UnlockPowerUpUIPopup>();
    if (queued >= std::ssize(_powerUpManager->PowerUpsToUnlock())) return;
    _dataQueue.clear();
    for (const PowerupType type : _powerUpManager->PowerUpsToUnlock()) {
        if (_powerUpManager->IsMarkedAsUnlockedOffline(type)) continue;
        _dataQueue.emplace_back(type);
        if (queued < std::ssize(_dataQueue)) manager.SetPopupWaitList(this);
    }
}

std::shared_ptr<WaitObject> UnlockPowerUpUIPopup::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    ProbeNetwork(Bind(this, [this, wait](bool online) {
        if (_dataQueue.empty()) return wait->Complete();
        const UnlockPowerUpUIPopupData data = _dataQueue.front();
        _dataQueue.pop_front();
        _powerUpManager->UnlockPowerUp(data.PowerUp);
        if (!online) return wait->Complete();
        _view = UnlockPowerupView::CreateAndShow(*_powerUpManager, data, {});
        wait->EndWith(_view);
    }));
    return wait;
}

void UnlockPowerUpUIPopup::ClosePopup() {
    if (_view) _view->CloseDialog();
}
