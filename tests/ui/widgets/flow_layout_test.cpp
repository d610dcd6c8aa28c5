/*
 * Checks where row and column flow layouts put their children, and when they resize their panel.
 * The fixture builds a new panel for each test. Check sets spacing and padding, then goes through
 * the alignments and compares the first and last child, whose positions count from the panel's
 * centre.
 */
#include "ui/widgets/flow_layout.h"

#include "engine/ui/widget_test.h"

namespace {

using enum FlowLayout::AlignmentType;

// Three children of 100 x 50 in 400 x 300.
struct FlowLayoutTest : WidgetTest {
    struct Case {
        FlowLayout::AlignmentType alignment;
        Vec2 first, last;
    };

    // The panel is declared further down but exists by now, since member initializers run before
    // this body.
    FlowLayoutTest() {
        for (int i = 0; i < 3; ++i) Box("Item", {100, 50}, {}, panel);
    }
    void Check(FlowLayout& flow, std::initializer_list<Case> cases) {
        flow.spacing = 10;
        flow.padding = {.left = 20, .right = 4, .top = 6, .bottom = 8};
        for (const auto& [alignment, first, last] : cases) {
            // No frame runs before the positions are read, so this call has to place the children
            // at once, with the spacing and padding set above.
            flow.SetAlignment(alignment);
            EXPECT_THAT(panel.Child(0).LocalPosition(), IsAt(first.x, first.y)) << static_cast<int>(alignment);
            EXPECT_THAT(panel.Child(2).LocalPosition(), IsAt(last.x, last.y)) << static_cast<int>(alignment);
        }
    }

    SceneObject& panel = Box("Panel", {400, 300});
};

TEST_F(FlowLayoutTest, ARowAtEachAlignment) {
    // At TopLeft the first centre is -200 + 20 + 50 = -130 across and 150 - 6 - 25 = 119 up; the
    // last is 2 * 110 further along.
    Check(panel.Add<HorizontalFlowLayout>(), {{TopLeft, {-130, 119}, {90, 119}},
                                              {MiddleCenter, {-102, 0}, {118, 0}},
                                              {BottomRight, {-98, -117}, {122, -117}}});
}

TEST_F(FlowLayoutTest, AColumnAtEachAlignment) {
    // BottomLeft puts the first child lowest, at -150 + 8 + 25 = -117, and stacks upwards: 2 * 60
    // more makes 3.
    Check(
        panel.Add<VerticalFlowLayout>(),
        {{TopCenter, {0, 119}, {0, -1}}, {MiddleRight, {154, 60}, {154, -60}}, {BottomLeft, {-130, -117}, {-130, 3}}});
}

TEST_F(FlowLayoutTest, ItResizesToItsActiveScaledChildrenButNotForANewAlignment) {
    auto& row = panel.Add<HorizontalFlowLayout>();
    row.autoResize = true;
    row.spacing = 10;
    row.SetAlignment(MiddleLeft);
    EXPECT_THAT(panel.Size(), IsAt(400, 300));
    panel.Child(1).SetActive(false);
    Frames();
    panel.Child(0).SetScale(0.5f);
    Frames();
    // 50 + 10 + 100 = 160: the scaled child counts with half its width and the inactive one not at
    // all, which keeps the -40 it got from SetAlignment.
    EXPECT_THAT(panel.Size(), IsAt(160, 300));
    EXPECT_THAT(panel.Child(0).LocalPosition(), IsAt(-55, 0));
    EXPECT_THAT(panel.Child(1).LocalPosition(), IsAt(-40, 0));
    EXPECT_THAT(panel.Child(2).LocalPosition(), IsAt(30, 0));
}

}  // namespace
