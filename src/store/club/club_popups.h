#pragma once

#include "ui/dialogs/idle_popup.h"

struct SubscriptionInterstitialUIPopupData : BaseUIPopupData {};
class SubscriptionLobbyDialogueController : public IdlePopup<SubscriptionInterstitialUIPopupData> {};

struct ReSubscriptionUIPopupData : BaseUIPopupData {};
class ResubscriptionDialogController : public IdlePopup<ReSubscriptionUIPopupData> {};
