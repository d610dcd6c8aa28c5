#pragma once

#include "engine/core.h"

namespace engine {
class Camera;
}

// A spinner over the whole screen, which takes all touches and the back key. Whoever shows it keeps it, and dismisses
// it; at the latest it goes with its scene.
class ActivityOverlay : public Component {
public:
    static Ref<ActivityOverlay> Show(Ref<Camera> camera = nullptr);
    void Initialize(Ref<Camera> camera);
    void Dismiss() { Object().Destroy(); }

    Ref<SceneObject> spinnerRectTransform;
};

// Shows an overlay. Calling the result takes it away, if its scene still has it.
[[nodiscard]] Callback ShowActivity(Ref<Camera> camera = nullptr);
