#include <cstdio>

#include "ai/ai_player_controller.h"
#include "bench.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "games.h"
#include "table/cards/card.h"

namespace bench {
namespace {

constexpr int kHardest = 12;

// Strength.

struct Standing {
    double place = 0, pointsPerHand = 0, moonPercent = 0;
};

Standing AgainstCompetentSeats(const std::string& kind, int difficulty, int games) {
    const GameSetup setup{.difficulty = difficulty, .kinds = {kind, "competent", "competent", "competent"}};
    double places = 0, points = 0, rounds = 0, moonShots = 0;
    for (const GameReport& report : PlayGames(setup, games)) {
        if (!report.faults.empty()) throw std::runtime_error(report.faults.front());
        places += report.places[0] + 1;
        points += report.scores[0];
        rounds += report.rounds;
        moonShots += report.moonShots[0];
    }
    return {places / games, points / rounds, 100 * moonShots / rounds};
}

// A figure that names no difficulty is for the hardest; that of the moon shots is the worst of all.
int Strength(const Arguments& arguments) {
    const int games = arguments.empty() ? 2000 : static_cast<int>(ParseInteger(arguments[0]).value_or(0));
    if (games < 1 || arguments.size() > 1) {
        std::fputs("usage: bench/strength [GAMES]\n", stderr);
        return 2;
    }
    Report("random_seat_avg_place", AgainstCompetentSeats("random", kHardest, games).place, "place");
    const Standing hardest = AgainstCompetentSeats("simple", kHardest, games);
    Report("simple_seat_avg_place", hardest.place, "place");
    Report("simple_seat_points_per_hand", hardest.pointsPerHand, "points");
    for (int difficulty = 1; difficulty <= kHardest; ++difficulty) {
        const Standing standing = difficulty == kHardest ? hardest : AgainstCompetentSeats("simple", difficulty, games);
        Report(Format("simple_seat_avg_place_difficulty_{0:D2}", difficulty), standing.place, "place");
    }
    double worst = 0;
    for (int difficulty = 1; difficulty <= kHardest; ++difficulty) {
        const double percent = AgainstCompetentSeats("high", difficulty, games).moonPercent;
        Report(Format("high_seat_moon_percent_difficulty_{0:D2}", difficulty), percent, "%");
        worst = std::max(worst, percent);
    }
    Report("high_seat_moon_percent", worst, "%");
    return 0;
}

// Thinking time.

Global<std::map<std::string, std::vector<double>>> decisionTimes;

// The human's seat thinks like a classic one at every turn, whatever the player does then.
class HumanStandIn : public PlayerController {
public:
    void SwitchToPass() override {
        PlayerController::SwitchToPass();
        SubmitPass(lastCardPassChoices);
    }
    void SwitchToPlay() override {
        PlayerController::SwitchToPlay();
        const CardList legal = Game().Rules().GetValidChoices(HandCards());
        SubmitPlay(legal.at(Random::Range(0, static_cast<int>(legal.size())))->CardID());
    }
};

template <class Seat>
class Timed : public Seat {
public:
    template <class... Args>
    explicit Timed(std::string kind, Args... args) : Seat(args...), _kind(std::move(kind)) {}

    void SwitchToPass() override {
        Time("pass", [this] { Seat::SwitchToPass(); });
    }
    void SwitchToPlay() override {
        Time(Seat::Game().LeadCard(this->playerID) ? "follow" : "lead", [this] { Seat::SwitchToPlay(); });
    }

private:
    void Time(std::string_view decision, auto decide) {
        const double taken = Milliseconds(decide);
        (*decisionTimes)[Format("{0}_{1}", _kind, decision)].push_back(taken);
    }

    std::string _kind;
};

const Template timedHuman(SeatKindTemplate("timed-human"),
                          [](SceneObject& root) { root.Add<Timed<HumanStandIn>>("human"); });
const Template timedCompetent(SeatKindTemplate("timed-competent"),
                              [](SceneObject& root) { root.Add<Timed<AIPlayerController>>("competent", true); });
const Template timedClassic(SeatKindTemplate("timed-classic"),
                            [](SceneObject& root) { root.Add<Timed<AIPlayerController>>("classic", false); });

// Each kind of decision of each kind of seat, and then the worst of those.
void MeasureDecisions() {
    const ScratchHome home;
    Program program(home.Options());
    Log::PrintNothing();
    GameSetup setup{.difficulty = kHardest, .kinds = {"timed-human", "timed-competent", "timed-classic", "competent"}};
    for (; setup.seed <= 60; ++setup.seed) PlayHeadlessGame(program, setup);

    double worst = 0;
    for (const auto& [decision, times] : *decisionTimes) {
        const double p99 = Percentile(times, 0.99);
        Report(Format("decision_{0}_p99_ms", decision), p99, "ms");
        worst = std::max(worst, p99);
    }
    Report("decision_p99_ms", worst, "ms");
}

const Command strength("strength", Strength);
const Measurement decisions("decisions", MeasureDecisions);

}  // namespace
}  // namespace bench
