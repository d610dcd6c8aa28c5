#include "engine/system/json.h"
#include "foundation/audio/audio_manager.h"

namespace {

struct StoredSnapshot : MixerSnapshot {
    void Describe(JsonFields& fields) {
        const auto of = [this](MixerGroup group) -> float& { return decibels[static_cast<int>(group)]; };
        fields(AudioManager::masterVolumeParam, of(MixerGroup::Master));
        fields(AudioManager::ambienceVolumeParam, of(MixerGroup::Ambience));
        fields(AudioManager::musicVolumeParam, of(MixerGroup::Music));
        fields(AudioManager::uixVolumeParam, of(MixerGroup::UIX));
        fields(AudioManager::sfxVolumeParam, of(MixerGroup::SFX));
    }
};

}  // namespace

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

void AudioSnapshotData::Describe(JsonFields& fields) {
    std::vector<StoredSnapshot> stored;
    for (const MixerSnapshot& snapshot : snapshots) stored.push_back({snapshot});
    fields("snapshots", stored)("weights", weights)("transitionTime", transitionTime);
    if (!fields.IsReading()) return;
    if (weights.size() != stored.size()) throw JsonError("expected one weight for each snapshot");
    snapshots.assign(stored.begin(), stored.end());
}

void AudioDatabase::Describe(JsonFields& fields) {
    const auto& clips = EnumMembers<eAudioTypes>();
    if (fields.IsReading()) audioAssets.resize(clips.size());
    for (std::size_t i = 0; i < std::min(clips.size(), audioAssets.size()); ++i)
        fields(clips[i].name, audioAssets[i], JsonFields::Required);
}
