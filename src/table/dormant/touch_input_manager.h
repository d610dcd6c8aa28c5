#pragma once

#include "engine/core.h"

class TouchInputObject;

// Tells the 3D object under the finger what that finger does. It looks straight down on the table.
class TouchInputManager : public Component {
public:
    static constexpr float kCameraHeight = 20, kTableHeight = 10;  // the latter fills the screen, along z
    static inline Global<Event<TouchInputManager&>> OnTouchInputManagerInitialized;

    void OnCreated() override { OnTouchInputManagerInitialized->Invoke(*this); }
    void OnFrame() override;

    static bool IsPointerOverUIObject(Vec2 screenPoint);

    Event<Vec3> onDeadTap;  // a release that hit nothing, with nothing held
    Event<Vec3> onTouchUI;  // a press on a canvas that covers an object
    bool isInputEnabled = true;

private:
    void ProcessInput(Vec2 screenPoint, bool held, bool down, bool up);
    void ProcessMiss(Vec3 worldPoint, bool overUI, bool held, bool up);

    Ref<TouchInputObject> lastHeldTouchObject, lastTouchObject;
    bool _wasHeld = false;  // in the last frame
};

// Reports a quick swipe by its direction.
class SwipeInputHandler : public Component {
public:
    static constexpr float minSwipeDistance = 0.1f;  // in screen widths
    static constexpr float maxSwipeTime = 0.35f;

    void OnFrame() override;

    Event<Vec2> OnSwipe;

private:
    bool isTouchInProgress = false;
    Vec2 touchStartPosition;
    double touchStartTime = 0;
};
