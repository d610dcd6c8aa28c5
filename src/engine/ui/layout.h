#pragma once

#include <optional>
#include <ranges>

#include "engine/core/scene_object.h"

namespace engine {

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    float Along(Axis axis) const { return axis == Horizontal ? left + right : top + bottom; }
};

// What a child of a layout asks for, in place of the size that it has.
class LayoutElement : public Component {
public:
    Vec2 preferredSize{-1, -1};  // negative along an axis: nothing asked
    float flexible = 0;          // its share of the room that is left in a row or column
    bool ignored = false;        // layouts leave it alone: a background, a badge
};

// Sets sizes or positions. It does so in the layout step of a frame in which something that it depends on has changed,
// so what others do to a child's position stays until then. Switching it off and on counts as a change.
class Layout : public Component {
public:
    // Settles all active layouts on and below the object inside this call.
    static void RebuildNow(SceneObject& root);

    void OnActivated() override;

protected:
    // A digest of numbers, to see a change without keeping a copy.
    class Digest {
    public:
        template <class... Values>
        void Add(Values... values) {
            (Mix(values), ...);
        }
        bool operator==(const Digest&) const = default;

    private:
        void Mix(float value);
        void Mix(Vec2 value) { Add(value.x, value.y); }
        void Mix(const SceneObject* object) { MixBits(reinterpret_cast<std::uintptr_t>(object)); }
        void MixBits(std::uint64_t bits);

        std::uint64_t _bits = 0;
    };

    virtual void DigestInputs(Digest& digest) const = 0;
    virtual void Apply() = 0;

private:
    friend struct LayoutStep;
    bool ApplyIfChanged();

    std::optional<Digest> _applied;
    std::vector<Ref<SceneObject>> _arranged;  // the digest knows only addresses, and those are used again
    bool _listed = false;
};

// Arranges its object's active children, in their order.
class LayoutGroup : public Layout {
public:
    Padding padding;

    // The size that holds all children, and the padding.
    virtual Vec2 ContentSize() const = 0;

protected:
    static bool IsArranged(const SceneObject* child);
    auto Arranged() const { return Object().ChildSpan() | std::views::filter(IsArranged); }
    Rect Inner() const;  // its rectangle without the padding

    using Measure = float (*)(const SceneObject& child, Axis axis);
    static float OwnLength(const SceneObject& child, Axis axis) { return child.Size()[axis]; }
    // The children's lengths, with a gap between each two.
    float LineLength(Axis axis, float gap, Measure measure = OwnLength) const;
    // Sets the children one after another along the axis, from `start` towards larger coordinates or, with a
    // `direction` of -1, smaller ones.
    void LineUp(Axis axis, float start, float direction, float gap, Measure measure = OwnLength) const;
    // Puts the point `fraction` of the way along the child's `length` at the coordinate `at`.
    static void Align(SceneObject& child, Axis axis, float length, float fraction, float at);
    void AlignAll(Axis axis, float fraction, float at) const;

    void DigestInputs(Digest& digest) const override;
};

// One row or column. Children keep their sizes, unless a LayoutElement or `stretchAcross` says otherwise.
class LinearLayout : public LayoutGroup {
public:
    float spacing = 0;
    Vec2 alignment = anchor::Centre;
    bool stretchAcross = false;  // children are as high as the row, or as wide as the column

    Vec2 ContentSize() const override;

protected:
    LinearLayout(Axis axis, float spacing, Vec2 alignment) : spacing(spacing), alignment(alignment), _axis(axis) {}
    void DigestInputs(Digest& digest) const override;
    void Apply() override;

private:
    Axis Across() const { return _axis == Horizontal ? Vertical : Horizontal; }
    void SizeChildren() const;

    Axis _axis;
};

class HorizontalLayout : public LinearLayout {
public:
    explicit HorizontalLayout(float spacing = 0, Vec2 alignment = anchor::Centre)
        : LinearLayout(Horizontal, spacing, alignment) {}
};

class VerticalLayout : public LinearLayout {
public:
    explicit VerticalLayout(float spacing = 0, Vec2 alignment = anchor::Top)
        : LinearLayout(Vertical, spacing, alignment) {}
};

// Cells of one size, row by row from the top left.
class GridLayout : public LayoutGroup {
public:
    explicit GridLayout(Vec2 cellSize, Vec2 spacing = {}, int columns = 0)
        : cellSize(cellSize), spacing(spacing), columns(columns) {}

    Vec2 cellSize, spacing;
    int columns;                   // 0: as many as fit
    Vec2 alignment = anchor::Top;  // of the whole block

    Vec2 ContentSize() const override;

protected:
    void DigestInputs(Digest& digest) const override;
    void Apply() override;

private:
    int ColumnCount() const;
    Vec2 BlockSize() const;
};

// Gives its object the size of what it holds: its layout group's children, or else its text or picture.
class SizeFitter : public Layout {
public:
    enum class Fit { Width, Height, Both };
    explicit SizeFitter(Fit fit = Fit::Both) : _fit(fit) {}

protected:
    void DigestInputs(Digest& digest) const override;
    void Apply() override;

private:
    Vec2 WantedSize() const;

    Fit _fit;
};

}  // namespace engine
