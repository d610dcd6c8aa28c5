#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/audio/audio_types.h"

namespace engine {
class JsonFields;
}

// A sound as screens and card moves hold it: one of its clips is drawn each time it plays.
struct AudioClipData {
    float volume = 1;
    float delay = 0;  // seconds after the start of a card's move; the manager ignores it
    bool loop = false;
    eAudioMixerGroup audioMixerGroup = eAudioMixerGroup::SFX;
    std::vector<std::string> audioClips;  // names of eAudioTypes

    static AudioClipData Of(eAudioTypes clip, eAudioMixerGroup group = eAudioMixerGroup::SFX);
    // All clips from the first to the last: the variants of one sound.
    static AudioClipData OneOf(eAudioTypes first, eAudioTypes last, eAudioMixerGroup group = eAudioMixerGroup::SFX);

    // {"Volume": 1, "Delay": 0, "Loop": false, "AudioMixerGroup": "SFX", "AudioClips": ["SFX_ui_pause"]}. Each may be
    // left out; group and clips go by name or by number.
    void Describe(engine::JsonFields& fields);

    // None at all if one of the names is no clip's.
    std::optional<std::vector<eAudioTypes>> AudioClips() const;

    bool operator==(const AudioClipData&) const = default;
};
