#include "games.h"

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "bench.h"
#include "engine/system/files.h"
#include "engine/system/json.h"

namespace bench {
namespace {

// How a report travels from the process that played the game.
struct SentReport : GameReport {
    JSON_FIELDS(rounds, scores, places, moonShots, faults)
};

// Every `stride`-th game, beginning with the one at `offset`.
[[noreturn]] void PlayShare(const GameSetup& first, int count, int offset, int stride, const Files::Path& answer) {
    int status = 0;
    try {
        const ScratchHome home;
        Program program(home.Options());
        Log::PrintNothing();
        std::vector<SentReport> reports;
        for (int game = offset; game < count; game += stride) {
            GameSetup setup = first;
            setup.seed += game;
            reports.push_back({PlayHeadlessGame(program, setup)});
        }
        Files::Write(answer, Json::From(reports).Dump());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "bench: %s\n", error.what());
        status = 1;
    }
    _exit(status);
}

int UsableCores() {
    cpu_set_t cores;
    return sched_getaffinity(0, sizeof cores, &cores) == 0 ? CPU_COUNT(&cores) : 1;
}

void PrintSeat(const std::vector<GameReport>& reports, int seat, std::string_view kind) {
    double places = 0, wins = 0, points = 0, rounds = 0, moonShots = 0;
    for (const GameReport& report : reports) {
        places += report.places[seat] + 1;
        wins += report.places[seat] == 0;
        points += report.scores[seat];
        rounds += report.rounds;
        moonShots += report.moonShots[seat];
    }
    const auto games = static_cast<double>(reports.size());
    const std::string name = Format("seat{0}_{1}_", seat, kind);
    Report(name + "avg_place", places / games, "place");
    Report(name + "wins", 100 * wins / games, "%");
    Report(name + "points_per_hand", points / rounds, "points");
    Report(name + "moon_shots", 100 * moonShots / rounds, "%");
}

int Games(const Arguments& arguments) {
    const auto number = [&](std::size_t index) { return ParseInteger(arguments[index]).value_or(-1); };
    if ((arguments.size() != 3 && arguments.size() != 7) || number(0) < 0 || number(1) < 1 || number(2) < 1) {
        std::fputs("usage: bench/run games SEED GAMES DIFFICULTY [KIND KIND KIND KIND]\n", stderr);
        return 2;
    }
    GameSetup setup{.seed = static_cast<std::uint64_t>(number(0)), .difficulty = static_cast<int>(number(2))};
    std::copy(arguments.begin() + 3, arguments.end(), setup.kinds.begin());

    const std::vector<GameReport> reports = PlayGames(setup, static_cast<int>(number(1)));
    int faults = 0;
    for (std::size_t game = 0; game < reports.size(); ++game) {
        for (const std::string& fault : reports[game].faults) {
            std::fputs(Format("seed {0}, {1}\n", setup.seed + game, fault).c_str(), stderr);
            ++faults;
        }
    }
    for (int seat = 0; seat < std::ssize(setup.kinds); ++seat) PrintSeat(reports, seat, setup.kinds[seat]);
    Report("faults", faults, "faults");
    return faults == 0 ? 0 : 1;
}

// The median of whole games between the computer players that a person meets, the table's set-up included.
void MeasureHeadlessGame() {
    const ScratchHome home;
    Program program(home.Options());
    Log::PrintNothing();
    GameSetup setup;
    setup.kinds.fill("competent");
    std::vector<double> times;
    for (; setup.seed <= 21; ++setup.seed) {
        times.push_back(Milliseconds([&] {
            const GameReport report = PlayHeadlessGame(program, setup);
            if (!report.faults.empty()) throw std::runtime_error(report.faults.front());
        }));
    }
    Report("game_headless_ms", Percentile(times, 0.5), "ms");
}

const Command games("games", Games);
const Measurement headlessGame("game_headless", MeasureHeadlessGame);

}  // namespace

std::vector<GameReport> PlayGames(const GameSetup& first, int count) {
    const int workers = std::clamp(UsableCores(), 1, count);
    const ScratchHome answers;
    const auto answer = [&](int worker) { return answers.Path() / std::to_string(worker); };

    std::fflush(nullptr);
    std::vector<pid_t> children;
    for (int worker = 0; worker < workers; ++worker) {
        const pid_t child = fork();
        if (child == 0) PlayShare(first, count, worker, workers, answer(worker));
        if (child > 0) children.push_back(child);
    }
    for (const pid_t child : children) waitpid(child, nullptr, 0);

    std::vector<GameReport> reports(count);
    for (int worker = 0; worker < workers; ++worker) {
        const auto text = Files::Read(answer(worker));
        if (!text) throw std::runtime_error("a process didn't finish its games");
        const auto share = Json::Parse(*text).As<std::vector<SentReport>>();
        for (std::size_t i = 0; i < share.size(); ++i) reports[worker + i * workers] = share[i];
    }
    return reports;
}

}  // namespace bench
