/*
 * Moves a content object behind a clipping window and keeps scrollbars in step with it. Drags and
 * the wheel shift the content at once through Move, while OnLateFrame turns the dragged distance
 * into a velocity, or lets Coast spend that velocity and spring the content back. ContentRect is
 * the common measure: Hidden and Overshoot derive from it, and limits, bars and normalised
 * positions derive from those. The late step ends by raising onValueChanged if either rectangle
 * differs from the one last reported.
 */
#include "engine/ui/scroll_view.h"

#include "engine/ui/graphic.h"

namespace engine {
namespace {

constexpr float kSpeedLeftAfterOneSecond = 0.1f;
constexpr float kSpringSeconds = 0.1f;
constexpr float kRestingSpeed = 5, kRestingDistance = 0.5f;
constexpr float kFlungSpeed = 100;  // slower, the player can aim at a button
constexpr float kVelocityMemorySeconds = 0.05f;
constexpr float kSmallestHandle = 0.08f;

// How far the content follows a pull beyond its end: less and less, and never as far as `limit`.
float Resisted(float pull, float limit) { return pull / (2 + std::abs(pull) / limit); }
// The inverse of Resisted: with a limit of 100, a pull of 200 shows as 50, and 50 gives back 200.
// The floor of 0.01 keeps the divisor positive when the content lies at or beyond the limit.
float PullFor(float overshoot, float limit) { return 2 * overshoot / std::max(1 - std::abs(overshoot) / limit, 0.01f); }

Vec2 LocalDelta(const SceneObject& object, const PointerData& pointer) {
    return object.FromScreen(pointer.position) - object.FromScreen(pointer.position - pointer.delta);
}

}  // namespace

void Scrollbar::OnDrag(const PointerData& pointer) {
    // The distance the handle can cover. On a track of 200 with a handle of 0.25 it is 150, so a
    // drag of 30 changes the position by 0.2. A handle as long as the track leaves nothing to
    // divide by.
    const float travel = Object().Size()[_axis] * (1 - _handleSize);
    if (!_view || travel <= 0) return;
    const float position = _view->NormalizedPosition()[_axis] + LocalDelta(Object(), pointer)[_axis] / travel;
    _view->SetNormalizedPosition(_axis, Clamp01(position));
}

void Scrollbar::OnScroll(const PointerData& pointer) {
    if (_view && _view->IsActiveAndEnabled()) _view->OnScroll(pointer);
}

SceneObject& ScrollView::AddContent(Axis axis) {
    horizontal = axis == Horizontal;
    vertical = axis == Vertical;
    SceneObject& content = Object().AddChild("Content");
    content.SetAnchors(vertical ? anchor::TopLeft : anchor::BottomLeft, vertical ? anchor::TopRight : anchor::TopLeft);
    content.SetPivot(vertical ? anchor::Top : anchor::Left);
    _content = content;
    return content;
}

void ScrollView::SetBar(Axis axis, Ref<Scrollbar> bar) {
    _bars[axis] = bar;
    if (!bar) return;
    bar->_view = this;
    bar->_axis = axis;
}

Vec2 ScrollView::NormalizedPosition() const {
    Vec2 position = anchor::TopLeft;
    if (!_content) return position;
    // Content 1000 high in a view of 400 hides 600. At the top its lower edge lies 600 below the
    // view's, which gives 1; at the bottom the edges meet, which gives 0.
    for (const Axis axis : {Horizontal, Vertical})
        if (Hidden(axis) > 0) position[axis] = (Object().LocalRect().min - ContentRect().min)[axis] / Hidden(axis);
    return position;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    for (const Axis axis : {Horizontal, Vertical}) SetNormalizedPosition(axis, position[axis]);
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
    if (!_content) return;
    _velocity[axis] = 0;
    // A higher position shows what is further up, so the content moves the opposite way: from 1 to
    // 0.75 with 600 hidden, it goes up by 150.
    Move(axis, (NormalizedPosition()[axis] - position) * Hidden(axis));
}

void ScrollView::OnCreated() {
    Object().GetOrAdd<Mask>();
    Object().GetOrAdd<TouchArea>();
}

void ScrollView::OnDeactivated() {
    _dragging = false;
    // A drag flag or speed left over would still be in force when the view is active again.
    _velocity = _draggedInFrame = {};
}

void ScrollView::OnLateFrame() {
    if (!_content) return;
    // Asked rather than heard: a press on a row's button never gets here, and must stop the list too.
    if (Input::WasPointerPressed() && Object().LocalRect().Contains(Object().FromScreen(Input::PointerPosition())))
        StopMovement();
    const float seconds = Clock::DeltaTime(TimeBase::Real);
    // The second condition catches a drag that ended since the last late step, whose final
    // distance still counts towards the fling.
    if (seconds > 0 && (_dragging || _draggedInFrame != Vec2())) {
        // A blend over about 0.05 seconds: a frame of 0.01 takes a fifth of the new speed, one of
        // 0.05 or more takes it whole. A pointer held still blends in zero, so letting go after a
        // rest doesn't fling.
        _velocity =
            Lerp(_velocity, std::exchange(_draggedInFrame, {}) / seconds, Clamp01(seconds / kVelocityMemorySeconds));
    } else if (seconds > 0) {
        for (const Axis axis : {Horizontal, Vertical})
            if (Scrolls(axis)) Coast(axis, seconds);
    }
    for (const Axis axis : {Horizontal, Vertical}) ShowOnBar(axis);

    const Rect content = ContentRect(), view = Object().LocalRect();
    if (content == _reportedContent && view == _reportedView) return;
    // Stored before the handlers run, so that a move made by one of them is reported in the next
    // frame.
    _reportedContent = content;
    _reportedView = view;
    onValueChanged.Invoke(NormalizedPosition());
}

void ScrollView::OnBeginDrag(const PointerData&) {
    _dragging = true;
    StopMovement();
}

// Step by step rather than from where the drag began, so that code may shift the content in the middle of it.
void ScrollView::OnDrag(const PointerData& pointer) {
    if (!_dragging || !_content) return;
    const Vec2 delta = LocalDelta(Object(), pointer);
    for (const Axis axis : {Horizontal, Vertical}) {
        if (!Scrolls(axis)) continue;
        const float limit = std::max(Object().Size()[axis], 1.0f);
        // Works out where the content would be without resistance, then resists the whole pull
        // anew. With a limit of 100, an overshoot of 50 stands for a pull of 200; a delta of 100
        // makes that 300, which shows as 60, so the step is 10. With open ends the overshoot is 0
        // and the step equals the delta.
        const float unresisted = PullFor(Overshoot(axis), limit) - Overshoot(axis) + delta[axis];
        const float pull = Overshoot(axis, unresisted);
        const float step = unresisted - pull + Resisted(pull, limit);
        Move(axis, step);
        // Summed, since several drag events can fall into one frame, and taken after resistance,
        // so that the velocity matches what the content did.
        _draggedInFrame[axis] += step;
    }
}

void ScrollView::OnScroll(const PointerData& pointer) {
    if (!_content || _dragging) return;
    StopMovement();
    const Vec2 travel = WheelTravel(pointer);
    // Takes off what would go past the end: with 30 left and a travel of 100, the content moves
    // 30. The wheel therefore never stretches it.
    for (const Axis axis : {Horizontal, Vertical})
        if (Scrolls(axis)) Move(axis, travel[axis] - Overshoot(axis, travel[axis]));
}

bool ScrollView::CanUseDrag(const PointerData& pointer) const {
    const Vec2 way = Object().FromScreen(pointer.position) - Object().FromScreen(pointer.pressPosition);
    const Axis axis = std::abs(way.x) > std::abs(way.y) ? Horizontal : Vertical;
    return CanMove(axis, way[axis]);
}

bool ScrollView::CanUseWheel(const PointerData& pointer) const {
    const Vec2 travel = WheelTravel(pointer);
    return CanMove(Horizontal, travel.x) || CanMove(Vertical, travel.y);
}

bool ScrollView::IsFlung() const { return inertia && _velocity.Length() > kFlungSpeed; }

bool ScrollView::CanMove(Axis axis, float towards) const {
    if (!_content || !Scrolls(axis) || towards == 0) return false;
    // Tries a nudge of half a unit. An overshoot on the side of the movement means that this end
    // is reached; one on the opposite side still allows moving back.
    return Overshoot(axis, std::copysign(kRestingDistance, towards)) * towards <= 0;
}

// Most wheels turn one way only, and must serve a row as well.
Vec2 ScrollView::WheelTravel(const PointerData& pointer) const {
    // A notch of (0, 1) gives y -100 and moves the content down, towards its top. In a horizontal
    // view the same notch gives x 100, towards its left end.
    return Vec2(vertical ? pointer.scroll.x : pointer.scroll.x - pointer.scroll.y, pointer.scroll.y) * -wheelStep;
}

float ScrollView::HandleSizeFor(Axis axis) const {
    return std::max(Object().Size()[axis] / (Object().Size()[axis] + Hidden(axis)), kSmallestHandle);
}

// In the view's space. Content smaller than the view counts as grown to it, about its pivot.
Rect ScrollView::ContentRect() const {
    const Vec2 own = _content->Size() * _content->LocalScale().XY(), view = Object().Size();
    const Vec2 size(std::max(own.x, view.x), std::max(own.y, view.y));
    const Vec2 min = _content->LocalPosition().XY() - size * _content->Pivot();
    return {min, min + size};
}

float ScrollView::Hidden(Axis axis) const {
    const float hidden = (ContentRect().Size() - Object().Size())[axis];
    // A remainder under half a unit counts as none, so nothing is divided by a sliver and the bar
    // stays away.
    return hidden < kRestingDistance ? 0 : hidden;
}

float ScrollView::Overshoot(Axis axis, float afterMoving) const {
    if (ends == Ends::Open) return 0;
    const Rect content = ContentRect(), view = Object().LocalRect();
    // Above 0 is a gap at the left or bottom, below 0 one at the right or top. The content counts
    // as at least as large as the view, so there can't be a gap on both sides.
    const float gapBefore = content.min[axis] + afterMoving - view.min[axis];
    return gapBefore > 0 ? gapBefore : std::min(content.max[axis] + afterMoving - view.max[axis], 0.0f);
}

void ScrollView::Move(Axis axis, float by) {
    Vec2 position = _content->AnchoredPosition();
    position[axis] += by;
    _content->SetAnchoredPosition(position);
}

void ScrollView::Coast(Axis axis, float seconds) {
    float& speed = _velocity[axis];
    if (const float overshoot = Overshoot(axis); std::abs(overshoot) > 0.01f) {
        // The spring works without inertia too. It starts from the current speed and updates it,
        // so a fling runs past the end and returns without a jolt.
        float left = SmoothDamp(overshoot, 0, speed, kSpringSeconds, seconds);
        if (std::abs(left) < kRestingDistance) left = speed = 0;
        Move(axis, left - overshoot);
        return;
    }
    // The power makes the slowing independent of the frame rate: two steps of half a second leave
    // the same tenth as one of a second.
    speed *= std::pow(kSpeedLeftAfterOneSecond, seconds);
    if (!inertia || std::abs(speed) < kRestingSpeed) speed = 0;
    Move(axis, speed * seconds);
}

void ScrollView::ShowOnBar(Axis axis) {
    Scrollbar* bar = _bars[axis].Get();
    if (!bar || !bar->handle) return;
    bar->handle->SetActive(Hidden(axis) > 0);
    if (Hidden(axis) == 0) return;
    bar->_handleSize = HandleSizeFor(axis);
    Vec2 min = anchor::BottomLeft, max = anchor::TopRight;
    // The position is spread over the track the handle leaves free: a handle of 0.4 at position 1
    // spans 0.6 to 1. Clamping keeps it on the track while the content overshoots.
    min[axis] = Clamp01(NormalizedPosition()[axis]) * (1 - bar->_handleSize);
    max[axis] = min[axis] + bar->_handleSize;
    bar->handle->SetAnchors(min, max);
}

}  // namespace engine
