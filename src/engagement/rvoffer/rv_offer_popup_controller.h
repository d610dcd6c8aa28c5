#pragma once

#include "ui/dialogs/popup_manager.h"

struct RVOfferUIPopupData : BaseUIPopupData {};

// The bonus offer's place in the lobby's popups. It joins them half a second after the others.
class RVOfferPopupController : public BaseUIPopup<RVOfferUIPopupData> {
public:
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;  // counts as a refusal
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;

private:
    TimerHandle _proposal;
};
