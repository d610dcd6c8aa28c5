/*
 * Turns the human's picks into moves. The base's check handlers call SwitchToPass or SwitchToPlay,
 * which first let the base work out a computer player's choice and then stack a state that listens
 * to the hand. That state submits the pick through onPassCards or onPlayCard and calls
 * SwitchToIdle, which pops it.
 */
#include "game/model/local_player_controller.h"

#include "analytics/analytics_manager.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/hearts_game_events.h"
#include "tutorial/tutorial_manager.h"

namespace {

using Bus = Hearts::NotificationManager;

const Template localPlayerController("Controllers/LocalPlayerController",
                                     [](SceneObject& root) { root.Add<LocalPlayerController>(); });

// A new player's second game shows whether they have learnt what to pass.
void EndSkillCheck(const std::vector<std::string>& passed) {
    TutorialManager* tutorial = GameHeartsManager::Tutorial();
    if (!tutorial || !tutorial->IsSkillCheckRound()) return;
    // The space keeps an ID from being found across the border of two others. "QS AS AH" counts as
    // correct, "QS AS 2H" doesn't.
    const std::string cards = Join(passed, " ");
    const bool isCorrect = Contains(cards, "QS") && Contains(cards, "AS") && Contains(cards, "AH");
    AnalyticsManager::SendAnalyticsSkillCheckRound(isCorrect, cards);
    tutorial->SetEndSkillCheckRound();
}

}  // namespace

void LocalPlayerState::OnEnter() {
    hand = player.Pawn().HandContainer();
    hand->onCardsSelected.Add(this, &LocalPlayerState::OnCardsSelected);
}

void LocalPlayerState::OnExit() {
    if (!hand) return;
    hand->SwitchToIdle();
    hand->onCardsSelected.RemoveOwner(this);
}

void LocalPlayerPassState::OnEnter() {
    // Emptied before listening starts, so that cards chosen in an earlier round can't be confirmed
    // in this one.
    passChoice.clear();
    LocalPlayerState::OnEnter();
    hand->SwitchToPass();
    Bus::AddObserverToEvent(HeartsGameEvents::OnPlayerPassConfirmed, this,
                            &LocalPlayerPassState::OnPlayerPassConfirmed);
}

void LocalPlayerPassState::OnExit() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnPlayerPassConfirmed, this,
                                 &LocalPlayerPassState::OnPlayerPassConfirmed);
    LocalPlayerState::OnExit();
}

void LocalPlayerPassState::OnCardsSelected(const CardList& cards) {
    passChoice = cards;
    Bus::PostGuarded(HeartsGameEvents::OnPlayerPassCardSelected, this, {static_cast<int>(cards.size())});
}

void LocalPlayerPassState::OnPlayerPassConfirmed(Sender, const EventArgs&) {
    const std::vector<std::string> cardIDs = CardIDs(passChoice);
    // A refusal keeps both the state and passChoice, so the next confirmation submits whatever is
    // selected by then.
    if (!player.onPassCards({player.PlayerID(), -1, cardIDs})) return;
    EndSkillCheck(cardIDs);
    player.SwitchToIdle();
}

void LocalPlayerPlayState::OnEnter() {
    LocalPlayerState::OnEnter();
    hand->SwitchToPlay();
}

// Only the front card counts, and it is tested against the whole hand. An empty or illegal pick
// returns early and leaves the state listening.
void LocalPlayerPlayState::OnCardsSelected(const CardList& cards) {
    if (cards.empty() || !player.Game().Rules().IsValidCardPlay(hand->Cards(), cards.front())) return;
    const std::string cardID = cards.front()->CardID();
    player.onPlayCard({player.PlayerID(), cardID});
    player.UpdateLastPlayedCard(cardID);
    player.SwitchToIdle();
}

// The base goes first and drops the check observers, so no later check can stack a state on the
// machine after its reset.
void LocalPlayerController::Uninitialize() {
    PlayerController::Uninitialize();
    stateMachine.Reset();
}

// Also called when a play check concerns another seat, so the stack may already be empty.
void LocalPlayerController::SwitchToIdle() { stateMachine.PopState(); }

void LocalPlayerController::SwitchToPass() {
    PlayerController::SwitchToPass();
    stateMachine.AdvanceState(passState);
}

void LocalPlayerController::SwitchToPlay() {
    PlayerController::SwitchToPlay();
    stateMachine.AdvanceState(playState);
}

void LocalPlayerController::UpdateLastPlayedCard(std::string cardPlayedID) {
    if (!cardPlayedID.empty()) lastCardPlayChoice = std::move(cardPlayedID);
}
