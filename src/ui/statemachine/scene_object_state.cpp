#include "ui/statemachine/scene_object_state.h"

void SceneObjectState::Initialize() {
    Object().SetActive(!IsInitiallyDisabled());
    state.emplace();
    state->OnEnterEvent.Add(this, &SceneObjectState::Enter);
    state->OnEnabledEvent.Add(this, &SceneObjectState::OnEnabled);
    state->OnUpdateEvent.Add(this, &SceneObjectState::UpdateState);
    state->OnDisabledEvent.Add(this, &SceneObjectState::OnDisabled);
    state->OnExitEvent.Add(this, &SceneObjectState::Exit);
}

void SceneObjectState::Enter() {
    Object().SetActive(true);
    OnEnter();
}

void SceneObjectState::Exit() {
    OnExit();
    Object().SetActive(false);
}

void SceneObjectStateMachine::Initialize() {
    SceneObjectState::Initialize();
    for (const auto& child : states) child->Initialize();
}

Routine SceneObjectStateYieldable::OnEnter(StateMachineCommandArgs) {
    Object().SetActive(true);
    co_await NextFrame{};
}

Routine SceneObjectStateYieldable::OnEnabled(StateMachineCommandArgs) { co_await NextFrame{}; }
Routine SceneObjectStateYieldable::OnDisabled(StateMachineCommandArgs) { co_await NextFrame{}; }

Routine SceneObjectStateYieldable::OnExit(StateMachineCommandArgs) {
    co_await NextFrame{};
    Object().SetActive(false);
}
