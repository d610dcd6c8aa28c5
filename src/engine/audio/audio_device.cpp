#include "engine/audio/audio_device.h"

#include <SDL.h>
#include <dlfcn.h>

#include <thread>

#include "engine/audio/voice_mixer.h"
#include "engine/core/timers.h"

namespace engine {
namespace {

constexpr int kBufferFrames = 512;  // 12 ms
constexpr float kPollSeconds = 0.01f, kLossSeconds = 1;
constexpr auto kPatience = std::chrono::seconds(2);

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

// On a thread that can be left behind: a sound server that hangs holds whoever talks to it.
template <class Work>
auto InBackground(Work work) {
    std::packaged_task<std::invoke_result_t<Work>()> task(std::move(work));
    auto result = task.get_future();
    std::thread([task = std::move(task)]() mutable {
        task();
        SDL_TLSCleanup();  // SDL does this only for its own threads
    }).detach();
    return result;
}

}  // namespace

AudioDevice::AudioDevice() { BeginOpening(); }

AudioDevice::~AudioDevice() {
    ConnectAudioOutput(nullptr);
    const auto closing = InBackground([opening = std::move(_opening), mixer = _mixer] {
        if (opening.valid()) opening.wait();
        SDL_AudioQuit();  // closes the device too
    });
    closing.wait_for(kPatience);
}

void AudioDevice::BeginOpening() {
    const auto mixer = std::make_shared<VoiceMixer>();
    // A lost device still takes samples from its mixer, until the next one is opened.
    _opening = InBackground(
        [driver = _driver, mixer, lost = std::exchange(_mixer, mixer)] { return Open(driver, mixer.get()); });
    ConnectWhenOpened();
}

AudioDevice::Opened AudioDevice::Open(const std::string& driver, VoiceMixer* mixer) {
    HushAlsa();
    // Not SDL_InitSubSystem: its counters belong to the main thread. This also closes what was open before. While the
    // sound server is away, another driver might take the sound card from it: what has worked once is kept.
    if (SDL_AudioInit(driver.empty() ? nullptr : driver.c_str()) != 0) return {.error = SDL_GetError()};
    const SDL_AudioSpec wanted{.freq = AudioClip::kRate,
                               .format = AUDIO_F32SYS,
                               .channels = 2,
                               .samples = kBufferFrames,
                               .callback = Fill,
                               .userdata = mixer};
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device == 0) return {.error = SDL_GetError()};
    SDL_PauseAudioDevice(device, 0);
    return {device, SDL_GetCurrentAudioDriver()};
}

void AudioDevice::ConnectWhenOpened() {
    if (_opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        Timers::After(this, kPollSeconds, [this] { ConnectWhenOpened(); });
        return;
    }
    const Opened opened = _opening.get();
    _device = opened.device;
    if (IsOpen()) {
        _driver = opened.driver;
        ConnectAudioOutput(_mixer);
        ReopenWhenLost();
    } else if (_driver.empty()) {
        Log::Warning("No sound on this machine: " + opened.error);
    } else {
        Timers::After(this, kLossSeconds, [this] { BeginOpening(); });
    }
}

void AudioDevice::ReopenWhenLost() {
    if (SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) {
        Timers::After(this, kLossSeconds, [this] { ReopenWhenLost(); });
        return;
    }
    _device = 0;
    ConnectAudioOutput(nullptr);
    BeginOpening();
}

}  // namespace engine
