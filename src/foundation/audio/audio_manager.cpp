#include "foundation/audio/audio_manager.h"

#include "engine/system/assets.h"
#include "foundation/audio/sound_saver.h"
#include "foundation/core/hearts_player_prefs.h"

namespace {

using Group = eAudioMixerGroup;

int DrawIndex(const std::vector<eAudioTypes>& types) {
    return Random::Cosmetic().Range(0, static_cast<int>(types.size()));
}

std::vector<eAudioTypes> TypesOf(const AudioClipData& data) {
    return data.AudioClips().value_or(std::vector<eAudioTypes>());
}

}  // namespace

MutableMixerGroup::MutableMixerGroup(eAudioMixerGroup group, bool muted) : mixerGroup(group), isMuted(muted) {
    SetMixerVolume();
}

void MutableMixerGroup::SetIsMuted(bool muted) {
    isMuted = muted;
    SetMixerVolume();
}

void MutableMixerGroup::SetVolume(float decibels) {
    volume = decibels;
    SetMixerVolume();
}

void MutableMixerGroup::SetMixerVolume() const {
    AudioMixer::SetDecibels(mixerGroup, isMuted ? AudioMixer::kMuted : volume);
}

struct AudioManager::PlayingAudioClipData {
    eAudioTypes type;
    eAudioMixerGroup mixerGroup;
    bool loop = false;
    float minVolume = 0, maxVolume = 1, targetVolume = 0;
    bool useFade = false, isFadingIn = false, isFadingOut = false;
    float fadeInDuration = 0, fadeOutDuration = 0;
    float playTimer = 0, fadeTimer = 0;
    std::shared_ptr<const AudioClip> clip;
    Ref<AudioSource> source;

    static PlayingAudioClipData FadingIn(eAudioTypes type, const AudioClipData& data, bool loop, float in, float out) {
        return {.type = type,
                .mixerGroup = data.audioMixerGroup,
                .loop = loop,
                .maxVolume = data.volume,
                .useFade = true,
                .isFadingIn = true,
                .fadeInDuration = in,
                .fadeOutDuration = out};
    }

    float PlayTime() const { return clip->Length(); }

    // From where the volume is, which in the middle of another fade is not the maximum.
    void BeginFadeOut(float seconds) {
        maxVolume = targetVolume;
        isFadingIn = false;
        isFadingOut = true;
        fadeTimer = 0;
        fadeOutDuration = seconds;
    }

    // False once it is over.
    bool Advance(float seconds) {
        if (isFadingIn) {
            fadeTimer += seconds;
            isFadingIn = fadeTimer < fadeInDuration;
            targetVolume = isFadingIn ? Lerp(minVolume, maxVolume, fadeTimer / fadeInDuration) : maxVolume;
        }
        if (!loop) {
            playTimer += seconds;
            if (playTimer > PlayTime()) return false;
            if (useFade && !isFadingOut && playTimer >= PlayTime() - fadeOutDuration) BeginFadeOut(fadeOutDuration);
        }
        if (isFadingOut) {
            fadeTimer += seconds;
            if (fadeTimer > fadeOutDuration) return false;
            targetVolume = Lerp(maxVolume, minVolume, InverseLerp(0, fadeOutDuration, fadeTimer));
        }
        source->volume = targetVolume;
        return true;
    }
};

const AudioSettingsAsset& AudioManager::Settings() { return Assets::Load<AudioSettingsAsset>("AudioSettings"); }
const AudioDatabase& AudioManager::Database() { return Assets::Load<AudioDatabase>("AudioDatabase"); }

void AudioManager::Initialize() {
    if (!settings) settings = &Settings();
    if (!database) database = &Database();

    for (const Group group : EnumValues<Group>()) mixerGroups.try_emplace(group, group, false);
    while (sourcePool.size() < startingAudioSourcePool) FreeAudioSource(LoadAudioSource(Group::Master));
    SetCurrentSnapshot(settings->defaultSnapshot);
    SetIsMasterMuted(isMasterMuted);
    SetIsSFXMuted(HeartsPlayerPrefs::HasSFXMutedBeenSet() ? HeartsPlayerPrefs::IsSFXMuted() : isSFXMuted);
    SetIsMusicMuted(HeartsPlayerPrefs::HasMusicMutedBeenSet() ? HeartsPlayerPrefs::IsMusicMuted() : isMusicMuted);
}

