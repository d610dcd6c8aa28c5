#pragma once

#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/core.h"
#include "engine/input/input.h"
#include "engine/system/json.h"

struct SoundManagerClipInfo {
    std::string audioClip;  // a resource path; empty if unassigned
    float volume = 1, pitch = 1;
    float pitchVariation = 0;  // the whole width, around `pitch`
    JSON_FIELDS(audioClip, volume, pitch, pitchVariation)

    float playPitch() const;
};

struct SoundManagerEntry {
    std::string identifier;
    std::vector<SoundManagerClipInfo> clips = std::vector<SoundManagerClipInfo>(1);  // one is drawn each time
    JSON_FIELDS(identifier, clips)

    void AddClip() { clips.emplace_back(); }
    void RemoveLastClip();  // never the only one
};

struct SoundManagerConfig {
    bool debugMode = false;  // logs every request
    std::vector<SoundManagerEntry> soundConfiguration;
    JSON_FIELDS(debugMode, soundConfiguration)

    SoundManagerEntry& AddSound() { return soundConfiguration.emplace_back(); }
    void Sort();
};

// Named one-shot sounds in every scene, and the volume level. The one created last answers the static calls.
class SoundManager : public Component {
public:
    SoundManager();  // with the game's own sounds
    explicit SoundManager(const SoundManagerConfig* config) : config(config) {}

    // Does nothing with the sound off or without a manager. The callback comes after the clip's length in game time,
    // and only if something was played.
    static void PlaySound(std::string_view identifier, Callback callback = {});

    // From 0, silent, to 3. It is stored; above 3 counts as 0.
    static unsigned VolumeLevel();
    static void SetVolumeLevel(unsigned level);
    static void ToggleSound();
    static unsigned StoredVolumeLevel();  // 2 until one has been set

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

class ButtonClickSound : public Component, public IPointerClickHandler {
public:
    explicit ButtonClickSound(std::string sound) : identifier(std::move(sound)) {}
    void OnPointerClick(const PointerData&) override { SoundManager::PlaySound(identifier); }

    std::string identifier;
};

// Sounds at every activation.
class PlaySoundOnAwake : public Component {
public:
    explicit PlaySoundOnAwake(std::string name) : soundName(std::move(name)) {}
    void OnActivated() override { SoundManager::PlaySound(soundName); }

    std::string soundName;
};
