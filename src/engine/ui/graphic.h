#pragma once

#include "engine/draw/painter.h"
#include "engine/ui/canvas.h"

namespace engine {

// Something drawn in its object's rectangle, before the object's children.
class Graphic : public CanvasElement {
public:
    Graphic() : CanvasElement(Role::Graphic) {}

    // Only while there is a window, once a frame. It must not change the scene.
    virtual void Draw(Painter& painter) = 0;
    // Its size at best, for layouts.
    virtual Vec2 PreferredSize() { return Object().Size(); }
    // What the painter multiplies all that it draws by.
    virtual Color Tint() const { return color; }
    bool Covers(Vec2 worldPoint) const;

    void SetAlpha(float alpha) { color.a = alpha; }

    Color color;
    bool additive = false;
    // Off unless asked for: then it catches touches, however transparent, for the handlers at or above its object.
    bool takesTouches = false;
    float touchMargin = 0;  // how far beyond its rectangle
    // Lets an effect change what Draw has made, in local units.
    Event<std::span<Vertex>> onVerticesMade;
};

// A rectangle that takes touches and shows nothing.
class TouchArea : public Graphic {
public:
    TouchArea() { takesTouches = true; }
    void Draw(Painter&) override {}
};

}  // namespace engine
