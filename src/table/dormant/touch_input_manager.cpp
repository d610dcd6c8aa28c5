/*
 * Follows the pointer from frame to frame, casts a ray straight down under it and tells the
 * TouchInputObject of the highest box what happens. OnFrame reduces the input to down, held and
 * up; ProcessInput handles a ray that meets an object and ProcessMiss one that doesn't.
 * lastTouchObject is what the finger was last over, while lastHeldTouchObject is what it pressed,
 * which gets the stay and up calls wherever the finger goes. SwipeInputHandler reads the pointer
 * by itself and shares none of this.
 */
#include "table/dormant/touch_input_manager.h"

#include "engine/input/input.h"
#include "engine/ui/graphic.h"
#include "table/cards/touch_input_object.h"

namespace {

constexpr float rayCastDistance = 100;
constexpr Vec3 kDown{0, -1, 0};

struct Hit {
    Ref<TouchInputObject> object;  // none on a collider without one
    Vec3 point;
};

Vec3 EyeOver(Vec2 screenPoint) {
    const Vec2 table = Screen::ToWorld(screenPoint) * (TouchInputManager::kTableHeight / kReferenceSize.y);
    return {table.x, TouchInputManager::kCameraHeight, table.y};
}

// How far down from `eye` the box begins, if it lies there at all.
std::optional<float> DistanceTo(const BoxCollider& box, Vec3 eye) {
    // In the box's own space its sides follow the axes. The direction isn't normalised, so
    // distances along it stay in world units even for a scaled box.
    const Matrix toLocal = box.Object().LocalToWorld().Inverse();
    const Vec3 origin = toLocal.Point(eye) - box.center, direction = toLocal.Direction(kDown);
    float enter = 0, leave = rayCastDistance;
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const float half = std::abs(box.size.*axis) / 2;
        // A ray parallel to these two sides would mean a division by 0; it misses unless it runs
        // between them.
        if (direction.*axis == 0) {
            if (std::abs(origin.*axis) > half) return std::nullopt;
            continue;
        }
        // From y = 20 over a box 1 high centred at 0, a is 20.5 and b 19.5: the ray enters at 19.5
        // and leaves at 20.5.
        const float a = (-half - origin.*axis) / direction.*axis, b = (half - origin.*axis) / direction.*axis;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<Hit> CastRay(Vec3 eye) {
    std::optional<Hit> hit;
    for (const Ref<BoxCollider>& box : SceneObject::FindAll<BoxCollider>()) {
        const std::optional<float> distance = box->Enabled() ? DistanceTo(*box, eye) : std::nullopt;
        if (distance && (!hit || eye.y - *distance > hit->point.y))
            hit = Hit{box->Object().Get<TouchInputObject>(), eye + kDown * *distance};
    }
    return hit;
}

void Notify(const Ref<TouchInputObject>& object, void (TouchInputObject::*what)(Vec3) const, Vec3 location) {
    if (object) ((*object).*what)(location);
}

}  // namespace

// A quick tap begins and ends in one frame.
void TouchInputManager::OnFrame() {
    const bool down = Input::WasPointerPressed(), held = Input::IsPointerHeld();
    const bool up = !held && (down || _wasHeld);
    _wasHeld = held;
    if (!isInputEnabled) return;
    if (down || held) ProcessInput(Input::PointerPosition(), !down, down, false);
    if (up) ProcessInput(Input::PointerPosition(), false, false, true);
}

bool TouchInputManager::IsPointerOverUIObject(Vec2 screenPoint) { return bool(GraphicAt(screenPoint)); }

void TouchInputManager::ProcessInput(Vec2 screenPoint, bool held, bool down, bool up) {
    const Vec3 eye = EyeOver(screenPoint);
    // 20 below the eye is table level, y = 0; with no last object, the point stays at eye height.
    const Vec3 worldPoint = eye + kDown * (lastTouchObject ? TouchInputObject::HoldDistanceFromCamera() : 0);
    const bool overUI = IsPointerOverUIObject(screenPoint);
    const std::optional<Hit> hit = CastRay(eye);
    if (hit && overUI && down) onTouchUI.Invoke(worldPoint);
    // A box without a TouchInputObject still hides what lies under it, and counts as a miss.
    if (!hit || !hit->object) return ProcessMiss(worldPoint, overUI, held, up);

    if (hit->object != lastTouchObject) {
        Notify(std::exchange(lastTouchObject, hit->object), &TouchInputObject::OnTouchExit, hit->point);
        Notify(hit->object, &TouchInputObject::OnTouchEnter, hit->point);
    }
    if (down && !overUI) {
        lastHeldTouchObject = hit->object;
        Notify(hit->object, &TouchInputObject::OnTouchDown, hit->point);
    } else if (up) {
        // The release goes to the pressed object, even if the finger is now over another.
        Notify(std::exchange(lastHeldTouchObject, nullptr), &TouchInputObject::OnTouchUp, hit->point);
    } else if (held) {
        Notify(lastHeldTouchObject, &TouchInputObject::OnTouchStay, worldPoint);
    }
}

void TouchInputManager::ProcessMiss(Vec3 worldPoint, bool overUI, bool held, bool up) {
    Notify(lastTouchObject, &TouchInputObject::OnTouchExit, worldPoint);
    if (up) {
        // Tested before the exchange below clears lastHeldTouchObject.
        if (!overUI && !lastHeldTouchObject) onDeadTap.Invoke(worldPoint);
        lastTouchObject = nullptr;
        Notify(std::exchange(lastHeldTouchObject, nullptr), &TouchInputObject::OnTouchUp, worldPoint);
    } else if (held) {
        Notify(lastHeldTouchObject, &TouchInputObject::OnTouchStay, worldPoint);
    }
}

void SwipeInputHandler::OnFrame() {
    // Both axes are divided by the width, so a given length means the same in either direction.
    const Vec2 point = Input::PointerPosition() / Screen::Width();
    if (Input::WasPointerPressed()) {
        isTouchInProgress = true;
        touchStartPosition = point;
        touchStartTime = Clock::GameTime();
    }
    // exchange clears the flag, so a swipe is judged once, in the first frame without a hold.
    if (Input::IsPointerHeld() || !std::exchange(isTouchInProgress, false)) return;
    const Vec2 way = point - touchStartPosition;
    if (way.Length() >= minSwipeDistance && Clock::GameTime() - touchStartTime <= maxSwipeTime)
        OnSwipe.Invoke(way.Normalized());
}
