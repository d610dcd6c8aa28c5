#pragma once

#include <array>
#include <vector>

#include "engine/core/math.h"

namespace engine {

class SceneObject;

enum Axis { Horizontal = 0, Vertical = 1 };

// Points of a rectangle, for anchors and pivots.
namespace anchor {
constexpr Vec2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1};
constexpr Vec2 Left{0, 0.5f}, Centre{0.5f, 0.5f}, Right{1, 0.5f};
constexpr Vec2 BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};
}  // namespace anchor

// The geometry of a scene object: a rectangle hung between two anchors of its parent's, then turned and scaled about
// its pivot. A new one is a point in its parent's middle, which is all that a mere position in space needs.
class Transform {
public:
    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 AnchoredPosition() const { return _anchoredPosition; }  // of the pivot, from the anchors
    Vec2 SizeDelta() const { return _sizeDelta; }                // the size beyond the span of the anchors
    Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
    Vec2 OffsetMax() const { return OffsetMin() + _sizeDelta; }
    Vec2 Size() const { return Derived().size; }
    Rect LocalRect() const { return {-Size() * _pivot, Size() * (Vec2(1, 1) - _pivot)}; }

    void SetAnchors(Vec2 min, Vec2 max);
    void SetAnchor(Vec2 point) { SetAnchors(point, point); }
    void SetPivot(Vec2 pivot) { Set(_pivot, pivot); }
    void SetAnchoredPosition(Vec2 position) { Set(_anchoredPosition, position); }
    void SetSizeDelta(Vec2 delta) { Set(_sizeDelta, delta); }
    void SetOffsets(Vec2 min, Vec2 max);
    void SetSize(Axis axis, float size);  // keeps the anchors
    void SetSize(Vec2 size);

    Vec3 LocalPosition() const { return Derived().localPosition; }  // of the pivot, from the parent's
    Quat LocalRotation() const { return _rotation; }
    float Angle() const;  // about z, from -180 to 180
    Vec3 LocalScale() const { return _scale; }

    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation) { Set(_rotation, rotation); }
    void SetAngle(float degrees) { SetLocalRotation(Quat::AngleAxis(degrees, {0, 0, 1})); }
    void SetLocalScale(Vec3 scale) { Set(_scale, scale); }
    void SetScale(float x, float y) { SetLocalScale(Vec3(x, y, 1)); }
    void SetScale(float scale) { SetLocalScale(Vec3(scale, scale, scale)); }

    const Matrix& LocalToWorld() const { return Derived().toWorld; }
    Vec3 WorldPosition() const { return LocalToWorld().origin; }
    Quat WorldRotation() const;
    Vec3 WorldScale() const;
    std::array<Vec3, 4> WorldCorners() const;  // clockwise from the bottom left
    Rect WorldBounds() const;

    void SetWorldPosition(Vec3 position);
    void SetWorldRotation(Quat rotation);

    Vec3 ToWorld(Vec3 localPoint) const { return LocalToWorld().Point(localPoint); }
    Vec3 FromWorld(Vec3 worldPoint) const { return LocalToWorld().Inverse().Point(worldPoint); }
    Vec2 ToScreen(Vec2 localPoint) const;
    Vec2 FromScreen(Vec2 screenPoint) const;

protected:
    Transform() = default;
    Transform(const Transform&) = delete;
    ~Transform() = default;

    void Invalidate();
    void SetWorldScale(Vec3 scale);

    SceneObject* _parent = nullptr;
    std::vector<SceneObject*> _children;

private:
    struct Layout {
        Vec2 size;
        Vec3 localPosition;
        Matrix toWorld;
    };

    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        Invalidate();
    }
    const Layout& Derived() const {
        if (_stale) Derive();
        return _layout;
    }
    void Derive() const;
    Rect ParentRect() const;
    Vec2 AnchorPoint() const;

    Vec2 _anchorMin = anchor::Centre, _anchorMax = anchor::Centre, _pivot = anchor::Centre;
    Vec2 _anchoredPosition, _sizeDelta;
    float _z = 0;
    Quat _rotation;
    Vec3 _scale{1, 1, 1};

    mutable Layout _layout;
    mutable bool _stale = true;  // whatever lies below a stale transform is stale too
};

}  // namespace engine
