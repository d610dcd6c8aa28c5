/*
 * Turns requests for screen changes into routines that run one at a time. PushState, AdvanceState
 * and RemoveState hand the context to the screens at once and append to actionQueue;
 * UpdateStateMachine, reached from OnUpdate, starts the next routine when the last has ended.
 * plannedStack holds what will be stacked once the queue is done, so a request is judged by the
 * changes ahead of it. The machine is a screen too and can have a view of its own.
 */
#include "ui/statemachine/ui_view_state_machine.h"

#include "engine/ui/canvas.h"

namespace {

void HandContext(const StateMachineCommandArgs& args) {
    for (const auto& state : args.States)
        state->SetViewContext(args.ViewContext, args.ViewGroupContext, args.CurrentViewGroup);
}

}  // namespace

void UiViewStateMachine::PushState(const StateMachineCommandArgs& args) {
    HandContext(args);
    QueuePush(args);
    QueueFuncs(args);
}

void UiViewStateMachine::AdvanceState(const StateMachineCommandArgs& removeArgs,
                                      const StateMachineCommandArgs& pushArgs) {
    // Screens in both lists stay: going from A and B to B and C removes only A and pushes only C.
    // The funcs of pushArgs are queued last, after both changes.
    StateMachineCommandArgs leaving{
        {}, removeArgs.ViewContext, removeArgs.ViewGroupContext, removeArgs.CurrentViewGroup};
    for (const auto& state : removeArgs.States)
        if (WillBeStacked(state) && std::ranges::count(pushArgs.States, state) == 0) leaving.States.push_back(state);
    RemoveState(leaving);

    HandContext({pushArgs.States, removeArgs.ViewContext, removeArgs.ViewGroupContext, pushArgs.CurrentViewGroup});
    QueuePush(pushArgs);
    QueueFuncs(pushArgs);
}

void UiViewStateMachine::RemoveState(const StateMachineCommandArgs& args) {
    HandContext(args);
    QueueRemoval(args);
    QueueFuncs(args);
}

bool UiViewStateMachine::WillBeStacked(const Ref<UiViewState>& state) const {
    // A removal asked for before its push has run finds the screen here, though the real stack
    // doesn't have it yet.
    return std::ranges::count(plannedStack, state) > 0;
}

void UiViewStateMachine::QueuePush(const StateMachineCommandArgs& args) {
    // Queued even if nothing is new, so that a stacked screen asked for again comes to the front.
    actionQueue.push_back(SortStates(args));
    const std::size_t before = plannedStack.size();
    for (const auto& state : args.States)
        if (!WillBeStacked(state)) plannedStack.push_back(state);
    if (plannedStack.size() > before) actionQueue.push_back(PushStateInternal(args));
}

void UiViewStateMachine::QueueRemoval(const StateMachineCommandArgs& args) {
    std::size_t leaving = 0;
    for (const auto& state : args.States) leaving += std::erase(plannedStack, state);
    if (leaving > 0) actionQueue.push_back(RemoveStateInternal(args));
}

void UiViewStateMachine::QueueFuncs(const StateMachineCommandArgs& args) {
    if (!args.Funcs.empty()) actionQueue.push_back(WaitActions(args.Funcs));
}

void UiViewStateMachine::UpdateStateMachine(float deltaTime) {
    Guard("the update of a screen", [&] { stateMachine.Update(deltaTime); });
    if (isActionRunning) return;
    const bool isEmpty = actionQueue.empty();
    AnnounceQueue(isEmpty);
    if (isEmpty) return;

    // Set before StartRoutine, since an action that ends at once could clear it within that call.
    isActionRunning = true;
    Routine action = std::move(actionQueue.front());
    actionQueue.pop_front();
    StartRoutine(WaitForAction(std::move(action)));
}

void UiViewStateMachine::AnnounceQueue(bool isEmpty) {
    // Two actions queued together give one false before the first and one true after the second,
    // with nothing between.
    if (std::exchange(announcedEmpty, isEmpty) == isEmpty) return;
    Hearts::NotificationManager::PostGuarded(UIEvents::UIActionQueueEmpty, this, {isEmpty});
}

Routine UiViewStateMachine::WaitForAction(Routine action) {
    return StateMachineYieldable::WaitOnAction(std::move(action), [this] { isActionRunning = false; });
}

Routine UiViewStateMachine::SortStates(StateMachineCommandArgs args) {
    int order = static_cast<int>(Camera::Main().depth);
    // With a depth of 0 and A, B stacked, a push of A sets A to 0, B to 1 and then A to 2, above
    // B.
    for (const auto& state : stateMachine.States()) state.As<UiViewState>()->SetSortOrder(order++);
    for (const auto& state : args.States) state->SetSortOrder(order++);
    co_await NextFrame{};
}

// Takes a copy, as it runs after the request has returned. A func that throws ends the run, and
// those after it are skipped.
Routine UiViewStateMachine::WaitActions(std::vector<RoutineFactory> funcs) {
    for (const RoutineFactory& func : funcs) co_await func();
}

void UiViewStateMachine::Initialize() {
    UiViewOwnerState::Initialize();
    Guard(Object().Path(), [this] {
        for (const auto& state : States)
            if (state) state->Initialize();
    });
}

Routine UiViewStateMachine::OnEnter(StateMachineCommandArgs args) {
    co_await UiViewOwnerState::OnEnter(args);
    // Of the inner stack only the top is entered along with the machine, after the machine's own
    // view.
    if (const Ref<UiViewState> current = GetCurrentState()) {
        co_await current->OnEnter(args);
    } else {
        co_await NextFrame{};
    }
}

void UiViewStateMachine::OnUpdate(float deltaTime) {
    UiViewOwnerState::OnUpdate(deltaTime);
    UpdateStateMachine(deltaTime);
}

Routine UiViewStateMachine::OnExit(StateMachineCommandArgs args) {
    co_await UiViewOwnerState::OnExit(args);
    if (const Ref<UiViewState> current = GetCurrentState()) {
        co_await current->OnExit(args);
    } else {
        co_await NextFrame{};
    }
}

void UiViewStateMachine::LoadCanvasView(bool loadChildren) {
    UiViewOwnerState::LoadCanvasView(loadChildren);
    // States may have empty entries. Passing true on makes a nested machine load its screens as
    // well.
    for (const auto& state : States)
        if (loadChildren && state) state->LoadCanvasView(true);
}

void UiViewStateMachine::UnloadCanvasView(bool unloadChildren) {
    UiViewOwnerState::UnloadCanvasView(unloadChildren);
    for (const auto& state : States)
        if (unloadChildren && state) state->UnloadCanvasView(true);
}
