#pragma once

#include <vector>

#include "engine/core/scene_object.h"
#include "engine/core/screen.h"

namespace engine {

class Graphic;

// Base of the components that drawing and hit tests look for.
class CanvasElement : public Component {
public:
    enum class Role { Canvas, Group, Mask, Graphic };
    const Role role;

protected:
    explicit CanvasElement(Role role) : role(role) {}
};

// Everything is drawn flat in one space, so a camera is no more than a place in the drawing order.
class Camera : public Component {
public:
    // Made on first use and kept across loads. It has no say in the order: canvases on it go by their own.
    static Camera& Main();
    bool IsMain() const;

    float depth = 0;
};

// Graphics are drawn only below a canvas. Canvases are drawn by layer; then by their own camera's depth or, without
// one, their order; then by order; then as they stand in the tree. What is drawn on top is hit first.
// A disabled canvas hides what is below it.
class Canvas : public CanvasElement {
public:
    enum Kind {
        WholeScreen,  // its object is kept over the screen, wherever it hangs
        Nested,       // an ordinary rectangle on another canvas, which can be lifted by `overrideSorting`
    };
    explicit Canvas(Kind kind = WholeScreen) : CanvasElement(Role::Canvas), _kind(kind) {}

    int sortingLayer = 0;
    int sortingOrder = 0;
    bool overrideSorting = false;
    Ref<Camera> camera;

    // `match` 1 makes the canvas as high as the reference, 0 as wide; others lie between.
    void SetScaler(Vec2 referenceSize, float match);
    Vec2 ReferenceSize() const { return _referenceSize; }
    float Match() const { return _match; }
    bool FillsScreen() const { return _kind == WholeScreen; }
    // Done on creation and on every resize; for whoever needs the size earlier.
    void Fit();

    void OnCreated() override;
    void OnLateFrame() override { Fit(); }

private:
    Kind _kind;
    Vec2 _referenceSize = kReferenceSize;
    float _match = 1;
};

// Applies to everything below its object. At alpha 0 nothing there takes touches.
class CanvasGroup : public CanvasElement {
public:
    CanvasGroup() : CanvasElement(Role::Group) {}

    // False if any group at or above the object is not interactable.
    static bool AllowsInteraction(const SceneObject& object);

    float alpha = 1;
    bool interactable = true;  // if not, widgets are dead, but still cover what lies behind them
    bool takesTouches = true;  // if not, touches pass through
};

// Clips drawing and touches below its object to its upright rectangle. A canvas that sorts by itself escapes.
class Mask : public CanvasElement {
public:
    Mask() : CanvasElement(Role::Mask) {}
};

// A graphic on screen, with what it has inherited.
struct Shown {
    Graphic* graphic;
    float alpha;
    Rect clip;  // in the world
    float canvasScale;
    bool takesTouches;
};

// Back to front, without what groups have faded away. Holds until the next call or change.
const std::vector<Shown>& ShownGraphics();

// The top-most graphic that takes touches there.
Ref<Graphic> GraphicAt(Vec2 screenPoint);

}  // namespace engine
