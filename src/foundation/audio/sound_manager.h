#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "engine/audio/audio_clip.h"
#include "engine/core.h"

struct SoundManagerClipInfo {
    std::string audioClip;  // a resource path; empty if unassigned
    float volume = 1, pitch = 1;
    float pitchVariation = 0;  // the whole width, around `pitch`

    float playPitch() const;
};

struct SoundManagerEntry {
    std::string identifier;
    std::vector<SoundManagerClipInfo> clips = std::vector<SoundManagerClipInfo>(1);  // one is drawn each time

    void AddClip() { clips.emplace_back(); }
    void RemoveLastClip();  // never the only one
};

struct SoundManagerConfig {
    bool debugMode = false;  // logs every request
    std::vector<SoundManagerEntry> soundConfiguration;

    static SoundManagerConfig FromJson(const nlohmann::ordered_json& json);

    SoundManagerEntry& AddSound() { return soundConfiguration.emplace_back(); }
    void Sort();
};

// Named one-shot sounds in every scene, and the volume level. The one created last answers the static calls.
class SoundManager : public Component {
public:
    static constexpr unsigned kDefaultVolumeLevel = 2;

    SoundManager();  // with the game's own sounds
    explicit SoundManager(const SoundManagerConfig* config) : config(config) {}

    // Does nothing with the sound off or without a manager. The callback comes after the clip's length in game time,
    // and only if something was played.
    static void PlaySound(std::string_view identifier, Callback callback = {});

    // From 0, silent, to 3. It is stored; above 3 counts as 0.
    static unsigned VolumeLevel();
    static void SetVolumeLevel(unsigned level);
    static void ToggleSound();

    void Test() const;  // logs the identifiers

    void OnCreated() override;
    void OnFirstFrame() override;

private:
    void _PlayAudio(std::string_view identifier, Callback callback);
    Routine PlayClipAtPoint(std::shared_ptr<const AudioClip> clip, Vec3 position, float volume, float pitch,
                            Callback callback);

    static Global<Ref<SoundManager>> sharedManager;
    const SoundManagerConfig* config;
};

// Sounds at every activation.
class PlaySoundOnAwake : public Component {
public:
    explicit PlaySoundOnAwake(std::string name) : soundName(std::move(name)) {}
    void OnActivated() override { SoundManager::PlaySound(soundName); }

    std::string soundName;
};
