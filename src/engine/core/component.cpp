/*
 * Moves a component through its life by comparing what should be with flags for what it has
 * already been told. The IfDue methods return when there is nothing to do, so they can be called
 * after any change of state. Each sets its flag before it makes the call, so that a handler which
 * changes the state again finds it up to date.
 */
#include "engine/core/component.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/world.h"

namespace engine {

std::string Component::ClassName() const { return TypeName(typeid(*this)); }

void Component::SetEnabled(bool enabled) {
    _enabled = enabled;
    // At most one of these two finds work, unless a handler changes the state in between.
    DeactivateIfDue();
    ActivateIfDue();
}

void Component::DestroyComponent() {
    // The mark comes first: it makes ShouldBeActive false, so the next line deactivates, and it
    // turns a second call, even one from OnDeactivated, into nothing.
    if (std::exchange(_doomed, true)) return;
    DeactivateIfDue();
    BeginEnd();
    World::Current().Discard(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (_doomed || !_object->ActiveInHierarchy()) {
        Log::Warning(Describe("StartRoutine") + ": the object is not active");
        return {};
    }
    return World::Current().Start(*this, std::move(routine));
}

void Component::Expose(std::string name, Callback call) { _exposed.emplace_back(std::move(name), std::move(call)); }

bool Component::Call(std::string_view name) {
    const auto found = std::ranges::find_if(_exposed, [&](const auto& exposed) { return exposed.first == name; });
    if (found == _exposed.end()) return false;
    // A copy, because the callback may expose more names and so move the list it came from.
    const Callback call = found->second;
    Guard(Describe(name), call);
    return true;
}

TimerHandle Component::CallAfter(std::string name, float gameSeconds) {
    const auto call = [this, name = std::move(name)] {
        // The name is looked up when the timer fires, so it may be exposed after CallAfter.
        if (!Call(name)) Log::Error(Describe(name) + " is not exposed");
    };
    return Timers::After(this, gameSeconds, call, TimeBase::Game);
}

std::string Component::Describe(std::string_view call) const {
    return Format("{0}::{1} on {2}", ClassName(), call, _object->Path());
}

bool Component::ShouldBeActive() const { return _created && _enabled && !_doomed && _object->IsAwake(); }

void Component::CreateIfDue() {
    if (_created || _doomed || !_object->IsAwake()) return;
    _created = true;
    Tell("OnCreated", &Component::OnCreated);
}

void Component::ActivateIfDue() {
    if (_activated || !ShouldBeActive()) return;
    _activated = true;
    if (!_started) World::Current().AwaitFirstFrame(*this);
    Tell("OnActivated", &Component::OnActivated);
}

void Component::DeactivateIfDue() {
    if (!_activated || ShouldBeActive()) return;
    _activated = false;
    Tell("OnDeactivated", &Component::OnDeactivated);
}

void Component::TellDestroyed() {
    // Clearing the flag keeps OnDestroyed to one call, and to components that had their OnCreated.
    if (std::exchange(_created, false)) Tell("OnDestroyed", &Component::OnDestroyed);
}

}  // namespace engine
