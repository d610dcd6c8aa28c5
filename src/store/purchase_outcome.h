#pragma once

#include "engine/core.h"

struct PurchaseResult;

// Tells the player how a purchase for money has ended. `celebrate` is called for one that succeeded, `leave` for one
// that is still being paid or was cancelled: there is nothing more to do on its screen. After an error there is.
void ShowPurchaseOutcome(const PurchaseResult& result, const Callback& celebrate, const Callback& leave = {});
