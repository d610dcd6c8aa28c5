/*
 * Keeps delayed callbacks in one shared list and calls each at most once, when the clock of its
 * time base reaches its due time. The list owns the timers and a handle merely watches one, so a
 * handle may outlive its timer. An empty callback marks a timer as cancelled or already called,
 * and CallDue removes such timers at its next run.
 */
#include "engine/core/timers.h"

#include "engine/core/global.h"

namespace engine {

struct TimerHandle::Timer {
    LifeToken owner;
    double due;
    TimeBase base;
    Callback call;
    [[no_unique_address]] Counted<Census::timers> counted = {};

    bool IsPending() const { return call && !owner.Outlived(); }
    double Overdue() const { return Clock::Time(base) - due; }
};

struct Timers::Pending : std::vector<std::shared_ptr<TimerHandle::Timer>> {};

bool TimerHandle::IsPending() const {
    const auto timer = _timer.lock();
    return timer && timer->IsPending();
}

void TimerHandle::Cancel() const {
    // The entry stays in the list, so cancelling from within a callback doesn't disturb the loops
    // of CallDue.
    if (const auto timer = _timer.lock()) timer->call = nullptr;
}

Timers::Pending& Timers::AllPending() {
    static Global<Pending> pending;
    return *pending;
}

TimerHandle Timers::After(const Trackable* owner, float seconds, Callback call, TimeBase base) {
    TimerHandle handle;
    if (!call || (owner && !owner->IsAlive())) return handle;
    if (seconds <= 0) {
        Guard("a delayed call", call);
        return handle;
    }
    TimerHandle::Timer timer{owner ? owner->Token() : LifeToken(), Clock::Time(base) + seconds, base, std::move(call)};
    handle._timer = AllPending().emplace_back(std::make_shared<TimerHandle::Timer>(std::move(timer)));
    return handle;
}

void Timers::CallDue() {
    Pending& pending = AllPending();
    // The dropped ones end after the list is whole again: the end of a callback may start a timer.
    Pending dropped;
    std::erase_if(pending, [&](const auto& timer) {
        if (timer->IsPending()) return false;
        dropped.push_back(timer);
        return true;
    });
    dropped.clear();

    // A separate list, because a callback may start a timer and so move the elements of the
    // pending one.
    Pending due;
    for (const auto& timer : pending)
        if (Clock::HasReached(timer->due, timer->base)) due.push_back(timer);
    // After a long frame they still come in the order of their times.
    std::ranges::stable_sort(due, std::greater(), &TimerHandle::Timer::Overdue);
    // Asked again, since an earlier callback of this round may have cancelled this timer or ended
    // its owner. The callback is taken out before it runs, so its own timer no longer counts as
    // pending meanwhile.
    for (const auto& timer : due)
        if (timer->IsPending()) Guard("a delayed call", std::exchange(timer->call, nullptr));
}

}  // namespace engine
