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

// On a stack of its own, since the crash may be an overflow of the usual one.
void ReportCrashes() {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // or the last deeds would be lost with the buffer
    static char room[1 << 16];
    const stack_t stack{.ss_sp = room, .ss_flags = 0, .ss_size = sizeof room};
    sigaltstack(&stack, nullptr);
    struct sigaction action {};
    action.sa_handler = ReportCrash;
    action.sa_flags = SA_ONSTACK;
    for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGBUS, SIGILL}) sigaction(signal, &action, nullptr);
}

double PeakMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024.0;
}

int Usage() {
    std::fputs(
        "usage: bench/run season SEED DAYS [--deeds] [--into FOLDER]\n"
        "  --deeds  prints all that the player does\n"
        "  --into   lives in that data folder, which mustn't exist yet, and leaves it behind\n",
        stderr);
    return 2;
}

int LiveSeason(const bench::Arguments& arguments) {
    if (arguments.size() < 2) return Usage();
    const auto seed = ParseInteger(arguments[0]), days = ParseInteger(arguments[1]);
    if (!seed || !days || *days < 1) return Usage();
    const bench::ScratchHome home;
    season::Plan plan{home.Options(), static_cast<unsigned>(*seed), static_cast<int>(*days)};
    for (auto word = arguments.begin() + 2; word != arguments.end(); ++word) {
        if (*word == "--deeds") {
            plan.isVerbose = true;
        } else if (*word == "--into" && ++word != arguments.end() && !std::filesystem::exists(*word)) {
            plan.options.persistentFolder = std::filesystem::absolute(*word);
        } else {
            return Usage();
        }
    }

    ReportCrashes();
    const season::Outcome outcome = season::Live(plan);
    std::printf("season_faults %zu faults\n", outcome.faults.size());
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
