#pragma once

#include "engine/input/input.h"

// How widgets that lie in or over others settle whose an input is.
namespace engine {

// Something that scrolls. A drag or a turn of the wheel that it can't use goes to the nearest one around it that can.
class IScroller {
public:
    virtual bool CanUseDrag(const PointerData& pointer) const = 0;
    virtual bool CanUseWheel(const PointerData& pointer) const = 0;
    // A press on it then only catches it: what lies under the finger is neither pressed nor clicked.
    virtual bool IsFlung() const = 0;
};

// While one is active, Escape goes to it, and polling doesn't see the key.
class IEscapeHandler {
public:
    virtual void OnEscape() = 0;
};

}  // namespace engine
