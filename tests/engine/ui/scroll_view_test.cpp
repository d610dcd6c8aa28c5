/*
 * Checks scroll views and the pooled list with simulated fingers and wheel turns on a canvas. The
 * scroll tests read the content's anchored position, which starts at 0 and grows as the finger
 * moves up or the wheel turns by negative notches. The list tests make the fixture itself the
 * source of entries, so the list calls back into it for the count, the followed index and the text
 * of a row. Input needs a frame or a wait before its effect is read.
 */
#include "engine/ui/button.h"
#include "engine/ui/pooled_list.h"
#include "engine/ui/widget_test.h"

namespace {

using testing::AllOf, testing::Gt, testing::Lt, testing::SizeIs, testing::UnorderedElementsAre;

// A window of 400 on a column of 2000.
struct ScrollViewTest : WidgetTest {
    // The content can travel 2000 - 400 = 1600, which is the far end in the tests below.
    ScrollViewTest() { content.SetSize(Vertical, 2000); }
    float Scrolled() const { return content.AnchoredPosition().y; }

    ScrollView& view = Box("View", {400, 400}).Add<ScrollView>();
    SceneObject& content = view.AddContent(Vertical);
};

TEST_F(ScrollViewTest, FollowsTheFingerAlongItsAxisThenCoastsToRestEvenWhileTheGameStands) {
    Clock::SetTimeScale(0);
    SetWindow(k16By9 / 2);
    Drag(view.Object(), {300, 300}, 0.25);
    EXPECT_NEAR(Scrolled(), 300, 25);
    Wait(4);
    EXPECT_GT(Scrolled(), 600);
    EXPECT_EQ(content.AnchoredPosition().x, 0);
    int reports = 0;
    view.onValueChanged.Add(this, [&](Vec2) { ++reports; });
    Wait(1);
    EXPECT_EQ(reports, 0);
    // A move made by code is reported as well, and once: the second of the two frames must not add
    // another report.
    content.SetAnchoredPosition({0, 10});
    Frames(2);
    EXPECT_EQ(reports, 1);
}

TEST_F(ScrollViewTest, AFingerOnOneOfItsButtonsStopsItAndOnlyTheNextTapClicks) {
    int clicks = 0;
    content.AddChild("Row").Stretch().Add<Button>().onClick.Add(this, [&] { ++clicks; });
    DragFrom(At(0, 0), {0, 300});
    // Read right before the press, so a single further step of coasting would break the exact
    // comparison below.
    const float caughtAt = Scrolled();
    Input::PointerDown(At(0, 0));
    Wait(0.5);
    EXPECT_EQ(Scrolled(), caughtAt);
    Input::PointerUp(At(0, 0));
    Frames();
    EXPECT_EQ(clicks, 0);
    TapAt(At(0, 0));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, WhatAnInnerViewCannotUseGoesToTheOneAroundIt) {
    const struct {
        const char* what;
        Axis axis;
        float length;
        Vec2 drag, wheel;
        bool outerMoves;
    } cases[] = {
        {"a drag across a row", Horizontal, 1000, {10, 100}, {}, true},
        {"a drag along a row", Horizontal, 1000, {-100, 10}, {}, false},
        {"a drag on a list that fits", Vertical, 100, {0, 100}, {}, true},
        {"the wheel on a row that fits", Horizontal, 100, {}, {0, -1}, true},
        {"the wheel at a list's end", Vertical, 1000, {}, {0, 1}, true},
        {"the wheel on a list that can follow", Vertical, 1000, {}, {0, -1}, false},
    };
    // The outer view starts at half of 1600, which is 800, and so has room both ways. That also
    // puts the inner view, centred in the content, under the pointer at the origin. Exactly one of
    // the two views must move in each case.
    for (const auto& c : cases) {
        view.SetNormalizedPosition(Vertical, 0.5f);
        SceneObject& inner = Box("Inner", {300, 300}, {}, content);
        SceneObject& innerContent = inner.Add<ScrollView>().AddContent(c.axis);
        innerContent.SetSize(c.axis, c.length);
        Frames();
        if (c.drag != Vec2()) DragFrom(At(0, 0), c.drag);
        if (c.wheel != Vec2()) Input::Wheel(At(0, 0), c.wheel);
        Frames();
        EXPECT_EQ(std::abs(Scrolled() - 800) > 1, c.outerMoves) << c.what;
        EXPECT_EQ(innerContent.AnchoredPosition().Length() > 1, !c.outerMoves) << c.what;
        inner.Destroy();
    }
}

TEST_F(ScrollViewTest, ResistsBeyondItsEndsAndSpringsBack) {
    // The content may follow for less than half of the finger's 400 units, as the start is already
    // reached.
    DragFrom(At(0, 0), {0, -400});
    EXPECT_THAT(Scrolled(), AllOf(Lt(-50), Gt(-200)));
    Wait(1.5);
    EXPECT_NEAR(Scrolled(), 0, 0.02);
    DragFrom(At(0, 0), {0, 1200}, 0.1);
    Wait(2);
    EXPECT_NEAR(Scrolled(), 1600, 0.02);
}

TEST_F(ScrollViewTest, ContentMayBeShiftedInTheMiddleOfADrag) {
    view.ends = ScrollView::Ends::Open;
    Input::PointerDown(At(0, 0));
    Input::PointerMove(At(0, -100));
    Frames();
    // Dragging has to go on from the shifted place: -100 + 500 = 400, and the finger's next 30
    // units down give 370. Measuring from the point of the press would undo the shift.
    content.SetAnchoredPosition({0, Scrolled() + 500});
    Input::PointerMove(At(0, -130));
    Frames();
    EXPECT_NEAR(Scrolled(), 370, 0.01);
}

TEST_F(ScrollViewTest, TheWheelStopsAtTheEndsAndServesARowToo) {
    // The turns add up from one to the next at 100 units a notch: 200, then 200 - 500 held at 0,
    // then the far end.
    for (const auto& [notches, scrolled] : {std::pair{-2, 200}, {5, 0}, {-99, 1600}}) {
        Input::Wheel(At(0, 0), Vec2(0, notches));
        Frames();
        EXPECT_NEAR(Scrolled(), scrolled, 0.01);
    }
    // Lies over the first view at the same place, so the wheel reaches this one, and a vertical
    // turn moves it sideways.
    SceneObject& row = Box("Row", {400, 400}).Add<ScrollView>().AddContent(Horizontal);
    row.SetSize(Horizontal, 1000);
    Input::Wheel(At(0, 0), {0, -1});
    Frames();
    EXPECT_THAT(row.AnchoredPosition(), IsAt(-100, 0));
}

TEST_F(ScrollViewTest, PositionAndBarAgreeBothWays) {
    auto& bar = Box("Bar", {20, 400}, {300, 0}).Add<Scrollbar>();
    bar.handle = bar.Object().AddChild("Handle").Stretch();
    bar.handle->Add<TouchArea>();
    view.SetBar(Vertical, bar);
    view.SetNormalizedPosition({0.5f, 0});
    Frames();
    EXPECT_THAT(content.AnchoredPosition(), IsAt(0, 1600));
    // The handle is 400 * 400 / 2000 = 80 long, so at the lower end its middle is at -200 + 40 =
    // -160. Its free way is 320, and the drag of 160 below is therefore half the scroll range.
    EXPECT_THAT(bar.handle->LocalPosition(), IsAt(0, -160));
    Drag(bar.handle, {0, 160}, 0.1);
    EXPECT_THAT(view.NormalizedPosition(), IsAt(0, 0.5f));
    Input::Wheel(At(300, 0), {0, 1});
    Frames();
    EXPECT_NEAR(Scrolled(), 700, 20);

    content.SetSize(Vertical, 100);
    Wait(2);
    EXPECT_NEAR(Scrolled(), 0, 0.02);
    EXPECT_THAT(view.NormalizedPosition(), IsAt(0, 1));
    EXPECT_FALSE(bar.handle->ActiveSelf());
}

struct PooledListTest : WidgetTest, IListSource {
    PooledListTest() {
        // A row and its gap take 100, and three rows with two gaps fill the height of 290 exactly.
        list.rowHeight = 90;
        list.spacing = 10;
        list.buildRow = [](SceneObject& row) { row.Add<Label>(); };
    }
    int ItemCount() const override { return count; }
    int FollowedIndex() const override { return 20; }
    void BindRow(SceneObject& row, int index) override {
        row.Get<Label>()->SetText(std::to_string(index));
        ++bindings;
    }

