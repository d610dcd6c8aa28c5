#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

namespace engine {

// A stream of random numbers that is the same for the same seed, on every machine.
class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed) : _state(seed) {}

    std::uint64_t Bits();
    int Range(int from, int below);     // `from` if the range is empty
    float Range(float from, float to);  // both ends included
    double Fraction();                  // from 0 to below 1

    template <class List>
    void Shuffle(List& list) {
        for (int i = static_cast<int>(std::size(list)) - 1; i > 0; --i) std::swap(list[i], list[Range(0, i + 1)]);
    }

private:
    std::uint64_t _state;
};

// The program's one shared source, seeded by its options.
class Random {
public:
    static RandomSource& Shared();
    static void Seed(std::uint64_t seed) { Shared() = RandomSource(seed); }
    // A source of its own for somebody who must not disturb the others' draws.
    static RandomSource Fork() { return RandomSource(Shared().Bits()); }
    // For sparkles and the choice of a sound: how much is shown or heard never changes a seeded deal.
    static RandomSource& Cosmetic();

    static int Range(int from, int below) { return Shared().Range(from, below); }
    static float Range(float from, float to) { return Shared().Range(from, to); }
    static float Value() { return Range(0.0f, 1.0f); }
};

}  // namespace engine
