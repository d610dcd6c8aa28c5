/*
 * Makes gradients, arcs and glows out of coloured quads and bends or tints the vertices of other
 * graphics. Draw calls Mesh, which clears the vertices and lets FillMesh add new ones in groups of
 * four, and then turns each group into two triangles. The effects take another path: while active
 * they listen to the graphic on their own object and change its vertices in place.
 */
#include "ui/dormant/procedural_graphics.h"

const std::vector<Vertex>& QuadGraphic::Mesh() {
    _vertices.clear();
    FillMesh(Object().LocalRect());
    // The list is reused, so the next call to Mesh overwrites what an earlier caller holds.
    return _vertices;
}

void QuadGraphic::Draw(Painter& painter) {
    const int count = static_cast<int>(Mesh().size());
    _indices.clear();
    // Vertices 4 to 7 give the triangles 4, 5, 6 and 6, 7, 4. FillMesh must therefore add whole
    // groups of four, with the corners in order round the quad.
    for (int first = 0; first < count; first += 4)
        for (const int corner : {0, 1, 2, 2, 3, 0}) _indices.push_back(first + corner);
    painter.Triangles(nullptr, _vertices, _indices);
}

void QuadGraphic::AddQuad(Rect where, const Shading& shading) {
    AddVertex(where.min, shading.bottomLeft);
    AddVertex({where.min.x, where.max.y}, shading.topLeft);
    AddVertex(where.max, shading.topRight);
    AddVertex({where.max.x, where.min.y}, shading.bottomRight);
}

void QuadGraphic::AddFan(Vertex centre, Vec2 ellipseCentre, Vec2 radii, float startAngle, float sweep, Color rim) {
    constexpr int kQuads = 20;
    // Each quad is the centre and three points on the rim, so 20 quads draw 40 slices. With a
    // sweep of kPi a slice is 4.5 degrees. The last point of one quad is the first of the next,
    // which leaves no gap.
    for (int quad = 0; quad < kQuads; ++quad) {
        _vertices.push_back(centre);
        for (const float step : {0.0f, 0.5f, 1.0f}) {
            const float angle = startAngle - sweep * (quad + step) / kQuads;
            AddVertex(ellipseCentre + Vec2(std::cos(angle), std::sin(angle)) * radii, rim);
        }
    }
}

void Arc::FillMesh(Rect bounds) {
    const float height = bounds.Height();
    // For a rect of 200 by 100 centred on the origin, the rim runs from (-100, -50) over (0, 50)
    // to (100, -50). The fan's centre lies midway along the bottom edge.
    AddFan({bounds.At(anchor::Bottom), color}, {0, -height / 2}, {bounds.Width() / 2, height}, kPi, kPi, fillColor);
}

void GlowBar::FillMesh(Rect bounds) {
    const auto addHalf = [&](float bottom, float top, const Shading& shading) {
        // Neighbours work out their shared edge from the same number, so they meet exactly. With
        // no segments the loop does not run and nothing is divided by zero.
        const auto x = [&](int edge) { return bounds.min.x + bounds.Width() * edge / segments; };
        for (int i = 0; i < segments; ++i) AddQuad({{x(i), bottom}, {x(i + 1), top}}, shading);
    };
    // startColor lies along local y = 0 and endColor at the top and bottom edges.
    addHalf(0, bounds.max.y, Shading::Down(endColor, startColor));
    addHalf(bounds.min.y, 0, Shading::Down(startColor, endColor));
}

void GradientFill::FillMesh(Rect bounds) {
    switch (gradientType) {
        case GradientType::Linear: return FillLinear(bounds);
        case GradientType::Bar: return FillBar(bounds);
        case GradientType::Radial: return FillRadial(bounds);
        case GradientType::Diagonal: return FillDiagonal(bounds);
    }
}

// The lower or left one first.
std::array<Rect, 2> GradientFill::Bands(Rect bounds, Vec2 split) const {
    const Axis axis = RunsUpOrDown() ? Vertical : Horizontal;
    Rect low = bounds, high = bounds;
    // Both bands share this edge. On the other axis each keeps the full extent.
    low.max[axis] = high.min[axis] = split[axis];
    return {low, high};
}

