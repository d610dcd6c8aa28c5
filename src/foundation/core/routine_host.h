#pragma once

#include "foundation/core/singletons.h"

// Runs the routines of plain objects, across scene loads: `RoutineHost::Instance().StartRoutine(Login())`.
class RoutineHost : public SceneSingleton<RoutineHost> {
public:
    // Calls the action, if there is one, at the end of the frame.
    static Routine IEnumWait(Callback action);
};

// Keeps a routine waiting until an operation has a result or an error; the other one stays empty.
template <class R, class E>
class WaitForResult : public WaitObject {
public:
    bool KeepWaiting() const override { return !complete; }

    void Complete(R value) {
        result = std::move(value);
        complete = true;
    }
    void Complete(E value) {
        error = std::move(value);
        complete = true;
    }

    bool complete = false;
    R result{};
    E error{};
};
