#pragma once

#include "engine/core.h"

// The application's stopwatch, which the splash screen starts. It is never reset.
class StaticTimer {
public:
    static void StartTimer() {
        if (!stopwatch->startedAt) stopwatch->startedAt = Clock::RealTime();
    }
    // Stops it. In milliseconds.
    static std::int64_t GetTime() {
        if (const auto startedAt = std::exchange(stopwatch->startedAt, std::nullopt))
            stopwatch->seconds += Clock::RealTime() - *startedAt;
        return std::llround(stopwatch->seconds * 1000);
    }

private:
    struct Stopwatch {
        std::optional<double> startedAt;
        double seconds;
    };
    static inline Global<Stopwatch> stopwatch;
};
