/*
 * Checks small interface helpers and components by building widgets on a test canvas, letting
 * simulated time pass and comparing the resulting positions, angles, alphas or texts. Step
 * advances by an exact time, which the fade and frame rate tests depend on, while Wait and Frames
 * let things settle. Failures that the helpers log instead of throwing are collected with
 * TakeErrors.
 */
#include "engine/motion/particles.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget_test.h"
#include "foundation/dormant/key_value_pair_base.h"
#include "foundation/dormant/small_components.h"
#include "foundation/util/lobby_background_store.h"
#include "foundation/util/ui_extensions.h"
#include "foundation/util/ui_tween_helpers.h"

namespace {

using testing::ElementsAre, testing::HasSubstr, testing::SizeIs;
using UiHelpersTest = WidgetTest;
using SmallComponentsTest = WidgetTest;

TEST_F(UiHelpersTest, AGlowWaitsFadesHoldsAndFadesBack) {
    auto& group = canvas->Add<CanvasGroup>();
    const Tween glow = UiTweenHelpers::FadeThereAndBack(group, 0.2f, 1, 0.5f, 1, 0.25f).With(Ease::Linear);
    Running().Step(0);
    // Each pair is a further step and the alpha after it. The wait lasts 0.5, each fade 0.25 and
    // the hold 1 second, so 0.125 into a fade from 0.2 to 1 gives 0.6, and all is over after 2
    // seconds.
    for (const auto& [step, alpha] : {std::pair{0.5, 0.2}, {0.125, 0.6}, {1.125, 1}, {0.125, 0.6}, {0.125, 0.2}}) {
        Running().Step(step);
        EXPECT_NEAR(group.alpha, alpha, 1e-4);
    }
    EXPECT_FALSE(glow.IsRunning());
    UiTweenHelpers::FadeThereAndBack(group, 0, 1, 0, 0, 0);
    Frames();
    EXPECT_EQ(group.alpha, 0);
}

TEST_F(UiHelpersTest, ATrailRunsThroughTheLongerOfItsCurves) {
    auto& trail = Box("Trail", {}).Add<Trail>();
    // Both curves share one time axis, as long as the longer curve, stretched over 4 seconds.
    // After 1 second the axis stands at 0.25: halfway to 10 for the start, a quarter of the way to
    // 40 for the end.
    UiTweenHelpers::ResizeTrail(trail, {{0, 0}, {0.5f, 10}}, {{0, 0}, {1, 40}}, 4).With(Ease::Linear);
    Wait(1);
    EXPECT_NEAR(trail.startWidth, 5, 0.1);
    EXPECT_NEAR(trail.endWidth, 10, 0.2);
}

TEST_F(UiHelpersTest, OnlyThePathInSpaceMovesInDepth) {
    SceneObject &flat = Box("Flat", {}), &deep = Box("Deep", {});
    UiTweenHelpers::AnchoredPath(flat, {{30, 40, 50}}, 0.1f, PathType::Linear, 0);
    UiTweenHelpers::AnchoredPath3D(deep, {{30, 40, 50}}, 0.1f, PathType::Linear, -1);
    Wait(0.2);
    EXPECT_LT((flat.LocalPosition() - Vec3(30, 40, 0)).Length(), 0.01f);
    EXPECT_LT((deep.LocalPosition() - Vec3(30, 40, 50)).Length(), 0.01f);
}

TEST_F(UiHelpersTest, AScrollViewCentresOnAChildAsFarAsItsEndsAllow) {
    auto& view = Box("View", {400, 100}).Add<ScrollView>();
    SceneObject& content = view.AddContent(Horizontal);
    content.SetSize(Horizontal, 1400);
    // Content of 1400 in a view of 400 can move 500 either way. A child at 300 therefore reaches
    // the middle, while one at 650 stops 150 short of it.
    for (const auto& [fromMiddle, seenAt] : {std::pair{300, 0}, {650, 150}}) {
        const SceneObject& child = Box("Child", {100, 100}, Vec2(fromMiddle, 0), content);
        MyExtensions::CenterOnChild(view, child);
        EXPECT_NEAR(child.WorldPosition().x, seenAt, 0.01);
    }
    MyExtensions::CenterOnChild(view, *canvas);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Invalid child object specified")));
    // The offset isn't clamped: (0 - 200) / (1400 - 400) is -0.2.
    EXPECT_FLOAT_EQ(MyExtensions::HorizontalOffsetForCenter(view, 0), -0.2f);
    // With content as wide as the view there is nothing to scroll, and the result is 0 rather than
    // a division by zero.
    content.SetSize(Horizontal, 400);
    EXPECT_EQ(MyExtensions::HorizontalOffsetForCenter(view, 100), 0);
}

TEST_F(UiHelpersTest, ARectangleIsPutOverOneInAnotherSpace) {
    SceneObject& panel = Box("Panel", {500, 500}, {200, 100});
    panel.SetScale(2);
    SceneObject& heart = panel.AddChild("Heart").Place({50, 50}, {10, 10}, anchor::TopLeft);
    // The target point has to pass through the panel's shift and scale: (-300 - 200) / 2 and (40 -
    // 100) / 2 give the local centre (-250, -30) checked below. The heart's corner anchor must be
    // allowed for as well.
    heart.SetAnchoredPosition(MyExtensions::switchToRectTransform(Box("Seat", {80, 80}, {-300, 40}), heart));
    EXPECT_THAT(heart.WorldPosition(), IsAt(-300, 40));
    EXPECT_THAT(MyExtensions::LocalCenter(heart), IsAt(-250, -30));
}

TEST_F(UiHelpersTest, AButtonThatHasGoneIsOnlyLogged) {
    const Ref<Button> button = SceneObjectCreator::AddComponentToNewObject<Button>();
    EXPECT_EQ(button->Object().Name(), "Button");
    button->Object().Destroy();
    Frames();
    ButtonExtensions::TrySetInteractable(button, false);
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(UiHelpersTest, AssetPathsMatchInAnyCaseButBackgroundsOnlyExactly) {
    const std::vector<std::string> paths{"offer/icon.png", "offer/été_banner.png", "offer/été.png"};
    // Part of the name is enough, and the first path that matches wins, even though a later one
    // fits more closely. Case is ignored for accented letters too.
    EXPECT_EQ(AssetBundleExtensions::FindAssetPath(paths, "ÉTÉ"), paths[1]);
    EXPECT_FALSE(AssetBundleExtensions::HasAsset(paths, std::nullopt));
    EXPECT_EQ(LobbyBackgroundStore::GetById("Default").Name(), "lobby_back");
    EXPECT_FALSE(LobbyBackgroundStore::GetById("default"));
}

TEST_F(SmallComponentsTest, TurnersGoOnFromTheAngleTheyFind) {
    SceneObject &turned = Box("Turned", {}), &rotated = Box("Rotated", {});
    turned.SetAngle(20);
    rotated.SetAngle(-20);
    turned.Add<TurnAnimation>();
    rotated.Add<RotateAnimation>();
    Wait(1.25);
    // Both add to the angle set above: 20 + 12.5 and -20 + 90.
    EXPECT_NEAR(turned.Angle(), 32.5, 0.05);
    EXPECT_NEAR(rotated.Angle(), 70, 0.05);
}

TEST_F(SmallComponentsTest, ABillboardFacesItsCamera) {
    SceneObject& board = Box("Board", {}, {100, 0});
    board.Add<BillboardRotator>().mainCamera = Camera::Main();
    Frames();
    // The board's own forward axis, z, must end up pointing along negative x.
    EXPECT_THAT(board.LocalRotation() * Vec3(0, 0, 1), IsAt(-1, 0));
}

TEST_F(SmallComponentsTest, EveryRockingEndsWhereItBegan) {
    SceneObject& bell = Box("Bell", {});
    bell.SetAngle(10);
    bell.Add<VacillationAnimation>(0.5f, 25.0f, Vec2(1, 1));
    for (int loop = 0; loop < 3; ++loop)
        for (const auto& [seconds, angle] : {std::pair{0.9, 10}, {0.6, 35}, {1, -15}, {0.5, 10}}) {
            // One round takes 3 seconds: a pause of 1, half a second up to 10 + 25, one second
            // down to 10 - 25 and half a second back. Three rounds would reveal any drift.
            Wait(seconds);
            EXPECT_NEAR(bell.Angle(), angle, 0.1);
        }
}

TEST_F(SmallComponentsTest, TheFrameRateIsAveragedAndShownInTwoDigits) {
    auto& counter = canvas->Add<FpsCounter>(2);
    canvas->Add<FpsDisplay>(Ref(canvas->Add<Label>()));
    // Rates are cut to whole numbers and averaged over two frames: 14 alone gives 14 / 2 = 7, then
    // (14 + 31) / 2 gives 22. A frame of no length is left out, and 265 is shown as 99.
    for (const auto& [seconds, text] : {std::pair{1 / 14.5, "07"}, {0, "07"}, {1 / 31.5, "22"}, {1 / 500.5, "99"}}) {
        Running().Step(seconds);
        EXPECT_TRUE(Shows(text));
    }
    EXPECT_EQ(counter.LowersFPS(), 31);
    EXPECT_EQ(counter.HighestPFS(), 500);
    // A buffer size of 0 still works, holding one frame.
    auto& single = Spawn<FpsCounter>(0);
    Running().Step(0.25);
    EXPECT_EQ(single.AverageFPS(), 4);
}

using SmallHelpersTest = EngineTest;

TEST_F(SmallHelpersTest, AMissingResourceLeavesAnImageWithoutAPicture) {
    auto& image = Spawn<Image>();
    ImageExtensions::SetSprite(image, "card_back");
    EXPECT_EQ(image.sprite.Name(), "card_back");
    ImageExtensions::SetSprite(image, "no_such_rose");
    EXPECT_FALSE(image.sprite);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(SmallHelpersTest, AWalkOverATableVisitsWhatItAppends) {
    using Row = KeyValuePairBase<std::string, int>;
    auto rows = Json::Parse(R"([{"key":"a","value":1},{"key":"b","value":2}])").As<std::vector<Row>>();
    std::string visited;
    MyExtensions::ForEach(rows, [&](const Row& row) {
        // Grows the table once, during the first visit. Without the size check each visit would
        // append another row and the walk would not end.
        if (rows.size() == 2) rows.push_back(row);
        visited += row.Key();
    });
    EXPECT_EQ(visited, "aba");
    int sum = 0;
    MyExtensions::Each(rows, [&](const Row& row) { sum += row.Value(); });
    EXPECT_EQ(sum, 4);
}

}  // namespace
