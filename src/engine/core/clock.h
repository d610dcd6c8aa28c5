#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

namespace engine {

using Duration = std::chrono::milliseconds;
using UtcTime = std::chrono::sys_time<Duration>;
using LocalTime = std::chrono::local_time<Duration>;

// Game time follows the time scale; real time doesn't.
enum class TimeBase { Game, Real };

// Game and real time count seconds since the program's start and stand still within a frame.
class Clock {
public:
    static double Time(TimeBase base);
    static double GameTime() { return Time(TimeBase::Game); }
    static double RealTime() { return Time(TimeBase::Real); }
    static float DeltaTime(TimeBase base = TimeBase::Game);
    static std::int64_t FrameCount();
    // Whether a moment has come, forgiving the rounding of many small steps.
    static bool HasReached(double time, TimeBase base) { return Time(base) >= time - 1e-6; }

    static float TimeScale();
    static void SetTimeScale(float scale);

    static UtcTime UtcNow();
    static LocalTime LocalNow() { return ToLocal(UtcNow()); }
    static LocalTime ToLocal(UtcTime time);
    static UtcTime ToUtc(LocalTime time);

    // Takes the calendar off the machine's: from now on it is `now`, and moves with the frames' real time.
    static void SetUtcNow(UtcTime now);
    // Takes the place of the machine's time zone.
    static void SetZone(std::chrono::minutes aheadOfUtc);

private:
    friend class Program;
    static void BeginFrame(double realSeconds, double longestGameStep);
};

}  // namespace engine
