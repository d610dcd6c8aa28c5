#pragma once

#include "ui/dialogs/idle_popup.h"

struct ChallengesUIPopupData : BaseUIPopupData {
    static ChallengesUIPopupData MainMenu(Callback /*closeAction*/) { return {}; }
};

class ChallengesPopupController : public IdlePopup<ChallengesUIPopupData> {
public:
    static bool HasChallenges() { return false; }  // without any, no button leads here
};
