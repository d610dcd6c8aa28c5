/*
 * Plays a whole game between computer seats by stepping the program frame by frame, and reports
 * its scores and whatever went wrong. PlayHeadlessGame seeds the random numbers, makes a Referee,
 * then builds a HeadlessTable that starts the game. The Referee listens to the game's events and
 * error log, and counts the cards itself to compare with the points announced. The run stops when
 * the game has ended or a round takes too long.
 */
#include "game/engine/headless_game.h"

#include "game/engine/auto_hearts_game.h"
#include "game/model/player_controller.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/transitions/transition_factory.h"

namespace {

using Bus = Hearts::NotificationManager;

class RandomPlayerController : public PlayerController {
public:
    void SwitchToPass() override {
        std::vector<std::string> cardIDs = CardIDs(HandCards());
        _random.Shuffle(cardIDs);
        // The first cards of a shuffled hand are a random choice without repeats. The hand must
        // hold at least as many cards as are passed.
        cardIDs.resize(Game().Rules().PassCardCount());
        SubmitPass(std::move(cardIDs));
    }
    void SwitchToPlay() override {
        const CardList legal = Game().Rules().GetValidChoices(HandCards());
        SubmitPlay(legal.at(_random.Range(0, static_cast<int>(legal.size())))->CardID());
    }

private:
    RandomSource _random = Random::Fork();
};

// Registered under the path that SeatKindTemplate builds, so a setup can ask for the kind
// "random".
const Template randomSeat(SeatKindTemplate("random"), [](SceneObject& root) { root.Add<RandomPlayerController>(); });

// Counts for itself what the game should come to. It must hear each event before the game moves on from it, so it is
// made before the game is.
class Referee : public Trackable {
public:
    // RoundEndCommand posts one of the two end events for a round, not both, so OnRoundEnd counts
    // the last round once as well.
    Referee() {
        Log::OnEntry().Add(this, &Referee::OnLogged);
        Bus::AddObserverToEvent(HeartsGameEvents::OnCardsDealt, this, &Referee::OnCardsDealt);
        Bus::AddObserverToEvent(HeartsGameEvents::RoundEndEvent, this, &Referee::OnRoundEnd<RoundEndEventArgs>);
        Bus::AddObserverToEvent(HeartsGameEvents::GameEndEvent, this, &Referee::OnRoundEnd<GameEndEventArgs>);
    }

    bool IsOver() const { return _over; }
    bool IsStandingStill() const { return Clock::FrameCount() - _roundBegan > kLongestRound; }
    // report.rounds counts finished rounds, so after three of them a fault belongs to round 4.
    void Fault(std::string_view text) { report.faults.push_back(Format("round {0}: {1}", report.rounds + 1, text)); }

    GameReport report;

private:
    static constexpr int kLongestRound = 1000;  // frames; a round takes about one for each card

    void OnLogged(const LogEntry& entry) {
        // The finishing message is let through even when logged as an error, as it marks the
        // normal end.
        if (entry.kind >= LogKind::Error && entry.text != AutoHeartsGame::kFinishedMessage) Fault(entry.text);
    }

    void OnCardsDealt(Sender, const CardsDealtEventArgs&) {
        // A set drops repeats: four hands of 13 with one card dealt twice give 51, though each
        // hand has the right size.
        std::set<std::string> dealt;
        for (const Ref<PlayerPawn>& pawn : LevelInfo::Instance()->Players()) {
            const std::vector<std::string> hand = CardIDs(pawn->HandContainer().Cards());
            if (std::ssize(hand) != kRankCount) Fault(Format("a hand of {0} cards", hand.size()));
            dealt.insert(hand.begin(), hand.end());
        }
        if (std::ssize(dealt) != kCardCount) Fault(Format("{0} different cards were dealt", dealt.size()));
    }

    template <class Args>
    void OnRoundEnd(Sender, const Args& args) {
        // Counted from the won piles, so it must run before ResetDeckCommand empties them.
        const std::vector<int> points = CountRound();
        if (points != args.RoundPoints) Fault("the round's points are not those of the cards won");
        for (int seat = 0; seat < std::ssize(points); ++seat) {
            report.scores[seat] += points[seat];
            report.places[seat] = args.Placements[seat].Placement;
        }
        if (!std::ranges::equal(report.scores, args.GamePoints)) Fault("the scores are not the sums of the rounds");
        ++report.rounds;
        _roundBegan = Clock::FrameCount();
        // Decided by the type of the event: only GameEndEventArgs ends the run.
        _over = std::same_as<Args, GameEndEventArgs>;
    }

    // The queen of spades counts 13 and each heart 1, 26 in all. The total is checked before a
    // moon is turned over, as 26, 0, 0, 0 then becomes 0, 26, 26, 26 and adds up to 78.
    std::vector<int> CountRound() {
        constexpr int kAll = HeartsRules::ShootTheMoonScore;
        std::vector<int> points;
        int total = 0;
        for (const Ref<PlayerPawn>& pawn : LevelInfo::Instance()->Players()) {
            int won = 0;
            for (const Ref<Card>& card : pawn->TricksContainer().Cards())
                won += card->CardID() == kQueenOfSpades ? 13 : card->Suit().ID() == "H";
            points.push_back(won);
            total += won;
        }
        if (total != kAll) Fault(Format("{0} points were won", total));
        if (const auto shooter = std::ranges::find(points, kAll); shooter != points.end()) {
            ++report.moonShots[shooter - points.begin()];
            for (int& won : points) won = kAll - won;
        }
        return points;
    }

    std::int64_t _roundBegan = Clock::FrameCount();
    bool _over = false;
};

}  // namespace

HeadlessTable::HeadlessTable(const HeartsDataModel& model) : _root(SceneObject::Create("HeadlessTable")) {
    _root->Add<GameHeartsManager>().AIDifficultyInfo = model.Players().back().DifficultyLevel();
    _manager = _root->Add<GameInstanceManager>();
    _manager->Initialize();
    BuildTable(model.Players().front().IsHuman() ? FirstSeat::Human : FirstSeat::Computer, _root).Initialize();
    _manager->StartGame(GameRequest(model));
    // Comes after StartGame, because the setting belongs to the current game.
    _manager->CurrentGame()->TransitionFactory().skipTransitions = true;
}

HeadlessTable::~HeadlessTable() {
    if (!_root) return;
    // The game is ended while its manager still exists; the manager is a component of the root
    // destroyed next.
    _manager->EndGame(false);
    _root->Destroy();
}

std::string SeatKindTemplate(std::string_view kind) { return Format("Controllers/Kinds/{0}", kind); }

GameReport PlayHeadlessGame(Program& program, const GameSetup& setup) {
    HeartsDataModel model = GameInstanceManager::HeartsLocalGameData().Model();
    model.gameType = GameType::Auto;
    model.players.clear();
    for (const std::string& kind : setup.kinds) {
        if (!Templates::Has(SeatKindTemplate(kind))) throw std::invalid_argument("no kind of player called " + kind);
        model.players.push_back({.difficultyLevel = setup.difficulty, .controller = SeatKindTemplate(kind)});
    }

    // Before the table is built, since random seats fork their own source as they are made.
    Random::Seed(setup.seed);
    // Declared before the table, so it also outlives it and still listens while the table ends its
    // game.
    Referee referee;
    const HeadlessTable table(model);
    while (!referee.IsOver() && !referee.IsStandingStill()) program.Step(1.0 / 60);
    // The loop also stops for a round that takes too long, and the report must show that its
    // scores are unfinished.
    if (!referee.IsOver()) referee.Fault("the game stands still");
    return referee.report;
}
