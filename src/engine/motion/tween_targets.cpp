/*
 * Builds the ready-made tweens from pairs of a getter and a setter. Most go through Property,
 * which reads the start value when the tween's turn comes and then sets an interpolated value at
 * each step. Those that need more than a plain interpolation, such as a path or the shortest turn,
 * give On a begin function of their own. On binds the tween to its target's life and hands it to
 * Tween::Custom.
 */
#include "engine/motion/tween.h"
#include "engine/ui/image.h"

namespace engine {
namespace {

// The raw pointer is safe: a tween takes no step once its target has ended.
template <class Target, class Begin>
Tween On(const Ref<Target>& target, float seconds, Begin begin) {
    // Without a target the result is an empty handle: further calls on it do nothing, and an
    // OnComplete given to it is never called.
    Target* alive = target.Get();
    return alive ? Tween::Custom(alive, seconds, [alive, begin] { return begin(*alive); }) : Tween();
}

template <class Target, class T, class Get, class Set>
Tween Property(const Ref<Target>& target, Get get, Set set, T to, float seconds) {
    // The outer function runs once, when the turn comes, and the inner one at every step. So a
    // second tween appended to a sequence starts from where the first one left the object.
    return On(target, seconds, [=](Target& it) {
        return [&it, set, to, from = T(std::invoke(get, it))](float t) { std::invoke(set, it, Lerp(from, to, t)); };
    });
}

template <class Target, class T>
Tween Field(const Ref<Target>& target, T Target::*field, T to, float seconds) {
    // std::invoke can read through a pointer to a field but not assign, so only the setter needs a
    // function.
    const auto set = [field](Target& it, T value) { it.*field = value; };
    return Property(target, field, set, to, seconds);
}

// Each step reads the position again and changes one axis only. So MoveX and MoveY can run on one
// object together, each with its own ease, while Move writes both axes.
Tween MoveAxis(const Ref<SceneObject>& object, Axis axis, float to, float seconds) {
    const auto get = [axis](SceneObject& it) { return it.AnchoredPosition()[axis]; };
    const auto set = [axis](SceneObject& it, float value) {
        Vec2 position = it.AnchoredPosition();
        position[axis] = value;
        it.SetAnchoredPosition(position);
    };
    return Property(object, get, set, to, seconds);
}

}  // namespace

Tween Tween::Move(Ref<SceneObject> object, Vec2 anchoredPosition, float seconds) {
    return Property(object, &Transform::AnchoredPosition, &Transform::SetAnchoredPosition, anchoredPosition, seconds);
}

Tween Tween::MoveX(Ref<SceneObject> object, float anchoredX, float seconds) {
    return MoveAxis(object, Horizontal, anchoredX, seconds);
}

Tween Tween::MoveY(Ref<SceneObject> object, float anchoredY, float seconds) {
    return MoveAxis(object, Vertical, anchoredY, seconds);
}

Tween Tween::MoveLocal(Ref<SceneObject> object, Vec3 localPosition, float seconds) {
    return Property(object, &Transform::LocalPosition, &Transform::SetLocalPosition, localPosition, seconds);
}

Tween Tween::MoveWorld(Ref<SceneObject> object, Vec3 worldPosition, float seconds) {
    return Property(object, &Transform::WorldPosition, &Transform::SetWorldPosition, worldPosition, seconds);
}

Tween Tween::Follow(Ref<SceneObject> object, std::vector<Vec3> points, float seconds, PathType type, int resolution) {
    return On(object, seconds, [points = std::move(points), type, resolution](SceneObject& it) {
        // Built when the turn comes, so that the path starts where the object is then. The step
        // keeps a copy of its own.
        const MotionPath path(Vec3(it.AnchoredPosition(), it.LocalPosition().z), points, type, resolution);
        return [&it, path](float t) {
            const Vec3 point = path.At(t);
            // This call is there for z. The next one puts x and y in as anchored values, so it has
            // to come second.
            it.SetLocalPosition(point);
            it.SetAnchoredPosition(point.XY());
        };
    });
}

Tween Tween::Scale(Ref<SceneObject> object, float scale, float seconds) {
    return Scale(std::move(object), Vec3(scale, scale, scale), seconds);
}

Tween Tween::Scale(Ref<SceneObject> object, Vec3 scale, float seconds) {
    return Property(object, &Transform::LocalScale, &Transform::SetLocalScale, scale, seconds);
}

// Like MoveAxis: the other axis and z are read again at each step and kept as they are.
Tween Tween::ScaleAxis(Ref<SceneObject> object, Axis axis, float scale, float seconds) {
    const auto get = [axis](SceneObject& it) { return it.LocalScale().XY()[axis]; };
    const auto set = [axis](SceneObject& it, float value) {
        Vec2 both = it.LocalScale().XY();
        both[axis] = value;
        it.SetLocalScale(Vec3(both, it.LocalScale().z));
    };
    return Property(object, get, set, scale, seconds);
}

Tween Tween::Resize(Ref<SceneObject> object, Vec2 sizeDelta, float seconds) {
    return Property(object, &Transform::SizeDelta, &Transform::SetSizeDelta, sizeDelta, seconds);
}

// Works on Size, while Resize works on SizeDelta, so the two take different numbers.
Tween Tween::ResizeAxis(Ref<SceneObject> object, Axis axis, float size, float seconds) {
    const auto get = [axis](SceneObject& it) { return it.Size()[axis]; };
    const auto set = [axis](SceneObject& it, float value) { it.SetSize(axis, value); };
    return Property(object, get, set, size, seconds);
}

Tween Tween::Turn(Ref<SceneObject> object, float angle, float seconds) {
    return On(object, seconds, [angle](SceneObject& it) {
        // From 350 to 10 the difference is 20, so the angle runs up to 370 instead of back through
        // 180.
        return [&it, angle, from = it.Angle()](float t) { it.SetAngle(from + DeltaAngle(from, angle) * t); };
    });
}

// Interpolates the plain numbers: from 90 to 720 it turns by 630 degrees.
Tween Tween::Spin(Ref<SceneObject> object, float angle, float seconds) {
    return Property(object, &Transform::Angle, &Transform::SetAngle, angle, seconds);
}

// The end depends on the angle found when the turn comes: 90 degrees from 30 end at 120.
Tween Tween::TurnBy(Ref<SceneObject> object, float degrees, float seconds) {
    return On(object, seconds, [degrees](SceneObject& it) {
        return [&it, degrees, from = it.Angle()](float t) { it.SetAngle(from + degrees * t); };
    });
}

// Sets the whole colour, alpha included. With a Fade on the same graphic at the same time, the one
// that steps later in the frame decides the alpha.
Tween Tween::Tint(Ref<Graphic> graphic, Color color, float seconds) {
    return Field(graphic, &Graphic::color, color, seconds);
}

Tween Tween::Fade(Ref<Graphic> graphic, float alpha, float seconds) {
    const auto get = [](Graphic& it) { return it.color.a; };
    return Property(graphic, get, &Graphic::SetAlpha, alpha, seconds);
}

Tween Tween::Fade(Ref<CanvasGroup> group, float alpha, float seconds) {
    return Field(group, &CanvasGroup::alpha, alpha, seconds);
}

}  // namespace engine
