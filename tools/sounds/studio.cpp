#include "studio.h"

#include <array>
#include <stdexcept>

#include "instruments.h"

namespace sounds {
namespace {

using Stereo = std::array<Samples, 2>;

void Resize(Stereo& sound, std::size_t frames) {
    for (Samples& side : sound) side.resize(frames);
}

void Place(Stereo& sound, const Samples& strike, float at, float decibels, float pan) {
    const std::size_t start = FramesIn(at);
    Resize(sound, std::max(sound[0].size(), start + strike.size()));
    const float angle = (std::clamp(pan, -1.0f, 1.0f) + 1) * kPi / 4;
    const float left = GainOf(decibels) * std::cos(angle), right = GainOf(decibels) * std::sin(angle);
    for (std::size_t i = 0; i < strike.size(); ++i) {
        sound[0][start + i] += strike[i] * left;
        sound[1][start + i] += strike[i] * right;
    }
}

void AddLayer(Stereo& sound, const Layer& layer, Dice& dice) {
    const std::size_t count = std::lround(layer.times.Draw(dice)) * std::max<std::size_t>(layer.notes.size(), 1);
    float offset = 0;
    for (std::size_t i = 0; i < count; ++i, offset += layer.every.Draw(dice)) {
        const std::optional<float> hz = layer.notes.empty() ? layer.hz.Draw(dice) : layer.notes[i % layer.notes.size()];
        if (!hz) continue;
        const Strike strike{*hz,
                            layer.glide.Draw(dice),
                            layer.rise.Draw(dice),
                            layer.fall.Draw(dice),
                            layer.focus.Draw(dice),
                            layer.grain.Draw(dice)};
        const float at = layer.at.Draw(dice) + offset;
        const float decibels = layer.gain.Draw(dice) + i * layer.fade.middle;
        const float pan = layer.pan.Draw(dice);
        Place(sound, Play(layer.instrument, strike, dice), at, decibels, pan);
    }
}

// Eight echoes of unrelated lengths that feed one another, losing their brightness on every round.
void AddRoom(Stereo& sound, float share, float seconds) {
    constexpr std::array<std::size_t, 8> kLengths = {863, 1091, 1373, 1693, 2089, 2557, 3067, 3623};
    struct Echo {
        Samples line;
        std::size_t at = 0;
        float keep = 0, dulled = 0;
    };
    std::vector<Echo> echoes;
    for (const std::size_t length : kLengths)
        echoes.push_back({Samples(length), 0, GainOf(-60.0f * length / (seconds * kRate))});

    Resize(sound, sound[0].size() + FramesIn(seconds));
    for (std::size_t i = 0; i < sound[0].size(); ++i) {
        const float dry = (sound[0][i] + sound[1][i]) / 2;
        float sum = 0;
        for (Echo& echo : echoes) sum += echo.dulled += (echo.line[echo.at] * echo.keep - echo.dulled) * 0.55f;
        for (std::size_t e = 0; e < echoes.size(); ++e) {
            Echo& echo = echoes[e];
            const Echo& next = echoes[(e + 3) % echoes.size()];
            echo.line[echo.at] = (e & 2 ? dry : -dry) + next.dulled - sum / 4;
            if (++echo.at == echo.line.size()) echo.at = 0;
            sound[e & 1][i] += share * echo.dulled / 2;
        }
    }
}

void TakeEdgesOff(Stereo& sound, float highestHz) {
    constexpr float kLowestHz = 55;
    for (Samples& side : sound) {
        Filter rumble(kLowestHz), hiss(highestHz);
        for (float& sample : side) sample = hiss(rumble(sample).high).low;
    }
}

// What rings past the end of a loop is heard at its start.
void Wrap(Stereo& sound, std::size_t frames) {
    for (Samples& side : sound)
        for (std::size_t i = frames; i < side.size(); ++i) side[i % frames] += side[i];
    Resize(sound, frames);
}

float PeakAt(const Stereo& sound, std::size_t i) { return std::max(std::abs(sound[0][i]), std::abs(sound[1][i])); }

// The level is the power of the loudest tenth of a second, which is about what an ear makes of a short sound.
void SetLevel(Stereo& sound, float decibels) {
    constexpr float kCeiling = 0.7f;
    const std::size_t window = FramesIn(0.1f);
    const auto power = [&](std::size_t i) { return (sound[0][i] * sound[0][i] + sound[1][i] * sound[1][i]) / 2; };
    double sum = 0, loudest = 0;
    float peak = 0;
    for (std::size_t i = 0; i < sound[0].size(); ++i) {
        sum += power(i) - (i >= window ? power(i - window) : 0);
        loudest = std::max(loudest, sum);
        peak = std::max(peak, PeakAt(sound, i));
    }
    const float gain = std::min<float>(GainOf(decibels) / std::sqrt(loudest / window), kCeiling / peak);
    for (Samples& side : sound)
        for (float& sample : side) sample *= gain;
}

void CutTail(Stereo& sound) {
    const float quiet = GainOf(-60);
    const std::size_t fade = FramesIn(0.04f);
    std::size_t end = sound[0].size();
    while (end > 0 && PeakAt(sound, end - 1) < quiet) --end;
    Resize(sound, end + fade);
    for (Samples& side : sound)
        for (std::size_t i = 0; i < fade; ++i) side[end + i] *= 1 - (i + 1.0f) / fade;
}

}  // namespace

std::vector<engine::AudioClip::Frame> Record(const Recipe& recipe, Dice& dice) {
    Stereo sound;
    for (const Layer& layer : recipe.layers) AddLayer(sound, layer, dice);
    if (sound[0].empty()) throw std::runtime_error("the sound " + recipe.name + " has nothing in it");
    AddRoom(sound, recipe.room.middle, recipe.echo.middle);
    TakeEdgesOff(sound, recipe.muffle.Draw(dice));

    const std::size_t loop = FramesIn(recipe.loop.middle);
    if (loop) Wrap(sound, loop);
    SetLevel(sound, recipe.level.Draw(dice));
    if (!loop) CutTail(sound);

    const auto whole = [](float sample) { return static_cast<std::int16_t>(std::lrint(sample * 32767)); };
    std::vector<engine::AudioClip::Frame> frames(sound[0].size());
    for (std::size_t i = 0; i < frames.size(); ++i) frames[i] = {whole(sound[0][i]), whole(sound[1][i])};
    return frames;
}

}  // namespace sounds
