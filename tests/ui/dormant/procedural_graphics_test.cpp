/*
 * Checks generated meshes by looking up the shade of the vertices at chosen points. The box is
 * centred on the origin, so x runs from -100 to 100 and y from -50 to 50. The last test leaves the
 * shapes' own meshes aside and sends single vertices through the effects attached to a graphic.
 */
#include "ui/dormant/procedural_graphics.h"

#include "engine/ui/widget_test.h"

namespace {

using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

// On 200 x 100, from black to white: a vertex's red is how far it has got.
struct ProceduralGraphicsTest : WidgetTest {
    template <class T>
    T& Make() {
        T& graphic = Box("Shape", {200, 100}).Add<T>();
        graphic.color = Color::Black();
        return graphic;
    }
    // Vertices that share a point and agree give one entry, while a seam with differing shades
    // gives several. A point with no vertex gives an empty set, so the tests must ask for places
    // where the mesh really has one.
    static std::set<float> ShadesAt(QuadGraphic& graphic, Vec2 point) {
        std::set<float> shades;
        for (const Vertex& vertex : graphic.Mesh())
            if ((vertex.position - point).Length() < 0.01f) shades.insert(vertex.color.r);
        return shades;
    }
};

TEST_F(ProceduralGraphicsTest, AnArcStandsOnTheBottomEdge) {
    auto& arc = Make<Arc>();
    EXPECT_THAT(arc.Mesh(), SizeIs(80));
    EXPECT_THAT(ShadesAt(arc, {0, -50}), ElementsAre(0));
    // All three points lie 100 from the black centre at (0, -50), so the shape is a half circle
    // that fills the box.
    for (const Vec2 rim : {Vec2(-100, -50), {0, 50}, {100, -50}}) EXPECT_THAT(ShadesAt(arc, rim), ElementsAre(1));
}

TEST_F(ProceduralGraphicsTest, AGlowBarFadesFromItsMiddleLine) {
    auto& bar = Make<GlowBar>();
    bar.startColor = Color::Black();
    EXPECT_THAT(bar.Mesh(), SizeIs(80));
    EXPECT_THAT(ShadesAt(bar, {20, 0}), ElementsAre(0));
    for (const Vec2 edge : {Vec2(100, 50), {-100, -50}}) EXPECT_THAT(ShadesAt(bar, edge), ElementsAre(1));
    // No segments must give an empty mesh.
    bar.segments = 0;
    EXPECT_THAT(bar.Mesh(), IsEmpty());
}

TEST_F(ProceduralGraphicsTest, EachGradientRunsItsWay) {
    using enum GradientType;
    using enum GradientDirection;
    const struct {
        GradientType type;
        GradientDirection direction;
        bool flip;
        std::vector<Vec3> shades;  // x, y and the shade there
    } cases[] = {
        {Linear, Up, false, {{-100, -50, 1}, {100, -25, 0.5f}, {100, 50, 0}}},
        {Linear, Down, false, {{-100, -50, 0}, {100, 25, 0.5f}, {100, 50, 1}}},
        {Linear, Left, false, {{-100, 50, 1}, {-50, 50, 0.5f}, {100, -50, 0}}},
        {Linear, Right, false, {{-100, 50, 0}, {50, 50, 0.5f}, {100, -50, 1}}},
        {Bar, Up, false, {{100, 0, 0}, {100, 50, 1}, {-100, -50, 1}}},
        {Bar, Right, false, {{0, 50, 1}, {100, 50, 0}, {-100, -50, 0}}},
        {Radial, Up, false, {{0, 0, 0}, {0, 50, 1}, {-100, 0, 1}, {100, -50, 1}}},
        {Diagonal, Up, false, {{-100, -50, 0}, {-50, -50, 0.25f}, {-50, 0, 0.5f}, {100, 0, 0.75f}, {100, 50, 1}}},
        {Diagonal, Right, true, {{100, -50, 0}, {50, 0, 0.5f}, {-100, 50, 1}}},
        {Diagonal, Left, false, {{-100, 50, 0}, {-50, 0, 0.5f}, {100, -50, 1}}},
    };
    auto& fill = Make<GradientFill>();
    // Puts the half shade a quarter of the length from the white end: for Up at y = -50 + 0.25 *
    // 100 = -25, for Left at x = -100 + 0.25 * 200 = -50. In the diagonal cases the middle
    // vertices stand at x = -50, or at 50 when flipped.
    fill.midPointX = 0.25f;
    for (const auto& c : cases) {
        std::tie(fill.gradientType, fill.direction, fill.flipHorizontal) = std::tie(c.type, c.direction, c.flip);
        // The loop variable refers into the table itself, so its distance from the start is the
        // row number to print on failure.
        for (const Vec3 at : c.shades) EXPECT_THAT(ShadesAt(fill, at.XY()), ElementsAre(at.z)) << "case " << &c - cases;
    }
}

TEST_F(ProceduralGraphicsTest, EffectsBendAndTintOnceAndOnlyWhileEnabled) {
    auto& graphic = Make<GlowBar>();
    auto& curve = graphic.Object().Add<CurvedElement>();
    graphic.Object().Add<UIEffects::Gradient>().SetColors({"night", Color::White(), Color::Black()});
    curve.curveMultiplier = 20;
    // Passes one vertex through the listeners as a mesh would be, and returns what they made of
    // it.
    const auto drawn = [&](Vec2 position) {
        std::array vertices{Vertex{position}};
        graphic.onVerticesMade.Invoke(vertices);
        return vertices[0];
    };
    curve.SetEnabled(false);
    EXPECT_THAT(drawn({0, 25}).position, IsAt(0, 25));
    // The tint rises from black at the bottom to white at the top: (25 + 50) / 100 = 0.75.
    // Multiplied in twice it would be 0.5625.
    EXPECT_EQ(drawn({0, 25}).color.r, 0.75f);
    curve.SetEnabled(true);
    // The bend is a half sine wave, 20 high in the middle and 0 at both ends: at x = -50 it is 20
    // * sin(45°) = 14.14. The x position stays as it was.
    for (const Vec2 bent : {Vec2(-100, 0), {-50, 14.14f}, {0, 20}, {100, 0}})
        EXPECT_THAT(drawn({bent.x, 0}).position, IsAt(bent.x, bent.y));
}

}  // namespace
