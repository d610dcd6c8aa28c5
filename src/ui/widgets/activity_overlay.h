#pragma once

#include "engine/core.h"

namespace engine {
class Camera;
}

// A spinner over the whole screen, which takes all touches. Whoever shows it keeps it, and dismisses it.
class ActivityOverlay : public Component {
public:
    static Ref<ActivityOverlay> Show(Ref<Camera> camera = nullptr);
    void Initialize(Ref<Camera> camera);
    void Dismiss() { Object().Destroy(); }

    Ref<SceneObject> spinnerRectTransform;
};
