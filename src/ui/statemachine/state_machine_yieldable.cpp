/*
 * Changes a stack of states through routines that span frames. PushState and RemoveState pick the
 * states concerned with Requested, then await RunPhase for each step, which starts one hook per
 * state on the host and polls a shared count until all are done. isPerformingAction is set during
 * a change and keeps Update from the top meanwhile. StateYieldable stands apart and chains a
 * single hook with its event.
 */
#include "ui/statemachine/state_machine_yieldable.h"

#include "ui/statemachine/ui_view_state.h"

namespace {

// Even a hook that throws before it has made its routine does so inside this one.
template <class Hook>
Routine CallHook(Ref<SceneObjectStateYieldable> state, Hook hook, StateMachineCommandArgs args) {
    // RemoveState passes an empty Ref where the stack has no top; it counts as ended at once.
    if (!state) co_return;
    Routine running = (*state.*hook)(args);
    co_await std::move(running);
}

}  // namespace

Routine StateMachineYieldable::PushState(StateMachineCommandArgs args) {
    BeginAction("PushState");
    const StateList toPush = Requested(args, false);
    if (!toPush.empty()) {
        co_await RunPhase(states, &SceneObjectStateYieldable::OnDisabled, args);
        // Stacked before OnEnter runs, so the hooks already find their state active.
        for (const auto& state : toPush) UnpopState(state);
        co_await RunPhase(toPush, &SceneObjectStateYieldable::OnEnter, args);
        if (!SilentMode) co_await RunPhase(toPush, &SceneObjectStateYieldable::OnEnabled, args);
    }
    isPerformingAction = false;
}

Routine StateMachineYieldable::RemoveState(StateMachineCommandArgs args) {
    BeginAction("RemoveState");
    const StateList toRemove = Requested(args, true);
    // With A, B and C stacked, removing A and C disables C, exits both and enables B. On an empty
    // stack toRemove is empty too, so removesTop is false.
    StateList top{GetCurrentState()};
    const bool removesTop = std::ranges::count(toRemove, top[0]) > 0;

    if (removesTop && !SilentMode) co_await RunPhase(top, &SceneObjectStateYieldable::OnDisabled, args);
    co_await RunPhase(toRemove, &SceneObjectStateYieldable::OnExit, args);
    for (const auto& state : toRemove) std::erase(states, state);
    top[0] = GetCurrentState();
    if (removesTop && !SilentMode) co_await RunPhase(top, &SceneObjectStateYieldable::OnEnabled, args);
    isPerformingAction = false;
}

void StateMachineYieldable::UnpushState() {
    if (!states.empty()) states.pop_back();
}

void StateMachineYieldable::UnpopState(Ref<SceneObjectStateYieldable> state) {
    if (!IsStateActive(state)) states.push_back(std::move(state));
}

void StateMachineYieldable::Update(float deltaTime) {
    if (isPerformingAction || SilentMode) return;
    if (const auto top = GetCurrentState()) top->OnUpdate(deltaTime);
}

bool StateMachineYieldable::IsStateActive(const Ref<SceneObjectStateYieldable>& state) const {
    return std::ranges::count(states, state) > 0;
}

Routine StateMachineYieldable::WaitOnAction(Routine action, Callback callback) {
    try {
        co_await std::move(action);
    } catch (...) {
        Log::Exception("a change of screens");
    }
    // Reached after a throw as well; otherwise RunPhase would wait forever for its count.
    if (callback) callback();
}

void StateMachineYieldable::BeginAction(const char* name) {
    if (std::exchange(isPerformingAction, true)) Log::Error(Format("{0} already performing action", name));
}

StateMachineYieldable::StateList StateMachineYieldable::Requested(const StateMachineCommandArgs& args,
                                                                  bool stacked) const {
    // Keeps the order of the request and drops repeats: with A stacked, a request for A, B, B
    // gives B to a push and A to a removal.
    StateList found;
    for (const Ref<SceneObjectStateYieldable> state : args.States)
        if (IsStateActive(state) == stacked && std::ranges::count(found, state) == 0) found.push_back(state);
    return found;
}

Routine StateMachineYieldable::RunPhase(StateList concerned, Hook hook, StateMachineCommandArgs args) {
    // Shared, because the routines that count run on the host and may outlast this one. The list
    // is a copy, so hooks that change the stack don't alter the number waited for.
    const auto ended = std::make_shared<std::size_t>(0);
    const Callback count = [ended] { ++*ended; };
    for (const auto& state : concerned) host->StartRoutine(WaitOnAction(CallHook(state, hook, args), count));
    while (*ended < concerned.size()) co_await NextFrame{};
}

void StateYieldable::Update(float deltaTime) {
    OnUpdate(deltaTime);
    OnUpdateEvent.Invoke(deltaTime);
}

Routine StateYieldable::OneFrame() { co_await NextFrame{}; }

Routine StateYieldable::Run(Routine hook, const StateEvent* event) {
    // If the hook throws, the event isn't raised.
    co_await std::move(hook);
    event->Invoke();
}
