#include "bench.h"

#include <cstdio>
#include <cstdlib>

#include "engine/draw/renderer.h"
#include "foundation/core/hearts_program.h"

namespace bench {
namespace {

struct Registered {
    void (*measure)();
    Measurement::Process process;
};

std::map<std::string, Registered>& Measurements() {
    static std::map<std::string, Registered> measurements;
    return measurements;
}

std::map<std::string, int (*)(const Arguments&)>& Commands() {
    static std::map<std::string, int (*)(const Arguments&)> commands;
    return commands;
}

int Run(const Arguments& arguments) {
    if (arguments.empty()) {
        for (const auto& [name, measurement] : Measurements()) {
            if (measurement.process == Measurement::Shared) {
                measurement.measure();
            } else if (std::system(("/proc/$PPID/exe " + name).c_str()) != 0) {
                throw std::runtime_error(name + " wasn't measured");
            }
        }
        return 0;
    }
    const std::string& name = arguments.front();
    if (Commands().contains(name)) return Commands()[name]({arguments.begin() + 1, arguments.end()});
    if (Measurements().contains(name)) {
        Measurements()[name].measure();
        return 0;
    }
    std::fputs("usage: bench/run [NAME [ARGUMENTS...]], where NAME is one of:", stderr);
    for (const auto& known : Measurements()) std::fprintf(stderr, " %s", known.first.c_str());
    for (const auto& known : Commands()) std::fprintf(stderr, " %s", known.first.c_str());
    std::fputs("\n", stderr);
    return 2;
}

}  // namespace

Measurement::Measurement(std::string name, void (*measure)(), Process process) {
    Measurements()[std::move(name)] = {measure, process};
}

Command::Command(std::string name, int (*run)(const Arguments&)) { Commands()[std::move(name)] = run; }

void Report(std::string_view name, double value, std::string_view unit) {
    std::puts(Format("{0} {1:F3} {2}", name, value, unit).c_str());
    std::fflush(stdout);
}

double Percentile(std::vector<double> samples, double fraction) {
    if (samples.empty()) throw std::invalid_argument("nothing was measured");
    std::ranges::sort(samples);
    return samples[std::lround(fraction * static_cast<double>(samples.size() - 1))];
}

std::optional<double> DrawnFrameCost(Program& program, Renderer& renderer, double seconds) {
    bool drawn = false;
    const double cost = Milliseconds([&] {
        program.Step(seconds);
        drawn = renderer.Present();
    });
    return drawn ? std::optional(cost) : std::nullopt;
}

// With this switch Mesa takes every drawing command as usual, but fills no pixels.
Renderer& OpenWithoutRasteriser() {
    setenv("GALLIUM_THREAD", "0", true);  // its helper thread would write beyond the vertices that it is given
    setenv("GALLIUM_NOOP", "1", true);
    Renderer& renderer = Renderer::OpenOffscreen();
    for (const char* name : {"GALLIUM_NOOP", "GALLIUM_THREAD"}) unsetenv(name);
    return renderer;
}

ScratchHome::ScratchHome() {
    std::string pattern = std::filesystem::temp_directory_path() / "hearts-bench-XXXXXX";
    if (!mkdtemp(pattern.data())) throw std::runtime_error("can't make a temporary folder");
    _path = pattern;
}

ScratchHome::~ScratchHome() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

ProgramOptions ScratchHome::Options(std::uint64_t seed) const {
    ProgramOptions options = HeartsOptions();
    options.persistentFolder = _path / "data";
    options.cacheFolder = _path / "cache";
    options.seed = seed;
    return options;
}

}  // namespace bench

int main(int count, char** words) {
    try {
        return bench::Run({words + 1, words + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "bench: %s\n", error.what());
        return 1;
    }
}
