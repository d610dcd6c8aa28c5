#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Gate : WaitObject {
    bool open = false;
    bool KeepWaiting() const override { return !open; }
};

struct Worker : Component {
    std::string trace;

    Routine Steps(std::string name) {
        trace += name + "1 ";
        co_await NextFrame{};
        trace += name + "2 ";
    }
    Routine EveryWait(std::shared_ptr<Gate> gate) {
        co_await Steps("inner");
        co_await EndOfFrame{};
        trace += "end ";
        co_await RealSeconds{1};
        trace += "real ";
        co_await Seconds{1};
        trace += "game ";
        co_await gate;
        trace += "gate ";
    }
    Routine Await(Routine inner) {
        co_await std::move(inner);
        trace += "after ";
    }
    Routine Fail() {
        co_await NextFrame{};
        throw std::runtime_error("a hinge broke");
    }
    Routine LeaveAndFail() {
        Object().Destroy();
        throw std::runtime_error("the door slammed");
        co_return;
    }
    Routine StopAll() {
        StopAllRoutines();
        co_return;
    }
};

using Routines = EngineTest;

TEST_F(Routines, EachWaitEndsAtItsMoment) {
    Worker& worker = Spawn<Worker>();
    const auto gate = std::make_shared<Gate>();
    const RoutineHandle handle = worker.StartRoutine(worker.EveryWait(gate));
    EXPECT_EQ(worker.trace, "inner1 ");
    Clock::SetTimeScale(0);
    Frames();
    EXPECT_EQ(worker.trace, "inner1 inner2 end ");
    Wait(5);
    EXPECT_EQ(worker.trace, "inner1 inner2 end real ");
    Clock::SetTimeScale(1);
    Frames(59);
    EXPECT_EQ(worker.trace, "inner1 inner2 end real ");
    Frames(1);
    EXPECT_EQ(worker.trace, "inner1 inner2 end real game ");
    gate->open = true;
    Frames();
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(Routines, DeactivationEndsThemForGood) {
    Worker& worker = Spawn<Worker>();
    worker.StartRoutine(worker.Steps("a"));
    worker.Object().SetActive(false);
    worker.StartRoutine(worker.Steps("b"));
    worker.Object().SetActive(true);
    Frames(2);
    EXPECT_EQ(worker.trace, "a1 ");
}

TEST_F(Routines, TheEndOfItsOwnerEndsARoutineAndWhoeverAwaitsItGoesOn) {
    Worker& host = Spawn<Worker>();
    auto owner = std::make_unique<Worker>();
    const RoutineHandle direct = host.StartRoutine(owner->Steps("direct"));
    host.StartRoutine(host.Await(owner->Steps("awaited")));
    owner.reset();
    Frames();
    EXPECT_FALSE(direct.IsRunning());
    EXPECT_EQ(host.trace, "after ");
}

TEST_F(Routines, AStopFromAnInnerRoutineStopsTheOuterOne) {
    Worker& worker = Spawn<Worker>();
    worker.StartRoutine(worker.Await(worker.StopAll()));
    Frames(2);
    EXPECT_EQ(worker.trace, "");
}

TEST_F(Routines, AnExceptionEndsItsRoutineAndThoseAwaitingItButNoOther) {
    Worker& worker = Spawn<Worker>();
    worker.StartRoutine(worker.Await(worker.Fail()));
    worker.StartRoutine(worker.Steps("b"));
    Frames(2);
    EXPECT_EQ(worker.trace, "b1 b2 ");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("a hinge broke (a routine started by Worker")));
}

TEST_F(Routines, AnInnerRoutineThatEndsItsHostAndThrowsIsStillLogged) {
    Worker& worker = Spawn<Worker>();
    worker.StartRoutine(worker.Await(worker.LeaveAndFail()));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("the door slammed")));
}

TEST_F(Routines, TimersComeInOrderOfTimeAndEndWithTheirOwner) {
    std::string trace;
    Worker& owner = Spawn<Worker>();
    Timers::After(nullptr, 2, [&] { trace += "two "; });
    Timers::After(nullptr, 1, [&] { trace += "one "; });
    Timers::After(nullptr, 1, [&] { trace += "cancelled "; }).Cancel();
    Timers::After(&owner, 1, [&] { trace += "orphan "; });
    Timers::After(nullptr, 0, [&] { trace += "now "; });
    EXPECT_EQ(trace, "now ");
    owner.Object().Destroy();
    Running().Step(3);
    EXPECT_EQ(trace, "now one two ");
}

TEST_F(Routines, DroppingATimersCallbackMayStartTimers) {
    int calls = 0;
    Worker& owner = Spawn<Worker>();
    std::shared_ptr<void> farewell(nullptr, [&](void*) {
        for (int i = 0; i < 50; ++i) Timers::After(nullptr, 0.1f, [&] { ++calls; });
    });
    Timers::After(&owner, 9, [farewell = std::move(farewell)] {});
    Timers::After(nullptr, 0.1f, [&] { ++calls; });
    owner.Object().Destroy();
    Wait(1);
    EXPECT_EQ(calls, 51);
}

}  // namespace
