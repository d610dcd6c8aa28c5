#pragma once

#include "engine/core.h"
#include "engine/ui/layout.h"

// One row or column, packed against one of nine points. It expects its own pivot in the middle.
class FlowLayout : public LayoutGroup {
public:
    enum class AlignmentType {
        TopLeft,
        TopCenter,
        TopRight,
        MiddleLeft,
        MiddleCenter,
        MiddleRight,
        BottomLeft,
        BottomCenter,
        BottomRight,
    };

    static Vec2 PointOf(AlignmentType alignment);  // as an anchor

    AlignmentType alignment() const { return m_alignment; }
    void SetAlignment(AlignmentType alignment);  // places the children, but never resizes

    void RefreshLayout();
    void LayoutSubviews() { RefreshLayout(); }
    void SizeToFit();
    virtual void UpdateLayout() = 0;
    virtual Vec2 SizeThatFits() const = 0;
    Vec2 ContentSize() const override { return SizeThatFits(); }

    void OnActivated() override;

    bool autoResize = false;
    float spacing = 0;

protected:
    bool isLeft() const { return Point().x == 0; }
    bool isCenter() const { return Point().x == 0.5f; }
    bool isRight() const { return Point().x == 1; }
    bool isTop() const { return Point().y == 1; }
    bool isMiddle() const { return Point().y == 0.5f; }
    bool isBottom() const { return Point().y == 0; }
    Vec2 Point() const { return PointOf(m_alignment); }

    void DigestInputs(Digest& digest) const override;
    void Apply() override { RefreshLayout(); }

private:
    AlignmentType m_alignment = AlignmentType::MiddleCenter;
};

// A child's scale counts towards its width.
class HorizontalFlowLayout : public FlowLayout {
public:
    void UpdateLayout() override;
    Vec2 SizeThatFits() const override;

protected:
    void DigestInputs(Digest& digest) const override;
};

// Aligned at the bottom, the first child is the lowest.
class VerticalFlowLayout : public FlowLayout {
public:
    void UpdateLayout() override;
    Vec2 SizeThatFits() const override;
};
