#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/audio_clip.h"

namespace engine {

// Turns voices into samples. One thread gives the orders and another renders; the one that renders never waits.
// Every change of loudness is a short ramp, and the sum never leaves -1 to 1.
class VoiceMixer {
public:
    struct Settings {
        float gain = 1, pitch = 1;
        bool loop = false;
        bool operator==(const Settings&) const = default;
    };

    VoiceMixer();

    // Begins that many seconds into the clip; less than 0 is a delay. A voice that doesn't loop ends by itself.
    void Start(unsigned id, std::shared_ptr<const AudioClip> clip, Settings settings, double seconds = 0);
    void Change(unsigned id, Settings settings);
    void Stop(unsigned id);
    // Silence; the voices keep their places.
    void SetPaused(bool paused) { _paused = paused; }

    // Left and right in turn, at the clips' rate.
    void Render(std::span<float> samples);

private:
    struct Voice {
        unsigned id;
        std::shared_ptr<const AudioClip> clip;
        Settings settings;
        double position = 0;  // in frames
        float gain = 0;       // on its way to that of the settings
        bool stopping = false, ended = false;

        void AddTo(std::span<float> samples);
    };
    enum class Verb { Start, Change, Stop };
    struct Order {
        Verb verb;
        Voice voice;
    };

    void Give(Order order);
    void TakeOrders();
    void Finish(std::span<float> samples, bool paused);

    std::mutex _mutex;
    std::vector<Order> _given;  // under the mutex
    std::atomic<bool> _paused = false;

    std::vector<Order> _taken;
    std::vector<Voice> _voices;
    float _presence = 1;  // 0 while paused
    float _peak = 0;      // what the limiter remembers
};

// From now on the program's sources sound through this mixer, or through none.
void ConnectAudioOutput(std::shared_ptr<VoiceMixer> output);

}  // namespace engine
