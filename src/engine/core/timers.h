#pragma once

#include <memory>

#include "engine/core/clock.h"
#include "engine/core/event.h"

namespace engine {

class TimerHandle {
public:
    bool IsPending() const;
    void Cancel() const;

private:
    friend class Timers;
    struct Timer;
    std::weak_ptr<Timer> _timer;
};

class Timers {
public:
    // Calls once, unless the owner has ended by then; being inactive doesn't matter. Without an owner the call belongs
    // to the program. A delay of 0 calls before this returns.
    static TimerHandle After(const Trackable* owner, float seconds, Callback call, TimeBase base = TimeBase::Real);

private:
    friend class Program;
    struct Pending;
    static Pending& AllPending();
    static void CallDue();
};

}  // namespace engine
