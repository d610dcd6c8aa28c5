#pragma once

#include "ui/dialogs/idle_popup.h"

struct RVOfferUIPopupData : BaseUIPopupData {};
class RVOfferPopupController : public IdlePopup<RVOfferUIPopupData> {};
