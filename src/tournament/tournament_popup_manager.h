#pragma once

#include "ui/dialogs/idle_popup.h"

struct TournamentUIPopupData : BaseUIPopupData {};
class TournamentPopupManager : public IdlePopup<TournamentUIPopupData> {};
