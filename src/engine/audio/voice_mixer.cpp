/*
 * Mixes voices into interleaved stereo across two threads. Start, Change and Stop put orders on a
 * list under the mutex, and Render begins by swapping that list for its own empty one. It then
 * lets the voices add themselves to the cleared buffer, drops the ended ones and sends the sum
 * through Finish for pause fade and limiter. Voices, presence and peak belong to the rendering
 * side and need no lock.
 */
#include "engine/audio/voice_mixer.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float PerFrame(float seconds) { return 1 / (seconds * AudioClip::kRate); }

constexpr std::size_t kMostVoices = 64;
constexpr float kInaudible = 1e-4f;
// The share of the way that a gain goes in one frame. Rising is quick, or a card's snap would be dulled.
constexpr float kRise = PerFrame(0.0007f), kFall = PerFrame(0.004f);
constexpr float kPauseStep = PerFrame(0.01f);
constexpr float kKnee = 0.7f, kLimiterRelease = 1 - PerFrame(0.15f);

// The cubic through four neighbours, between the middle two: a straight line would dull whatever is pitched.
float Interpolate(float a, float b, float c, float d, float t) {
    // Gives b at t = 0 and c at t = 1, so neighbouring stretches meet without a step.
    return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

// Leaves a level up to the knee alone, and bends the rest so that it never passes 1.
float Limited(float level) {
    // The bend starts with slope 1, so there is no kink at the knee; a level of 1 comes out near
    // 0.925.
    return level <= kKnee ? level : kKnee + (0.99f - kKnee) * std::tanh((level - kKnee) / (0.99f - kKnee));
}

}  // namespace

VoiceMixer::VoiceMixer() { _voices.reserve(kMostVoices); }

void VoiceMixer::Start(unsigned id, std::shared_ptr<const AudioClip> clip, Settings settings, double seconds) {
    Give({Verb::Start, {id, std::move(clip), settings, seconds * AudioClip::kRate}});
}

void VoiceMixer::Change(unsigned id, Settings settings) { Give({Verb::Change, {id, nullptr, settings}}); }
void VoiceMixer::Stop(unsigned id) { Give({Verb::Stop, {id}}); }

void VoiceMixer::Give(Order order) {
    const std::lock_guard lock(_mutex);
    _given.push_back(std::move(order));
}

void VoiceMixer::TakeOrders() {
    // If the other thread holds the mutex, the orders stay in its list until the next Render.
    if (const std::unique_lock lock(_mutex, std::try_to_lock); lock) _taken.swap(_given);
    for (Order& order : _taken) {
        if (order.verb == Verb::Start) {
            // A start beyond the limit is dropped, and later orders for its id find no voice.
            // Staying within the reserved room keeps this from allocating.
            if (_voices.size() < kMostVoices) _voices.push_back(std::move(order.voice));
        } else if (const auto voice = std::ranges::find(_voices, order.voice.id, &Voice::id); voice != _voices.end()) {
            if (order.verb == Verb::Change) voice->settings = order.voice.settings;
            if (order.verb == Verb::Stop) voice->stopping = true;
        }
    }
    _taken.clear();
}

void VoiceMixer::Render(std::span<float> samples) {
    TakeOrders();
    std::ranges::fill(samples, 0.0f);
    const bool paused = _paused;
    // Until the fade reaches 0 the voices still advance; after that their positions stand still.
    if (paused && _presence == 0) return;
    for (Voice& voice : _voices) voice.AddTo(samples);
    std::erase_if(_voices, [](const Voice& voice) { return voice.ended; });
    Finish(samples, paused);
}

void VoiceMixer::Voice::AddTo(std::span<float> samples) {
    const std::span frames = clip->Frames();
    const auto count = std::ssize(frames);
    const auto frameAt = [&](std::ptrdiff_t index) {
        if (index >= 0 && index < count) return frames[index];
        // A loop wraps its neighbours, so index -1 reads the last frame; otherwise there is
        // silence beyond both ends.
        return settings.loop ? frames[(index + count) % count] : AudioClip::Frame{};
    };
    const float target = stopping ? 0 : settings.gain;

    for (std::size_t i = 0; i + 1 < samples.size(); i += 2) {
        if (settings.loop && position >= count) position = std::fmod(position, count);
        // A voice stopped during its delay still has gain 0 and ends here unheard.
        ended = position >= count || (stopping && gain == 0);
        if (ended) return;
        if (position < 0) {
            // The delay counts output frames, whatever the pitch.
            ++position;
            continue;
        }
        gain += (target - gain) * (target > gain ? kRise : kFall);
        // The ramp alone only creeps closer; landing exactly on 0 is what lets a stopped voice
        // end.
        if (std::abs(target - gain) < kInaudible) gain = target;

        const auto index = static_cast<std::ptrdiff_t>(position);
        const auto t = static_cast<float>(position - index);
        const auto a = frameAt(index - 1), b = frameAt(index), c = frameAt(index + 1), d = frameAt(index + 2);
        samples[i] += Interpolate(a.left, b.left, c.left, d.left, t) * (gain / 32768);
        samples[i + 1] += Interpolate(a.right, b.right, c.right, d.right, t) * (gain / 32768);
        position += settings.pitch;
    }
}

void VoiceMixer::Finish(std::span<float> samples, bool paused) {
    for (std::size_t i = 0; i + 1 < samples.size(); i += 2) {
        _presence = std::clamp(_presence + (paused ? -kPauseStep : kPauseStep), 0.0f, 1.0f);
        // The peak rises at once and sinks slowly. The knee as its floor also keeps the division
        // below from dividing by 0.
        _peak = std::max({std::abs(samples[i]), std::abs(samples[i + 1]), _peak * kLimiterRelease, kKnee});
        const float gain = _presence * Limited(_peak) / _peak;
        samples[i] *= gain;
        samples[i + 1] *= gain;
    }
}

}  // namespace engine
