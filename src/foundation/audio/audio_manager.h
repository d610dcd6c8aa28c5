#pragma once

#include <map>
#include <memory>

#include "engine/audio/audio_source.h"
#include "engine/core.h"
#include "foundation/audio/audio_clip_data.h"
#include "foundation/audio/audio_settings.h"
#include "foundation/core/singletons.h"

// One group of the mixer, with a mute switch that keeps its volume.
class MutableMixerGroup {
public:
    MutableMixerGroup(eAudioMixerGroup group, bool muted);

    bool IsMuted() const { return isMuted; }
    void SetIsMuted(bool muted);
    float Volume() const { return volume; }  // decibels
    void SetVolume(float decibels);

private:
    void SetMixerVolume() const;

    eAudioMixerGroup mixerGroup;
    bool isMuted;
    float volume = 0;
};

// The sounds, ambience and music of the game scene. At sound level 0 nothing new starts.
// The static calls go to the scene's manager, and do nothing where there is none or it isn't initialised yet.
class AudioManager : public Singleton<AudioManager> {
public:
    static constexpr int startingAudioSourcePool = 10;
    // What the snapshots of the settings call the groups' volumes.
    static constexpr const char *masterVolumeParam = "masterVolume", *ambienceVolumeParam = "ambienceVolume",
                                *musicVolumeParam = "musicVolume", *uixVolumeParam = "uixVolume",
                                *sfxVolumeParam = "sfxVolume";

    // The game's own; a manager uses them unless it is given others before Initialize.
    static const AudioSettingsAsset& Settings();
    static const AudioDatabase& Database();
    const AudioSettingsAsset* settings = nullptr;
    const AudioDatabase* database = nullptr;
    // Until the player has chosen.
    bool isMasterMuted = false, isMusicMuted = false, isSFXMuted = false;

    void Initialize();

    static void Play(const AudioClipData* data);  // null is an error
    static void Play(const AudioClipData& data);
    static void Play(const std::vector<eAudioTypes>& types, eAudioMixerGroup group, float volume, bool loop);
    static void Play(eAudioTypes type, eAudioMixerGroup group = eAudioMixerGroup::SFX, float volume = 1,
                     bool loop = false);
    // At once, wherever it plays.
    static void Stop(const AudioClipData& data);
    static void Stop(eAudioTypes type);
    // Takes one of the settings' sets: `SetCurrentSnapshot(Settings().gamePlayingSnapshot)`.
    static void SetCurrentSnapshot(const AudioSnapshotData& snapshot);

    // After Initialize. Each fades in while the one before fades out; asking for what plays already changes nothing.
    void PlayAmbienceAndMusic(const AudioClipData& ambience, const AudioClipData& music);
    void PlayAmbience(const AudioClipData& ambience);
    void SetMusicData(const AudioClipData& music);  // one of its clips, once
    void StopAmbienceAndMusic();
    void StopAmbience();
    void StopMusic();

    bool IsMasterMuted() const { return isMasterMuted; }
    bool IsMusicMuted() const { return isMusicMuted; }  // ambience too; stored
    bool IsSFXMuted() const { return isSFXMuted; }      // interface sounds too; stored
    void SetIsMasterMuted(bool muted);
    void SetIsMusicMuted(bool muted);
    void SetIsSFXMuted(bool muted);

    std::shared_ptr<const AudioClip> GetAudioClip(eAudioTypes type);  // null if it can't be had
    void ReleaseAudioClip(eAudioTypes type) { clipPool.erase(type); }

    void OnLateFrame() override;

private:
    struct PlayingAudioClipData;
    using Record = std::shared_ptr<PlayingAudioClipData>;
    using RecordRef = std::weak_ptr<PlayingAudioClipData>;  // empty once the clip has been stopped
    struct PooledSource {
        Ref<AudioSource> source;
        bool inUse;
    };

    static AudioManager* Ready();
    Record StartClip(PlayingAudioClipData clipData);
    void StopAudioClip(const Record& record);
    void PlayMusicClip();
    void FadeOut(const RecordRef& current, RecordRef& previous, float seconds);
    static bool IsAmong(const RecordRef& record, const std::vector<eAudioTypes>& types);
    void Mute(std::initializer_list<eAudioMixerGroup> groups, bool muted);

    std::shared_ptr<const AudioClip> LoadAudioClip(eAudioTypes type);
    AudioSource& LoadAudioSource(eAudioMixerGroup group);
    AudioSource& GetAudioSource(eAudioMixerGroup group);
    void FreeAudioSource(Ref<AudioSource> source);

    std::map<eAudioMixerGroup, MutableMixerGroup> mixerGroups;
    std::map<eAudioTypes, std::shared_ptr<const AudioClip>> clipPool;
    std::vector<PooledSource> sourcePool;
    std::vector<Record> clipsPlaying;
    const AudioSnapshotData* currentSnapshot = nullptr;
    RecordRef currentAmbience, prevAmbience, currentMusic, prevMusic;
    AudioClipData currentMusicData;
    int currentMusicIndex = 0;
};

// Plays a sound again and again, the first time after one interval. Its end stops the sound.
class DelayedAudioPlayer : public Component {
public:
    std::optional<AudioClipData> audio;
    float timeBetweenAudio = -1;  // seconds; -1 is off

    void OnFrame() override;
    void OnDestroyed() override;

private:
    void FixedStep(float seconds);

    float audioTimer = 0;
    float _unstepped = 0;
};
