#pragma once

#include "ui/dialogs/popup_manager.h"

struct RVOfferUIPopupData : BaseUIPopupData {};

// The bonus offer's place in the lobby's popups. It joins them half a second after the others.
class RVOfferPopupController : public BaseUIPopup<RVOfferUIPopupData> {
public:
    bool IsMainPriority() const override { return false; }
    int GetPriority() const override { return 0; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void SetPopupData(const RVOfferUIPopupData*) override {}
    void ClosePopup() override;  // counts as a refusal
    void CheckIsCanBeShown(IUIPopupManager& popupManager) override;

private:
    TimerHandle _proposal;
};
