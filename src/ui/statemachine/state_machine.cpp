/*
 * Keeps a stack of borrowed states and tells them when they arrive, leave, or start and stop being
 * the top. Arrive and Leave do the work for push, pop, advance and remove; EnableTop and
 * DisableTop do nothing in SilentMode or on an empty stack. UnpushState and UnpopState touch only
 * the vector.
 */
#include "ui/statemachine/state_machine.h"

void State::Enter() {
    OnEnter();
    OnEnterEvent.Invoke();
}

void State::Enabled() {
    OnEnabled();
    OnEnabledEvent.Invoke();
}

void State::Update(float deltaTime) {
    OnUpdate(deltaTime);
    OnUpdateEvent.Invoke(deltaTime);
}

void State::Disabled() {
    OnDisabled();
    OnDisabledEvent.Invoke();
}

void State::Exit() {
    OnExit();
    OnExitEvent.Invoke();
}

void StateMachine::PushState(State& state) {
    if (IsStateActive(state)) return;
    DisableTop();
    Arrive(state);
}

void StateMachine::PopState() {
    if (states.empty()) return;
    Leave(*states.back());
    EnableTop();
}

void StateMachine::AdvanceState(State& state) {
    if (IsStateActive(state)) return;
    if (!states.empty()) Leave(*states.back());
    Arrive(state);
}

void StateMachine::RemoveState(State& state) {
    if (!IsStateActive(state)) return;
    // Asked before Leave, which erases the state and so changes what back() returns.
    const bool wasTop = &state == states.back();
    Leave(state);
    if (wasTop) EnableTop();
}

void StateMachine::UnpushState() {
    if (!states.empty()) states.pop_back();
}

void StateMachine::UnpopState(State& state) {
    if (!IsStateActive(state)) states.push_back(&state);
}

void StateMachine::Reset() {
    // Counted first, so states that hooks push meanwhile can't prolong the loop. With B on top of
    // A, B leaves, A is enabled, then A is disabled and leaves too.
    for (auto count = states.size(); count > 0; --count) PopState();
}

void StateMachine::Update(float deltaTime) {
    if (SilentMode) return;
    // By index: an update may change the stack.
    for (std::size_t i = 0; i < states.size(); ++i) states[i]->Update(deltaTime);
}

bool StateMachine::IsStateActive(const State& state) const { return std::ranges::find(states, &state) != states.end(); }

void StateMachine::Arrive(State& state) {
    states.push_back(&state);
    state.Enter();
    if (!SilentMode) state.Enabled();
}

void StateMachine::Leave(State& state) {
    // The state stays stacked through its last hooks, and is erased by value because they may have
    // changed the stack.
    if (&state == states.back()) DisableTop();
    state.Exit();
    std::erase(states, &state);
}

void StateMachine::EnableTop() {
    if (!SilentMode && !states.empty()) states.back()->Enabled();
}

void StateMachine::DisableTop() {
    if (!SilentMode && !states.empty()) states.back()->Disabled();
}
