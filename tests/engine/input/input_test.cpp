#include "engine/ui/button.h"
#include "engine/ui/widget_test.h"

namespace {

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Pair;
using Heard = std::vector<std::string>;

struct Listener : Component {
    explicit Listener(Heard& heard) : heard(heard) {}
    void Note(const char* what) { heard.push_back(Object().Name() + " " + what); }
    Heard& heard;
};

struct Tappable : Listener, IPointerPressHandler, IPointerClickHandler {
    using Listener::Listener;
    void OnPointerDown(const PointerData&) override { Note("down"); }
    void OnPointerUp(const PointerData&) override { Note("up"); }
    void OnPointerClick(const PointerData&) override {
        Note("click");
        touchesInClick = Input::TouchCount();
    }
    int touchesInClick = 0;
};

struct Draggable : Listener, IDragHandler {
    using Listener::Listener;
    void OnBeginDrag(const PointerData&) override { Note("begin"); }
    void OnDrag(const PointerData&) override {
        Note("drag");
        if (endsEarly) Input::EndDrag();
    }
    void OnEndDrag(const PointerData&) override { Note("end"); }
    bool endsEarly = false;
};

struct Tip : Listener, ISelectHandler {
    using Listener::Listener;
    void OnDeselect() override { Note("deselect"); }
};

struct InputTest : WidgetTest {
    template <class T>
    T& Add(std::string name, Vec2 size, Vec2 position = {}, Ref<SceneObject> parent = nullptr) {
        SceneObject& object = Box(std::move(name), size, position, parent);
        object.Add<TouchArea>();
        return object.Add<T>(heard);
    }
    Heard Take() { return std::exchange(heard, {}); }
    // Down at the first point, up at the last.
    Heard Gesture(std::vector<Vec2> points) {
        Input::PointerDown(At(points[0].x, points[0].y));
        for (const Vec2 point : points) Input::PointerMove(At(point.x, point.y));
        Input::PointerUp(At(points.back().x, points.back().y));
        Frames();
        return Take();
    }
    // Covers what lies below until it is tapped.
    Button& AddLid() {
        auto& lid = Box("lid", {400, 400}).Add<Button>();
        lid.onClick.Add(this, [&lid] { lid.Object().SetActive(false); });
        return lid;
    }
    Heard heard;
};

TEST_F(InputTest, TheTopMostTurnedRectangleIsHitAndItsParentsListen) {
    Add<Tappable>("table", {1000, 1000});
    SceneObject& card = Add<Tappable>("card", {400, 40}).Object();
    card.SetAngle(45);
    Box("pip", {20, 20}, {-300, 0}, card).Add<TouchArea>();
    EXPECT_THAT(Gesture({{100, 100}}), ElementsAre("card down", "card up", "card click"));
    EXPECT_THAT(Gesture({{100, -100}}), ElementsAre("table down", "table up", "table click"));
    EXPECT_THAT(Gesture({{-212, -212}}), Contains("card click"));
    EXPECT_THAT(Gesture({{100, 100}, {100, -100}}), ElementsAre("card down", "card up"));
    EXPECT_TRUE(Input::IsPointerOverUI());
    EXPECT_THAT(Gesture({{800, 0}}), IsEmpty());
    EXPECT_FALSE(Input::IsPointerOverUI());
}

TEST_F(InputTest, ASlipIsATapButADragNeverIsAtAnyWindowSize) {
    auto& list = Add<Draggable>("list", {800, 800});
    Add<Tappable>("row", {400, 400}, {}, list.Object());
    for (const float zoom : {0.5f, 2.0f}) {
        SetWindow(k16By9 * zoom);
        EXPECT_THAT(Gesture({{0, 0}, {12, 0}}), ElementsAre("row down", "row up", "row click"));
        EXPECT_THAT(Gesture({{0, 0}, {25, 0}, {0, 0}}),
                    ElementsAre("row down", "row up", "list begin", "list drag", "list drag", "list end"));
    }
}

TEST_F(InputTest, ADragEndedEarlyEndsOnceForAllOnItsObject) {
    auto& snap = Add<Draggable>("list", {800, 800});
    snap.endsEarly = true;
    snap.Object().Add<Draggable>(heard);
    EXPECT_THAT(Gesture({{0, 0}, {50, 0}, {100, 0}}),
                ElementsAre("list begin", "list begin", "list drag", "list end", "list end"));
}

TEST_F(InputTest, ACancelledOrLostPressEndsWithoutAClick) {
    Add<Tappable>("card", {400, 400}).Object().Add<Draggable>(heard);
    Input::PointerDown(At(0, 0));
    Input::PointerCancel();
    Input::PointerUp(At(0, 0));
    Frames();
    EXPECT_THAT(Take(), ElementsAre("card down", "card up"));
    Input::PointerDown(At(0, 0));
    Input::PointerMove(At(50, 0));
    EXPECT_THAT(Gesture({{900, 0}}), ElementsAre("card down", "card begin", "card drag", "card up", "card end"));
}

TEST_F(InputTest, ATouchCountsInItsLastFrame) {
    auto& card = Add<Tappable>("card", {400, 400});
    Input::PointerDown(At(0, 0), 7);
    Frames();
    EXPECT_TRUE(Input::IsPointerHeld());
    Input::PointerUp(At(0, 0), 7);
    Frames(2);
    EXPECT_EQ(card.touchesInClick, 1);
    EXPECT_EQ(Input::TouchCount(), 0);
    EXPECT_FALSE(Input::IsPointerHeld());
}

TEST_F(InputTest, ANewFingerTakesOverUnlessTheFirstIsDragging) {
    Add<Tappable>("left", {400, 400}, {-400, 0}).Object().Add<Draggable>(heard);
    Add<Tappable>("right", {400, 400}, {400, 0});
    const auto tapRightAfterLeftFinger = [&](const Callback& acts) {
        Input::PointerDown(At(-400, 0), 7);
        acts();
        Take();
        Input::PointerDown(At(400, 0), 8);
        Frames();
        EXPECT_EQ(Input::TouchCount(), 2);
        Input::PointerUp(At(400, 0), 8);
        Frames();
        Input::PointerUp(At(-400, 0), 7);
        Frames();
        return Take();
    };
    EXPECT_THAT(tapRightAfterLeftFinger([&] { Wait(1); }),
                ElementsAre("left up", "right down", "right up", "right click"));
    EXPECT_THAT(tapRightAfterLeftFinger([&] { Frames(); }),
                ElementsAre("left up", "left click", "right down", "right up", "right click"));
    EXPECT_THAT(tapRightAfterLeftFinger([&] {
                    Input::PointerMove(At(-300, 0), 7);
                    Frames();
                }),
                ElementsAre("left drag", "left up", "left end"));
}

TEST_F(InputTest, OfQuickTapsInOnePlaceNoneReachesWhatTheFirstHasUncovered) {
    Add<Tappable>("below", {400, 400});
    Button& lid = AddLid();
    struct {
        std::vector<double> pauses;  // before each tap after the first
        std::string reached;         // below: a dot for each that was none of its business
    } const bursts[] = {{{0, 0}, ".."},
                        {{0.35}, "."},
                        {{0.45}, "x"},
                        {{0.25, 0.25, 0.45}, "..x"},
                        {{0.2, 0.2, 0.2}, "..x"}};  // nobody is ignored for long
    for (const auto& burst : bursts) {
        lid.Object().SetActive(true);
        Gesture({{0, 0}});
        std::string reached;
        for (const double pause : burst.pauses) {
            Wait(pause);
            reached += Gesture({{20, 20}}).empty() ? '.' : 'x';
        }
        EXPECT_EQ(reached, burst.reached) << burst.pauses.front();
        Wait(1);
    }

    lid.Object().SetActive(true);
    Gesture({{0, 0}});
    Input::PointerDown(At(0, 0));
    Input::PointerUp(At(0, 0));
    Running().Step(2);
    EXPECT_THAT(Take(), IsEmpty()) << "it came in the middle of a long frame";

    Wait(1);
    lid.Object().SetActive(true);
    Input::PointerDown(At(-150, 0), 1);
    Input::PointerDown(At(150, 0), 2);
    Input::PointerUp(At(150, 0), 2);
    Frames();
    EXPECT_FALSE(lid.Object().ActiveSelf());
    EXPECT_THAT(Take(), IsEmpty()) << "two fingers at once";
}

TEST_F(InputTest, QuickHandsLoseNoTap) {
    Add<Draggable>("list", {400, 400});
    Add<Tappable>("left", {100, 100}, {-50, 300});
    Add<Tappable>("right", {100, 100}, {50, 300});
    for (const auto& [x, hit] : {std::pair(-10, "left click"), {10, "right click"}, {10, "right click"}})
        EXPECT_THAT(Gesture({{static_cast<float>(x), 300}}), Contains(hit));

    Tip& field = Add<Tip>("field", {200, 200}, {500, 0});
    AddLid().onClick.Add(this, [&] { Input::Select(field.Object()); });
    Gesture({{0, 0}});
    EXPECT_THAT(Gesture({{0, 0}}), IsEmpty()) << "what has just opened stays selected";
    EXPECT_THAT(Gesture({{0, 0}, {50, 0}}), ElementsAre("list begin", "list drag", "list end"));
}

TEST_F(InputTest, APressElsewhereDeselectsAndStillReachesItsTarget) {
    Add<Tappable>("card", {200, 200}, {400, 0});
    Input::Select(Add<Tip>("tip", {200, 200}).Object());
    EXPECT_THAT(Gesture({{0, 0}}), IsEmpty());
    EXPECT_THAT(Gesture({{400, 0}}), ElementsAre("tip deselect", "card down", "card up", "card click"));
}

TEST_F(InputTest, AKeyIsPressedAndReleasedInOneFrameEachAndRepeatsDontCount) {
    const auto afterFrame = [&] {
        Frames();
        return std::pair(Input::WasPressed(Key::Escape), Input::WasBackReleased());
    };
    Input::KeyDown(Key::Escape);
    EXPECT_THAT(afterFrame(), Pair(true, false));
    Input::KeyDown(Key::Escape);
    EXPECT_THAT(afterFrame(), Pair(false, false));
    Input::KeyUp(Key::Escape);
    EXPECT_THAT(afterFrame(), Pair(false, true));
    EXPECT_THAT(afterFrame(), Pair(false, false));
}

TEST_F(InputTest, ObjectsMayGoInTheMiddleOfAGestureAndHandlersMayThrow) {
    struct Broken : Component, IPointerPressHandler {
        void OnPointerDown(const PointerData&) override { throw std::runtime_error("broken"); }
    };
    SceneObject& card = Box("card", {400, 400});
    card.Add<TouchArea>();
    card.Add<Broken>();
    card.Add<Tappable>(heard);
    card.Add<Draggable>(heard);
    Input::PointerDown(At(0, 0));
    Input::PointerMove(At(50, 0));
    Frames();
    card.Destroy();
    Frames();
    Input::PointerUp(At(90, 0));
    Frames();
    EXPECT_THAT(Take(), ElementsAre("card down", "card begin", "card drag"));
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("broken"), HasSubstr("OnPointerDown of Canvas/card"))));
}

}  // namespace
