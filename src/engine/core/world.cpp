/*
 * Holds the scene's objects, makes the calls that go to many components and steps the routines.
 * Any such call may create, start or destroy something, so the lists can grow while they are
 * walked and are thinned out only afterwards. What is destroyed is first noted, and Sweep later
 * tells it, takes it out of the lists and frees it.
 */
#include "engine/core/world.h"

#include "engine/core/global.h"

namespace engine {
namespace {

Global<World> world;

// Takes elements out before any of them is freed, since a destructor may add to the list.
template <class Owner, class Test>
std::vector<Owner> Extract(std::vector<Owner>& list, Test test) {
    std::vector<Owner> taken;
    for (Owner& element : list)
        if (test(*element)) taken.push_back(std::move(element));
    // A moved-from owner is null, so this closes the gaps and keeps the order of the rest.
    if (!taken.empty()) std::erase(list, nullptr);
    return taken;
}

}  // namespace

World& World::Current() { return *world; }

SceneObject& World::Adopt(std::unique_ptr<SceneObject> object) { return *objects.emplace_back(std::move(object)); }

void World::Enlist(Component& component, bool everyFrame, bool everyLateFrame) {
    if (everyFrame) _everyFrame.push_back(&component);
    if (everyLateFrame) _everyLateFrame.push_back(&component);
}

RoutineHandle World::Start(Component& host, Routine routine) {
    const auto running = std::make_shared<RunningRoutine>(RunningRoutine{host, host._routineEpoch, std::move(routine)});
    // Listed before its first step, which runs at once. The local pointer holds the routine even
    // if that step starts others and the list moves its elements.
    _routines.push_back(running);
    Advance(*running, Routine::Moment::Routines);
    return RoutineHandle(running);
}

void World::CallFirstFrames() {
    for (std::size_t i = 0; i < _starting.size(); ++i) {  // also those that these calls create
        Component* component = _starting[i].Get();
        // Marked as started before the call, so a component listed twice still gets one first
        // frame.
        if (component && component->_activated && !std::exchange(component->_started, true))
            component->Tell("OnFirstFrame", &Component::OnFirstFrame);
    }
    _starting.clear();
}

void World::CallEach(const std::vector<Component*>& components, const char* name, void (Component::*call)()) {
    // Walked by index, because a call may enlist components and move the list's storage.
    for (std::size_t i = 0; i < components.size(); ++i)
        if (components[i]->_activated && components[i]->_started) components[i]->Tell(name, call);
}

void World::AdvanceRoutines(Routine::Moment moment) {
    const std::size_t due = _routines.size();  // what starts meanwhile has had its step
    for (std::size_t i = 0; i < due; ++i) Advance(*_routines[i], moment);
}

void World::Advance(RunningRoutine& running, Routine::Moment moment) {
    if (!running.IsRunning()) return;
    try {
        // The step itself may end the host or change its epoch, so both are checked again
        // afterwards. A routine that doesn't go on hands over its error here, where it is logged.
        if (running.routine.Advance(moment, &running) && running.IsRunning()) return;
        running.routine.RethrowError();
    } catch (...) {
        Log::Exception("a routine started by " + running.host->Describe("StartRoutine"));
    }
    // Only marked: AdvanceRoutines may be walking the list by index, so DropEndedRoutines removes
    // it later.
    running.ended = true;
}

void World::DropEndedRoutines() {
    Extract(_routines, [](const RunningRoutine& running) { return !running.IsRunning(); });
}

void World::Unload(bool keptOnesToo) {
    // An OnDestroyed may create objects; they belong to the scene that is ending.
    for (int round = 0; round < 8; ++round) {
        // A copy, since destroying objects may change the roots. One that has gained a parent
        // meanwhile is skipped.
        std::vector<SceneObject*> leaving = roots;
        std::erase_if(leaving, [&](const SceneObject* root) { return root->_kept && !keptOnesToo; });
        if (leaving.empty()) return;
        for (SceneObject* root : leaving)
            if (!root->_parent) root->DestroyNow();
    }
}

void World::Sweep() {
    do {
        // By index, as being told may discard further components, which are then told in this same
        // loop.
        for (std::size_t i = 0; i < _discarded.size(); ++i) _discarded[i]->TellDestroyed();
        const std::vector<Component*> told = std::exchange(_discarded, {});
        DropEndedRoutines();  // while what their locals point to is still there
        if (told.empty() && !_hasDiscardedObjects) return;

        const auto ended = [](const Trackable& one) { return !one.IsAlive(); };
        // The components move here first, so they are still readable while the frame lists are
        // cleared of them, and are freed together after that.
        std::vector<std::unique_ptr<Component>> components;
        for (Component* component : told) {
            auto& owner = component->_object->_components;
            const auto place = std::ranges::find(owner, component, &std::unique_ptr<Component>::get);
            components.push_back(std::move(*place));
            owner.erase(place);
        }
        for (auto* list : {&_everyFrame, &_everyLateFrame})
            std::erase_if(*list, [&](const Component* component) { return ended(*component); });
        components.clear();

        // In a do loop this jumps to the condition, which holds, so the next round begins with
        // telling.
        if (!_discarded.empty()) continue;  // a destructor has destroyed more: those are told first
        // Reset before the objects are freed, so that a destructor which discards another object
        // sets it again and brings a further round.
        _hasDiscardedObjects = false;
        Extract(objects, ended);
    } while (!_discarded.empty() || _hasDiscardedObjects);
}

}  // namespace engine
