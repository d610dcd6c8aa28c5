#include "engine/core/screen.h"

#include "engine/core/global.h"

namespace engine {
namespace {

struct Display {
    Vec2 size = kReferenceSize;
    Rect safeArea{{}, kReferenceSize};
    Event<> onResized;
};
Global<Display> display;

}  // namespace

Vec2 Screen::Size() { return display->size; }
Rect Screen::SafeArea() { return display->safeArea; }
Event<>& Screen::OnResized() { return display->onResized; }

void Screen::Resize(Vec2 pixels, float notchLeft, float notchRight) {
    const Vec2 size(std::max(pixels.x, 1.0f), std::max(pixels.y, 1.0f));
    const Rect safeArea{{notchLeft, 0}, {size.x - notchRight, size.y}};
    if (size == display->size && safeArea == display->safeArea) return;
    display->size = size;
    display->safeArea = safeArea;
    display->onResized.InvokeGuarded("a resize handler");
}

}  // namespace engine
