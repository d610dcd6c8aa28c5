#include <cstdlib>
#include <fstream>

#include "bench.h"
#include "engine/draw/renderer.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/core/launch_scene.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/splash_load_screen.h"
#include "table/view2d/card_2d.h"

namespace {

constexpr double kTapSeconds = 0.8, kLongestRoundSeconds = 300;

// The middle of a button, or the corner of a card that shows in the fan.
std::optional<Vec2> NextTap(const HeartsGame& game) {
    for (const Ref<Label>& label : SceneObject::FindAll<Label>()) {
        const SceneObject& object = label->Object();
        if ((label->Text() == "PASS 3/3" || label->Text() == "CONTINUE") && object.GetAbove<Button>()->AcceptsInput())
            return object.ToScreen(object.LocalRect().Centre());
    }
    if (!game.IsPassActiveState() && !game.IsPlayersTurn()) return std::nullopt;
    const CardList& hand = game.Pawn(HeartsGame::HumanPlayerIndex).HandContainer().Cards();
    for (const Ref<Card>& card : game.IsPlayersTurn() ? game.Rules().GetValidChoices(hand) : hand) {
        const SceneObject& object = card->card2D->Object();
        if (!card->card2D->IsSelectedInPassPhase()) return object.ToScreen(object.LocalRect().At({0.17f, 0.8f}));
    }
    return std::nullopt;
}

// A new player's first round, from the end of the splash screen to the end of the score board. Returns what each frame
// cost, in milliseconds.
std::vector<double> PlayRound(Program& program, Renderer& renderer, double frameSeconds) {
    const auto frame = [&] {
        if (Clock::RealTime() > kLongestRoundSeconds) throw std::runtime_error("the round doesn't end");
        program.Step(frameSeconds);
        renderer.Present();
    };
    Log::PrintFrom(LogKind::Error);
    Screen::Resize(kReferenceSize);
    StartApplication();
    while (!GameInstanceManager::RunningGame() || *SplashLoadScreen::inst) frame();

    const HeartsGame& game = *GameInstanceManager::RunningGame();
    std::vector<double> costs;
    for (double lastTap = 0; game.CurrentRound() < 2;) {
        if (Clock::RealTime() > lastTap + kTapSeconds) {
            lastTap = Clock::RealTime();
            if (const std::optional<Vec2> point = NextTap(game)) {
                Input::PointerDown(*point);
                Input::PointerUp(*point);
            }
        }
        costs.push_back(bench::Milliseconds(frame));
    }
    return costs;
}

const bench::Measurement tableFrame("table_frame", [] {
    const bench::ScratchHome home;
    Program program(home.Options());
    const std::vector<double> costs = PlayRound(program, bench::OpenWithoutRasteriser(), 1.0 / 60);
    bench::Report("table_frame_median_ms", bench::Percentile(costs, 0.5), "ms");
    bench::Report("table_frame_p99_ms", bench::Percentile(costs, 0.99), "ms");
});

double ResidentMegabytes() {
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    throw std::runtime_error("can't read the size of this process");
}

// With this switch Mesa holds real textures in this process, but spares itself the minutes of filling the frames.
const bench::Command memoryAfterRound("memory_after_round", [](const bench::Arguments&) {
    const bench::ScratchHome home;
    Program program(home.Options());
    setenv("LP_NO_RAST", "1", true);
    PlayRound(program, Renderer::OpenOffscreen(), 0.05);
    bench::Report("table_memory_mb", ResidentMegabytes(), "MB");
    return 0;
});

// In a process of its own, which no other measurement has made larger.
const bench::Measurement tableMemory("table_memory", [] {
    if (std::system("/proc/$PPID/exe memory_after_round") != 0) throw std::runtime_error("no memory was measured");
});

}  // namespace
