/*
 * Gives one seat its pawn, its AI helpers and a part in the game's pass and play checks. A check
 * leads to SwitchToPass, SwitchToPlay or SwitchToIdle; the first two prefer a forced choice,
 * otherwise ask the classic AI, and leave the result in the last-choice fields. SubmitPass and
 * SubmitPlay send a move to the game and add a fallback. Initialize has to come first, as the
 * cards are reached through the pawn that it sets.
 */
#include "game/model/player_controller.h"

#include "ai/classic/classic_player.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "tutorial/tutorial_manager.h"

using Bus = Hearts::NotificationManager;

void PlayerController::Initialize(int seat, PlayerPawn& place, std::shared_ptr<KnowledgeRepresentationModel> knowledge,
                                  std::shared_ptr<AIReasoningSystem> reasoning,
                                  std::shared_ptr<AIRewardSystem> rewards) {
    playerID = seat;
    pawn = place;
    krModel = std::move(knowledge);
    reasoningSystem = std::move(reasoning);
    rewardSystem = std::move(rewards);

    place.HandContainer().Initialize();
    place.PlayContainer().Initialize();
    place.CollectContainer().Initialize();
    place.TricksContainer().Initialize();
    Bus::AddObserverToEvent(HeartsGameEvents::OnPassStateCheck, this, &PlayerController::OnPassStateCheck);
    Bus::AddObserverToEvent(HeartsGameEvents::OnPlayStateCheck, this, &PlayerController::OnPlayStateCheck);
    place.HandContainer().playerID = seat;
    place.Initialize();
}

// Both removals name the same event and method as in Initialize. Unlike the AI helpers, the pawn
// stays set.
void PlayerController::Uninitialize() {
    krModel = nullptr;
    reasoningSystem = nullptr;
    rewardSystem = nullptr;
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnPassStateCheck, this, &PlayerController::OnPassStateCheck);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnPlayStateCheck, this, &PlayerController::OnPlayStateCheck);
}

HeartsGame& PlayerController::Game() {
    HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) throw std::logic_error("no game is running");
    return *game;
}

// A pass check names no player, so each seat that hears it starts to pass, unless the round has no
// passing.
void PlayerController::OnPassStateCheck(Sender, const PassStateEventArgs& args) {
    if (args.ShouldShowPassUI && Game().PassThisRound()) {
        SwitchToPass();
    } else {
        SwitchToIdle();
    }
}

void PlayerController::OnPlayStateCheck(Sender, const PlayStateEventArgs& args) {
    // One check both ends the old turn and opens the new one: for player 2, seat 2 plays while
    // seats 0, 1 and 3 go idle.
    if (args.ShouldEnterPlayState && args.PlayerID == playerID) {
        SwitchToPlay();
    } else {
        SwitchToIdle();
    }
}

void PlayerController::SwitchToPass() {
    lastCardPassChoices = ForcedPass();
    if (lastCardPassChoices.empty()) lastCardPassChoices = classic::ChoosePass(Game(), *this);
}

void PlayerController::SwitchToPlay() {
    // Set before the event is posted, so that its observers can read the choice.
    lastCardPlayChoice = ForcedPlay();
    if (lastCardPlayChoice.empty()) lastCardPlayChoice = classic::ChoosePlay(Game(), *this);
    Bus::PostGuarded(HeartsGameEvents::OnPlayerSwitchToPlay, this, {});
    if (lastCardPlayChoice.empty()) Log::Error("AI choice bad");
}

void PlayerController::Disable() {
    // This call is virtual, so a deriving class leaves its own state before the cards are halted.
    SwitchToIdle();
    pawn->HandContainer().CancelTransition();
    pawn->PlayContainer().CancelTransition();
    pawn->TricksContainer().CancelTransition();
}

// The tutorial comes before the rule book. If its list is empty, SwitchToPass still turns to the
// classic AI.
std::vector<std::string> PlayerController::ForcedPass() const {
    TutorialManager* tutorial = GameHeartsManager::Tutorial();
    if (tutorial && tutorial->IsNeedCardForReceived(playerID)) return tutorial->GetCardForReceivedById(playerID);
    return CardIDs(Game().Rules().GetForcedCardsToPass(HandCards(), playerID));
}

std::string PlayerController::ForcedPlay() const {
    const Ref<Card> card = Game().Rules().GetForcedCardToPlay(HandCards(), playerID);
    return card ? card->CardID() : "";
}

void PlayerController::SubmitPass(std::vector<std::string> cardIDs) {
    lastCardPassChoices = std::move(cardIDs);
    if (onPassCards({playerID, -1, lastCardPassChoices})) return;
    // The fallback takes cards from the front of the hand: with a count of 3, the first three of
    // 13. The hand must hold at least that many, since resize would fill a shorter list with empty
    // IDs.
    lastCardPassChoices = CardIDs(HandCards());
    lastCardPassChoices.resize(Game().Rules().PassCardCount());
    onPassCards({playerID, -1, lastCardPassChoices});
}

void PlayerController::SubmitPlay(std::string cardID) {
    lastCardPlayChoice = std::move(cardID);
    if (onPlayCard({playerID, lastCardPlayChoice})) return;
    // Needs at least one valid choice for at(0) to return.
    lastCardPlayChoice = Game().Rules().GetValidChoices(HandCards()).at(0)->CardID();
    onPlayCard({playerID, lastCardPlayChoice});
}

const CardList& PlayerController::HandCards() const { return pawn->HandContainer().Cards(); }

bool PlayerController::HandContainerHaveThisCard(std::string_view cardID) const {
    return pawn->HandContainer().HaveThisCard(cardID);
}

bool PlayerController::HandContainerHaveThisSuit(std::string_view suitName) const {
    return pawn->HandContainer().HaveThisSuit(suitName);
}

bool PlayerController::PlayContainerHaveThisCard(std::string_view cardID) const {
    return pawn->PlayContainer().HaveThisCard(cardID);
}