void GradientFill::AddBand(Rect band, Color low, Color high) {
    AddQuad(band, RunsUpOrDown() ? Shading::Down(high, low) : Shading::Across(low, high));
}

void GradientFill::FillLinear(Rect bounds) {
    // midPointX serves for both axes. At 0.25 the even mix of the colours lies a quarter of the
    // way from the low side, or at 0.75 when reversed.
    const float split = IsReversed() ? 1 - midPointX : midPointX;
    const auto [low, high] = Bands(bounds, bounds.At({split, split}));
    const Color middle = Lerp(color, endColor, 0.5f);
    AddBand(low, IsReversed() ? color : endColor, middle);
    AddBand(high, middle, IsReversed() ? endColor : color);
}

void GradientFill::FillBar(Rect bounds) {
    // Splits at the local origin, which is the middle only if the rect is centred there.
    const auto [low, high] = Bands(bounds, {});
    const Color middle = IsReversed() ? endColor : color, edge = IsReversed() ? color : endColor;
    if (RunsUpOrDown()) AddBand(high, middle, edge);
    AddBand(low, edge, middle);
    if (!RunsUpOrDown()) AddBand(high, middle, edge);
}

void GradientFill::FillRadial(Rect bounds) {
    // The corners make a backing quad in endColor. The fan is added after it and so is drawn over
    // it, reaching the edges because around.max is half the size.
    const Rect around = Rect::Around({}, bounds.Size());
    for (const Vec2 corner : {anchor::TopLeft, anchor::TopRight, anchor::BottomRight, anchor::BottomLeft})
        AddVertex(around.At(corner), endColor);
    AddFan({{}, color}, {}, around.max, 2 * kPi, 2 * kPi, endColor);
}

void GradientFill::FillDiagonal(Rect bounds) {
    const Vec2 midPoint(midPointX, midPointY);
    const std::array grid{bounds.min, bounds.At(IsReversed() ? Vec2(1, 1) - midPoint : midPoint), bounds.max};
    const bool fromTop = direction == GradientDirection::Down || direction == GradientDirection::Left;
    const auto shade = [&](int x, int y) {
        // Shades count steps across the grid: (0, 0) gives 0, (1, 1) gives 0.5 and (2, 2) gives 1.
        // Moving the midpoint shifts the grid lines but not these values.
        return Lerp(color, endColor, ((flipHorizontal ? 2 - x : x) + (fromTop ? 2 - y : y)) / 4.0f);
    };
    for (const int y : {0, 1})
        for (const int x : {0, 1})
            AddQuad({{grid[x].x, grid[y].y}, {grid[x + 1].x, grid[y + 1].y}},
                    {shade(x, y + 1), shade(x + 1, y + 1), shade(x, y), shade(x + 1, y)});
}

void MeshEffect::OnActivated() {
    // Remembered so that OnDeactivated removes the listener from the same graphic. Null if the
    // object has none.
    _graphic = Object().Get<Graphic>();
    if (_graphic) _graphic->onVerticesMade.Add(this, &MeshEffect::ModifyMesh);
}

void MeshEffect::OnDeactivated() {
    if (_graphic) _graphic->onVerticesMade.Remove(this, &MeshEffect::ModifyMesh);
}

void CurvedElement::ModifyMesh(std::span<Vertex> vertices) const {
    const Rect rect = Object().LocalRect();
    // A rect without width would divide by zero below.
    if (rect.Width() == 0) return;
    // Lifts nothing at the sides and most in the middle: a multiplier of 20 gives 20 there and
    // about 14.1 at a quarter of the width.
    for (Vertex& vertex : vertices)
        vertex.position.y += curveMultiplier * std::sin((vertex.position.x - rect.min.x) / rect.Width() * kPi);
}

void UIEffects::Gradient::SetColors(const GradientColor& colors) {
    vertex1 = colors.Vertex1();
    vertex2 = colors.Vertex2();
}

void UIEffects::Gradient::ModifyMesh(std::span<Vertex> vertices) const {
    const Rect rect = Object().LocalRect();
    // Multiplies the colour a vertex already has, with vertex1 at the top and vertex2 at the
    // bottom.
    for (Vertex& vertex : vertices)
        vertex.color = vertex.color * Lerp(vertex2, vertex1, InverseLerp(rect.min.y, rect.max.y, vertex.position.y));
}
