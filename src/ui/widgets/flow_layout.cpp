/*
 * Places children in one row or column and measures the space they need. RefreshLayout is the
 * common entry: it either resizes the object to its content first or only places the children.
 * Both directions compute a starting edge relative to the object's middle, then let the base class
 * line the children up along one axis and align them across the other.
 */
#include "ui/widgets/flow_layout.h"

namespace {

float ScaledLength(const SceneObject& child, Axis axis) { return child.Size()[axis] * child.LocalScale().XY()[axis]; }

}  // namespace

void FlowLayout::SetAlignment(AlignmentType alignment) {
    m_alignment = alignment;
    UpdateLayout();
}

void FlowLayout::RefreshLayout() { autoResize ? SizeToFit() : UpdateLayout(); }

void FlowLayout::SizeToFit() {
    // The size comes first, because UpdateLayout measures its edges from it.
    Object().SetSize(SizeThatFits());
    UpdateLayout();
}

void FlowLayout::OnActivated() {
    LayoutGroup::OnActivated();
    RefreshLayout();
}

Vec2 FlowLayout::PointOf(AlignmentType alignment) {
    // BottomCenter is 7, so row 2 and column 1, which gives (0.5, 0). The results are exact
    // halves, and isLeft and the others can compare them with ==.
    const auto [row, column] = std::div(static_cast<int>(alignment), 3);
    return {column / 2.0f, 1 - row / 2.0f};
}

void FlowLayout::DigestInputs(Digest& digest) const {
    LayoutGroup::DigestInputs(digest);
    digest.Add(spacing, static_cast<float>(autoResize));
}

void HorizontalFlowLayout::UpdateLayout() {
    const Vec2 half = Object().Size() / 2;
    const float required = SizeThatFits().x;
    // In the centre, a line of 200 with paddings of 30 and 10 requires 240 and starts at 30 - 120
    // = -90.
    const float x = isRight() ? half.x - padding.right - required : padding.left - (isLeft() ? half.x : required / 2);
    const float y = isTop() ? half.y - padding.top : isBottom() ? padding.bottom - half.y : 0;
    LineUp(Horizontal, x, 1, spacing, ScaledLength);
    AlignAll(Vertical, Point().y, y);
}

Vec2 HorizontalFlowLayout::SizeThatFits() const {
    return {LineLength(Horizontal, spacing, ScaledLength) + padding.Along(Horizontal), Object().Size().y};
}

void HorizontalFlowLayout::DigestInputs(Digest& digest) const {
    FlowLayout::DigestInputs(digest);
    // Scale changes the width that is measured here, so it has to change the digest as well.
    for (const SceneObject* child : Arranged()) digest.Add(child->LocalScale().x);
}

void VerticalFlowLayout::UpdateLayout() {
    const Vec2 half = Object().Size() / 2;
    // The right padding moves the column outwards.
    const float x = isCenter() ? 0 : isLeft() ? padding.left - half.x : half.x + padding.right;
    // A centred column of 300 starts at 150 and runs down to -150; its padding plays no part.
    const float y = isMiddle() ? SizeThatFits().y / 2 : isTop() ? half.y - padding.top : padding.bottom - half.y;
    LineUp(Vertical, y, isBottom() ? 1 : -1, spacing);
    AlignAll(Horizontal, Point().x, x);
}

Vec2 VerticalFlowLayout::SizeThatFits() const { return {Object().Size().x, LineLength(Vertical, spacing)}; }
