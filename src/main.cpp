/*
 * Starts the game with at most one option, either in a window or unseen for a limited number of
 * frames. Both ways load the preferences first, and check before and after the run that the stored
 * data could be read. Failures travel as exceptions to main, which reports them and returns 1; a
 * wrong command line returns 2.
 */
#include <cstdio>

#include "engagement/consent_dialogs.h"
#include "engine/audio/audio_device.h"
#include "engine/core.h"
#include "engine/draw/renderer.h"
#include "engine/system/data_folder.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"
#include "engine/window/window.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/hearts_program.h"
#include "foundation/core/launch_scene.h"

namespace {

constexpr const char* kUsage =
    "usage: hearts [OPTION]\n"
    "  --no-window     runs the first seconds without a display; fails unless they lead to the table without an error\n"
    "  --report-scenes prints the name of each scene as soon as it is on screen\n";

void ReportScenes(Window& window) {
    // The lambda keeps the last name it printed, so a scene is reported once per change and not
    // once per frame.
    window.onFrameShown.Add(nullptr, [reported = std::string()]() mutable {
        if (reported == Scenes::CurrentName()) return;
        reported = Scenes::CurrentName();
        std::puts(reported.c_str());
        // Output to a pipe is buffered, so without this a reader would get the names late.
        std::fflush(stdout);
    });
}

// Whoever came by an icon has no terminal.
void Tell(const std::string& problem, const std::string& reason, bool inBox) {
    std::fprintf(stderr, "%s: %s\n", problem.c_str(), reason.c_str());
    if (inBox) Window::ShowError(problem, ReplaceAll(reason, "). ", ").\n"));  // it doesn't break lines by itself
}

// A type of its own, so that main can tell a lost save from a failed start. Its handler has to
// stand before the one for std::exception, which would catch it too.
struct SavingFailed : std::runtime_error {
    using runtime_error::runtime_error;
};

void RequireReadableData() {
    if (const auto& explanation = UnreadableData::Explanation()) throw std::runtime_error(*explanation);
}

// Debug mode can come with the login, or be switched on in play.
void ChooseWhatIsPrinted() { Log::PrintFrom(AppController::IsDebug() ? LogKind::Info : LogKind::Warning); }

void RunInWindow(Program& program, bool reportScenes) {
    Window window(program, "Hearts");
    ChooseWhatIsPrinted();
    // Checked again after each frame, because debug mode may change during play.
    window.onFrameShown.Add(nullptr, ChooseWhatIsPrinted);
    window.SetIcon("app_icon");
    AudioDevice audio;
    // Subscribes before the application starts, so that the first scene is reported as well.
    if (reportScenes) ReportScenes(window);
    StartApplication();
    window.Run();
}

void Play(Program& program, bool reportScenes) {
    Preferences::Load();
    RequireReadableData();
    RunInWindow(program, reportScenes);
    // The same check as before the run, for data that turned out to be unreadable during play.
    RequireReadableData();
    // Asked only after the window's loop has returned, when play can add nothing more.
    if (UnsavedData::Since())
        throw SavingFailed("Nothing can be written to " + Files::PathOf(Folder::Persistent).string() +
                           " (is the disk full, or write-protected?). What you did last is lost.");
}

int RunUnseen(Program& program) {
    constexpr int kSeconds = 15, kFramesASecond = 10;
    int errors = 0;
    // Counts from before the preferences are loaded, so errors while loading also fail the run.
    const Subscription counting =
        Log::OnEntry().Add(nullptr, [&](const LogEntry& entry) { errors += entry.kind >= LogKind::Error; });
    Preferences::Load();
    RequireReadableData();
    Renderer& renderer = Renderer::OpenOffscreen();
    StartApplication();
    // At most 15 * 10 = 150 steps of 0.1 seconds each, fewer if the program wants to quit.
    for (int frame = 0; frame < kSeconds * kFramesASecond && !Program::WantsToQuit(); ++frame) {
        program.Step(1.0 / kFramesASecond);
        if (ApplovinGDPRDialog::IsActive()) Clock::SetTimeScale(1);  // nobody is there, and nobody else may accept
        renderer.Present();
    }
    // Comes before the counter is removed, so errors logged on quitting count too.
    program.AnnounceQuit();
    // The lambda refers to the local errors, so it must not outlive this function.
    Log::OnEntry().Remove(counting);
    RequireReadableData();
    std::puts(Format("After {0} seconds: scene {1}, {2} errors.", kSeconds, Scenes::CurrentName(), errors).c_str());
    const std::string& scene = Scenes::CurrentName();
    // Both are needed for success: no errors, and a scene that is the lobby or the game.
    return errors == 0 && (scene == Constants::nameLobbyScene || scene == Constants::nameGameHeartsScene) ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
    const std::string_view option = count > 1 ? words[1] : "";
    // The program's own name counts as one word. An empty option that is given explicitly is
    // refused like an unknown one.
    if (count > 2 || (count == 2 && option != "--no-window" && option != "--report-scenes")) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    const bool unseen = option == "--no-window";
    try {
        ProgramOptions options = HeartsOptions();
        options.longestGameStep = 0.2;
        // Declared before the program, so it is released after the program is gone, also when an
        // exception ends the block.
        const DataFolderLock lock(options.persistentFolder);
        Program program(options);
        Log::PrintFrom(LogKind::Warning);
        Http::SetTransport(Http::SendOverNetwork);
        if (unseen) return RunUnseen(program);
        Play(program, option == "--report-scenes");
        return 0;
    } catch (const SavingFailed& error) {
        Tell("Hearts couldn't save your game", error.what(), true);
        return 1;
    } catch (const std::exception& error) {
        // The unseen run reports on stderr alone, since it has to work without a display.
        Tell("Hearts can't start", error.what(), !unseen);
        return 1;
    }
}
