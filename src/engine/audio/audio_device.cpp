#include "engine/audio/audio_device.h"

#include <SDL.h>
#include <dlfcn.h>

#include "engine/audio/voice_mixer.h"
#include "engine/core/timers.h"

namespace engine {
namespace {

constexpr int kBufferFrames = 512;  // 12 ms
constexpr float kPollSeconds = 0.01f;

void Fill(void* mixer, Uint8* buffer, int bytes) {
    static_cast<VoiceMixer*>(mixer)->Render({reinterpret_cast<float*>(buffer), bytes / sizeof(float)});
}

void IgnoreComplaint(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card, the system's sound library prints a page of complaints of its own.
void HushAlsa() {
    using Handler = decltype(&IgnoreComplaint);
    const auto setHandler = reinterpret_cast<int (*)(Handler)>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(IgnoreComplaint);
}

}  // namespace

AudioDevice::AudioDevice() : _mixer(std::make_shared<VoiceMixer>()) {
    _opening = std::async(std::launch::async, [mixer = _mixer.get()] {
        const Opened opened = Open(mixer);
        SDL_TLSCleanup();  // SDL does this only for its own threads
        return opened;
    });
    ConnectWhenOpened();
}

AudioDevice::~AudioDevice() {
    if (_opening.valid()) _device = _opening.get().device;
    ConnectAudioOutput(nullptr);
    if (IsOpen()) SDL_CloseAudioDevice(_device);
    SDL_AudioQuit();
}

AudioDevice::Opened AudioDevice::Open(VoiceMixer* mixer) {
    HushAlsa();
    // Not SDL_InitSubSystem: its counters belong to the main thread.
    if (SDL_AudioInit(nullptr) != 0) return {0, SDL_GetError()};
    const SDL_AudioSpec wanted{.freq = AudioClip::kRate,
                               .format = AUDIO_F32SYS,
                               .channels = 2,
                               .samples = kBufferFrames,
                               .callback = Fill,
                               .userdata = mixer};
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device == 0) return {0, SDL_GetError()};
    SDL_PauseAudioDevice(device, 0);
    return {device};
}

void AudioDevice::ConnectWhenOpened() {
    if (_opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        Timers::After(this, kPollSeconds, [this] { ConnectWhenOpened(); });
        return;
    }
    const Opened opened = _opening.get();
    _device = opened.device;
    if (IsOpen()) {
        ConnectAudioOutput(_mixer);
    } else {
        Log::Warning("No sound on this machine: " + opened.error);
    }
}

}  // namespace engine
