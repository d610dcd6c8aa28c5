#include "engine/audio/audio_source.h"

#include "engine/audio/voice_mixer.h"
#include "engine/core/global.h"
#include "engine/core/program.h"

namespace engine {
namespace {

// The main thread's own account of a sound, so that the game behaves the same with and without an output.
struct Playing {
    unsigned voice;
    Ref<AudioSource> source;
    std::shared_ptr<const AudioClip> clip;
    VoiceMixer::Settings settings;
    double position;  // seconds into the clip; negative during the delay
    double countedUntil = Clock::RealTime();

    void Advance(bool silenced) {
        const double passed = Clock::RealTime() - std::exchange(countedUntil, Clock::RealTime());
        if (silenced) return;
        const double waited = std::clamp(-position, 0.0, passed);
        position += waited + (passed - waited) * settings.pitch;
    }
    bool IsOver() const { return !settings.loop && position >= clip->Length(); }
};

struct Playback {
    Playback() {
        // No frame may follow the pause.
        Program::OnSuspending().Add(nullptr, [this] {
            suspended = true;
            if (output) output->SetPaused(true);
        });
    }

    std::vector<Playing> sounds;
    unsigned lastVoice = 0;
    bool suspended = false;  // since the last frame
    std::shared_ptr<VoiceMixer> output;
    Event<const AudioSource&> onPlayed;
};
Global<Playback> playback;

VoiceMixer::Settings SettingsOf(const AudioSource& source) {
    const float groupGain = source.group ? AudioMixer::Gain(*source.group) : 1;
    return {std::max(source.volume, 0.0f) * groupGain * AudioListener::Volume(), std::clamp(source.pitch, 0.05f, 8.0f),
            source.loop};
}

void SendStart(const Playing& sound) {
    if (playback->output) playback->output->Start(sound.voice, sound.clip, sound.settings, sound.position);
}

void AdvanceSounds() {
    VoiceMixer* output = playback->output.get();
    if (output) output->SetPaused(Program::IsPaused());
    const bool silenced = std::exchange(playback->suspended, false) || Program::IsPaused();
    for (Playing& sound : playback->sounds) {
        sound.Advance(silenced);
        const VoiceMixer::Settings settings = SettingsOf(*sound.source);
        if (std::exchange(sound.settings, settings) != settings && output) output->Change(sound.voice, settings);
    }
    // The output is a little behind, and plays these to their ends by itself.
    std::erase_if(playback->sounds, [](const Playing& sound) { return sound.IsOver(); });
}
const FrameStep soundStep(Phase::Sound, AdvanceSounds);

}  // namespace

void AudioSource::Play(float delaySeconds) {
    if (!clip || !IsActiveAndEnabled()) return;
    Stop();
    _voice = ++playback->lastVoice;
    playback->sounds.push_back({_voice, this, clip, SettingsOf(*this), -std::max(delaySeconds, 0.0f)});
    SendStart(playback->sounds.back());
    playback->onPlayed.Invoke(*this);
}

void AudioSource::Stop() {
    const auto stopped = std::erase_if(playback->sounds, [&](const Playing& sound) { return sound.voice == _voice; });
    if (stopped && playback->output) playback->output->Stop(_voice);
}

bool AudioSource::IsPlaying() const { return std::ranges::count(playback->sounds, _voice, &Playing::voice) > 0; }

Event<const AudioSource&>& AudioSource::OnPlayed() { return playback->onPlayed; }

void ConnectAudioOutput(std::shared_ptr<VoiceMixer> output) {
    playback->output = std::move(output);
    std::ranges::for_each(playback->sounds, SendStart);
}

}  // namespace engine
