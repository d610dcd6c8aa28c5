#include "engine/motion/idle.h"

#include "engine/core/global.h"
#include "engine/core/math.h"
#include "engine/core/program.h"

namespace engine {
namespace {

constexpr double kSecondsAwake = 10, kSecondsToHalt = 1.5, kLongestRoundPlayedOut = 4;
constexpr double kLoopRounding = 1e-6;

struct State {
    double restsAt = kSecondsAwake, time = 0;
    std::vector<std::pair<LifeToken, Callback>> sleepers;
};
Global<State> state;

void Advance() {
    state->time += Clock::DeltaTime(TimeBase::Real) * Idle::Pace();
    if (Idle::IsResting()) return;
    for (const auto& [owner, call] : std::exchange(state->sleepers, {}))
        if (!owner.Outlived()) Guard("a loop that wakes", call);
}

const FrameStep idleStep(Phase::Idle, Advance);

}  // namespace

void Idle::Wake() { state->restsAt = Clock::RealTime() + kSecondsAwake; }
bool Idle::IsResting() { return Clock::RealTime() > state->restsAt; }
double Idle::Time() { return state->time; }
float Idle::Pace() { return Clamp01(static_cast<float>(1 - (Clock::RealTime() - state->restsAt) / kSecondsToHalt)); }

void Idle::WhenAwake(const Trackable* owner, Callback call) {
    if (!IsResting()) return call();
    state->sleepers.emplace_back(owner ? owner->Token() : LifeToken(), std::move(call));
}

double Idle::Allowed(double seconds, double position, double round) {
    if (!IsResting()) return seconds;
    if (round > kLongestRoundPlayedOut) return seconds * Pace();
    const double left = round - position;
    return position < kLoopRounding || left < kLoopRounding ? 0 : std::min(seconds, left);
}

}  // namespace engine
