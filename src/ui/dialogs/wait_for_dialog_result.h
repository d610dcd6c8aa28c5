#pragma once

#include "engine/core.h"

// Keeps a routine, such as the popup queue's, waiting until a dialog has closed. Good for one use.
class WaitForDialogResult : public WaitObject {
public:
    bool KeepWaiting() const override { return !complete; }
    void Complete() { complete = true; }

private:
    bool complete = false;
};
