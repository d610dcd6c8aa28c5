#include <cstdio>

#include "engagement/consent_dialogs.h"
#include "engine/audio/audio_device.h"
#include "engine/core.h"
#include "engine/draw/renderer.h"
#include "engine/system/data_folder.h"
#include "engine/system/http.h"
#include "engine/system/preferences.h"
#include "engine/window/window.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/launch_scene.h"

namespace {

constexpr const char* kUsage =
    "usage: hearts [OPTION]\n"
    "  --no-window     runs the first seconds without a display; fails unless they lead to the table without an error\n"
    "  --report-scenes prints the name of each scene as soon as it is on screen\n";

void ReportScenes(Window& window) {
    window.onFrameShown.Add(nullptr, [reported = std::string()]() mutable {
        if (reported == Scenes::CurrentName()) return;
        reported = Scenes::CurrentName();
        std::puts(reported.c_str());
        std::fflush(stdout);
    });
}

void SayWhyNot(const char* reason) { std::fprintf(stderr, "Hearts can't start: %s\n", reason); }

void RequireReadableData() {
    if (const auto& explanation = UnreadableData::Explanation()) throw std::runtime_error(*explanation);
}

// Debug mode can come with the login, or be switched on in play.
void ChooseWhatIsPrinted() { Log::PrintFrom(AppController::IsDebug() ? LogKind::Info : LogKind::Warning); }

void RunInWindow(Program& program, bool reportScenes) {
    Window window(program, "Hearts");
    ChooseWhatIsPrinted();
    window.onFrameShown.Add(nullptr, ChooseWhatIsPrinted);
    window.SetIcon("app_icon");
    AudioDevice audio;
    if (reportScenes) ReportScenes(window);
    StartApplication();
    window.Run();
}

int Play(Program& program, bool reportScenes) {
    Preferences::Load();
    if (!UnreadableData::Explanation()) RunInWindow(program, reportScenes);
    const auto& explanation = UnreadableData::Explanation();
    if (!explanation) return 0;
    SayWhyNot(explanation->c_str());
    // Whoever came by an icon has no terminal. The box doesn't break lines by itself.
    Window::ShowError("Hearts can't start", ReplaceAll(*explanation, "). ", ").\n"));
    return 1;
}

int RunUnseen(Program& program) {
    constexpr int kSeconds = 15, kFramesASecond = 10;
    int errors = 0;
    const Subscription counting =
        Log::OnEntry().Add(nullptr, [&](const LogEntry& entry) { errors += entry.kind >= LogKind::Error; });
    Preferences::Load();
    RequireReadableData();
    Renderer& renderer = Renderer::OpenOffscreen();
    StartApplication();
    for (int frame = 0; frame < kSeconds * kFramesASecond && !Program::WantsToQuit(); ++frame) {
        program.Step(1.0 / kFramesASecond);
        if (ApplovinGDPRDialog::IsActive()) Clock::SetTimeScale(1);  // nobody is there, and nobody else may accept
        renderer.Present();
    }
    program.AnnounceQuit();
    Log::OnEntry().Remove(counting);
    RequireReadableData();
    std::puts(Format("After {0} seconds: scene {1}, {2} errors.", kSeconds, Scenes::CurrentName(), errors).c_str());
    const std::string& scene = Scenes::CurrentName();
    return errors == 0 && (scene == Constants::nameLobbyScene || scene == Constants::nameGameHeartsScene) ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
    const std::string_view option = count > 1 ? words[1] : "";
    if (count > 2 || (count == 2 && option != "--no-window" && option != "--report-scenes")) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    try {
        ProgramOptions options = ProgramOptions::ForPlayer();
        options.longestGameStep = 0.2;
        const DataFolderLock lock(options.persistentFolder);
        Program program(options);
        Log::PrintFrom(LogKind::Warning);
        Http::SetTransport(Http::SendOverNetwork);
        return option == "--no-window" ? RunUnseen(program) : Play(program, option == "--report-scenes");
    } catch (const std::exception& error) {
        SayWhyNot(error.what());
        return 1;
    }
}
