/*
 * Checks a stack of states by the trace that their hooks leave. The table test stacks A and B
 * without hooks, makes one change, and compares both the trace and the stack that remains, since a
 * silent change alters the stack with fewer hooks. The other tests cover the empty stack, a push
 * from within an update and a hook that throws.
 */
#include "ui/statemachine/state_machine.h"

#include "support/engine_test.h"

namespace {

// Writes its letter and: ( entered, + enabled, * updated, - disabled, ) exited.
struct TracedState : State {
    TracedState(char letter, std::string& trace) : letter(letter), trace(trace) {}
    void OnEnter() override { Write('('); }
    void OnEnabled() override { Write('+'); }
    void OnUpdate(float) override { Write('*'); }
    void OnDisabled() override { Write('-'); }
    void OnExit() override { Write(')'); }
    void Write(char mark) { trace += {letter, mark}; }

    char letter;
    std::string& trace;
};

struct StateMachineTest : EngineTest {
    void StackAAndB() {
        // A fresh machine also drops the SilentMode of the row before. UnpopState stacks without
        // running hooks, so the trace stays empty until the change.
        machine = {};
        machine.UnpopState(a);
        machine.UnpopState(b);
    }
    // Empties the machine and tells what it held, bottom first.
    std::string TakeStack() {
        std::string letters;
        // UnpushState takes the top off without hooks, so the trace can still be compared
        // afterwards. Each letter goes in front because the top comes off first.
        for (; machine.GetCurrentState(); machine.UnpushState())
            letters = static_cast<TracedState*>(machine.GetCurrentState())->letter + letters;
        return letters;
    }

    std::string trace;
    TracedState a{'A', trace}, b{'B', trace}, c{'C', trace};
    StateMachine machine;
};

TEST_F(StateMachineTest, EachChangeRunsItsHooksInOrder) {
    // Silent mode leaves out enabling, disabling and updates but keeps enter and exit: popping B
    // traces B-B)A+ aloud and only B) silently.
    const struct {
        const char* name;
        Callback change;
        const char *aloud, *silent, *stack;
    } cases[] = {
        {"push", [&] { machine.PushState(c); }, "B-C(C+", "C(", "ABC"},
        {"push again", [&] { machine.PushState(a); }, "", "", "AB"},
        {"pop", [&] { machine.PopState(); }, "B-B)A+", "B)", "A"},
        {"advance", [&] { machine.AdvanceState(c); }, "B-B)C(C+", "B)C(", "AC"},
        {"advance to a stacked one", [&] { machine.AdvanceState(a); }, "", "", "AB"},
        {"remove the top", [&] { machine.RemoveState(b); }, "B-B)A+", "B)", "A"},
        {"remove below", [&] { machine.RemoveState(a); }, "A)", "A)", "B"},
        {"remove a stranger", [&] { machine.RemoveState(c); }, "", "", "AB"},
        {"unpop again", [&] { machine.UnpopState(a); }, "", "", "AB"},
        {"reset", [&] { machine.Reset(); }, "B-B)A+A-A)", "B)A)", ""},
        {"update", [&] { machine.Update(1); }, "A*B*", "", "AB"},
    };
    for (const auto& row : cases) {
        for (const bool silent : {false, true}) {
            SCOPED_TRACE(row.name);
            StackAAndB();
            machine.SilentMode = silent;
            row.change();
            EXPECT_EQ(TakeStack(), row.stack);
            EXPECT_EQ(std::exchange(trace, {}), silent ? row.silent : row.aloud);
        }
    }
}

TEST_F(StateMachineTest, AnEmptyStackHasNothingToLeave) {
    machine.PopState();
    machine.UnpushState();
    machine.AdvanceState(a);
    EXPECT_EQ(trace, "A(A+");
}

TEST_F(StateMachineTest, AStatePushedDuringAnUpdateIsUpdatedInIt) {
    StackAAndB();
    // The push comes from within A's update. B is disabled by it and still gets its own update,
    // followed by the new C.
    a.OnUpdateEvent.Add(this, [&](float) { machine.PushState(c); });
    machine.Update(1);
    EXPECT_EQ(trace, "A*B-C(C+B*C*");
}

TEST_F(StateMachineTest, AFailedEnterLeavesTheStateStacked) {
    // The throw comes after A( is written and keeps A+ from following, but A is on the stack by
    // then and stays there.
    a.OnEnterEvent.Add(this, [] { throw std::runtime_error("oops"); });
    EXPECT_THROW(machine.PushState(a), std::runtime_error);
    EXPECT_EQ(trace, "A(");
    EXPECT_EQ(TakeStack(), "A");
}

}  // namespace
