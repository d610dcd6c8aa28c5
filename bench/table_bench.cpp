#include <cstdlib>
#include <fstream>
#include <numeric>

#include "bench.h"
#include "engine/draw/renderer.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/core/launch_scene.h"
#include "game/engine/card_commands.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "lobby/lobby_view.h"
#include "rest.h"
#include "returning_player.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/splash_load_screen.h"
#include "table/view2d/card_2d.h"

namespace {

using Bus = Hearts::NotificationManager;
using bench::Measurement;

constexpr double kTapSeconds = 0.8, kLongestPlaySeconds = 900;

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

// Finds the way from the start of the application to the table, and plays there.
class Player {
public:
    explicit Player(double tapSeconds) : _tapSeconds(tapSeconds) {}

    // None until the table can be seen.
    static const HeartsGame* Game() { return *SplashLoadScreen::inst ? nullptr : GameInstanceManager::RunningGame(); }
    static bool IsToPlay() { return Game() && Game()->IsPlayersTurn(); }

    // Once a frame.
    void Act() {
        if (Clock::RealTime() > kLongestPlaySeconds) throw std::runtime_error("the game doesn't get on");
        if (!Game()) return LeaveLobby();
        if (Clock::RealTime() < _nextTap) return;
        _nextTap = Clock::RealTime() + _tapSeconds;
        if (const std::optional<Vec2> point = NextTap(*Game())) {
            Input::PointerDown(*point);
            Input::PointerUp(*point);
        }
    }

private:
    static void LeaveLobby() {
        if (const auto lobby = SceneObject::Find<LobbyView>()) lobby->playBtn->Click();
    }

    double _tapSeconds, _nextTap = 0;
};

void Start() {
    Log::PrintFrom(LogKind::Error);
    Screen::Resize(kReferenceSize);
    bench::BecomeReturningPlayer();
    StartApplication();
}

double Mean(const std::vector<double>& samples) {
    if (samples.empty()) throw std::invalid_argument("nothing was measured");
    return std::reduce(samples.begin(), samples.end()) / static_cast<double>(samples.size());
}

// A game's first round, from the end of the splash screen to the end of the score board. Returns what each drawn
// frame cost, in milliseconds.
std::vector<double> PlayRound(Program& program, Renderer& renderer, double frameSeconds) {
    Start();
    std::vector<double> costs;
    for (Player player(kTapSeconds); !Player::Game() || Player::Game()->CurrentRound() < 2; player.Act()) {
        const std::optional<double> cost = bench::DrawnFrameCost(program, renderer, frameSeconds);
        if (cost && Player::Game()) costs.push_back(*cost);
    }
    return costs;
}

const Measurement tableFrame("table_frame", [] {
    const bench::ScratchHome home;
    Program program(home.Options());
    const std::vector<double> costs = PlayRound(program, bench::OpenWithoutRasteriser(), bench::kFrame);
    bench::Report("table_frame_median_ms", bench::Percentile(costs, 0.5), "ms");
    bench::Report("table_frame_p99_ms", bench::Percentile(costs, 0.99), "ms");
});

// The mean of the frames drawn in three seconds of the player's first turn, when the hands are fullest.
const Measurement tableOverdraw("table_overdraw", [] {
    const bench::ScratchHome home;
    Program program(home.Options());
    Renderer& renderer = bench::OpenWithoutRasteriser();
    Start();
    for (Player player(kTapSeconds); !Player::IsToPlay(); bench::DrawnFrameCost(program, renderer, bench::kFrame))
        player.Act();
    std::vector<double> overdraws;
    for (const double end = Clock::RealTime() + 3; Clock::RealTime() < end;)
        if (bench::DrawnFrameCost(program, renderer, bench::kFrame)) overdraws.push_back(renderer.Overdraw());
    bench::Report("table_overdraw", Mean(overdraws), "times");
});

void MeasureTableRest() {
    Player player(kTapSeconds);
    const double percent = bench::RestCpuPercent([&] {
        if (!Player::IsToPlay()) player.Act();
        return Player::IsToPlay();
    });
    bench::Report("table_rest_cpu_percent", percent, "%");
}

// Game time between the events of play.
class Timekeeper : public Trackable {
public:
    struct Times {
        std::vector<double> round, computerCard, trickToLead;
    };

    explicit Timekeeper(Times& times) : _times(times) {
        Bus::AddObserverToEvent(HeartsGameEvents::OnRoundStartCheck, this, &Timekeeper::OnRoundStart);
        Bus::AddObserverToEvent(HeartsGameEvents::OnCardPlayed, this, &Timekeeper::OnCardPlayed);
        Bus::AddObserverToEvent(HeartsGameEvents::TrickEndEvent, this, &Timekeeper::OnTrickEnd);
    }

private:
    static void Lap(std::optional<double>& since, std::vector<double>& laps) {
        if (since) laps.push_back(Clock::GameTime() - *std::exchange(since, std::nullopt));
    }
    void OnRoundStart(Sender, const RoundStartUICheckEventArgs& args) {
        if (!args.ShouldShowRoundStartUI) return;
        Lap(_banner, _times.round);
        _banner = Clock::GameTime();
        _trickEnd.reset();
    }
    void OnCardPlayed(Sender, const CardPlayedEventArgs& args) {
        if (args.PlayCardCommand.PlayerID != HeartsGame::HumanPlayerIndex) Lap(_card, _times.computerCard);
        Lap(_trickEnd, _times.trickToLead);
        _card = Clock::GameTime();
    }
    void OnTrickEnd(Sender, const TrickEndEventArgs&) {
        _trickEnd = Clock::GameTime();
        _card.reset();
    }

    Times& _times;
    std::optional<double> _banner, _card, _trickEnd;
};

// Whole games of a player who answers at once. Cards and tricks are medians: some wait for a celebration.
const Measurement pace("round_seconds", [] {
    Timekeeper::Times times;
    for (int seed = 1; seed <= 6; ++seed) {
        const bench::ScratchHome home;
        Program program(home.Options(seed));
        const Timekeeper timekeeper(times);
        Start();
        for (Player player(0); !Player::Game() || !Player::Game()->IsGameOver(); player.Act())
            program.Step(bench::kFrame);
    }
    bench::Report("round_seconds", Mean(times.round), "s");
    bench::Report("computer_card_seconds", bench::Percentile(times.computerCard, 0.5), "s");
    bench::Report("trick_to_lead_seconds", bench::Percentile(times.trickToLead, 0.5), "s");
});

double ResidentMegabytes() {
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    throw std::runtime_error("can't read the size of this process");
}

// With this switch Mesa holds real textures in this process, but spares itself the minutes of filling the frames.
void MeasureMemory() {
    const bench::ScratchHome home;
    Program program(home.Options());
    setenv("LP_NO_RAST", "1", true);
    PlayRound(program, Renderer::OpenOffscreen(), 0.05);
    bench::Report("table_memory_mb", ResidentMegabytes(), "MB");
}

const Measurement tableRest("table_rest", MeasureTableRest, Measurement::OwnProcess);
const Measurement tableMemory("table_memory", MeasureMemory, Measurement::OwnProcess);

}  // namespace
