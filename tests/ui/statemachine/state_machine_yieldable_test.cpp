/*
 * Checks the machine whose changes are routines that last over several frames. Each screen notes a
 * sign when a hook starts and a dot when it ends, so two signs before their dots mean that the
 * hooks ran together, and a dot before the next sign means that one waited for the other. The last
 * tests cover a state on its own and scene objects that are switched with their state.
 */
#include "ui/statemachine/state_machine_yieldable.h"

#include "support/engine_test.h"
#include "ui/statemachine/ui_view_state.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Notes "+A" and "-A" for its enter and exit, "!A" and "?A" for its enable and disable, and a dot when one has ended.
class NotingScreen : public UiViewState {
public:
    NotingScreen(char name, std::string* notes) : _name(name), _notes(notes) {}

    Routine OnEnter(StateMachineCommandArgs args) override { return Noted('+', UiViewState::OnEnter(args)); }
    Routine OnEnabled(StateMachineCommandArgs args) override { return Noted('!', UiViewState::OnEnabled(args)); }
    Routine OnDisabled(StateMachineCommandArgs args) override { return Noted('?', UiViewState::OnDisabled(args)); }
    Routine OnExit(StateMachineCommandArgs args) override { return Noted('-', UiViewState::OnExit(args)); }
    void OnUpdate(float) override { *_notes += {'u', _name}; }

private:
    Routine Noted(char sign, Routine hook) {
        *_notes += {sign, _name};
        co_await std::move(hook);
        *_notes += '.';
    }

    char _name;
    std::string* _notes;
};

class YieldableMachineTest : public EngineTest {
protected:
    StateMachineCommandArgs Screens(std::string_view names) {
        StateMachineCommandArgs args;
        for (const char name : names) {
            // A letter gets its screen once and keeps it, so "XX" asks for the same state twice
            // and stacks can be compared by identity.
            if (!screens[name]) screens[name] = Spawn<NotingScreen>(name, &notes);
            args.States.push_back(screens[name]);
        }
        return args;
    }

    Component& host = Spawn<Component>();
    std::map<char, Ref<UiViewState>> screens;
    std::string notes;
};

TEST_F(YieldableMachineTest, RunsEachPhaseSideBySideAndThePhasesInTurn) {
    // Pushing XY on AB disables A and B, then enters X and Y, then enables them. Repeats and
    // states already stacked are skipped. A removal disables and enables only at the top: taking A
    // from under B runs just A's exit. Silent mode still disables on a push but skips the
    // enabling, and on a removal it leaves only the exit.
    const struct {
        const char* before;
        bool push;
        const char *request, *hooks, *after;
        bool silent = false;
    } cases[] = {
        {"AB", true, "XY", "?A?B..+X+Y..!X!Y..", "ABXY"},
        {"", true, "XX", "+X.!X.", "X"},
        {"AB", true, "BX", "?A?B..+X.!X.", "ABX"},
        {"AB", true, "A", "", "AB"},
        {"A", true, "X", "?A.+X.", "AX", true},
        {"AB", false, "B", "?B.-B.!A.", "A"},
        {"AB", false, "A", "-A.", "B"},
        {"AB", false, "AB", "?B.-A-B..", ""},
        {"AB", false, "B", "-B.", "A", true},
        {"", false, "X", "", ""},
    };
    for (const auto& c : cases) {
        StateMachineYieldable machine(host);
        machine.SilentMode = c.silent;
        for (const auto& state : Screens(c.before).States) machine.UnpopState(state);
        notes.clear();
        host.StartRoutine(c.push ? machine.PushState(Screens(c.request)) : machine.RemoveState(Screens(c.request)));
        Frames(10);
        EXPECT_EQ(notes, c.hooks);
        EXPECT_THAT(machine.States(), testing::ElementsAreArray(Screens(c.after).States)) << c.hooks;
    }
}

TEST_F(YieldableMachineTest, UpdatesOnlyTheTopBetweenChangesAndComplainsOfASecondChange) {
    StateMachineYieldable machine(host);
    host.StartRoutine(machine.PushState(Screens("AB")));
    // The push is still running, so this update must reach nobody. The later one notes the only u,
    // for the top screen B.
    machine.Update(0);
    Frames(10);
    machine.Update(0);
    EXPECT_EQ(notes, "+A+B..!A!B..uB");

    host.StartRoutine(machine.PushState(Screens("X")));
    // The first push hasn't ended, so this one must be refused with an error in the log.
    host.StartRoutine(machine.PushState(Screens("Y")));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("PushState already performing action")));
}

TEST_F(YieldableMachineTest, AStandAloneStateRaisesItsEventAfterItsHook) {
    StateYieldable state;
    state.OnEnterEvent.Add(this, [this] { notes = "entered"; });
    host.StartRoutine(state.Enter());
    // The hook isn't over in the frame that starts it, so the event must not have come yet.
    EXPECT_EQ(notes, "");
    Frames();
    EXPECT_EQ(notes, "entered");
}

struct Page : SceneObjectState {
    void OnUpdate(float deltaTime) override { updated += deltaTime; }
    float updated = 0;
};

struct Book : SceneObjectStateMachine {
    explicit Book(Page& page) { states = {page}; }
};

TEST_F(YieldableMachineTest, ASceneObjectIsOnAndUpdatedWhileItsStateIsStacked) {
    auto& page = Spawn<Page>();
    auto& book = Spawn<Book>(page);
    book.Initialize();
    EXPECT_FALSE(book.Object().ActiveSelf() || page.Object().ActiveSelf());

    StateMachine shelf;
    shelf.PushState(book.State());
    book.StateMachine().PushState(page.State());
    // The update passes from the shelf through the book's own machine to the page, which adds up
    // the 2 seconds.
    shelf.Update(2);
    EXPECT_TRUE(book.Object().ActiveSelf() && page.Object().ActiveSelf());
    EXPECT_EQ(page.updated, 2);
    shelf.PopState();
    EXPECT_FALSE(book.Object().ActiveSelf());
}

}  // namespace
