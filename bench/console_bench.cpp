#include "bench.h"
#include "debug/debug_console.h"
#include "debug/debug_listener.h"
#include "debug/form.h"
#include "engine/input/input.h"
#include "engine/system/preferences.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/logging/log_managers.h"

namespace {

std::string NextLine() {
    static int count = 0;
    ++count;
    return Format("{0}: a line of the usual length, with an answer {{\"Balance\": {1}}}", count, count * 7919 % 1000);
}

// The wheel is turned to and fro over that tab's log, while ten lines arrive in each frame.
double ScrollingCost(const char* tab, std::size_t fullLength, void (*write)()) {
    const bench::ScratchHome home;
    Program program(home.Options());
    Renderer& renderer = bench::OpenWithoutRasteriser();
    Log::PrintFrom(LogKind::Error);
    Screen::Resize(kReferenceSize);
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    DebugListener::Start();
    for (int line = 0; line < 300; ++line) write();
    LocalUserSettings::SetLastSelectedTabPanel(tab);
    DebugConsole::Show();

    constexpr int kOpeningFrames = 30, kFrames = 600;
    std::vector<double> costs;
    for (int frame = 0; frame < kOpeningFrames + kFrames; ++frame) {
        Input::Wheel(kReferenceSize / 2, {0, frame / 20 % 2 == 0 ? 1.0f : -1.0f});
        const double writing = bench::Milliseconds([write] {
            for (int line = 0; line < 10; ++line) write();
        });
        const std::optional<double> cost = bench::DrawnFrameCost(program, renderer, 1.0 / 60);
        if (cost && frame >= kOpeningFrames) costs.push_back(writing + *cost);
    }
    if (SceneObject::Find<console::LogView>()->Text().size() < fullLength * 0.98 || costs.size() < kFrames / 2)
        throw std::runtime_error(Format("the tab {0} wasn't full, or didn't scroll", tab));
    return bench::Percentile(costs, 0.99);
}

const bench::Measurement consoleFrame("console_frame", [] {
    const double captured = ScrollingCost("Console", DebugListener::kMostCharacters, [] { Log::Info(NextLine()); });
    const double page = ScrollingCost("Feature logs", LogicLogManager::MAX_LENGTH, [] {
        LogicLogManager::Instance().AddGameLog(EnumFeatureType::service, NextLine());
    });
    bench::Report("console_frame_p99_ms", std::max(captured, page), "ms");
});

}  // namespace
