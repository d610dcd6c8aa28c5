#pragma once

#include <vector>

#include "ui/statemachine/scene_object_state.h"

// A stack of states whose changes take time. The hooks of one phase run side by side on the host, and the next phase
// begins when all have ended or thrown. One change at a time: a second is logged as an error, but not stopped.
class StateMachineYieldable : public Trackable {
public:
    using StateList = std::vector<Ref<SceneObjectStateYieldable>>;

    explicit StateMachineYieldable(Component& host) : host(host) {}

    // Disables every stacked state, then enters and enables those that are new.
    Routine PushState(StateMachineCommandArgs args);
    // Exits those that are stacked. Only if the top is among them is it disabled first, and the new top enabled.
    Routine RemoveState(StateMachineCommandArgs args);
    // No hook runs for these two.
    void UnpushState();
    void UnpopState(Ref<SceneObjectStateYieldable> state);
    // Reaches the top alone, and only between changes.
    void Update(float deltaTime);

    const StateList& States() const { return states; }  // bottom first
    Ref<SceneObjectStateYieldable> GetCurrentState() const { return states.empty() ? nullptr : states.back(); }
    bool IsStateActive(const Ref<SceneObjectStateYieldable>& state) const;

    // Calls back when the action has ended. What it throws is logged and counts as its end.
    static Routine WaitOnAction(Routine action, Callback callback);

    // Nothing is enabled or updated, and a removal disables nothing.
    bool SilentMode = false;

private:
    using Hook = Routine (SceneObjectStateYieldable::*)(StateMachineCommandArgs);

    void BeginAction(const char* name);
    StateList Requested(const StateMachineCommandArgs& args, bool stacked) const;
    Routine RunPhase(StateList concerned, Hook hook, StateMachineCommandArgs args);

    Ref<Component> host;
    StateList states;
    bool isPerformingAction = false;
};

// A plain state whose hooks take time. Each of Enter, Enabled, Update, Disabled and Exit runs its hook to the end,
// then its event.
class StateYieldable : public Trackable {
public:
    virtual void Initialize() {}
    virtual void Uninitialize() {}

    Routine Enter() { return Run(OnEnter(), &OnEnterEvent); }
    Routine Enabled() { return Run(OnEnabled(), &OnEnabledEvent); }
    void Update(float deltaTime);
    Routine Disabled() { return Run(OnDisabled(), &OnDisabledEvent); }
    Routine Exit() { return Run(OnExit(), &OnExitEvent); }

    StateEvent OnEnterEvent, OnEnabledEvent, OnDisabledEvent, OnExitEvent;
    StateUpdateEvent OnUpdateEvent;

protected:
    virtual Routine OnEnter() { return OneFrame(); }
    virtual Routine OnEnabled() { return OneFrame(); }
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual Routine OnDisabled() { return OneFrame(); }
    virtual Routine OnExit() { return OneFrame(); }

private:
    static Routine OneFrame();
    Routine Run(Routine hook, const StateEvent* event);
};
