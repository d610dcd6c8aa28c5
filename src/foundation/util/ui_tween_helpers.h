#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

namespace engine {
class Trail;
}

// Each tween is running when it is returned, and has the animated element as its target.
struct UiTweenHelpers {
    // From where it is, through anchored positions. The flat one leaves z alone.
    static Tween AnchoredPath(Ref<SceneObject> target, std::vector<Vec3> path, float duration, PathType pathType,
                              int resolution = 10);
    static Tween AnchoredPath3D(Ref<SceneObject> target, std::vector<Vec3> path, float duration, PathType pathType,
                                int resolution = 10);
    // The widths follow the curves, the longer of which is stretched over the duration.
    static Tween ResizeTrail(Ref<Trail> target, Curve startCurve, Curve endCurve, float duration);
    // Waits, fades, waits, fades back.
    static Tween FadeThereAndBack(Ref<CanvasGroup> target, float from, float to, float fromToDelay, float toFromDelay,
                                  float fadeDuration);
};
