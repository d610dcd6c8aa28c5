#pragma once

#include <optional>
#include <vector>

#include "ui/statemachine/state_machine.h"
#include "ui/statemachine/state_machine_command_args.h"

// A component whose object is switched on while its State is stacked on a plain machine.
class SceneObjectState : public Component {
public:
    virtual bool IsInitiallyDisabled() const { return true; }
    virtual void Initialize();

    ::State& State() { return state.value(); }  // from Initialize on

protected:
    virtual void OnEnter() {}
    virtual void OnEnabled() {}
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual void OnDisabled() {}
    virtual void OnExit() {}

private:
    void Enter();
    void UpdateState(float deltaTime) { OnUpdate(deltaTime); }
    void Exit();

    std::optional<::State> state;
};

// One with a machine of its own. Which of its states are pushed is up to the subclass.
class SceneObjectStateMachine : public SceneObjectState {
public:
    void Initialize() override;

    const std::vector<Ref<SceneObjectState>>& States() const { return states; }
    ::StateMachine& StateMachine() { return stateMachine; }

protected:
    void OnUpdate(float deltaTime) override { stateMachine.Update(deltaTime); }

    std::vector<Ref<SceneObjectState>> states;

private:
    ::StateMachine stateMachine;
};

// A state whose hooks take time, a frame at least. Entering switches its object on, exiting off; an override runs the
// base's routine within its own.
class SceneObjectStateYieldable : public Component {
public:
    virtual bool IsInitiallyDisabled() const { return true; }
    virtual void Initialize() { Object().SetActive(!IsInitiallyDisabled()); }

    virtual Routine OnEnter(StateMachineCommandArgs args);
    virtual Routine OnEnabled(StateMachineCommandArgs args);
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual Routine OnDisabled(StateMachineCommandArgs args);
    virtual Routine OnExit(StateMachineCommandArgs args);
};
