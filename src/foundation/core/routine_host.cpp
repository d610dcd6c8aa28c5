/*
 * A routine that suspends once, then tests and runs its callback.
 */
#include "foundation/core/routine_host.h"

Routine RoutineHost::IEnumWait(Callback action) {
    co_await EndOfFrame{};
    if (action) action();
}
