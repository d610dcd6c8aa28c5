/*
 * Keeps game time and real time as two hands that BeginFrame moves together once per frame.
 * Calendar time comes from the machine until SetUtcNow pins it to a start moment; from then on it
 * is that start plus the real hand. Conversions to and from local time use the fixed zone if one
 * is set, and otherwise ask the system for the offset at the moment in question.
 */
#include "engine/core/clock.h"

#include <algorithm>
#include <ctime>

#include "engine/core/global.h"

namespace engine {
namespace {

using namespace std::chrono;

struct Hand {
    double time = 0, delta = 0;
};

struct Clocks {
    Hand game, real;
    float scale = 1;
    std::int64_t frame = 0;
    std::optional<UtcTime> utcAtStart;
    std::optional<minutes> zone;
};
Global<Clocks> clocks;

const Hand& HandOf(TimeBase base) { return base == TimeBase::Game ? clocks->game : clocks->real; }

Duration SinceStart() { return round<Duration>(duration<double>(clocks->real.time)); }

Duration ZoneAt(UtcTime time) {
    if (clocks->zone) return *clocks->zone;
    const std::time_t moment = floor<seconds>(time).time_since_epoch().count();
    std::tm local{};
    localtime_r(&moment, &local);
    return seconds(local.tm_gmtoff);
}

}  // namespace

double Clock::Time(TimeBase base) { return HandOf(base).time; }
float Clock::DeltaTime(TimeBase base) { return static_cast<float>(HandOf(base).delta); }
std::int64_t Clock::FrameCount() { return clocks->frame; }
float Clock::TimeScale() { return clocks->scale; }
void Clock::SetTimeScale(float scale) { clocks->scale = std::max(scale, 0.0f); }

UtcTime Clock::UtcNow() {
    return clocks->utcAtStart ? *clocks->utcAtStart + SinceStart() : floor<Duration>(system_clock::now());
}

LocalTime Clock::ToLocal(UtcTime time) { return LocalTime(time.time_since_epoch() + ZoneAt(time)); }

UtcTime Clock::ToUtc(LocalTime time) {
    const UtcTime asIfUtc(time.time_since_epoch());
    return asIfUtc - ZoneAt(asIfUtc - ZoneAt(asIfUtc));  // the zone of that very moment: summer time may begin between
}

// Stores the moment at which real time was 0, so that UtcNow gives `now` in this frame and moves
// on from there.
void Clock::SetUtcNow(UtcTime now) { clocks->utcAtStart = now - SinceStart(); }
void Clock::SetZone(minutes aheadOfUtc) { clocks->zone = aheadOfUtc; }

void Clock::BeginFrame(double realSeconds, double longestGameStep) {
    Clocks& c = *clocks;
    ++c.frame;
    c.real.time += c.real.delta = realSeconds;
    // The cap comes before the scale: a real step of 0.5 with a longest step of 0.1 and scale 2
    // moves game time by 0.2, and real time by the full 0.5.
    c.game.time += c.game.delta = std::min(realSeconds, longestGameStep) * c.scale;
}

}  // namespace engine
