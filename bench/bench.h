#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/core.h"

namespace engine {
class Renderer;
}

namespace bench {

using Arguments = std::vector<std::string>;

constexpr double kFrame = 1.0 / 60;

// Registers a measurement that `bench/run` makes.
class Measurement {
public:
    // A process of its own is for what no other measurement may have touched: its size, its threads, its display.
    enum Process { Shared, OwnProcess };
    Measurement(std::string name, void (*measure)(), Process process = Shared);
};

// Registers something that runs only when asked for by name: `bench/run NAME ARGUMENTS...`. Returns the exit code.
class Command {
public:
    Command(std::string name, int (*run)(const Arguments&));
};

// Prints "name value unit".
void Report(std::string_view name, double value, std::string_view unit);

// 0.5 is the median.
double Percentile(std::vector<double> samples, double fraction);

template <class F>
double Milliseconds(F&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Steps one frame and shows it. What that cost in milliseconds, unless the frame was like the last and so not drawn.
std::optional<double> DrawnFrameCost(Program& program, Renderer& renderer, double seconds);

// For timing frames: without a graphics card, filling the pixels would be all that is measured.
Renderer& OpenWithoutRasteriser();

// A player's folder that is gone again afterwards.
class ScratchHome {
public:
    ScratchHome();
    ScratchHome(const ScratchHome&) = delete;
    ~ScratchHome();

    const std::filesystem::path& Path() const { return _path; }
    ProgramOptions Options(std::uint64_t seed = 1) const;

private:
    std::filesystem::path _path;
};

}  // namespace bench
