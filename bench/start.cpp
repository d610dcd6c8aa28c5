#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "bench.h"
#include "foundation/core/constants.h"
#include "foundation/core/launch_scene.h"
#include "returning_player.h"

namespace {

// The real game in a process of its own; on the display if there is one.
class StartedGame {
public:
    explicit StartedGame(const bench::ScratchHome& home) {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "hearts";
        std::vector<std::string> words = {"env", "XDG_DATA_HOME=" + (home.Path() / "data").string(),
                                          "XDG_CACHE_HOME=" + (home.Path() / "cache").string()};
        if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) words.push_back("SDL_VIDEODRIVER=offscreen");
        words.insert(words.end(), {"timeout", "30", program, "--report-scenes"});
        std::vector<char*> arguments;
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);

        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("can't make a pipe");
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", 1, 0);
        const int failed = posix_spawnp(&_process, "env", &actions, nullptr, arguments.data(), environ);
        posix_spawn_file_actions_destroy(&actions);
        close(ends[1]);
        if (failed) throw std::runtime_error("can't start the game");
        _output = fdopen(ends[0], "r");
    }
    StartedGame(const StartedGame&) = delete;
    ~StartedGame() {
        kill(_process, SIGTERM);
        waitpid(_process, nullptr, 0);
        std::fclose(_output);
    }

    void AwaitScene(std::string_view name) {
        for (char line[100]; std::fgets(line, sizeof line, _output);)
            if (Trim(line) == name) return;
        throw std::runtime_error(Format("the game never showed the scene {0}", name));
    }

private:
    pid_t _process = 0;
    std::FILE* _output = nullptr;
};

struct Visitor {
    bool isReturning;
    std::string firstScene;  // that takes a tap
};

// How long the splash screen's own motion keeps that scene away: the start on a machine that needs no time for
// anything.
double ScriptedWaitMs(const Visitor& visitor) {
    const bench::ScratchHome home;
    Program program(home.Options());
    Log::PrintFrom(LogKind::Error);
    bench::GiveConsent();
    if (visitor.isReturning) bench::BecomeReturningPlayer();
    StartApplication();
    while (Scenes::CurrentName() != visitor.firstScene) {
        if (Clock::RealTime() > 30) throw std::runtime_error("the start doesn't lead to " + visitor.firstScene);
        program.Step(0.001);
    }
    return Clock::RealTime() * 1000;
}

void MeasureStarts(const bench::ScratchHome& home, const Visitor& visitor, int runs, const std::string& ending) {
    std::vector<double> firstFrame, wholeWait;
    for (int run = 0; run < runs; ++run) {
        std::optional<StartedGame> game;
        firstFrame.push_back(bench::Milliseconds([&] { game.emplace(home).AwaitScene("Launch"); }));
        wholeWait.push_back(firstFrame.back() + bench::Milliseconds([&] { game->AwaitScene(visitor.firstScene); }));
    }
    bench::Report("first_frame" + ending, bench::Percentile(firstFrame, 0.5), "ms");
    bench::Report("start" + ending, bench::Percentile(wholeWait, 0.5) - ScriptedWaitMs(visitor), "ms");
    bench::Report("start_with_splash" + ending, bench::Percentile(wholeWait, 0.5), "ms");
}

// The first start ever has nothing in the cache, and leads to the table.
void MeasureStart() {
    const bench::ScratchHome home;
    const auto prepare = [&](void (*change)()) {
        ProgramOptions options = home.Options();
        options.persistentFolder = home.Path() / "data" / "hearts";
        const Program program(options);
        change();
        Preferences::Flush();
    };
    prepare(bench::GiveConsent);
    MeasureStarts(home, {false, Constants::nameGameHeartsScene}, 1, "_ever_ms");
    prepare(bench::BecomeReturningPlayer);
    MeasureStarts(home, {true, Constants::nameLobbyScene}, 5, "_ms");
}

const bench::Measurement start("start", MeasureStart);

}  // namespace
