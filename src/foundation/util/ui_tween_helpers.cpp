/*
 * Builds tweens that move an element along a path, reshape a trail and pulse a group's alpha. The
 * flat path, the trail and the fade return an empty Tween for a null target, and their lambdas
 * copy their arguments, so they outlive the caller's locals.
 */
#include "foundation/util/ui_tween_helpers.h"

#include "engine/motion/particles.h"

Tween UiTweenHelpers::AnchoredPath(Ref<SceneObject> target, std::vector<Vec3> path, float duration, PathType pathType,
                                   int resolution) {
    if (!target) return {};
    return Tween::Custom(target.Get(), duration, [=] {
        // Built inside the callback, so the path starts from the element's position when the tween
        // calls it, not when the tween is requested.
        const MotionPath way(target->AnchoredPosition(), path, pathType, std::max(resolution, 1));
        return [target, way](float progress) { target->SetAnchoredPosition(way.At(progress).XY()); };
    });
}

Tween UiTweenHelpers::AnchoredPath3D(Ref<SceneObject> target, std::vector<Vec3> path, float duration, PathType pathType,
                                     int resolution) {
    return Tween::Follow(std::move(target), std::move(path), duration, pathType, std::max(resolution, 1));
}

Tween UiTweenHelpers::ResizeTrail(Ref<Trail> target, Curve startCurve, Curve endCurve, float duration) {
    if (!target) return {};
    return Tween::Value(target.Get(), 0.0f, std::max(startCurve.EndTime(), endCurve.EndTime()), duration, [=](float x) {
        target->startWidth = startCurve.Evaluate(x);
        target->endWidth = endCurve.Evaluate(x);
    });
}

Tween UiTweenHelpers::FadeThereAndBack(Ref<CanvasGroup> target, float from, float to, float fromToDelay,
                                       float toFromDelay, float fadeDuration) {
    if (!target) return {};
    const float backAt = fromToDelay + fadeDuration + toFromDelay, total = backAt + fadeDuration;
    // The difference of two ramps gives the pulse. With delays 1 and 2 and a fade of 0.5, backAt
    // is 3.5: x = 1.25 gives 0.5 - 0, x = 3.75 gives 1 - 0.5. A zero fade becomes a step instead
    // of a division by zero.
    const auto faded = [=](float since) { return fadeDuration > 0 ? Clamp01(since / fadeDuration) : since >= 0; };
    return Tween::Value(target.Get(), 0.0f, total, total,
                        [=](float x) { target->alpha = Lerp(from, to, faded(x - fromToDelay) - faded(x - backAt)); });
}
