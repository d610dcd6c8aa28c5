/*
 * Plays Hearts without waiting for transitions or screens and tallies the outcome. Initialize
 * counts the game, adds the seats, registers the event handlers and pushes the Game state. The
 * round handlers post the continue events themselves, and the game-end handler updates the
 * statistics and asks for a replay. The results and the game count are static, so they carry over
 * from one game object to the next.
 */
#include "game/engine/auto_hearts_game.h"

#include "ai/classic/classic_player.h"
#include "game/engine/flow_commands.h"
#include "game/model/player_controller.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/transitions/transition_factory.h"

namespace {

using Bus = Hearts::NotificationManager;

// Each ID is followed by a bar, the last one too: two cards give "QS|2C|".
std::string Listed(const CardList& cards) {
    std::string text;
    for (const Ref<Card>& card : cards) text += card->CardID() + "|";
    return text;
}

}  // namespace

void AutoHeartsGame::Initialize(HeartsDataModel model, ::LevelInfo& levelInfo, CardList cards,
                                ::TransitionFactory& transitionFactory, HeartsRules& rules) {
    // Set before the base class initialises, so that whatever it starts already sees the flag.
    transitionFactory.skipTransitions = true;
    HeartsGame::Initialize(std::move(model), levelInfo, std::move(cards), transitionFactory, rules);
    // The game is counted before it is played: the first makes the count 1, and game 1001 is the
    // first to log the message.
    if (++*gameCount > totalGamesToSim) Log::Error(std::string(kFinishedMessage));
    for (int seat = 0; seat < PlayerCount(); ++seat) AddSeat();

    Bus::AddObserverToEvent(HeartsGameEvents::OnRoundStartCheck, this, &AutoHeartsGame::OnRoundStart);
    Bus::AddObserverToEvent(HeartsGameEvents::RoundEndEvent, this, &AutoHeartsGame::OnRoundEnd);
    Bus::AddObserverToEvent(HeartsGameEvents::GameEndEvent, this, &AutoHeartsGame::OnGameEnd);
    Bus::AddObserverToEvent(HeartsGameEvents::OnShootTheMoon, this, &AutoHeartsGame::OnShootTheMoon);
    Bus::AddObserverToEvent(HeartsGameEvents::TrickEndEvent, this, &AutoHeartsGame::OnTrickEnd);
    // Comes after the observers are registered, because the command runs inside this call and the
    // events that follow from it must find their handlers.
    AddCommandGroup(PushStateCommand(eHeartsGameStates::Game));
}

void AutoHeartsGame::Uninitialize() {
    HeartsGame::Uninitialize();
    for (const PlayerInfo& seat : PlayerInfos())
        if (seat.HasController()) seat.PlayerController().Object().Destroy();

    // Each observer added in Initialize needs its removal here, or events would still be sent to a
    // game that has ended.
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnRoundStartCheck, this, &AutoHeartsGame::OnRoundStart);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::RoundEndEvent, this, &AutoHeartsGame::OnRoundEnd);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::GameEndEvent, this, &AutoHeartsGame::OnGameEnd);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnShootTheMoon, this, &AutoHeartsGame::OnShootTheMoon);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::TrickEndEvent, this, &AutoHeartsGame::OnTrickEnd);
}

// The caller's flag and delay are ignored, so that no action waits.
void AutoHeartsGame::AddAction(Callback action, bool, float) { HeartsGame::AddAction(std::move(action), true, 0); }

void AutoHeartsGame::OnRoundStart(Sender, const RoundStartUICheckEventArgs& args) {
    if (!args.ShouldShowRoundStartUI) return;
    // The deck is activated before the continue event, so its observers find it active.
    LevelInfo().DeckContainer().Object().SetActive(true);
    Bus::PostGuarded(HeartsGameEvents::OnRoundStartContinue, this, {});
}

void AutoHeartsGame::OnRoundEnd(Sender, const RoundEndEventArgs&) {
    Bus::PostGuarded(HeartsGameEvents::OnRoundEndContinue, this, {});
}

void AutoHeartsGame::OnGameEnd(Sender, const GameEndEventArgs& args) {
    AutoGameResults& all = *results;
    // The casts keep the fraction: 50 points over 4 games give 12.5. The count is at least 1 here,
    // since Initialize has raised it.
    const auto perGame = [](int total) { return static_cast<float>(total) / static_cast<float>(*gameCount); };
    // The place is used as a zero-based index, and at() throws for one outside 0 to 3.
    ++all.totalPlacements.at(args.Placements.front().Placement);
    // The index is a seat for the scores but a place for the percentages: a place taken in 3 of 4
    // games shows 75.
    for (int i = 0; i < PlayerCount(); ++i) {
        all.scores[i] = args.GamePoints[i];
        all.totalScores[i] += args.GamePoints[i];
        all.averageScore[i] = perGame(all.totalScores[i]);
        all.totalPlacementsPercentages[i] = perGame(all.totalPlacements[i]) * 100;
    }
    // Must come last: the next game's Initialize raises the count by which the averages above are
    // divided.
    GameInstanceManager::Instance()->ReplayGame();
}

void AutoHeartsGame::OnShootTheMoon(Sender, const ShootTheMoonEventArgs& args) {
    const int seat = args.TrickWinner;
    ++results->shootTheMoonCount[seat];
    // A shot counts as intentional only if the seat's strategy at this moment is to shoot; any
    // other shot enters just the total.
    if (classic::CurrentStrategy(GetPlayerInfoByID(seat).PlayerController()) == AIStrategyType::ShootTheMoon)
        ++results->intentionalShootTheMoonCount[seat];
}

void AutoHeartsGame::OnTrickEnd(Sender, const TrickEndEventArgs& args) {
    const PlayerController& winner = GetPlayerInfoByID(args.TrickWinner).PlayerController();
    if (classic::CurrentStrategy(winner) == AIStrategyType::PreventShootTheMoon)
        ++results->preventShootTheMoonCount[args.TrickWinner];
    // Only seat 0 is logged, with the trick and the cards still in its hand.
    if (args.TrickWinner == 0 && std::ranges::count(args.TrickCards, kQueenOfSpades, &Card::CardID) > 0)
        Log::Info(Format("Player took QoS Trick: {0}, Hand {1}", Listed(args.TrickCards), Listed(winner.HandCards())));
}
