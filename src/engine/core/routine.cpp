#include "engine/core/routine.h"

#include "engine/core/world.h"

namespace engine {

using Awaiter = Routine::promise_type::Awaiter;

bool RoutineHandle::IsRunning() const {
    const auto running = _running.lock();
    return running && running->IsRunning();
}

void RoutineHandle::Stop() const {
    if (const auto running = _running.lock()) running->ended = true;
}

bool Routine::Advance(Moment moment, const RunningRoutine* started) {
    if (!_handle || _handle.done()) return false;
    promise_type& promise = _handle.promise();
    if (promise._owner.Outlived()) return false;
    promise._started = started;
    if (!promise.WaitIsOver(moment)) return true;
    // An inner routine has just run, and may have ended the owner or stopped us all.
    if (promise._owner.Outlived() || !started->IsRunning()) return false;
    _handle.resume();
    return !_handle.done();
}

void Routine::RethrowError() const {
    if (!_handle) return;
    const promise_type& promise = _handle.promise();
    if (promise._error) std::rethrow_exception(promise._error);
    promise._inner.RethrowError();  // it has stopped this one and then thrown
}

Awaiter Routine::promise_type::await_transform(NextFrame) { return WaitFor(0, TimeBase::Real); }
Awaiter Routine::promise_type::await_transform(Seconds seconds) { return WaitFor(seconds.count, TimeBase::Game); }
Awaiter Routine::promise_type::await_transform(RealSeconds seconds) { return WaitFor(seconds.count, TimeBase::Real); }

Awaiter Routine::promise_type::await_transform(EndOfFrame) {
    _wait = Wait::EndOfFrame;
    return {this, false};
}

Awaiter Routine::promise_type::await_transform(const RoutineHandle& other) {
    _wait = Wait::Other;
    _other = other;
    return {this, !other.IsRunning()};
}

Awaiter Routine::promise_type::await_transform(Routine&& inner) {
    _wait = Wait::Inner;
    _inner = std::move(inner);
    const bool ended = !_inner.Advance(Moment::Routines, _started);
    return {this, ended && !_owner.Outlived() && _started->IsRunning()};
}

Awaiter Routine::promise_type::WaitFor(std::shared_ptr<const WaitObject> object) {
    _wait = Wait::Object;
    _object = std::move(object);
    return {this, !_object || !_object->KeepWaiting()};
}

Awaiter Routine::promise_type::WaitFor(float seconds, TimeBase base) {
    _wait = Wait::Time;
    _sinceFrame = Clock::FrameCount();
    _base = base;
    _until = Clock::Time(base) + seconds;
    return {this, false};
}

bool Routine::promise_type::WaitIsOver(Moment moment) {
    const bool usual = moment == Moment::Routines;
    switch (_wait) {
        case Wait::Start: return true;
        case Wait::Time: return usual && Clock::FrameCount() > _sinceFrame && Clock::HasReached(_until, _base);
        case Wait::EndOfFrame: return !usual;
        case Wait::Object: return usual && !_object->KeepWaiting();
        case Wait::Other: return usual && !_other.IsRunning();
        case Wait::Inner: return !_inner.Advance(moment, _started);
    }
    return true;
}

void Routine::promise_type::EndWait() {
    _object = nullptr;
    const Routine inner = std::move(_inner);
    inner.RethrowError();
}

}  // namespace engine
