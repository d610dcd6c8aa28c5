#include "rest.h"

#include <cstdlib>
#include <ctime>

#include "bench.h"
#include "engine/audio/audio_device.h"
#include "engine/window/window.h"
#include "foundation/core/launch_scene.h"
#include "returning_player.h"

namespace bench {
namespace {

constexpr double kLongestWay = 180, kSecondsToSettle = 15, kSecondsMeasured = 10;

struct Reading {
    double time = Clock::RealTime();
    double processorTime = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
};

}  // namespace

double RestCpuPercent(const std::function<bool()>& steer) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", false);
    setenv("SDL_AUDIODRIVER", "dummy", false);  // so that sound is mixed also where there is nothing to play it on
    const ScratchHome home;
    ProgramOptions options = home.Options();
    options.longestGameStep = 0.2;
    Program program(options);
    Log::PrintFrom(LogKind::Error);
    Window window(program, "Hearts", {1280, 720});
    const AudioDevice audio;

    std::optional<Reading> arrival, first, last;
    window.onFrameShown.Add(nullptr, [&] {
        const double now = Clock::RealTime();
        if (!arrival && now > kLongestWay) return Program::Quit();
        if (!arrival && steer()) arrival.emplace();
        if (arrival && !first && now >= arrival->time + kSecondsToSettle) first.emplace();
        if (!first || now < first->time + kSecondsMeasured) return;
        last.emplace();
        Program::Quit();
    });
    BecomeReturningPlayer();
    StartApplication();
    window.Run();
    if (!last) throw std::runtime_error("the player never came to rest");
    return 100 * (last->processorTime - first->processorTime) / (last->time - first->time);
}

}  // namespace bench
