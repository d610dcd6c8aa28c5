#pragma once

#include "ui/dialogs/idle_popup.h"

// Asks for the player's consent. No place has anything to ask.
class ConsentServiceManager {
public:
    static void ShowConsentFlowByPlace(std::string_view /*location*/, const Callback& callback = {}) {
        if (callback) callback();
    }
};

struct ConsentPopupData : BaseUIPopupData {};
class ConsentPopupController : public IdlePopup<ConsentPopupData> {};