    PooledList& list = Box("List", {400, 290}).Add<PooledList>();
    int count = 50, bindings = 0;
};

TEST_F(PooledListTest, AFewRowsShowEveryEntryInItsPlace) {
    list.Show(this);
    EXPECT_THAT(Texts(), UnorderedElementsAre("0", "1", "2"));
    list.CentreOn(30);
    EXPECT_THAT(ObjectWith("29")->WorldPosition(), IsAt(0, 100));
    bindings = 0;
    // One notch moves the list by one row. Entries 30 and 31 keep their rows, and 32 alone is
    // bound anew.
    Input::Wheel(At(0, 0), {0, -1});
    Frames(3);
    EXPECT_THAT(Texts(), UnorderedElementsAre("30", "31", "32"));
    EXPECT_EQ(bindings, 1);
    list.CentreOn(49);
    EXPECT_THAT(Texts(), UnorderedElementsAre("47", "48", "49"));
    EXPECT_LE(list.Content()->ChildCount(), 6);

    for (const int shorter : {2, 0}) {
        count = shorter;
        list.Show(this);
        EXPECT_THAT(Texts(), SizeIs(shorter));
    }
}

TEST_F(PooledListTest, TheFollowedRowIsAnnouncedAsItComesAndGoesBeforeEachUpdate) {
    std::string heard;
    list.onFollowedRowChanged.Add(this,
                                  [&](Ref<SceneObject> row) { heard += row ? row->Get<Label>()->Text() : "none"; });
    list.onUpdated.Add(this, [&] { heard += "."; });
    list.Show(this);
    // Entry 20 is absent from the first view, arrives with the first call, stays in sight when 21
    // is centred and leaves at 40. A dot closes every update, the one from Show included.
    for (const int index : {20, 21, 40}) list.CentreOn(index);
    EXPECT_EQ(heard, ".20..none.");
}

}  // namespace
