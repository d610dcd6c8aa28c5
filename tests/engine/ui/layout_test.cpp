/*
 * Checks the layout components on a 600 by 400 panel whose origin is its centre, so its edges lie
 * at x ±300 and y ±200. A test adds a layout, fills the panel with items, lets frames pass and
 * compares the children's places or sizes with worked numbers. One test instead rebuilds at once,
 * without a frame after its last change.
 */
#include "engine/ui/layout.h"

#include "engine/ui/widget_test.h"

extern "C" void __sanitizer_purge_allocator();

namespace {

struct LayoutTest : WidgetTest {
    SceneObject& Item(Vec2 size) { return Box("Item", size, {}, panel); }
    Vec3 PlaceOf(int child) const { return panel.Child(child).LocalPosition(); }

    SceneObject& panel = Box("Panel", {600, 400});
};

TEST_F(LayoutTest, ARowIsPackedAgainstItsAlignmentWhateverThePivots) {
    auto& row = panel.Add<HorizontalLayout>(10);
    row.padding = {.left = 20, .right = 40, .top = 6, .bottom = 8};
    Item({100, 50});
    // Neither this item nor the ignored one takes room or spacing, yet both keep their child
    // index, so the last item is child 3.
    Item({500, 500}).SetActive(false);
    Item({500, 500}).Add<LayoutElement>().ignored = true;
    Item({60, 30}).SetPivot(anchor::BottomLeft);
    // Padding leaves x from -280 to 260, and the row needs 100 + 10 + 60 = 170. Centred, it starts
    // at -10 - 85 = -95: the first item's middle is at -45, and the last one's pivot, its left
    // edge, at -95 + 110 = 15.
    const std::array<Vec2, 3> cases[] = {{anchor::TopLeft, {-230, 169}, {-170, 164}},
                                         {anchor::Centre, {-45, 1}, {15, -14}},
                                         {anchor::BottomRight, {140, -167}, {200, -192}}};
    for (const auto& [alignment, first, last] : cases) {
        row.alignment = alignment;
        Frames();
        EXPECT_THAT(PlaceOf(0), IsAt(first.x, first.y));
        EXPECT_THAT(PlaceOf(3), IsAt(last.x, last.y));
    }
}

TEST_F(LayoutTest, ANewChildAtTheAddressOfADestroyedOneIsLaidOut) {
    struct AfterLayout : Component {
        Routine Destroy(Ref<SceneObject> object) {
            co_await EndOfFrame{};
            object->Destroy();
        }
    };
    panel.Add<HorizontalLayout>(0, anchor::Left);
    SceneObject* const old = &Item({100, 50});
    auto& late = Spawn<AfterLayout>();
    late.StartRoutine(late.Destroy(old));
    Frames();
    __sanitizer_purge_allocator();  // or it would keep freed memory out of use
    SceneObject* fresh = nullptr;
    // The old pointer dangles by now, so it may be compared but not followed.
    for (int tries = 0; fresh != old && tries < 20'000; ++tries) fresh = &SceneObject::Create("Item");
    if (fresh != old) GTEST_SKIP() << "the address wasn't given out again";
    fresh->SetParent(panel);
    fresh->Place({100, 50});
    Frames();
    EXPECT_THAT(PlaceOf(0), IsAt(-250, 0));
}

TEST_F(LayoutTest, FlexibleChildrenShareWhatIsLeftAndGiveItBack) {
    panel.Add<VerticalLayout>().stretchAcross = true;
    auto& header = Item({1, 1}).Add<LayoutElement>();
    Item({1, 1}).Add<LayoutElement>().flexible = 1;
    Item({1, 1}).Add<LayoutElement>().flexible = 3;
    // The header's height comes off first and the rest is split 1 to 3. At 200 that gives 50 and
    // 150, with the last item's middle at -200 + 75 = -125.
    for (const float height : {0, 200}) {
        header.preferredSize.y = height;
        Frames();
        EXPECT_THAT(panel.Child(1).Size(), IsAt(600, (400 - height) / 4));
        EXPECT_THAT(PlaceOf(2), IsAt(0, -200 + (400 - height) * 3 / 8));
    }
}

TEST_F(LayoutTest, AGridBreaksWhereItsWidthEndsAndGrowsDownwards) {
    // Three columns fill the width exactly, 3 * 190 + 2 * 15 = 600, so the fourth item opens a
    // second row.
    panel.Add<GridLayout>(Vec2(190, 100), Vec2(15, 20));
    panel.Add<SizeFitter>(SizeFitter::Fit::Height);
    for (int i = 0; i < 4; ++i) Item({});
    Frames();
    EXPECT_THAT(panel.Size(), IsAt(600, 220));
    EXPECT_THAT(PlaceOf(2), IsAt(205, 60));
    EXPECT_THAT(PlaceOf(3), IsAt(-205, -60));
}

TEST_F(LayoutTest, ANewTextReachesTheOutermostSizeInsideOneRebuild) {
    panel.Add<VerticalLayout>();
    panel.Add<SizeFitter>();
    SceneObject& line = Item({});
    line.Add<HorizontalLayout>(10);
    line.Add<SizeFitter>();
    SceneObject& icon = Box("Icon", {50, 200}, {}, line);
    auto& label = line.AddChild("Text").Add<Label>("1");
    label.Object().Add<SizeFitter>();
    Frames();
    label.SetText("1,000,000 gems");
    // Label, line and panel must all get their new sizes in this call, as no frame follows to
    // correct a stale one.
    Layout::RebuildNow(panel);
    EXPECT_THAT(panel.Size(), IsAt(60 + label.PreferredSize().x, 200));
    EXPECT_NEAR(icon.WorldBounds().min.x, panel.WorldBounds().min.x, 0.01);
}

TEST_F(LayoutTest, AWrappedTextIsAsHighAsItsLines) {
    panel.Add<VerticalLayout>().stretchAcross = true;
    auto& label = Item({}).Add<Label>("The queen of spades counts thirteen points, and every heart counts one.");
    label.Object().Add<SizeFitter>(SizeFitter::Fit::Height);
    Frames();
    EXPECT_GT(label.LineCount(), 1);
    EXPECT_THAT(label.Object().Size(), IsAt(600, label.PreferredHeight(600)));
}

TEST_F(LayoutTest, AMovedChildStaysUntilSomethingChanges) {
    auto& column = panel.Add<VerticalLayout>();
    SceneObject &first = Item({100, 100}), &second = Item({100, 100});
    // Tells whether the column brought the displaced item back to x 0. The calls build on each
    // other: the fifth enables the column that the fourth disabled.
    const auto putBackAfter = [&](const Callback& change) {
        Frames();
        second.SetLocalPosition({77, 77});
        change();
        Frames();
        return second.LocalPosition().x == 0;
    };
    EXPECT_FALSE(putBackAfter([] {}));
    EXPECT_TRUE(putBackAfter([&] { second.SetAsFirstSibling(); }));
    EXPECT_TRUE(putBackAfter([&] { first.Destroy(); }));
    EXPECT_FALSE(putBackAfter([&] {
        column.SetEnabled(false);
        Item({100, 100});
    }));
    EXPECT_TRUE(putBackAfter([&] { column.SetEnabled(true); }));
}

}  // namespace
