#pragma once

#include <vector>

#include "engine/core.h"

using StateEvent = Event<>;
using StateUpdateEvent = Event<float>;

// Each of Enter, Enabled, Update, Disabled and Exit runs its hook, then its event.
class State : public Trackable {
public:
    // For the owner to call; the machine never does.
    virtual void Initialize() {}
    virtual void Uninitialize() {}

    void Enter();
    void Enabled();
    void Update(float deltaTime);
    void Disabled();
    void Exit();

    StateEvent OnEnterEvent, OnEnabledEvent, OnDisabledEvent, OnExitEvent;
    StateUpdateEvent OnUpdateEvent;

protected:
    virtual void OnEnter() {}
    virtual void OnEnabled() {}
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual void OnDisabled() {}
    virtual void OnExit() {}
};

// A stack of states, of which the top one is enabled. Hooks run inside the call, and what they throw reaches the
// caller. Adding a state that is stacked, or taking away one that isn't, does nothing. The states stay their owner's,
// who keeps them alive while they are stacked.
class StateMachine {
public:
    virtual ~StateMachine() = default;

    virtual void PushState(State& state);
    virtual void PopState();
    // Replaces the top; the state below hears nothing.
    virtual void AdvanceState(State& state);
    virtual void RemoveState(State& state);
    // For undoing a push or a pop: no hook runs.
    virtual void UnpushState();
    virtual void UnpopState(State& state);
    virtual void Reset();
    // Updates every stacked state, bottom first.
    virtual void Update(float deltaTime);

    State* GetCurrentState() const { return states.empty() ? nullptr : states.back(); }
    bool IsStateActive(const State& state) const;  // anywhere in the stack

    // States are still entered and exited, but not enabled, disabled or updated.
    bool SilentMode = false;

private:
    void Arrive(State& state);
    void Leave(State& state);
    void EnableTop();
    void DisableTop();

    std::vector<State*> states;
};
