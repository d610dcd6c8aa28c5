/*
 * Ends a wait when the watched dialog is destroyed or goes from up to not up.
 */
#include "ui/dialogs/wait_for_dialog_result.h"

#include "ui/house/modal.h"

namespace {

bool IsUp(const Component& dialog) {
    const auto modal = dialog.Object().Get<Modal>();
    // An object without a Modal counts as up for as long as it exists.
    return !modal || modal->IsUp();
}

}  // namespace

std::shared_ptr<WaitForDialogResult> WaitForDialogResult::For(Ref<Component> dialog) {
    auto wait = std::make_shared<WaitForDialogResult>();
    wait->EndWith(std::move(dialog));
    return wait;
}

void WaitForDialogResult::EndWith(Ref<Component> dialog) {
    _seenUp = dialog && IsUp(*dialog);
    _dialog = std::move(dialog);
}

bool WaitForDialogResult::KeepWaiting() const {
    if (complete || !_dialog) return !complete;
    const Ref<Component>& dialog = *_dialog;
    const bool up = dialog && IsUp(*dialog);
    // A dialog that has not come up yet keeps the wait going.
    complete = !dialog || (_seenUp && !up);
    _seenUp = up;
    return !complete;
}
