#include "store/purchase_outcome.h"

#include "store/purchase_result.h"
#include "ui/dialogs/stock_dialogs.h"

void ShowPurchaseOutcome(const PurchaseResult& result, const Callback& celebrate, const Callback& leave) {
    if (!result.inProgress) {
        if (result.isSuccess()) return celebrate();
        if (result.isError()) return ErrorCanvas::Show(result.ErrorMessage.value_or(""));
    } else {
        InfoDialog::ShowPurchaseInProgress();
    }
    if (leave) leave();
}
