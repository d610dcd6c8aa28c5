#include "engine/audio/audio_mixer.h"

#include "engine/core/clock.h"
#include "engine/core/global.h"
#include "engine/core/math.h"

namespace engine {
namespace {

using PerGroup = std::array<float, kMixerGroupCount>;

float GainOf(float decibels) { return decibels <= AudioMixer::kMuted ? 0 : std::pow(10.0f, decibels / 20); }

struct Mix {
    PerGroup decibels{};
    // Snapshots blend as gains: in decibels, a fade to silence would be over almost at once.
    PerGroup from{1, 1, 1, 1, 1}, to = from;
    double since = 0;
    float seconds = 0;

    float SnapshotGain(int group) const {
        const float progress = seconds > 0 ? Clamp01(static_cast<float>(Clock::RealTime() - since) / seconds) : 1;
        return Lerp(from[group], to[group], progress);
    }
    float OwnGain(MixerGroup group) const {
        const int index = static_cast<int>(group);
        return GainOf(decibels.at(index)) * SnapshotGain(index);
    }
};
Global<Mix> mix;
Global<float> listenerVolume(1);

}  // namespace

float AudioMixer::Decibels(MixerGroup group) { return mix->decibels.at(static_cast<int>(group)); }
void AudioMixer::SetDecibels(MixerGroup group, float decibels) { mix->decibels.at(static_cast<int>(group)) = decibels; }

void AudioMixer::TransitionToSnapshots(std::span<const MixerSnapshot> snapshots, std::span<const float> weights,
                                       float seconds) {
    PerGroup sums{};
    float total = 0;
    for (std::size_t i = 0; i < std::min(snapshots.size(), weights.size()); ++i) {
        total += weights[i];
        for (int group = 0; group < kMixerGroupCount; ++group)
            sums[group] += weights[i] * GainOf(snapshots[i].decibels[group]);
    }
    if (total <= 0) return;

    for (int group = 0; group < kMixerGroupCount; ++group) {
        mix->from[group] = mix->SnapshotGain(group);
        mix->to[group] = sums[group] / total;
    }
    mix->since = Clock::RealTime();
    mix->seconds = seconds;
}

float AudioMixer::Gain(MixerGroup group) {
    return mix->OwnGain(MixerGroup::Master) * (group == MixerGroup::Master ? 1 : mix->OwnGain(group));
}

float AudioListener::Volume() { return *listenerVolume; }
void AudioListener::SetVolume(float volume) { listenerVolume = Clamp01(volume); }

}  // namespace engine
