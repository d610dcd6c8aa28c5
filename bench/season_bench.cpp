#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstring>

#include "bench.h"
#include "season/season.h"

namespace {

void ReportCrash(int signal) {
    for (const char* text : {"FAULT: a crash at ", season::Whereabouts(), "\n"})
        if (write(STDOUT_FILENO, text, std::strlen(text)) < 0) break;
    std::signal(signal, SIG_DFL);
    std::raise(signal);
}

double PeakMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024.0;
}

int LiveSeason(const bench::Arguments& arguments) {
    const auto number = [&](std::size_t at) {
        return at < arguments.size() ? ParseInteger(arguments[at]) : std::nullopt;
    };
    const bool isVerbose = arguments.size() == 3 && arguments[2] == "--deeds";
    if (!number(0) || number(1).value_or(0) < 1 || arguments.size() != 2u + isVerbose) {
        std::fputs("usage: bench/run season SEED DAYS [--deeds]\n", stderr);
        return 2;
    }
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS, SIGILL}) std::signal(signal, ReportCrash);

    const bench::ScratchHome home;
    const season::Outcome outcome =
        season::Live({home.Options(), static_cast<unsigned>(*number(0)), static_cast<int>(*number(1)), isVerbose});
    bench::Report("season_faults", outcome.faults.size(), "faults");
    bench::Report("season_memory_mb", PeakMegabytes(), "MB");
    bench::Report("season_stored_mb", outcome.storedMegabytes, "MB");
    for (const auto& [feature, count] : outcome.reached)
        std::printf("season_reached_%s %d times\n", feature.c_str(), count);
    for (const auto& [name, value] : outcome.pace) std::printf("season_pace_%s %d\n", name.c_str(), value);
    std::printf("season_fingerprint %016zx\n", outcome.fingerprint);
    return outcome.faults.empty() ? 0 : 1;
}

const bench::Command command("season", LiveSeason);

}  // namespace
