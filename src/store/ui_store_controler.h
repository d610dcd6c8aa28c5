#pragma once

#include "ui/dialogs/popup_manager.h"

class StoreCanvas;
class StoreLoader;

struct StoreModel {
    Callback CompletionCallback;
};

struct StoreUIPopupData : BaseUIPopupData {};

// The store as a popup. It never queues itself.
class UIStoreControler : public BaseUIPopup<StoreUIPopupData> {
public:
    static inline Global<Ref<StoreCanvas>> storeCanvas;  // the one made last

    // Past the queue. The handler is called when the store has closed, or has failed to load.
    static void ShowMainStoreCanvas(Callback handler);

    UIStoreControler& SetupStore(const StoreModel& storeModel, std::string source);

    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;  // also while it loads

private:
    Event<> _storeCompletionCallback;
    std::string _source;
    Ref<StoreLoader> _loader;
};
