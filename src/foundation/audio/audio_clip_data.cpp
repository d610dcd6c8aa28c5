#include "foundation/audio/audio_clip_data.h"

#include "engine/system/json.h"

AudioClipData AudioClipData::Of(eAudioTypes clip, eAudioMixerGroup group) { return OneOf(clip, clip, group); }

AudioClipData AudioClipData::OneOf(eAudioTypes first, eAudioTypes last, eAudioMixerGroup group) {
    AudioClipData data{.audioMixerGroup = group};
    for (int clip = static_cast<int>(first); clip <= static_cast<int>(last); ++clip)
        data.audioClips.push_back(EnumName(static_cast<eAudioTypes>(clip)));
    return data;
}

void AudioClipData::Describe(JsonFields& fields) {
    fields("Volume", volume)("Delay", delay)("Loop", loop)("AudioMixerGroup", audioMixerGroup);
    fields("AudioClips", audioClips);
    if (!fields.IsReading()) return;
    for (std::string& name : audioClips)
        if (const auto number = ParseInteger(name)) name = EnumName(static_cast<eAudioTypes>(*number));
}

std::optional<std::vector<eAudioTypes>> AudioClipData::AudioClips() const {
    std::vector<eAudioTypes> types;
    for (const std::string& name : audioClips) {
        const auto type = ParseEnum<eAudioTypes>(name);
        if (!type) return std::nullopt;
        types.push_back(*type);
    }
    return types;
}
