#pragma once

#include "ui/dialogs/idle_popup.h"

struct StoreModel {
    Callback CompletionCallback;
};

// The store as a popup. There is none to open.
class UIStoreControler : public IdlePopup<BaseUIPopupData> {
public:
    UIStoreControler& SetupStore(const StoreModel&, std::string /*source*/) { return *this; }
};
