/*
 * Plays named one-shot sounds and holds the listener's volume at one of four levels. A static
 * request goes through the shared manager to a lookup in the config, a random pick among the
 * entry's clips, and a routine that keeps a temporary object until the clip's time is over. The
 * level lives in two places, the listener and local storage: SetVolumeLevel writes both, and the
 * first frame brings the stored level back to the listener.
 */
#include "foundation/audio/sound_manager.h"

#include "engine/audio/audio_source.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/storage_manager.h"

namespace {

// The index is the level. The values must stay in ascending order, because VolumeLevel finds the
// level by binary search.
constexpr std::array kListenerVolumes = {0.0f, 0.25f, 0.5f, 1.0f};
constexpr const char* kVolumeLevelKey = "volumeLevel";
constexpr int kFirstVolumeLevel = 2;

// A negative stored number turns into a huge unsigned one here, and so ends up as 0 too.
unsigned ValidLevel(unsigned level) { return level < kListenerVolumes.size() ? level : 0; }

}  // namespace

// With a pitch of 1 and a variation of 0.2 the result lies between 0.9 and 1.1.
float SoundManagerClipInfo::playPitch() const { return pitch + Random::Cosmetic().Range(-0.5f, 0.5f) * pitchVariation; }

void SoundManagerEntry::RemoveLastClip() {
    if (clips.size() > 1) clips.pop_back();
}

void SoundManagerConfig::Sort() {
    // Case is ignored, and identifiers that differ only in case keep their order. The letters pass
    // as unsigned char because std::tolower is undefined for negative values.
    std::ranges::stable_sort(soundConfiguration, [](const SoundManagerEntry& a, const SoundManagerEntry& b) {
        const auto lower = [](unsigned char letter) { return std::tolower(letter); };
        return std::ranges::lexicographical_compare(a.identifier, b.identifier, {}, lower, lower);
    });
}

Global<Ref<SoundManager>> SoundManager::sharedManager;

SoundManager::SoundManager() : SoundManager(&Assets::Load<SoundManagerConfig>("SoundManagerConfig")) {}

void SoundManager::OnCreated() {
    sharedManager = this;
    Object().KeepAcrossLoads();
}

void SoundManager::OnFirstFrame() {
    sharedManager = this;
    SetVolumeLevel(StoredVolumeLevel());
}

unsigned SoundManager::VolumeLevel() {
    // Gives the first level that is not below the listener's volume: 0.3 lies between 0.25 and
    // 0.5, and gives 2.
    return std::ranges::lower_bound(kListenerVolumes, AudioListener::Volume()) - kListenerVolumes.begin();
}

void SoundManager::SetVolumeLevel(unsigned level) {
    level = ValidLevel(level);
    AudioListener::SetVolume(kListenerVolumes[level]);
    StorageManager::SetLocalValue(kVolumeLevelKey, level);
}

// Steps from the listener's volume, not from the stored level. After 3 comes 4, which ValidLevel
// turns into 0, so the levels go round.
void SoundManager::ToggleSound() { SetVolumeLevel(VolumeLevel() + 1); }

unsigned SoundManager::StoredVolumeLevel() {
    return ValidLevel(StorageManager::LocalValue<std::optional<int>>(kVolumeLevelKey).value_or(kFirstVolumeLevel));
}

void SoundManager::Test() const {
    if (!config) return;
    std::string identifiers;
    for (const SoundManagerEntry& entry : config->soundConfiguration) identifiers += entry.identifier + '\n';
    Log::Info(identifiers);
}

void SoundManager::PlaySound(std::string_view identifier, Callback callback) {
    if (*sharedManager && !SoundSaver::IsSoundOff()) (*sharedManager)->_PlayAudio(identifier, std::move(callback));
}

void SoundManager::_PlayAudio(std::string_view identifier, Callback callback) {
    if (!config) return;
    if (config->debugMode) Log::Info(Format("Play Clip: {0}", identifier));
    if (identifier.empty()) return Log::Info("Cannot play (null) sound");

    // The match is exact, case included, and the first of several equal identifiers wins.
    const auto entry = std::ranges::find(config->soundConfiguration, identifier, &SoundManagerEntry::identifier);
    if (entry == config->soundConfiguration.end())
        return Log::Info(Format("Error! Sound indentifier: {0} not found", identifier));
    if (entry->clips.empty()) return;

    const auto& variant = entry->clips[Random::Cosmetic().Range(0, static_cast<int>(entry->clips.size()))];
    if (variant.audioClip.empty()) return Log::Error(Format("{0} has an unassigned audio clip", identifier));
    StartRoutine(PlayClipAtPoint(AudioClip::Load(variant.audioClip), {}, variant.volume, variant.playPitch(),
                                 std::move(callback)));
}

Routine SoundManager::PlayClipAtPoint(std::shared_ptr<const AudioClip> clip, Vec3 position, float volume, float pitch,
                                      Callback callback) {
    const Ref<SceneObject> oneShot = SceneObject::Create("One Shot Audio");
    oneShot->SetWorldPosition(position);
    // A sound that starts just before a scene change can play on through it.
    oneShot->KeepAcrossLoads();
    auto& source = oneShot->Add<AudioSource>();
    source.clip = clip;
    source.volume = volume;
    source.pitch = pitch;
    source.Play();

    co_await Seconds{clip->Length()};
    if (callback) Guard("the callback of a sound", callback);
    oneShot->Destroy();
}
