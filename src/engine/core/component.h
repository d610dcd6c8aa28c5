#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/routine.h"
#include "engine/core/timers.h"

namespace engine {

class SceneObject;

// Behaviour on a scene object, made by SceneObject::Add. The constructor sees no object yet; work begins in OnCreated.
// An exception from any of the calls below is logged, and the program goes on.
class Component : public Trackable {
public:
    // Once, when its object is first active. All of a template is built by then, and all of it gets this call before
    // any of it gets OnActivated.
    virtual void OnCreated() {}
    // Whenever it becomes, or ceases to be, enabled on an active object.
    virtual void OnActivated() {}
    virtual void OnDeactivated() {}
    // Once, while active, before the first OnFrame.
    virtual void OnFirstFrame() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    // At the end of the frame of its destruction, if it was ever created.
    virtual void OnDestroyed() {}

    virtual void OnPauseChanged(bool /*paused*/) {}
    virtual void OnFocusChanged(bool /*focused*/) {}
    virtual void OnQuit() {}

    Component() = default;
    Component(const Component&) = delete;

    SceneObject& Object() const { return *_object; }
    std::string ClassName() const;

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _activated; }

    // Takes this component off its object; the object stays.
    void DestroyComponent();

    // Runs to the first wait inside this call. Ends when this component is destroyed or its object deactivated; on an
    // inactive object it doesn't start.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines() { ++_routineEpoch; }

    // Lets animation events and CallAfter reach a method by name.
    template <class T>
    void Expose(std::string name, void (T::*method)()) {
        Expose(std::move(name), [self = static_cast<T*>(this), method] { (self->*method)(); });
    }
    void Expose(std::string name, Callback call);
    bool Call(std::string_view name);  // false if nothing is exposed under that name
    TimerHandle CallAfter(std::string name, float gameSeconds);

private:
    friend class SceneObject;
    friend class World;
    friend struct RunningRoutine;

    // Makes one life-cycle call and logs what it throws.
    template <class... Args>
    void Tell(const char* name, void (Component::*call)(Args...), Args... args) {
        try {
            (this->*call)(args...);
        } catch (...) {
            Log::Exception(Describe(name));
        }
    }
    std::string Describe(std::string_view call) const;
    bool ShouldBeActive() const;
    void CreateIfDue();
    void ActivateIfDue();
    void DeactivateIfDue();
    void TellDestroyed();

    SceneObject* _object = nullptr;
    std::vector<std::pair<std::string, Callback>> _exposed;
    unsigned _routineEpoch = 0;
    bool _enabled = true, _created = false, _activated = false, _started = false, _doomed = false;
};

}  // namespace engine
