#pragma once

#include "engine/ui/canvas.h"

// The cameras on which dialogs lie over the table's screens.
struct TableCameras {
    static constexpr const char* kOverlay = "OverlayCamera";      // over the pass screen
    static constexpr const char* kRoundOver = "RoundOverCamera";  // over the score board and its power-up

    // None away from the table.
    static Ref<Camera> Find(std::string_view name) {
        const Ref<SceneObject> object = SceneObject::FindNamed(name);
        return object ? object->Get<Camera>() : nullptr;
    }
    static Ref<Camera> Overlay() { return Find(kOverlay); }
    static Ref<Camera> RoundOver() { return Find(kRoundOver); }
};