AudioManager* AudioManager::Ready() {
    AudioManager* manager = Instance().Get();
    return manager && !manager->mixerGroups.empty() ? manager : nullptr;
}

void AudioManager::Play(const AudioClipData* data) {
    if (!data) return Log::Error("Playing AudioClip with NULL data");
    Play(*data);
}

void AudioManager::Play(const AudioClipData& data) {
    if (Ready()) Play(TypesOf(data), data.audioMixerGroup, data.volume, data.loop);
}

void AudioManager::Play(const std::vector<eAudioTypes>& types, eAudioMixerGroup group, float volume, bool loop) {
    if (types.empty()) return Log::Warning("Playing Audio with no clips");
    Play(types[DrawIndex(types)], group, volume, loop);
}

void AudioManager::Play(eAudioTypes type, eAudioMixerGroup group, float volume, bool loop) {
    if (AudioManager* manager = Ready()) manager->StartClip({type, group, loop, volume, volume, volume});
}

void AudioManager::Stop(const AudioClipData& data) {
    for (const eAudioTypes type : TypesOf(data)) Stop(type);
}

void AudioManager::Stop(eAudioTypes type) {
    AudioManager* manager = Ready();
    if (!manager) return;
    for (const Record& record : std::vector(manager->clipsPlaying))
        if (record->type == type) manager->StopAudioClip(record);
}

void AudioManager::SetCurrentSnapshot(const AudioSnapshotData& snapshot) {
    AudioManager* manager = Ready();
    if (!manager || std::exchange(manager->currentSnapshot, &snapshot) == &snapshot) return;
    AudioMixer::TransitionToSnapshots(snapshot.snapshots, snapshot.weights, snapshot.transitionTime);
}

void AudioManager::PlayAmbienceAndMusic(const AudioClipData& ambience, const AudioClipData& music) {
    PlayAmbience(ambience);
    SetMusicData(music);
}

void AudioManager::PlayAmbience(const AudioClipData& ambience) {
    const auto types = TypesOf(ambience);
    if (types.empty() || SoundSaver::IsSoundOff() || IsAmong(currentAmbience, types)) return;
    StopAmbience();
    currentAmbience = StartClip(PlayingAudioClipData::FadingIn(
        types.front(), ambience, true, settings->ambienceFadeInDuration, settings->ambienceFadeOutDuration));
}

void AudioManager::SetMusicData(const AudioClipData& music) {
    const auto types = TypesOf(music);
    if (types.empty() || IsAmong(currentMusic, types)) return;
    StopMusic();
    currentMusicData = music;
    currentMusicIndex = DrawIndex(types);
    PlayMusicClip();
}

void AudioManager::PlayMusicClip() {
    currentMusic =
        StartClip(PlayingAudioClipData::FadingIn(TypesOf(currentMusicData).at(currentMusicIndex), currentMusicData,
                                                 false, settings->musicFadeInDuration, settings->musicFadeOutDuration));
}

void AudioManager::StopAmbienceAndMusic() {
    StopMusic();
    StopAmbience();
}

void AudioManager::StopAmbience() { FadeOut(currentAmbience, prevAmbience, settings->ambienceFadeOutDuration); }
void AudioManager::StopMusic() { FadeOut(currentMusic, prevMusic, settings->prevMusicFadeOutDuration); }

void AudioManager::FadeOut(const RecordRef& current, RecordRef& previous, float seconds) {
    if (const Record fading = previous.lock()) StopAudioClip(fading);
    previous = current;
    if (const Record record = current.lock()) record->BeginFadeOut(seconds);
}

bool AudioManager::IsAmong(const RecordRef& record, const std::vector<eAudioTypes>& types) {
    return !record.expired() && std::ranges::count(types, record.lock()->type) > 0;
}

