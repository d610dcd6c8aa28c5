#pragma once

#include "engine/core.h"

// Keeps a routine, such as the popup queue's, waiting until a dialog has closed. Good for one use.
class WaitForDialogResult : public WaitObject {
public:
    // One that ends with that dialog.
    static std::shared_ptr<WaitForDialogResult> For(Ref<Component> dialog);

    // From now on it is also over once that dialog or window is, in whatever way: dismissed, destroyed, gone with its
    // scene, or closed and kept. None is over at once. A later call takes this one's place.
    void EndWith(Ref<Component> dialog);
    bool EndsWithADialog() const { return _dialog.has_value(); }

    bool KeepWaiting() const override;
    void Complete() { complete = true; }

private:
    std::optional<Ref<Component>> _dialog;
    mutable bool _seenUp = false, complete = false;
};
