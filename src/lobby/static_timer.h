#pragma once

#include "engine/core.h"

// The application's stopwatch, which the splash screen starts.
class StaticTimer {
public:
    static void StartTimer() {
        if (!*_startedAt) _startedAt = Clock::RealTime();
    }

private:
    static inline Global<std::optional<double>> _startedAt;
};
