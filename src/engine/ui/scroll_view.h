#pragma once

#include "engine/input/input_claims.h"

namespace engine {

class ScrollView;

// Shows which part of a scroll view's content is in sight, and can be dragged. Its object is the track.
class Scrollbar : public Component, public IDragHandler, public IScrollHandler {
public:
    Ref<SceneObject> handle;  // a child; inactive while all of the content is in sight

    float HandleSize() const { return _handleSize; }  // as a fraction of the track

    void OnDrag(const PointerData& pointer) override;
    void OnScroll(const PointerData& pointer) override;

private:
    friend class ScrollView;

    Ref<ScrollView> _view;
    Axis _axis = Vertical;
    float _handleSize = 1;
};

// A window on a larger child, moved by dragging, by the wheel, or by code that sets the content's position.
// It clips to its own rectangle and takes touches all over it. Disabled, it neither moves nor holds the content.
class ScrollView : public Component, public IDragHandler, public IScrollHandler, public IScroller {
public:
    enum class Ends { Elastic, Open };

    bool horizontal = true, vertical = true;
    Ends ends = Ends::Elastic;
    bool inertia = true;
    float wheelStep = 100;  // for each notch

    // Makes the content, and scrolls along that axis only. The content starts at the top or left and is as broad as the
    // view; give it a length, or a layout and a SizeFitter.
    SceneObject& AddContent(Axis axis);
    void SetContent(Ref<SceneObject> content) { _content = std::move(content); }  // a child
    Ref<SceneObject> Content() const { return _content; }

    void SetBar(Axis axis, Ref<Scrollbar> bar);
    Ref<Scrollbar> Bar(Axis axis) const { return _bars[axis]; }

    // (0, 0) shows the content's bottom left, (1, 1) its top right. Along an axis on which all of it fits, the content
    // counts as being at its left or top.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    void SetNormalizedPosition(Axis axis, float position);

    bool IsDragging() const { return _dragging; }
    void StopMovement() { _velocity = {}; }

    // The normalised position, in the late step of a frame in which the content has moved or a size has changed.
    Event<Vec2> onValueChanged;

    void OnCreated() override;
    void OnDeactivated() override;
    void OnLateFrame() override;
    void OnBeginDrag(const PointerData&) override;
    void OnDrag(const PointerData& pointer) override;
    void OnEndDrag(const PointerData&) override { _dragging = false; }
    void OnScroll(const PointerData& pointer) override;
    bool CanUseDrag(const PointerData& pointer) const override;
    bool CanUseWheel(const PointerData& pointer) const override;
    bool IsFlung() const override;

protected:
    virtual float HandleSizeFor(Axis axis) const;

private:
    bool Scrolls(Axis axis) const { return axis == Horizontal ? horizontal : vertical; }
    bool CanMove(Axis axis, float towards) const;
    Vec2 WheelTravel(const PointerData& pointer) const;
    Rect ContentRect() const;
    float Hidden(Axis axis) const;
    float Overshoot(Axis axis, float afterMoving = 0) const;
    void Move(Axis axis, float by);
    void Coast(Axis axis, float seconds);
    void ShowOnBar(Axis axis);

    Ref<SceneObject> _content;
    std::array<Ref<Scrollbar>, 2> _bars;
    Vec2 _velocity, _draggedInFrame;
    Rect _reportedContent, _reportedView;
    bool _dragging = false;
};

}  // namespace engine
