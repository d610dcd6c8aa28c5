#pragma once

#include <deque>
#include <vector>

#include "ui/statemachine/state_machine_yieldable.h"
#include "ui/statemachine/ui_view_state.h"

// A screen that stacks other screens. A request hands its context to the screens at once and queues the change;
// UpdateStateMachine starts one queued action at a time. Its object must stay active, since the changes run on it.
class UiViewStateMachine : public UiViewOwnerState {
public:
    void PushState(const StateMachineCommandArgs& args);
    // Screens that are in both stay as they are. Only the push's Funcs run.
    void AdvanceState(const StateMachineCommandArgs& removeArgs, const StateMachineCommandArgs& pushArgs);
    void RemoveState(const StateMachineCommandArgs& args);
    void UpdateStateMachine(float deltaTime);

    Ref<UiViewState> GetCurrentState() const { return stateMachine.GetCurrentState().As<UiViewState>(); }
    bool IsStateActive(const Ref<UiViewState>& state) const { return stateMachine.IsStateActive(state); }

    void Initialize() override;
    Routine OnEnter(StateMachineCommandArgs args) override;
    void OnUpdate(float deltaTime) override;
    Routine OnExit(StateMachineCommandArgs args) override;
    void LoadCanvasView(bool loadChildren) override;
    void UnloadCanvasView(bool unloadChildren) override;

    std::vector<Ref<UiViewState>> States;

private:
    bool WillBeStacked(const Ref<UiViewState>& state) const;
    void QueuePush(const StateMachineCommandArgs& args);
    void QueueRemoval(const StateMachineCommandArgs& args);
    void QueueFuncs(const StateMachineCommandArgs& args);
    void AnnounceQueue(bool isEmpty);
    Routine PushStateInternal(const StateMachineCommandArgs& args) { return stateMachine.PushState(args); }
    Routine RemoveStateInternal(const StateMachineCommandArgs& args) { return stateMachine.RemoveState(args); }
    Routine SortStates(StateMachineCommandArgs args);
    static Routine WaitActions(std::vector<RoutineFactory> funcs);
    Routine WaitForAction(Routine action);

    StateMachineYieldable stateMachine{*this};
    std::vector<Ref<UiViewState>> plannedStack;  // what is stacked once the queue has run
    std::deque<Routine> actionQueue;
    bool isActionRunning = false;
    bool announcedEmpty = true;
};
