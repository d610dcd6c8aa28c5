#pragma once

#include "ui/dialogs/idle_popup.h"

struct ChallengesUIPopupData : BaseUIPopupData {};
class ChallengesPopupController : public IdlePopup<ChallengesUIPopupData> {};
