#pragma once

#include <future>
#include <memory>
#include <string>

#include "engine/core/ref.h"

namespace engine {

class VoiceMixer;

// While it lives, the program is heard. The device is opened in the background, and a machine without one costs a
// line in the log. If it is lost, as when the system's sound server is restarted, it is opened again once it is back.
// Made after the program and the window, and ended before them.
class AudioDevice : public Trackable {
public:
    AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    ~AudioDevice() override;

    bool IsOpen() const { return _device != 0; }

private:
    struct Opened {
        unsigned device = 0;
        std::string driver, error;
    };
    static Opened Open(const std::string& driver, VoiceMixer* mixer);
    void BeginOpening();
    void ConnectWhenOpened();
    void ReopenWhenLost();

    std::shared_ptr<VoiceMixer> _mixer;
    std::future<Opened> _opening;
    unsigned _device = 0;
    std::string _driver;  // empty until one has worked
};

}  // namespace engine
