#pragma once

#include "ui/dialogs/idle_popup.h"

struct ChallengesUIPopupData : BaseUIPopupData {};

class ChallengesPopupController : public IdlePopup<ChallengesUIPopupData> {
public:
    static bool HasChallenges() { return false; }  // without any, no button leads here
};
