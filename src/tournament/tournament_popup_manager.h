#pragma once

#include "ui/dialogs/popup_manager.h"

class PresentableCanvas;

struct TournamentUIPopupData : BaseUIPopupData {};

// The tournament's turn in the popup queue: the result, the welcome gift or the intro, whichever is due.
class TournamentPopupManager : public BaseUIPopup<TournamentUIPopupData> {
public:
    bool IsMainPriority() const override { return _isMainPriority; }
    int GetPriority() const override { return 10; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;
    void CheckIsCanBeShown(IUIPopupManager& manager) override;

    // Makes it show what a press on the popper asks for instead.
    TournamentPopupManager& PopperButtonPress();

private:
    void ShowPopup(Callback callback);
    static bool CheckForShowGiftPopup();

    Ref<PresentableCanvas> popupDialog;
    bool _isPopperPress = false, _isMainPriority = false;
};
