#include "engine/ui/graphic.h"
#include "stage/stage.h"
#include "table/cards/touch_input_object.h"
#include "table/dormant/touch_input_manager.h"

namespace {

using testing::ElementsAre;

class TableTouches : public Stage {
protected:
    TableTouches() {
        SetWindow(k16By9);
        auto& manager = Spawn<TouchInputManager>();
        Listen(manager.onDeadTap, "dead");
        Listen(manager.onTouchUI, "ui");
    }

    void AddObject(const std::string& name, float height) {
        auto& box = Spawn<BoxCollider>();
        box.Object().SetLocalPosition({0, height, 0});
        auto& object = box.Object().Add<TouchInputObject>(box);
        Listen(object.onEnter, name + " enter");
        Listen(object.onDown, name + " down");
        Listen(object.onExit, name + " exit");
        Listen(object.onUp, name + " up");
    }
    void Listen(Event<Vec3>& event, std::string what) {
        event.Add(this, [this, what](Vec3) { heard.push_back(what); });
    }

    std::vector<std::string> heard;
};

TEST_F(TableTouches, TheUpperObjectIsHeldUntilTheRelease) {
    AddObject("lower", 0);
    AddObject("upper", 2);
    DragFrom(k16By9 / 2, {400, 0}, 0);
    TapAt({100, 100});
    EXPECT_THAT(heard, ElementsAre("upper enter", "upper down", "upper exit", "upper up", "dead"));
}

TEST_F(TableTouches, ACanvasKeepsThePressFromTheObject) {
    AddObject("card", 0);
    Spawn<Canvas>().Object().Add<TouchArea>();
    TapAt(k16By9 / 2);
    TapAt({100, 100});
    EXPECT_THAT(heard, ElementsAre("ui", "card enter", "card exit", "card exit"));
}

TEST_F(TableTouches, BesideARestingFingerATapEndsOnce) {
    Input::PointerDown({100, 100}, 1);
    Frames();
    Input::PointerDown({200, 100}, 2);
    Frames();
    Input::PointerUp({200, 100}, 2);
    Frames(5);
    EXPECT_THAT(heard, ElementsAre("dead"));
}

TEST_F(TableTouches, ASwipeIsLongAndQuick) {
    std::vector<Vec2> swipes;
    Spawn<SwipeInputHandler>().OnSwipe.Add(this, [&](Vec2 direction) { swipes.push_back(direction); });
    DragFrom({500, 500}, {0, 180}, 0.2);
    DragFrom({500, 500}, {400, 0}, 0.4);
    DragFrom({500, 500}, {-200, 0}, 0.3);
    EXPECT_THAT(swipes, ElementsAre(Vec2(-1, 0)));
}

}  // namespace
