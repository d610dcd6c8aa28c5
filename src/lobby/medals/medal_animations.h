#pragma once

#include "ui/dialogs/idle_popup.h"

struct AddMedalAnimationData : BaseUIPopupData {};

// A medal's flight to the lobby's strip. It is over before it is seen.
class AddAnimationDialogUIController : public IdlePopup<AddMedalAnimationData> {
public:
    AddAnimationDialogUIController& SetupAnimation(Callback completionCallback);
    std::shared_ptr<WaitObject> ShowPopup() override;

private:
    Event<> _completionCallback;
};

// The same over a game, which goes on a moment later.
class AddMedalAnimationInGameDialog {
public:
    static void Show(const Callback& completionHandler);
};
