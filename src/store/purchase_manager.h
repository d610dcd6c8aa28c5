#pragma once

#include "foundation/logging/log_utils.h"

class AuthorizationService;
class IStatisticsManager;
class IUIPopupManager;

// Purchases, for money or gems. Nothing is for sale.
class PurchaseManager {
public:
    void Initialize(AuthorizationService&, IStatisticsManager&, IUIPopupManager&) {
        LogUtils::Log("Initialize Purchase Manager", "red");
    }
};
