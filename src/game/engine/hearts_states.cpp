/*
 * Runs the flow of a Hearts game as a stack of states, each queuing command groups that push, pop
 * or advance states. The game state pushes a round; the round deals, and the deal and the pass
 * each advance to the next state until a trick is up. The trick pushes a play for one seat at a
 * time, and each play pops back to it. A state that comes to the top again holds little memory of
 * where it was: its OnEnabled reads the hands, the piles and the current seat afresh and picks the
 * next step from them.
 */
#include "game/engine/hearts_states.h"

#include "engine/system/preferences.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/provider_manager.h"
#include "game/engine/flow_commands.h"
#include "game/model/save_manager.h"
#include "round/powerups/powerup_manager.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/view2d/card_2d.h"
#include "tutorial/tutorial_manager.h"

namespace {

using Bus = Hearts::NotificationManager;
using enum eHeartsGameStates;

// BeforePass is used as the pass state comes up, BeforePlay as a seat's turn begins, and AfterPlay
// once that seat's card has been found but before the commands for it are queued.
enum class Cue { BeforePass, BeforePlay, AfterPlay };

struct TutorialLine {
    int game;  // the first or the second scripted game
    Cue cue;
    int trick, seat;
    const char* text;
    // Holds the game for AfterPlay lines only. The callers for the other two cues drop the
    // returned value, though the message still carries it.
    float delay = 0;
    bool finger = false;
};

// The first entry that matches is the one posted, so a second entry with the same game, cue, trick
// and seat would not be reached.
constexpr TutorialLine kTutorialScript[] = {
    {1, Cue::BeforePass, 0, 0, "Play a card, and make sure to match the suit.", 0, true},
    {1, Cue::BeforePlay, 1, 2, "Play another card and be sure to match the suit that led.", 0, true},
    {1, Cue::BeforePlay, 4, 0, "No clubs? Play any card. There is no risk of taking any cards.", 0, true},
    {1, Cue::BeforePlay, 8, 3, "Avoid hearts and the Queen of Spades. Lowest score wins."},
    {1, Cue::BeforePlay, 13, 0, "Cards worth points can't be played on the first round."},
    {1, Cue::BeforePlay, 14, 0, "Because you played the highest card, you play first."},
    {1, Cue::AfterPlay, 0, 0, "Great job! The highest club card took the pile.", 2},
    {1, Cue::AfterPlay, 1, 0, "Take the fewest hearts to win.\nKeep avoiding cards!"},
    {1, Cue::AfterPlay, 2, 0, ""},
    {1, Cue::AfterPlay, 4, 0, "Avoid taking hearts cards.\nTry to give them to other players.", 0, true},
    {1, Cue::AfterPlay, 5, 0, ""},
    {1, Cue::AfterPlay, 7, 2, "The Queen of Spades is worth 13 points! Avoid collecting her.", 2},
    {1, Cue::AfterPlay, 8, 0, ""},
    {1, Cue::AfterPlay, 12, 0, "Fantastic job! You took 0 points and are the winner of this round!", 3},
    {1, Cue::AfterPlay, 14, 0, ""},
    {2, Cue::BeforePass, 0, 0, "Rounds start by passing 3 cards.\nPass high cards."},
    {2, Cue::BeforePlay, 0, 0, "Cards worth points can't be played on the first round."},
    {2, Cue::BeforePlay, 1, 0, "Because you played the highest card, you play first."},
    {2, Cue::BeforePlay, 2, 0, "Game ends when one player gets _GAME_END_SCORE_ hearts."},
    {2, Cue::AfterPlay, 2, 0, ""},
};

// Posts the line that a scripted game has for this moment, if any. Returns how long it holds the game.
float SayTutorialLine(Sender sender, Cue cue, int trick, int seat) {
    if (!GameInstanceManager::IsActiveGameTutorial()) return 0;
    const int game = GameInstanceManager::IsActiveGameFirstGame() ? 1 : 2;
    for (const TutorialLine& line : kTutorialScript) {
        if (line.game != game || line.cue != cue || line.trick != trick || line.seat != seat) continue;
        Bus::PostGuarded(HeartsGameEvents::OnTutorialMessage, sender,
                         {{line.text, line.delay, line.seat, line.finger}});
        // A line without a delay and no line at all both give 0, so a caller can't tell them
        // apart.
        return line.delay;
    }
    return 0;
}

bool IsRailsTutorial() {
    TutorialManager* tutorial = GameHeartsManager::Tutorial();
    return tutorial && tutorial->IsTutorialGame() && tutorial->IsNeedRailTutor();
}

// A save in gameState counts if its round is being loaded; one in passState counts if the game is
// being loaded and the rails tutorial doesn't need its own hands. Any other save state means a new
// deal.
bool IsDealSaved() {
    const SaveManager& save = SaveManager::Current();
    if (save.GetStateSaveGame() == SaveStateGame::gameState) return save.GetIsRoundLoadStateAndHaveSaveGame();
    return save.GetStateSaveGame() == SaveStateGame::passState && save.GetIsGameLoadState() && !IsRailsTutorial();
}

}  // namespace

