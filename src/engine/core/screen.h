#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"

namespace engine {

// Three spaces, all with y up:
//   screen  pixels, from the bottom left corner;
//   world   what all scene objects share: 1080 units from bottom to top, the origin in the screen's middle;
//   local   an object's own, from its pivot. On a canvas that matches the height, one unit is one of the world.
constexpr Vec2 kReferenceSize{1920, 1080};

// Some distances are kept in the far larger units of a camera's view. This is their one conversion to world units.
constexpr float FromCameraUnits(float distance) { return distance * 8; }

class Screen {
public:
    static Vec2 Size();
    static float Width() { return Size().x; }
    static float Height() { return Size().y; }
    static float Aspect() { return Width() / Height(); }
    static float PixelsPerUnit() { return Height() / kReferenceSize.y; }
    // In pixels: what no notch covers.
    static Rect SafeArea();

    static Vec2 ToWorld(Vec2 screenPoint) { return (screenPoint - Size() / 2) / PixelsPerUnit(); }
    static Vec2 FromWorld(Vec2 worldPoint) { return worldPoint * PixelsPerUnit() + Size() / 2; }

    // For whoever holds the window, and for tests.
    static void Resize(Vec2 pixels, float notchLeft = 0, float notchRight = 0);
    static Event<>& OnResized();
};

}  // namespace engine
