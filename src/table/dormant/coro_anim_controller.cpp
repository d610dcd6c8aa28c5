/*
 * Each call builds a coroutine and starts it on the singleton instance; the action or onComplete
 * runs after the last wait, and is skipped if empty.
 */
#include "table/dormant/coro_anim_controller.h"

namespace {

// Arguments come by value, so that the coroutine's frame owns them across the waits.
Routine IEnumWaitFrames(int count, Callback action) {
    for (int frame = 0; frame < count; ++frame) co_await NextFrame{};
    if (action) action();
}

Routine IEnumDelayedCall(float seconds, Callback action) {
    if (seconds > 0) co_await Seconds{seconds};
    if (action) action();
}

template <class T>
Routine IEnumLerp(T start, T final, float seconds, float longestFrame, std::function<void(T)> set,
                  Callback onComplete) {
    // With zero seconds or less the loop is skipped, so nothing is divided by 0 and only the final
    // value is set.
    for (float elapsed = 0; elapsed < seconds;) {
        set(Lerp(start, final, elapsed / seconds));
        co_await NextFrame{};
        if (Clock::DeltaTime() <= longestFrame) elapsed += Clock::DeltaTime();
    }
    set(final);
    if (onComplete) onComplete();
}

}  // namespace

void CoroAnimController::WaitFrames(int count, Callback action) {
    Instance().StartRoutine(IEnumWaitFrames(count, std::move(action)));
}

void CoroAnimController::DelayedCall(float seconds, Callback action) {
    Instance().StartRoutine(IEnumDelayedCall(seconds, std::move(action)));
}

void CoroAnimController::LerpFloat(float start, float final, float seconds, std::function<void(float)> set,
                                   Callback onComplete) {
    Instance().StartRoutine(IEnumLerp(start, final, seconds, 0.05f, std::move(set), std::move(onComplete)));
}

void CoroAnimController::LerpVector2(Vec2 start, Vec2 final, float seconds, std::function<void(Vec2)> set,
                                     Callback onComplete) {
    // With no limit on a frame's length, a hitch moves this one on by the full time.
    Instance().StartRoutine(IEnumLerp(start, final, seconds, INFINITY, std::move(set), std::move(onComplete)));
}