void GameHeartsState::OnEnter() {
    Bus::AddObserverToEvent(HeartsGameEvents::OnStartNewRound, this, &GameHeartsState::OnStartNewRound);
}

void GameHeartsState::OnEnabled() {
    // The end score may have been lowered since a game was saved: such a game ends with the round that it resumes.
    if (game.IsGameOver() && !SaveManager::Current().GetIsGameLoadState()) return;
    // Here the tutorial start is queued instead of a round, and StartNewRound is left to the
    // OnStartNewRound event.
    if (GameInstanceManager::IsActiveGameFirstGame() && game.CurrentRound() == 0) {
        game.AddCommandGroup(TutorialStartCommand());
    } else {
        StartNewRound();
    }
}

void GameHeartsState::OnExit() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnStartNewRound, this, &GameHeartsState::OnStartNewRound);
}

// The round is advanced before Round is pushed, so that the round state makes its choice on the
// new round.
void GameHeartsState::StartNewRound() { game.AddCommandGroup(AdvanceToRoundCommand(), PushStateCommand(Round)); }

void RoundHeartsState::OnEnter() {
    Bus::AddObserverToEvent(HeartsGameEvents::OnRoundEndContinue, this, &RoundHeartsState::OnRoundEndContinue);
}

void RoundHeartsState::OnEnabled() {
    _continued = false;
    // Empty hands occur both before the deal and after the last trick, and HasDealt tells these
    // apart. With 13 cards each, 12 are left after the first trick, so another Trick is pushed; at
    // 0 the round end is queued.
    if (!game.AreHandsEmpty()) {
        game.AddCommandGroup(PushStateCommand(Trick));
    } else if (game.HasDealt()) {
        game.AddCommandGroup(RoundEndCommand());
    } else {
        game.AddCommandGroup(RoundStartCommand(), DealStartCommand(), PushStateCommand(Deal));
    }
}

void RoundHeartsState::OnExit() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnRoundEndContinue, this, &RoundHeartsState::OnRoundEndContinue);
}

void RoundHeartsState::OnRoundEndContinue(Sender, const EventArgs&) {
    // Accepts the event only when the round is on top and played out. One that comes earlier is
    // dropped, not remembered.
    if (!game.IsRoundActiveState() || !game.HasDealt() || !game.AreHandsEmpty()) return;
    // The exchange lets only the first event through, since a second would queue another pop of
    // Round. OnEnabled clears the flag again.
    if (!std::exchange(_continued, true)) game.AddCommandGroup(ResetDeckCommand(), PopStateCommand(Round));
}

void DealHeartsState::OnEnabled() {
    if (IsDealSaved()) {
        // The seat to move is restored at once, ahead of the queued commands. DealCommand isn't
        // used on this path, so no new hands are chosen.
        game.SetCurrentPlayerIndex(SaveManager::Current().GetCurrentPlayerIndex());
        game.AddCommandGroup(DealAfterLoad(), AdvanceToPassCommand());
    } else {
        game.AddCommandGroup(DealCommand(ChooseHands()), AdvanceToPassCommand());
    }
}

PlayerHands DealHeartsState::ChooseHands() const {
    TutorialManager* tutorial = GameHeartsManager::Tutorial();
    // A true IsRailsTutorial implies that the manager isn't null. If it has no hands to offer, the
    // deck is dealt as usual.
    if (IsRailsTutorial()) return tutorial->GetPlayerHands().value_or(GetPlayerHands());
    if (tutorial && tutorial->IsSkillCheckRound()) return tutorial->cardsForSkillCheckRound;
    return Preferences::GetInt(Constants::debugAlwaysBestCardsOnHand) == 1 ? GetBestCard() : GetPlayerHands();
}

// The deck keeps itself shuffled.
PlayerHands DealHeartsState::GetPlayerHands() const {
    PlayerHands hands;
    int dealt = 0;
    // Deals one card at a time round the table. With 4 players, cards 0, 4 and 8 go to seat 0 and
    // card 5 to seat 1, so 52 cards make 13 each.
    for (const Ref<Card>& card : game.LevelInfo().DeckContainer().Cards())
        hands[dealt++ % game.PlayerCount()].push_back(card->CardID());
    return hands;
}

PlayerHands DealHeartsState::GetBestCard() {
    // Together the four hands hold each of the 52 cards once, so an edit has to swap two cards
    // rather than replace one.
    return {{0, {"AC", "AH", "AS", "AD", "KC", "KD", "KH", "KS", "QC", "QH", "QD", "QS", "JH"}},
            {1, {"2C", "10S", "4C", "7D", "4H", "2S", "3H", "2H", "3S", "8C", "9D", "9S", "4D"}},
            {2, {"8S", "JC", "7C", "7S", "10H", "9H", "8D", "8H", "2D", "3C", "10C", "6H", "3D"}},
            {3, {"JD", "JS", "6C", "5C", "10D", "5S", "5H", "5D", "4S", "7H", "9C", "6D", "6S"}}};
}

