#pragma once

#include <memory>
#include <vector>

#include "engine/core/scene_object.h"

// Inside of the engine's core: nothing else includes this.
namespace engine {

struct RunningRoutine {
    Ref<Component> host;
    unsigned epoch;  // the host's when the routine began
    Routine routine;
    bool ended = false;

    bool IsRunning() const { return !ended && host && host->_routineEpoch == epoch; }
};

// Owns every scene object and routine, and makes the calls that go to all of them.
class World {
public:
    static World& Current();

    SceneObject& Adopt(std::unique_ptr<SceneObject> object);
    void Enlist(Component& component, bool everyFrame, bool everyLateFrame);
    void AwaitFirstFrame(Component& component) { _starting.emplace_back(&component); }
    void Discard(Component& component) { _discarded.push_back(&component); }
    void Discard(SceneObject&) { _hasDiscardedObjects = true; }
    RoutineHandle Start(Component& host, Routine routine);

    void CallFirstFrames();
    void CallFrames() { CallEach(_everyFrame, "OnFrame", &Component::OnFrame); }
    void CallLateFrames() { CallEach(_everyLateFrame, "OnLateFrame", &Component::OnLateFrame); }
    void AdvanceRoutines(Routine::Moment moment);
    template <class... Args>
    void TellAll(const char* name, void (Component::*call)(Args...), Args... args) {
        for (Component* component : SceneObject::AllComponents(Among::Active))
            if (component->_created && component->IsAlive()) component->Tell(name, call, args...);
    }

    // Ends the scene's objects one by one: each counts as alive until its own OnDestroyed has run.
    void Unload(bool keptOnesToo);
    // Tells what has been destroyed in this frame, then frees it.
    void Sweep();

    std::vector<std::unique_ptr<SceneObject>> objects;
    std::vector<SceneObject*> roots;

private:
    void CallEach(const std::vector<Component*>& components, const char* name, void (Component::*call)());
    void Advance(RunningRoutine& running, Routine::Moment moment);
    void DropEndedRoutines();

    std::vector<Ref<Component>> _starting;
    std::vector<Component*> _everyFrame, _everyLateFrame, _discarded;
    std::vector<std::shared_ptr<RunningRoutine>> _routines;  // in the order of their starts
    bool _hasDiscardedObjects = false;
};

}  // namespace engine