void AudioManager::SetIsMasterMuted(bool muted) {
    isMasterMuted = muted;
    Mute({Group::Master}, muted);
}

void AudioManager::SetIsMusicMuted(bool muted) {
    isMusicMuted = muted;
    Mute({Group::Ambience, Group::Music}, muted);
    HeartsPlayerPrefs::SetIsMusicMuted(muted);
}

void AudioManager::SetIsSFXMuted(bool muted) {
    isSFXMuted = muted;
    Mute({Group::SFX, Group::UIX}, muted);
    HeartsPlayerPrefs::SetIsSFXMuted(muted);
}

void AudioManager::Mute(std::initializer_list<eAudioMixerGroup> groups, bool muted) {
    for (auto& [group, mixerGroup] : mixerGroups)
        if (std::ranges::count(groups, group) > 0) mixerGroup.SetIsMuted(muted);
}

void AudioManager::OnLateFrame() {
    std::vector<Record> ended;
    for (const Record& record : clipsPlaying)
        if (!record->Advance(Clock::DeltaTime())) ended.push_back(record);
    for (const Record& record : ended) StopAudioClip(record);
}

AudioManager::Record AudioManager::StartClip(PlayingAudioClipData clipData) {
    if (SoundSaver::IsSoundOff()) return nullptr;
    clipData.clip = GetAudioClip(clipData.type);
    if (!clipData.clip) return nullptr;

    AudioSource& source = GetAudioSource(clipData.mixerGroup);
    clipData.source = source;
    source.clip = clipData.clip;
    source.volume = clipData.targetVolume;
    source.loop = clipData.loop;
    source.Play();
    clipData.playTimer = -Clock::DeltaTime();  // this frame was over before it began
    return clipsPlaying.emplace_back(std::make_shared<PlayingAudioClipData>(std::move(clipData)));
}

void AudioManager::StopAudioClip(const Record& record) {
    FreeAudioSource(record->source);
    std::erase(clipsPlaying, record);
}

std::shared_ptr<const AudioClip> AudioManager::GetAudioClip(eAudioTypes type) {
    const auto cached = clipPool.find(type);
    return cached != clipPool.end() ? cached->second : LoadAudioClip(type);
}

std::shared_ptr<const AudioClip> AudioManager::LoadAudioClip(eAudioTypes type) {
    const auto index = static_cast<std::size_t>(type);
    if (!database || index >= database->audioAssets.size()) return nullptr;
    const auto clip = AudioClip::Load(database->audioAssets[index]);
    return clipPool[type] = clip->IsPlaceholder() ? nullptr : clip;
}

AudioSource& AudioManager::LoadAudioSource(eAudioMixerGroup group) {
    auto& source = Object().Add<AudioSource>();
    source.group = group;
    sourcePool.push_back({source, true});
    return source;
}

AudioSource& AudioManager::GetAudioSource(eAudioMixerGroup group) {
    const auto free = std::ranges::find(sourcePool, false, &PooledSource::inUse);
    if (free == sourcePool.end()) return LoadAudioSource(group);
    free->inUse = true;
    free->source->SetEnabled(true);
    free->source->group = group;
    return *free->source;
}

void AudioManager::FreeAudioSource(Ref<AudioSource> source) {
    if (!source) return;
    source->SetEnabled(false);  // which stops it
    source->volume = 0;
    source->loop = false;
    source->clip = nullptr;
    source->group.reset();
    std::ranges::find(sourcePool, source, &PooledSource::source)->inUse = false;
}

void DelayedAudioPlayer::OnFrame() {
    constexpr float kStep = 0.02f;
    for (_unstepped += Clock::DeltaTime(); _unstepped >= kStep; _unstepped -= kStep) FixedStep(kStep);
}

void DelayedAudioPlayer::FixedStep(float seconds) {
    if (!audio || timeBetweenAudio <= -1) return;
    audioTimer += seconds;
    if (audioTimer < timeBetweenAudio) return;
    audioTimer = 0;
    AudioManager::Play(*audio);
}

void DelayedAudioPlayer::OnDestroyed() {
    if (audio) AudioManager::Stop(*audio);
}
