#pragma once

#include "ui/dialogs/popup_manager.h"

// The popup of a feature that has nothing to show: it never queues itself, and is over as soon as its turn comes.
template <class TUIPopupData>
class IdlePopup : public BaseUIPopup<TUIPopupData> {
public:
    bool IsMainPriority() const override { return false; }
    int GetPriority() const override { return 0; }
    std::shared_ptr<WaitObject> ShowPopup() override { return nullptr; }
    void SetPopupData(const TUIPopupData*) override {}
    void ClosePopup() override {}
    void CheckIsCanBeShown(IUIPopupManager&) override {}
};
