/*
 * Runs the engine frame by frame. FrameStep enters functions in a table by phase, and
 * Program::Step calls them in a fixed order, in between component callbacks, routines and timers.
 * The state of the run sits in one Global that the constructor and destructor of Program reset, so
 * a second Program starts afresh, while the table of steps lasts as long as the process.
 * SavePoints reads the same state: a commit follows each frame, each new pause and the quit.
 */
#include "engine/core/program.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <map>
#include <random>

#include "engine/core/global.h"
#include "engine/core/random.h"
#include "engine/core/save_points.h"
#include "engine/core/scenes.h"
#include "engine/core/world.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Run {
    ProgramOptions options;
    bool paused = false, focused = true, wantsToQuit = false, inFrame = false;
    Event<> onSuspending, onCommit, onClosing;
};
Global<Run> run;

// Static inside a function, so that it exists before the first FrameStep needs it, whatever the
// order in which files are initialised.
std::map<Phase, void (*)()>& Steps() {
    static std::map<Phase, void (*)()> steps;
    return steps;
}

// A phase without a function is skipped; one that throws is logged, and the frame goes on.
void RunPhase(Phase phase) {
    if (const auto found = Steps().find(phase); found != Steps().end()) Guard("a step of the frame", found->second);
}

void Commit() { run->onCommit.InvokeGuarded("a commit"); }

// Nothing for a relative one: the program may be started from anywhere.
std::optional<fs::path> Absolute(const char* folder) {
    return folder && *folder == '/' ? std::optional<fs::path>(folder) : std::nullopt;
}

fs::path Home() {
    if (const auto home = Absolute(std::getenv("HOME"))) return *home;
    const passwd* user = getpwuid(getuid());
    return Absolute(user ? user->pw_dir : nullptr).value_or(fs::temp_directory_path());
}

fs::path UserFolder(const char* variable, const char* belowHome) {
    return Absolute(std::getenv(variable)).value_or(Home() / belowHome);
}

}  // namespace

ProgramOptions ProgramOptions::ForPlayer(const std::string& game, std::string version) {
    // A link to the running binary, so the folders are found from any working directory.
    const fs::path beside = fs::read_symlink("/proc/self/exe").parent_path();
    ProgramOptions options;
    options.assetsFolder = beside / "assets";
    options.generatedFolder = beside / "generated";
    options.persistentFolder = UserFolder("XDG_DATA_HOME", ".local/share") / game;
    options.cacheFolder = UserFolder("XDG_CACHE_HOME", ".cache") / game;
    options.version = std::move(version);
    return options;
}

FrameStep::FrameStep(Phase phase, void (*step)()) {
    // The linker would decide which comes first.
    if (!Steps().emplace(phase, step).second) throw std::logic_error("two steps in one phase of the frame");
}

Program::Program(ProgramOptions options) {
    // Comes first, since it would wipe the seed and the options set below.
    GlobalBase::ResetAll();
    std::random_device device;
    Random::Seed(options.seed ? *options.seed : std::uint64_t{device()} << 32 | device());
    // Forked after seeding, so it follows the seed too, at the cost of one shared draw.
    Random::Cosmetic() = Random::Fork();
    run->options = std::move(options);
}

Program::~Program() {
    // The objects end before the Globals are emptied, so their ending still finds the state of the
    // run.
    World::Current().Unload(true);
    World::Current().Sweep();
    GlobalBase::ResetAll();
}

void Program::Step(double seconds) {
    World& world = World::Current();
    run->inFrame = true;
    Clock::BeginFrame(seconds, Options().longestGameStep);
    Scenes::ChangeIfDue();
    RunPhase(Phase::Device);
    RunPhase(Phase::Input);
    RunPhase(Phase::Responses);
    RunPhase(Phase::Transfers);
    world.CallFirstFrames();
    world.CallFrames();
    world.AdvanceRoutines(Routine::Moment::Routines);
    Scenes::ReportLoaded();
    RunPhase(Phase::Idle);
    RunPhase(Phase::Tweens);
    Timers::CallDue();
    RunPhase(Phase::Animators);
    world.CallLateFrames();
    RunPhase(Phase::Layout);
    RunPhase(Phase::Draw);
    RunPhase(Phase::Sound);
    world.AdvanceRoutines(Routine::Moment::EndOfFrame);
    // Only now, so that what was destroyed in this frame stays readable in the steps above.
    world.Sweep();
    Commit();
    run->inFrame = false;
}

void Program::SetPaused(bool paused) {
    if (std::exchange(run->paused, paused) == paused) return;
    World::Current().TellAll("OnPauseChanged", &Component::OnPauseChanged, paused);
    if (!paused) return;
    // Handlers before the commit, so that what they write is still part of it.
    run->onSuspending.InvokeGuarded("a handler of the pause");
    Commit();
}

void Program::SetFocused(bool focused) {
    if (std::exchange(run->focused, focused) != focused)
        World::Current().TellAll("OnFocusChanged", &Component::OnFocusChanged, focused);
}

void Program::AnnounceQuit() {
    // Set first, so that WantsToQuit is already true for the components.
    Quit();
    World::Current().TellAll("OnQuit", &Component::OnQuit);
    run->onSuspending.InvokeGuarded("a handler of the quit");
    Commit();
    run->onClosing.InvokeGuarded("closing a store");
}

const ProgramOptions& Program::Options() { return run->options; }
bool Program::IsPaused() { return run->paused; }
void Program::Quit() { run->wantsToQuit = true; }
bool Program::WantsToQuit() { return run->wantsToQuit; }
Event<>& Program::OnSuspending() { return run->onSuspending; }

Event<>& SavePoints::OnCommit() { return run->onCommit; }
Event<>& SavePoints::OnClosing() { return run->onClosing; }
bool SavePoints::IsInFrame() { return run->inFrame; }

}  // namespace engine
