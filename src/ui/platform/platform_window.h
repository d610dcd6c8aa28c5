#pragma once

#include "ui/dialogs/presentable_canvas.h"

// The sorting layer of windows that stand in for a platform's own: over all of the game, its splash screen included.
constexpr int kPlatformLayer = 50;

// One that only the player ends: it stays when the game closes its dialogs. Its buttons use AnimateOut.
class PlatformWindow : public PresentableCanvas {
public:
    void CloseDialog() override {}
    void Dismiss() override {
        if (IsClosing()) PresentableCanvas::Dismiss();
    }
};
