#include "foundation/audio/audio_settings.h"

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
