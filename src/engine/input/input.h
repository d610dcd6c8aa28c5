#pragma once

#include <string>
#include <string_view>

#include "engine/core/scene_object.h"

namespace engine {

// Escape is the device's back key; the letters are developer keys.
enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, N, P, Q, R, U };

// Positions and distances are screen pixels.
struct PointerData {
    Vec2 position;
    Vec2 delta;              // since the pointer's last event
    Vec2 pressPosition;      // where it went down
    Vec2 scroll;             // notches of the wheel; y is positive when it turns away from the player
    bool cancelled = false;  // the press was taken away, not let go
};

// A component hears of the pointer by deriving from these. An event goes to the top-most graphic under the pointer or,
// if no active and enabled component there has the interface, to the nearest parent with one; all of that object's
// components that have it are called. What a handler throws is logged.

class IPointerPressHandler {
public:
    virtual void OnPointerDown(const PointerData& pointer) = 0;
    // Wherever the pointer is by then. Also when the press is cancelled, or another object's drag takes it over.
    virtual void OnPointerUp(const PointerData&) {}
};

// The pointer went down and came up on this object, and dragged nothing in between. Of quick taps in one place, none
// reaches what an earlier one has uncovered or put there.
class IPointerClickHandler {
public:
    virtual void OnPointerClick(const PointerData& pointer) = 0;
};

// A drag begins once the pointer has moved Input::DragThreshold from where it went down.
class IDragHandler {
public:
    virtual void OnBeginDrag(const PointerData&) {}
    virtual void OnDrag(const PointerData&) {}
    virtual void OnEndDrag(const PointerData&) {}
};

class IScrollHandler {
public:
    virtual void OnScroll(const PointerData& pointer) = 0;
};

// A press selects the object that has this. The next press anywhere else deselects it, before that press is handled.
class ISelectHandler {
public:
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};

// The selected object takes the keyboard if it has this; keys that it takes are not seen by polling.
class ITypingHandler {
public:
    virtual void OnTyped(std::string_view text) = 0;
    virtual void OnKey(Key key) = 0;
};

class Input {
public:
    // For whoever holds the window, and for tests. Events wait for the next frame's input step, and keep their order.
    // Handlers hear of one finger at a time: of the last to go down, unless another is dragging. All count as touches.
    static void PointerDown(Vec2 position, int pointerId = 0);
    static void PointerMove(Vec2 position, int pointerId = 0);
    static void PointerUp(Vec2 position, int pointerId = 0);
    static void PointerCancel();  // all pointers: drags end, nothing is clicked
    static void Wheel(Vec2 position, Vec2 notches);
    static void KeyDown(Key key);  // again for each repeat
    static void KeyUp(Key key);
    static void Type(std::string text);  // UTF-8
    static bool WantsTyping();

    // A mouse press is one touch. A touch still counts in the frame in which it ends.
    static int TouchCount();
    static bool IsPointerHeld();
    static bool WasPointerPressed();  // in this frame
    static Vec2 PointerPosition();
    static bool IsPointerOverUI();

    // In this frame.
    static bool WasPressed(Key key);
    static bool WasReleased(Key key);
    static bool WasBackReleased() { return WasReleased(Key::Escape); }

    static float DragThreshold();  // pixels; grows with the window
    // Calls OnEndDrag on the dragged object now. The rest of this press neither drags nor clicks.
    static void EndDrag();

    static Ref<SceneObject> Selected();
    static void Select(Ref<SceneObject> object);  // or none
};

}  // namespace engine
