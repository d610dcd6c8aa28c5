#pragma once

#include <array>
#include <span>

#include "engine/core/type_name.h"

namespace engine {

// The other four go through Master.
NAMED_ENUM(MixerGroup, Master, Ambience, Music, UIX, SFX);
constexpr int kMixerGroupCount = 5;

// A mix for one phase of the game: what it adds to each group's own volume.
struct MixerSnapshot {
    std::array<float, kMixerGroupCount> decibels{};
};

class AudioMixer {
public:
    static constexpr float kMuted = -80;  // decibels; from here down a group is silent

    static float Decibels(MixerGroup group);
    static void SetDecibels(MixerGroup group, float decibels);
    // Moves from the present mix to the weighted mean of these, in real time. Without any weight nothing changes.
    static void TransitionToSnapshots(std::span<const MixerSnapshot> snapshots, std::span<const float> weights,
                                      float seconds);
    // What a source in this group is multiplied by just now, Master and the snapshots included.
    static float Gain(MixerGroup group);
};

// The volume of everything, from 0 to 1; at first 1.
class AudioListener {
public:
    static float Volume();
    static void SetVolume(float volume);
};

}  // namespace engine
