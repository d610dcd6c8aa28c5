/*
 * Checks components that fit a canvas or its contents to the screen, the camera, a scroll layout
 * or a tween. Each test adds the component, lets frames or time pass where the result depends on
 * them, and reads back sizes, positions or sorting orders. The expected numbers follow from the
 * screen and box sizes set in the test itself.
 */
#include "ui/widgets/canvas_helpers.h"

#include "engine/motion/tween.h"
#include "engine/ui/widget_test.h"

namespace {

using CanvasHelpersTest = WidgetTest;

TEST_F(CanvasHelpersTest, ANotchNarrowsThePanelAndWidensTheButton) {
    SceneObject& panel = canvas->AddChild("Panel").Stretch();
    canvas->Add<SetCanvasBounds>().panel = panel;
    for (const float notch : {0, 80}) {
        Screen::Resize({2340, 1080}, notch);
        Frames();
        EXPECT_THAT(panel.ToScreen(panel.LocalRect().min), IsAt(notch, 0));
        EXPECT_THAT(panel.Size(), IsAt(2340 - notch, 1080));
        const SceneObject& button = SceneObject::Build("Button", canvas, [](SceneObject& object) {
            auto& adjust = object.Add<AdjustSafeAreaWidth>();
            adjust.normalWidth = 165;
            adjust.adjustedWidth = 280;
        });
        EXPECT_EQ(button.Size().x, notch > 0 ? 280 : 165);
    }
}

// A new canvas for each width starts at a match of 0.5, so 1400 and 1800 must end there, while
// 1333 goes to 0 and 2220 to 1.
TEST_F(CanvasHelpersTest, OnlySquarishAndVeryWideScreensGetAnotherMatch) {
    for (const auto& [width, match] : {std::pair{1333, 0.0f}, {1400, 0.5f}, {1800, 0.5f}, {2220, 1.0f}}) {
        Screen::Resize(Vec2(width, 1000));
        auto& scaled = Spawn<Canvas>();
        scaled.SetScaler(kReferenceSize, 0.5f);
        auto& modifier = scaled.Object().Add<CanvasScalerModifier>();
        modifier.isCheckIpad = modifier.isChecWide = true;
        Frames();
        EXPECT_EQ(scaled.Match(), match) << width;
    }
}

TEST_F(CanvasHelpersTest, TheLaterCanvasGoesOnTop) {
    // Spawned first but given its component last: the sorting order has to follow the component,
    // not the canvas.
    auto &later = Spawn<Canvas>(), &earlier = Spawn<Canvas>();
    earlier.Object().Add<CanvasSetWorldCamera>();
    later.Object().Add<CanvasSetWorldCamera>();
    EXPECT_GT(later.sortingOrder, earlier.sortingOrder);
    EXPECT_TRUE(later.camera->IsMain());
}

TEST_F(CanvasHelpersTest, TheInitialScrollPositionWaitsForTheLayout) {
    auto& view = Box("View", {400, 400}).Add<UIScrollRectFix>();
    auto& bar = Box("Bar", {20, 400}).Add<Scrollbar>();
    bar.handle = bar.Object().AddChild("Handle");
    view.SetBar(Vertical, bar);
    view.Object().Add<SetInitialScrollPosition>().position = SetInitialScrollPosition::Position::BottomCenter;
    SceneObject& content = view.Object().AddChild("Content");
    view.SetContent(content);
    Frames();
    content.SetSize({800, 800});
    Frames(2);
    // The content is 400 higher than the view, so bringing the bottoms together lifts its centre
    // by 200. The handle stays at 0.1 although half of the content is in view.
    EXPECT_THAT(content.AnchoredPosition(), IsAt(0, 200));
    EXPECT_EQ(bar.HandleSize(), 0.1f);
}

TEST_F(CanvasHelpersTest, ALockedAxisIsNeverSeenToMove) {
    SceneObject& box = Box("Box", {}, {0, 40});
    box.Add<PositionLocker>(false, true);
    Tween::Move(box, {100, 100}, 1);
    Wait(0.5);
    EXPECT_GT(box.AnchoredPosition().x, 40);
    EXPECT_EQ(box.AnchoredPosition().y, 40);
}

}  // namespace
