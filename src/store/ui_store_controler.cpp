/*
 * Opens the store canvas, either directly or as a popup whose wait object completes when the
 * canvas reports its end.
 */
#include "store/ui_store_controler.h"

#include "store/screens/store_loader.h"

void UIStoreControler::ShowMainStoreCanvas(Callback handler) {
    StoreCanvas::Show({}, std::move(handler), false, nullptr, "");
}

UIStoreControler& UIStoreControler::SetupStore(const StoreModel& storeModel, std::string source) {
    _source = std::move(source);
    if (storeModel.CompletionCallback) _storeCompletionCallback.Add(nullptr, storeModel.CompletionCallback);
    return *this;
}

std::shared_ptr<WaitObject> UIStoreControler::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    // The lambda holds no pointer to the popup, so it can run after the popup is gone.
    const auto onClosed = [wait, callbacks = _storeCompletionCallback] {
        callbacks.InvokeGuarded("the store's completion callback");
        wait->Complete();
    };
    _loader = StoreCanvas::Show({}, onClosed, false, nullptr, _source);
    return wait;
}

void UIStoreControler::ClosePopup() {
    // The loader ends with its object, so a live reference means the store is still loading.
    if (_loader) return _loader->Cancel();
    if (*storeCanvas) (*storeCanvas)->Dismiss();
}
