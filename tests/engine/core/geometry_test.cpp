#include "support/engine_test.h"

namespace {

MATCHER_P(IsNear, expected, "") { return (Vec3(arg) - Vec3(expected)).Length() < 0.01f; }

using Geometry = EngineTest;

TEST_F(Geometry, AnchoredRectanglesFollowTheirParent) {
    SceneObject& panel = SceneObject::Create("panel").Place({400, 200});
    SceneObject& inside = panel.AddChild("inside").Stretch(10);
    SceneObject& corner = inside.AddChild("corner").Place({20, 20}, {-10, -10}, anchor::TopRight);
    EXPECT_THAT(corner.WorldPosition(), IsNear(Vec2(180, 80)));
    panel.SetSize(Horizontal, 600);
    panel.SetPivot(anchor::Left);
    EXPECT_THAT(inside.Size(), IsNear(Vec2(580, 180)));
    EXPECT_THAT(corner.WorldPosition(), IsNear(Vec2(580, 80)));
}

TEST_F(Geometry, ANewParentCanLeaveThePlaceOnScreenAsItIs) {
    SceneObject& slot = SceneObject::Create("slot").Place({100, 100}, {300, -200});
    slot.SetAngle(30);
    slot.SetScale(2);
    SceneObject& layer = SceneObject::Create("layer").Place({1920, 1080}, {5, 5});
    layer.SetScale(0.5f);
    SceneObject& card = slot.AddChild("card").Stretch(5);
    const auto corners = card.WorldCorners();

    card.SetParent(layer, Keep::PlaceOnScreen);
    for (int i = 0; i < 4; ++i) EXPECT_THAT(card.WorldCorners()[i], IsNear(corners[i]));
    EXPECT_NEAR(card.Angle(), 30, 0.01);
    Screen::Resize({800, 600});
    EXPECT_THAT(card.FromScreen(card.ToScreen({7, 9})), IsNear(Vec2(7, 9)));
}

TEST(Rotation, EulerAnglesComeBackAndSlerpTakesTheShorterArc) {
    for (const Vec3 angles : {Vec3(0, 0, 350), Vec3(20, 200, 45), Vec3(300, 10, 0), Vec3(90, 30, 0), Vec3(0, 180, 0)})
        EXPECT_THAT(Quat::Euler(angles).EulerAngles(), IsNear(angles));
    EXPECT_THAT(Slerp(Quat::Euler({0, 0, 350}), Quat::Euler({0, 0, 50}), 0.5f).EulerAngles(), IsNear(Vec3(0, 0, 20)));
    const Quat look = Quat::LookRotation({1, 0, 0}, {0, 0, 1});
    EXPECT_THAT(look * Vec3(0, 0, 1), IsNear(Vec3(1, 0, 0)));
    EXPECT_THAT(look * Vec3(0, 1, 0), IsNear(Vec3(0, 0, 1)));
}

}  // namespace
