/*
 * Works out a rectangle's size, place and world matrix from its anchors, offsets, turn, scale and
 * parent. A setter that changes a value marks this transform and those below it as stale; the next
 * getter that needs the layout derives it, the parent's first. World setters convert into the
 * parent's space and then use the local ones.
 */
#include "engine/core/transform.h"

#include "engine/core/scene_object.h"
#include "engine/core/screen.h"

namespace engine {

void Transform::SetAnchors(Vec2 min, Vec2 max) {
    Set(_anchorMin, min);
    Set(_anchorMax, max);
}

void Transform::SetOffsets(Vec2 min, Vec2 max) {
    // The size goes first because the next line reads it. Offsets (10, 10) and (110, 60) with a
    // central pivot give a size delta of (100, 50) and a position of (60, 35).
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + _sizeDelta * _pivot);
}

void Transform::SetSize(Axis axis, float size) {
    Vec2 delta = _sizeDelta;
    // Anchors that span half of a parent 200 wide already give 100, so a wanted size of 150 leaves
    // a delta of 50.
    delta[axis] = size - ParentRect().Size()[axis] * (_anchorMax - _anchorMin)[axis];
    SetSizeDelta(delta);
}

void Transform::SetSize(Vec2 size) { SetSizeDelta(size - ParentRect().Size() * (_anchorMax - _anchorMin)); }

float Transform::Angle() const { return DeltaAngle(0, _rotation.EulerAngles().z); }

void Transform::SetLocalPosition(Vec3 position) {
    SetAnchoredPosition(position.XY() - AnchorPoint());
    Set(_z, position.z);
}

Quat Transform::WorldRotation() const { return _parent ? _parent->WorldRotation() * _rotation : _rotation; }
Vec3 Transform::WorldScale() const { return _parent ? _parent->WorldScale() * _scale : _scale; }

std::array<Vec3, 4> Transform::WorldCorners() const {
    const Rect rect = LocalRect();
    return {ToWorld(rect.min), ToWorld(rect.At(anchor::TopLeft)), ToWorld(rect.max),
            ToWorld(rect.At(anchor::BottomRight))};
}

Rect Transform::WorldBounds() const {
    const auto [a, b, c, d] = WorldCorners();
    return {{std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y})},
            {std::max({a.x, b.x, c.x, d.x}), std::max({a.y, b.y, c.y, d.y})}};
}

void Transform::SetWorldPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->FromWorld(position) : position); }

void Transform::SetWorldRotation(Quat rotation) {
    SetLocalRotation(_parent ? _parent->WorldRotation().Inverse() * rotation : rotation);
}

void Transform::SetWorldScale(Vec3 scale) {
    const Vec3 above = _parent ? _parent->WorldScale() : Vec3(1, 1, 1);
    // Under a parent scaled to 0 no local scale can give the wanted one, so that axis keeps what
    // it has.
    const auto under = [](float wanted, float by, float present) { return by == 0 ? present : wanted / by; };
    SetLocalScale(
        {under(scale.x, above.x, _scale.x), under(scale.y, above.y, _scale.y), under(scale.z, above.z, _scale.z)});
}

Vec2 Transform::ToScreen(Vec2 localPoint) const { return Screen::FromWorld(ToWorld(localPoint).XY()); }
Vec2 Transform::FromScreen(Vec2 screenPoint) const { return FromWorld(Screen::ToWorld(screenPoint)).XY(); }

void Transform::Invalidate() {
    // Stopping here relies on everything below a stale transform being stale already; otherwise
    // children would keep old matrices.
    if (std::exchange(_stale, true)) return;
    for (SceneObject* child : _children) child->Invalidate();
}

void Transform::Derive() const {
    // Asking for the parent's rectangle derives a stale parent first, so no child becomes fresh
    // beneath a stale one.
    _layout.size = ParentRect().Size() * (_anchorMax - _anchorMin) + _sizeDelta;
    _layout.localPosition = Vec3(AnchorPoint() + _anchoredPosition, _z);
    const Matrix local = Matrix::From(_layout.localPosition, _rotation, _scale);
    _layout.toWorld = _parent ? _parent->LocalToWorld() * local : local;
    _stale = false;
}

Rect Transform::ParentRect() const { return _parent ? _parent->LocalRect() : Rect(); }

// Between anchors at 0 and 1, a pivot of 0.25 hangs a quarter of the way across the parent.
Vec2 Transform::AnchorPoint() const { return ParentRect().At(_anchorMin + (_anchorMax - _anchorMin) * _pivot); }

}  // namespace engine
