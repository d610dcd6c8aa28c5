#include "bench.h"
#include "challenges/screens/challenges_dialog.h"
#include "engine/draw/renderer.h"
#include "engine/ui/button.h"
#include "foundation/core/constants.h"
#include "foundation/core/launch_scene.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/lobby_view.h"
#include "rest.h"
#include "returning_player.h"
#include "table/splash_load_screen.h"

namespace {

using bench::Measurement;

constexpr double kFrame = 1.0 / 60;

// Once a frame from the start of the application, until it says yes.
bool HasArrived() {
    if (Clock::RealTime() > 60) throw std::runtime_error("the start doesn't lead to the lobby");
    ChallengesDialog::displayCount = 1;  // or it would open over the lobby
    return SceneObject::Find<LobbyView>() && !*SplashLoadScreen::inst;
}

class Visit {
public:
    explicit Visit(const bench::ScratchHome& home) : _program(home.Options()) {
        Log::PrintFrom(LogKind::Error);
        Screen::Resize(kReferenceSize);
        bench::BecomeReturningPlayer();
        StartApplication();
        while (!HasArrived()) Frame();
        Watch(1);
    }

    std::optional<double> Frame() { return bench::DrawnFrameCost(_program, _renderer, kFrame); }
    // What each drawn frame cost, in milliseconds.
    std::vector<double> Watch(double seconds) {
        std::vector<double> costs;
        for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end;)
            if (const std::optional<double> cost = Frame()) costs.push_back(*cost);
        return costs;
    }

private:
    Program _program;
    Renderer& _renderer = bench::OpenWithoutRasteriser();
};

// Each frame on the way counts with what it cost, or with the time until the next one is due if that is more.
const Measurement toTable("lobby_to_table", [] {
    const bench::ScratchHome home;
    std::vector<double> runs;
    for (int run = 0; run < 5; ++run) {
        Visit visit(home);
        const Vec2 play = SceneObject::Find<LobbyView>()->playBtn->Object().ToScreen({});
        Input::PointerDown(play);
        Input::PointerUp(play);
        double& waited = runs.emplace_back();
        while (Scenes::CurrentName() != Constants::nameGameHeartsScene) {
            waited += std::max(kFrame * 1000, bench::Milliseconds([&] { visit.Frame(); }));
            if (waited > 30'000) throw std::runtime_error("PLAY doesn't lead to the table");
        }
    }
    bench::Report("lobby_to_table_ms", bench::Percentile(runs, 0.5), "ms");
});

// The worse of the lobby left to itself and a medal that opens a league.
const Measurement frame("lobby_frame", [] {
    const bench::ScratchHome home;
    Visit visit(home);
    const double alone = bench::Percentile(visit.Watch(8), 0.99);
    LeagueManager::AddMedals(1, LeagueManager::AddMedalSource::DifficultyPurchase);
    bench::Report("lobby_frame_p99_ms", std::max(alone, bench::Percentile(visit.Watch(4), 0.99)), "ms");
});

const Measurement rest(
    "lobby_rest", [] { bench::Report("lobby_rest_cpu_percent", bench::RestCpuPercent(HasArrived), "%"); },
    Measurement::OwnProcess);

}  // namespace
