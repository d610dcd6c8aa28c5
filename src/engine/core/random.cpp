/*
 * Makes each number by adding a constant to the state and scrambling the sum, so equal seeds give
 * equal streams.
 */
#include "engine/core/random.h"

#include "engine/core/global.h"

namespace engine {
namespace {

Global<RandomSource> shared(RandomSource(0));
Global<RandomSource> cosmetic(RandomSource(1));

}  // namespace

std::uint64_t RandomSource::Bits() {
    std::uint64_t bits = _state += 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return bits ^ bits >> 31;
}

int RandomSource::Range(int from, int below) {
    if (below <= from) return from;
    // Counted in 64 bits, since the span of two ints can overflow an int.
    const auto count = static_cast<std::uint64_t>(std::int64_t{below} - from);
    return static_cast<int>(from + static_cast<std::int64_t>(Bits() % count));
}

float RandomSource::Range(float from, float to) {
    // 24 bits fit a float exactly, and the highest draw gives a fraction of exactly 1.
    constexpr std::uint64_t kSteps = (1 << 24) - 1;
    return from + (to - from) * (static_cast<float>(Bits() & kSteps) / kSteps);
}

double RandomSource::Fraction() { return static_cast<double>(Bits() >> 11) * 0x1p-53; }

RandomSource& Random::Shared() { return *shared; }
RandomSource& Random::Cosmetic() { return *cosmetic; }

}  // namespace engine
