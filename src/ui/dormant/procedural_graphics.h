#pragma once

#include "engine/core.h"
#include "engine/ui/graphic.h"

// A graphic made of coloured quads. Its `color` is one of their colours, not a tint over all of them.
class QuadGraphic : public Graphic {
public:
    // Four vertices for each quad, in local units.
    const std::vector<Vertex>& Mesh();

    void Draw(Painter& painter) override;
    Color Tint() const override { return {}; }

protected:
    virtual void FillMesh(Rect bounds) = 0;
    void AddQuad(Rect where, const Shading& shading);
    // Twenty quads about `centre`, whose rim runs clockwise over `sweep` radians of the ellipse.
    void AddFan(Vertex centre, Vec2 ellipseCentre, Vec2 radii, float startAngle, float sweep, Color rim);
    void AddVertex(Vec2 position, Color color) { _vertices.push_back({position, color}); }

private:
    std::vector<Vertex> _vertices;
    std::vector<int> _indices;
};

// Half an ellipse on the bottom edge: `color` in its centre, `fillColor` on its rim.
class Arc : public QuadGraphic {
public:
    Color fillColor;

protected:
    void FillMesh(Rect bounds) override;
};

// `startColor` along the pivot's height, fading to `endColor` above and below.
class GlowBar : public QuadGraphic {
public:
    int segments = 10;  // so that a CurvedElement has something to bend
    Color startColor, endColor;

protected:
    void FillMesh(Rect bounds) override;
};

enum class GradientType { Linear, Bar, Radial, Diagonal };
enum class GradientDirection { Up, Down, Left, Right };

// A rectangle shaded between `color` and `endColor`.
class GradientFill : public QuadGraphic {
public:
    Color endColor;
    GradientType gradientType = GradientType::Linear;
    GradientDirection direction = GradientDirection::Down;
    float midPointX = 0.5f, midPointY = 0.5f;  // where the two are half and half; y for a diagonal only
    bool flipHorizontal = false;               // of a diagonal

protected:
    void FillMesh(Rect bounds) override;

private:
    bool RunsUpOrDown() const { return direction == GradientDirection::Up || direction == GradientDirection::Down; }
    bool IsReversed() const { return direction == GradientDirection::Down || direction == GradientDirection::Right; }
    std::array<Rect, 2> Bands(Rect bounds, Vec2 split) const;
    void AddBand(Rect band, Color low, Color high);
    void FillLinear(Rect bounds);
    void FillBar(Rect bounds);
    void FillRadial(Rect bounds);
    void FillDiagonal(Rect bounds);
};

// While it is active and enabled, changes what the graphic on its object has drawn.
class MeshEffect : public Component {
public:
    void OnActivated() override;
    void OnDeactivated() override;

protected:
    virtual void ModifyMesh(std::span<Vertex> vertices) const = 0;

private:
    Ref<Graphic> _graphic;
};

// Bends it into an arch: the middle rises by `curveMultiplier`, the sides stay.
class CurvedElement : public MeshEffect {
public:
    float curveMultiplier = 0;

protected:
    void ModifyMesh(std::span<Vertex> vertices) const override;
};

struct GradientColor {
    std::string gradientObjectId;
    Color m_vertex1, m_vertex2;

    Color Vertex1() const { return m_vertex1; }
    Color Vertex2() const { return m_vertex2; }
};

namespace UIEffects {

// Tints it from `vertex1` at its top to `vertex2` at its bottom.
class Gradient : public MeshEffect {
public:
    void SetColors(const GradientColor& colors);

    Color vertex1, vertex2;

protected:
    void ModifyMesh(std::span<Vertex> vertices) const override;
};

}  // namespace UIEffects
