#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <type_traits>

#include "engine/core/clock.h"
#include "engine/core/ref.h"

// g++ 12 destroys things twice when a co_await expression holds a capturing lambda, a brace-made aggregate with a
// destructor, or a `?:`. Give such things a name on the line before, and wait for a condition with
//     while (!ready) co_await NextFrame{};
// Routines take their arguments by value, and are never capturing lambdas.
namespace engine {

struct NextFrame {};
struct EndOfFrame {};  // after drawing
struct Seconds {       // of game time; at least one frame
    float count;
};
struct RealSeconds {
    float count;
};

// Something to wait for, held by shared_ptr. Asked at once, then once a frame.
class WaitObject {
public:
    virtual ~WaitObject() = default;
    virtual bool KeepWaiting() const = 0;
};

struct RunningRoutine;

// A routine that has been started. `co_await handle` waits until it has ended or been stopped.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RunningRoutine> running) : _running(std::move(running)) {}

    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    // From within the routine itself, it still runs to its next wait.
    void Stop() const;

private:
    std::weak_ptr<RunningRoutine> _running;
};

// A coroutine that does nothing until a component starts it or another routine awaits it. An awaited routine runs at
// once, and its exception reaches the one that awaits it.
// A member function of a Trackable has that object as its owner and ends with it; whoever awaits it goes on.
class [[nodiscard]] Routine {
public:
    enum class Moment { Routines, EndOfFrame };
    class promise_type;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine() {
        if (_handle) _handle.destroy();
    }

    // Runs to the next wait if the present one is over. False once the routine has ended.
    bool Advance(Moment moment, const RunningRoutine* started);
    void RethrowError() const;

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : _handle(handle) {}

    std::coroutine_handle<promise_type> _handle;
};

class Routine::promise_type {
public:
    promise_type() = default;
    template <class Self, class... Args>
    explicit promise_type(Self&& self, Args&&...) {
        // For `this`, g++ 12 deduces a reference to a reference.
        using Class = std::remove_cvref_t<std::remove_reference_t<Self>>;
        if constexpr (std::is_convertible_v<Class*, Trackable*>) _owner = self.Token();
    }

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { _error = std::current_exception(); }

    // What is waited for is kept in the promise, so that no awaiter has anything to destroy.
    struct Awaiter {
        promise_type* promise;
        bool over;
        bool await_ready() const { return over; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const { promise->EndWait(); }
    };
    Awaiter await_transform(NextFrame);
    Awaiter await_transform(EndOfFrame);
    Awaiter await_transform(Seconds seconds);
    Awaiter await_transform(RealSeconds seconds);
    Awaiter await_transform(const RoutineHandle& other);
    Awaiter await_transform(Routine&& inner);
    template <std::derived_from<WaitObject> W>
    Awaiter await_transform(const std::shared_ptr<W>& wait) {
        return WaitFor(wait);
    }

private:
    friend class Routine;
    enum class Wait { Start, Time, EndOfFrame, Object, Other, Inner };

    Awaiter WaitFor(std::shared_ptr<const WaitObject> object);
    Awaiter WaitFor(float seconds, TimeBase base);
    bool WaitIsOver(Moment moment);
    void EndWait();

    LifeToken _owner;
    const RunningRoutine* _started = nullptr;  // the outermost routine, which may get stopped
    std::exception_ptr _error;

    Wait _wait = Wait::Start;
    std::int64_t _sinceFrame = 0;
    double _until = 0;
    TimeBase _base = TimeBase::Game;
    std::shared_ptr<const WaitObject> _object;
    RoutineHandle _other;
    Routine _inner{nullptr};
    [[no_unique_address]] Counted<Census::routines> _counted;
};

}  // namespace engine
