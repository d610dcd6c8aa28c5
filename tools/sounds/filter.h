#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/audio/audio_clip.h"

namespace sounds {

using Samples = std::vector<float>;

constexpr float kRate = engine::AudioClip::kRate;
constexpr float kPi = std::numbers::pi_v<float>;

inline std::size_t FramesIn(float seconds) { return std::lround(std::max(seconds, 0.0f) * kRate); }
inline float GainOf(float decibels) { return std::pow(10.0f, decibels / 20); }

// A two-pole state-variable filter; it may be retuned while it runs.
class Filter {
public:
    struct Output {
        float low, band, high;
    };

    explicit Filter(float hz, float focus = 0.707f) : _damping(1 / focus) { Tune(hz); }

    void Tune(float hz) {
        _gain = std::tan(kPi * std::min(hz / kRate, 0.45f));
        _scale = 1 / (1 + _gain * (_gain + _damping));
    }
    Output operator()(float input) {
        const float high = (input - (_gain + _damping) * _band - _low) * _scale;
        const float band = _gain * high + _band, low = _gain * band + _low;
        _band = 2 * band - _band;
        _low = 2 * low - _low;
        return {low, band, high};
    }

private:
    float _damping, _gain = 0, _scale = 0;
    float _band = 0, _low = 0;
};

}  // namespace sounds