void PassHeartsState::Initialize() {
    // Added in Initialize and not in OnEnabled because the event can arrive before this state is
    // up. If it were missed, IsReady could stay false for the whole round.
    Bus::AddObserverToEvent(HeartsGameEvents::OnContinueNonPassingRound, this,
                            &PassHeartsState::OnContinueNonPassingRound);
}

void PassHeartsState::Uninitialize() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnContinueNonPassingRound, this,
                                 &PassHeartsState::OnContinueNonPassingRound);
}

void PassHeartsState::OnEnabled() {
    sentPassCommand = false;
    // Passes left from an earlier round would satisfy the count in IsReady at once.
    game.PassCardCommands().clear();
    if (game.CurrentRound() == 1) SayTutorialLine(this, Cue::BeforePass, 0, HeartsGame::HumanPlayerIndex);
}

void PassHeartsState::OnUpdate(float) {
    if (!sentPassCommand && IsReady()) SendPassCommand();
}

// The flag is shared by the whole Card2D class, so it would outlast this state if a drag were cut
// off by the end of the pass.
void PassHeartsState::OnDisabled() { Card2D::staticIsOnBeginDrag = false; }

bool PassHeartsState::IsReady() const {
    if (game.PassThisRound()) return std::ssize(game.PassCardCommands()) == game.PlayerCount();
    const auto powerups = ProviderManager::GetManager<IPowerupManager>();
    const bool mayReDeal = powerups && powerups->IsUnlocked(PowerupType::ReDeal) &&
                           game.Model().GameType() != GameType::Auto && !GameInstanceManager::IsActiveGameTutorial() &&
                           !SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame();
    // Comparing round numbers needs no reset: a continue given in round 4 does not release round
    // 8.
    return !mayReDeal || _continuedRound == game.CurrentRound();
}

void PassHeartsState::SendPassCommand() {
    sentPassCommand = true;
    game.AddCommandGroup(PassToTrickCommand(PassCommand(game.PassCardCommands())), AdvanceToTrickCommand());
}

bool TrickHeartsState::IsTrickOver() const {
    return std::ranges::none_of(game.LevelInfo().Players(),
                                [](const Ref<PlayerPawn>& pawn) { return pawn->PlayContainer().Cards().empty(); });
}

int TrickHeartsState::GetTrickWinner(int trickWinnerValue) {
    const bool overridden = trickWinnerDebug >= 0 && AppController::IsDebug();
    // The override is used up only when it applies. After SetTrickWinnerDebug(2) in debug mode,
    // seat 2 takes one trick, the field returns to -1, and the next trick goes by
    // trickWinnerValue.
    trickWinner = overridden ? std::exchange(trickWinnerDebug, -1) : trickWinnerValue;
    return trickWinner;
}

void TrickHeartsState::OnEnabled() {
    // This must be asked before the seat, because after the last card there is still a current
    // player. The piles must be empty again when the next Trick is pushed, or it would end at
    // once.
    if (IsTrickOver()) {
        const int winner = GetTrickWinner(game.GetTrickWinner());
        Bus::PostGuarded(HeartsGameEvents::TrickEndFullInfoEventArgs, this, {winner, game.GetOtherCard2D(winner)});
        game.AddCommandGroup(TrickEndCommand(winner));
        game.AddCommandGroup(TrickCollectCommand(winner), PopStateCommand(Trick));
    } else if (game.CurrentPlayerIndex() == HeartsGame::HumanPlayerIndex) {
        game.AddCommandGroup({HeartsGame::undoTag}, PushPlayCommand());
    } else {
        game.AddCommandGroup(PushPlayCommand());
    }
}

void PlayHeartsState::OnEnabled() {
    played = false;
    // Has to come before OnPlayStart is posted, so that an old card isn't played again and a card
    // added by a listener during the post isn't wiped.
    game.PlayCardCommands().clear();
    SayTutorialLine(this, Cue::BeforePlay, game.CurrentTrick(), game.CurrentPlayerIndex());
    Bus::PostGuarded(HeartsGameEvents::OnPlayStart, this, {});
}

void PlayHeartsState::OnUpdate(float) {
    const int seat = game.CurrentPlayerIndex();
    const auto found = std::ranges::find(game.PlayCardCommands(), seat, &PlayCardCommand::PlayerID);
    if (played || found == game.PlayCardCommands().end()) return;
    played = true;

    // Built before the tutorial line is posted, because a listener that changed the list could
    // invalidate the iterator.
    PlayEndCommand play(*found);
    const float delay = SayTutorialLine(this, Cue::AfterPlay, game.CurrentTrick(), seat);
    std::vector<std::string> tags;
    if (seat == HeartsGame::HumanPlayerIndex) tags.emplace_back(HeartsGame::SaveTag);
    // The line's delay goes to the pop, so the next seat waits for it: in the first game, seat 0's
    // card in trick 0 gives a delay of 2.
    game.AddCommandGroup(std::move(tags), std::move(play), PopStateCommand(Play, delay));
}
