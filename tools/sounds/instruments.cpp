#include "instruments.h"

#include <complex>
#include <functional>
#include <map>

namespace sounds {
namespace {

float Eased(float share) { return share >= 1 ? 1 : share * share * (3 - 2 * share); }

// Rises, then dies away to exactly nothing.
float Swell(const Strike& strike, std::size_t frame) {
    const float time = frame / kRate;
    if (time < strike.rise) return Eased(time / strike.rise);
    const float left = std::max(1 - (time - strike.rise) / strike.fall, 0.0f);
    // What rises slowly also turns slowly.
    return strike.rise > 0.1f ? Eased(left) * left : left * left * left;
}

Samples Silence(const Strike& strike) { return Samples(FramesIn(strike.rise + strike.fall)); }

// A band of noise. Grain makes it catch and slip as fibres do.
Samples Paper(const Strike& strike, Dice& dice) {
    constexpr std::size_t kRetuneEvery = 16;
    constexpr float kFibresPerSecond = 700, kTopAboveBand = 2;
    Samples samples = Silence(strike);
    Filter band(strike.hz, strike.focus), top(strike.hz);
    float fibre = 1, roughness = 1;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        if (i % kRetuneEvery == 0) {
            const float hz = strike.hz * std::pow(strike.glide, static_cast<float>(i) / samples.size());
            band.Tune(hz);
            top.Tune(hz * kTopAboveBand);
        }
        if (Between(dice, 0, kRate) < kFibresPerSecond) fibre = std::exp(strike.grain * Between(dice, -2, 1));
        roughness += (fibre - roughness) * 0.1f;
        samples[i] = top(band(Between(dice, -1, 1) * roughness).band).low * Swell(strike, i);
    }
    return samples;
}

// A gliding tone with a tremble, for birds and crickets.
Samples Chirp(const Strike& strike, Dice&) {
    constexpr float kTrembleHz = 38;
    Samples samples = Silence(strike);
    double phase = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        phase += 2 * kPi * strike.hz * std::pow(strike.glide, static_cast<float>(i) / samples.size()) / kRate;
        const float tremble = 1 - strike.grain * 0.5f * (1 + std::cos(2 * kPi * kTrembleHz * i / kRate));
        samples[i] = static_cast<float>(std::sin(phase)) * tremble * Swell(strike, i);
    }
    return samples;
}

// One way in which a body vibrates, relative to its note and to the strike's fall.
struct Mode {
    float ratio, strength, life;
};

void AddMode(Samples& samples, float hz, float strength, float secondsToSilence, float phase) {
    constexpr float kHighest = 12000;
    if (hz > kHighest) return;
    const double loss = std::pow(1e-3, 1 / (secondsToSilence * kRate));
    const std::complex<double> turn = std::polar(loss, 2.0 * kPi * hz / kRate);
    std::complex<double> state = std::polar<double>(strength / (1 + hz * hz / 4e7), phase);
    const std::size_t count = std::min(samples.size(), FramesIn(secondsToSilence * 1.5f));
    for (std::size_t i = 0; i < count; ++i, state *= turn) samples[i] += static_cast<float>(state.imag());
}

// Something struck or plucked. No two strikes meet it at the same spot, so the upper modes vary.
struct Body {
    std::vector<Mode> modes;
    float knock;  // how much of the beater is heard

    Samples operator()(const Strike& strike, Dice& dice) const {
        Samples samples = Silence(strike);
        for (const Mode& mode : modes) {
            const float strength = mode.strength * (mode.ratio > 1 ? Between(dice, 0.75f, 1.25f) : 1);
            AddMode(samples, strike.hz * mode.ratio, strength, strike.fall * mode.life, 0);
        }
        const Samples beater = Paper({std::min(strike.hz * 3, 3500.0f), 0.6f, 0.0003f, 0.014f, 0.8f, 0}, dice);
        for (std::size_t i = 0; i < samples.size(); ++i) {
            if (i < beater.size()) samples[i] += 4 * knock * beater[i];
            samples[i] *= Eased(i / (strike.rise * kRate)) * Eased(10.0f * (samples.size() - 1 - i) / samples.size());
        }
        return samples;
    }
};

// Three soft voices on one note, a little apart.
Samples Glow(const Strike& strike, Dice& dice) {
    constexpr float kSteady = 1000;
    Samples samples = Silence(strike);
    for (const Mode& voice : {Mode{1, 1}, {0.9965f, 0.4f}, {1.004f, 0.4f}})
        for (const Mode& overtone : {Mode{1, 1}, {2, 0.3f}, {3, 0.12f}, {4, 0.03f}})
            AddMode(samples, strike.hz * voice.ratio * overtone.ratio, voice.strength * overtone.strength, kSteady,
                    Between(dice, 0, 2 * kPi));
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] *= Swell(strike, i);
    return samples;
}

// Two modes that nearly agree beat against each other: that is the shimmer of real metal.
const std::map<std::string, std::function<Samples(const Strike&, Dice&)>> kInstruments = {
    {"paper", Paper},
    {"chirp", Chirp},
    {"glow", Glow},
    {"wood",
     Body{{{1, 1, 1}, {1.58f, 0.55f, 0.7f}, {2.37f, 0.45f, 0.5f}, {3.61f, 0.3f, 0.35f}, {5.2f, 0.15f, 0.25f}}, 0.7f}},
    {"bar", Body{{{1, 1, 1}, {2.01f, 0.06f, 0.4f}, {3.98f, 0.33f, 0.28f}, {9.4f, 0.1f, 0.1f}}, 0.3f}},
    {"tine",
     Body{{{1, 1, 1}, {1.0017f, 0.3f, 0.9f}, {2, 0.12f, 0.5f}, {6.27f, 0.28f, 0.16f}, {17.5f, 0.1f, 0.04f}}, 0.12f}},
    {"bell", Body{{{1, 1, 1},
                   {1.0026f, 0.45f, 1},
                   {2.01f, 0.2f, 0.6f},
                   {2.76f, 0.3f, 0.4f},
                   {2.772f, 0.15f, 0.4f},
                   {4.07f, 0.1f, 0.28f},
                   {5.4f, 0.14f, 0.18f},
                   {8.93f, 0.06f, 0.08f}},
                  0.08f}},
    {"harp", Body{{{1, 1, 1},
                   {2.001f, 0.5f, 0.65f},
                   {3.004f, 0.28f, 0.42f},
                   {4.01f, 0.12f, 0.3f},
                   {5.02f, 0.07f, 0.2f},
                   {6.03f, 0.04f, 0.14f}},
                  0.08f}},
    {"coin",
     Body{{{1, 1, 1}, {1.011f, 0.6f, 0.9f}, {1.73f, 0.6f, 0.7f}, {2.33f, 0.55f, 0.6f}, {3.91f, 0.3f, 0.35f}}, 0.25f}},
};

}  // namespace

bool IsInstrument(const std::string& name) { return kInstruments.contains(name); }

Samples Play(const std::string& instrument, const Strike& strike, Dice& dice) {
    Samples samples = kInstruments.at(instrument)(strike, dice);
    float peak = 1e-9f;
    for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    for (float& sample : samples) sample /= peak;
    return samples;
}

}  // namespace sounds
