#pragma once

#include "engine/core.h"
#include "engine/ui/scroll_view.h"
#include "ui/widgets/flow_layout.h"

struct SafeAreaStatic {
    static Rect Get() { return Screen::SafeArea(); }
};

// Takes `adjustedWidth` if, at its creation, something is cut out of the screen's left side.
class AdjustSafeAreaWidth : public Component {
public:
    void OnCreated() override;

    float normalWidth = 0, adjustedWidth = 0;
};

// Keeps the panel's anchors on the safe area.
class SetCanvasBounds : public Component {
public:
    void OnFrame() override;
    void ApplySafeArea(Rect area);

    Ref<SceneObject> panel;

private:
    Rect lastSafeArea;
};

// Gives its object's canvas another match on squarish and on very wide screens, once, at its first frame.
class CanvasScalerModifier : public Component {
public:
    void OnFirstFrame() override;

    bool isCheckIpad = false, isChecWide = false;
    float matchWidthOrHeightIPAD = 0, matchWidthOrHeightWide = 1;

private:
    void CheckForIpad();
    void CheckForWide();
    void SetMatch(float match);
};

// Puts its object's canvas on the main camera, and above all that came before.
class CanvasSetWorldCamera : public Component {
public:
    void OnCreated() override;

    bool isSetOrder = true;
};

class CanvasSetWorldCameraManual : public Component {
public:
    void OnCreated() override;
};

// A rectangle's top and bottom in the world, at its left edge.
struct UIExtension {
    static float maxY(const SceneObject& rectangle) { return rectangle.WorldCorners()[1].y; }
    static float minY(const SceneObject& rectangle) { return rectangle.WorldCorners()[0].y; }
};

// Scrolls its object's view once the layout has settled.
class SetInitialScrollPosition : public Component {
public:
    using Position = FlowLayout::AlignmentType;

    void OnFirstFrame() override { StartRoutine(ScrollWhenSettled()); }

    Position position = Position::TopLeft;

private:
    Routine ScrollWhenSettled();
};

// A scroll view whose vertical handle is a tenth of the track, however long the content.
class UIScrollRectFix : public ScrollView {
protected:
    float HandleSizeFor(Axis axis) const override { return axis == Vertical ? 0.1f : ScrollView::HandleSizeFor(axis); }
};

// Holds an axis of its anchored position where it was at its creation.
class PositionLocker : public Component {
public:
    PositionLocker(bool lockX, bool lockY) : _lockX(lockX), _lockY(lockY) {}

    void OnCreated() override { _pos = Object().AnchoredPosition(); }
    // Late, so that no frame is drawn with what a tween or an animation has done.
    void OnLateFrame() override;

private:
    bool _lockX, _lockY;
    Vec2 _pos;
};
