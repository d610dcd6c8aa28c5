#pragma once

#include "foundation/logging/log_utils.h"
#include "ui/dialogs/idle_popup.h"

// The store of free gifts, which is closed.
class FreeStoreManager {
public:
    static bool FreeStoreEnabled() { return false; }

    void Initialize() { LogUtils::Log("Initialize FreeStoreManager", "red"); }
};

struct FreeStoreUIPopupData : BaseUIPopupData {};
class FreeStorePopupController : public IdlePopup<FreeStoreUIPopupData> {};
