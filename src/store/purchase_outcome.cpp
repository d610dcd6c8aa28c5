#include "store/purchase_outcome.h"

#include "store/purchase_result.h"
#include "ui/dialogs/stock_dialogs.h"

void ShowPurchaseOutcome(const PurchaseResult& result, const Callback& celebrate, const Callback& leave) {
    if (result.isError()) return ErrorCanvas::Show(result.ErrorMessage.value_or(""));
    if (result.isSuccess() && !result.inProgress) return celebrate();
    if (result.inProgress) InfoDialog::ShowPurchaseInProgress();
    if (leave) leave();
}
