/*
 * Carries out and reverses the moves of cards between deck, hands, table and tricks, and the
 * blocking of points. Commands keep card IDs and seat numbers and look up the cards when they run.
 * Dealing, passing and playing can animate on the first run, while a redo snaps the cards into
 * place. The changes are made before the matching event is posted, so observers are told of a
 * state that has already been set.
 */
#include "game/engine/card_commands.h"

#include "ai/classic/classic_player.h"
#include "engine/ui/canvas.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/card_moves.h"
#include "game/engine/hearts_game.h"
#include "game/model/player_controller.h"
#include "game/model/save_manager.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/level_info.h"

#include "table/game_hearts_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"
#include "table/view2d/user_hand_2d.h"

namespace {

using Bus = Hearts::NotificationManager;

Hand& HandOf(const HeartsGame& game, int seat) { return game.Pawn(seat).HandContainer(); }

bool IsHuman(const HeartsGame& game, int seat) { return game.PlayerInfos().at(seat).IsHuman(); }

// All cards come from the deck, and only a human's are dealt with the flipping transition.
void DealTo(const HeartsGame& game, int seat, const std::vector<std::string>& cardIDs, float startDelay) {
    const TransitionFactory& moves = game.TransitionFactory();
    HandOf(game, seat)
        .AddCards(game.LevelInfo().DeckContainer(), game.CardsOf(cardIDs),
                  IsHuman(game, seat) ? moves.GetDealTransitionFlip() : moves.GetDealTransitionNoFlip(), startDelay);
}

// A resumed round is laid out unseen.
void HideCardsForASecond(const Ref<CanvasGroup>& layer) {
    if (!layer) return;
    layer->alpha = 0;
    const auto show = [layer] { layer->alpha = 1; };
    Timers::After(layer.Get(), 1, show, TimeBase::Game);
}

// The human's cards lie in `humanHolder`, before and after.
void SwapHands(HeartsGame& game, CardContainer& humanHolder, const PlayerHands& hands) {
    // Lets the human's cards lie somewhere other than the seat's hand, while the other seats use
    // their own.
    const auto holder = [&](int seat) -> CardContainer& {
        return seat == HeartsGame::HumanPlayerIndex ? humanHolder : HandOf(game, seat);
    };
    // Every holder is emptied into the deck before anything is dealt out, since a seat's new hand
    // may contain cards that another seat held.
    for (const PlayerInfo& seat : game.PlayerInfos()) {
        seat.PlayerController().SwitchToIdle();
        SnapTo(game.LevelInfo().DeckContainer(), holder(seat.ID()).Cards());
    }
    for (const auto& [seat, cardIDs] : hands) SnapTo(holder(seat), game.CardsOf(cardIDs));
    // Passes collected so far name cards of the old hands, so they can't be kept.
    game.PassCardCommands().clear();
}

}  // namespace

void DealCommand::Do(HeartsGame& game, bool redo) {
    const StyleCards2D& style = SOController::inst().styleCards2D;
    // Computers are dealt to first, then humans, each group with its own clock. With a step of
    // 0.1, three computers start at 0, 0.1 and 0.2, and the human starts at timeWaitDealForHuman.
    for (const bool humans : {false, true}) {
        float startDelay = humans ? style.timeWaitDealForHuman : 0;
        for (const auto& [seat, cardIDs] : PlayerHands) {
            if (IsHuman(game, seat) != humans) continue;
            if (redo) {
                SnapTo(HandOf(game, seat), game.CardsOf(cardIDs));
            } else {
                DealTo(game, seat, cardIDs, startDelay);
            }
            startDelay += style.timeDelayOnStartCardsDeal;
        }
    }
    // Posted on a redo too, because observers need the hands however the cards got there.
    Bus::PostGuarded(HeartsGameEvents::OnCardsDealt, this, {PlayerHands});
}

void DealCommand::Undo(HeartsGame& game) {
    CardContainer& deck = game.LevelInfo().DeckContainer();
    for (const auto& [seat, cardIDs] : PlayerHands) SnapTo(deck, HandOf(game, seat).Cards());
    deck.ResetCardPositions();
    classic::UndoHandKnowledge(game);
}

void DealAfterLoad::Do(HeartsGame& game, bool) {
    const SaveManager& save = SaveManager::Current();
    // The flags are restored before the deal is announced, so observers of OnCardsDealt can
    // already rely on them.
    game.SetIsHeartsBroken(save.GetIsHeartsBroken());
    game.SetHasMoonBeenShot(save.GetShootTheMoon());
    // Without a manager there is no layer to hide and no timer to set, but the table is still
    // restored.
    if (const auto root = GameHeartsManager::Instance()) {
        HideCardsForASecond(root->canvasGroupAll2d);
        root->roundAndGameTimer.SetRoundTime(save.GetRoundTime());
    }

    for (PlayerInfo& seat : game.PlayerInfos()) {
        const PlayerContainers& saved = save.GetPlayerContainerById(seat.ID());
        // Tricks already won go straight to their container without a transition; the hands follow
        // with no delay between seats.
        if (!saved.tricksContainer.empty())
            game.Pawn(seat.ID()).TricksContainer().AddCards(game.LevelInfo().DeckContainer(),
                                                            game.CardsOf(saved.tricksContainer), nullptr);
        DealTo(game, seat.ID(), saved.handContainer, 0);
        seat.RestoreScores(saved.scoreOnRound, saved.scoreOnGame);
    }
    // Announces only the cards still in hand, not those in the tricks.
    Bus::PostGuarded(HeartsGameEvents::OnCardsDealt, this,
                     {save.GetDictionaryCardsPlayerByTypeContainer(TypeContainer::handContainer)});
}

void PassCardCommand::Do(HeartsGame& game, bool redo) {
    // Both IDs must be real seats by now; a receiver of -1 has to be filled in before the command
    // runs.
    Hand& passer = HandOf(game, FromPlayerID);
    Hand& receiver = HandOf(game, ToPlayerID);
    const CardList cards = game.CardsOf(CardIDs);
    receiver.ResetCardPositions();

    // The sender is tested first, so a human's own pass uses the sending transition. A pass
    // between two computers snaps even on the first run, and the receiving event belongs to the
    // first run alone.
    if (!redo && IsHuman(game, FromPlayerID)) {
        receiver.AddCards(passer, cards, game.TransitionFactory().GetSendPassTransition());
    } else if (!redo && IsHuman(game, ToPlayerID)) {
        receiver.AddCards(passer, cards, game.TransitionFactory().GetReceivePassTransition());
        Bus::PostGuarded(HeartsGameEvents::HumanTakeCardsOnPassEventArgs, this, {cards});
    } else {
        SnapTo(receiver, cards);
    }
}

void PassCardCommand::Undo(HeartsGame& game) {
    SnapTo(HandOf(game, FromPlayerID), game.CardsOf(CardIDs));
    HandOf(game, FromPlayerID).ResetCardPositions();
}

void PassCommand::Do(HeartsGame& game, bool redo) {
    // Each pass moves only the cards it names, so a seat that has just received cards doesn't hand
    // them on. The event follows once all the hands are complete.
    for (PassCardCommand& pass : PassCardCommands) pass.Do(game, redo);
    Bus::PostGuarded(HeartsGameEvents::OnCardsPassed, this, {*this});
}

void PassCommand::Undo(HeartsGame& game) {
    for (PassCardCommand& pass : PassCardCommands) pass.Undo(game);
    classic::UndoHandKnowledge(game);
}

void PlayCardCommand::Do(HeartsGame& game, bool redo) {
    Hand& hand = HandOf(game, PlayerID);
    CardContainer& table = game.Pawn(PlayerID).PlayContainer();
    // at() throws if the ID isn't in the deck.
    const Ref<Card> card = game.Deck().at(CardID);
    const bool human = IsHuman(game, PlayerID);

    if (redo) {
        SnapTo(table, {card});
        // A redo relies on what the first run recorded instead of judging the card again, and
        // doesn't repeat the events for broken hearts or the queen.
        if (WasHeartsBrokenThisTrick) game.SetIsHeartsBroken(true);
    } else {
        const TransitionFactory& moves = game.TransitionFactory();
        table.AddCard(hand, card, human ? moves.GetLocalPlayTransition() : moves.GetOpponentPlayTransition());
        // The queen of spades is handled first because she carries points too, and would otherwise
        // count as breaking hearts.
        if (CardID == kQueenOfSpades) {
            Bus::PostGuarded(HeartsGameEvents::BrokenSpadeQueenEvent, this, {PlayerID, CardID});
        } else if (!game.IsHeartsBroken() && game.Rules().GetPointsForCard(card->CardData()) > 0) {
            game.SetIsHeartsBroken(true);
            // Remembered so that Undo and redo change the game's flag only for the card that first
            // broke hearts.
            WasHeartsBrokenThisTrick = true;
            Bus::PostGuarded(HeartsGameEvents::OnHeartsBroken, this, {PlayerID, &card->CardData()});
            NotificationManager::PostNotification(this, StatisticEventsHolder::PlayerBreakHeartsPlayed, human);
        }
    }

    hand.ResetCardPositions();
    Bus::PostGuarded(HeartsGameEvents::OnCardPlayed, this, {*this});
    if (human) NotificationManager::PostNotification(this, StatisticEventsHolder::PlayCardNotification, CardID);
    // Runs on a redo as well, since the hand has changed either way. Both the manager and its 2D
    // hand may be absent.
    if (const auto root = GameHeartsManager::Instance(); root && root->userHand2D) root->userHand2D->OnCardsChanged();
}

void PlayCardCommand::Undo(HeartsGame& game) {
    // If 5H broke hearts and 9H came later, undoing 9H leaves them broken; only undoing 5H clears
    // the flag.
    if (WasHeartsBrokenThisTrick) game.SetIsHeartsBroken(false);
    classic::UndoHandKnowledge(game);
    SnapTo(HandOf(game, PlayerID), {game.Deck().at(CardID)});
    HandOf(game, PlayerID).ResetCardPositions();
}

void BlockPointsCommand::Do(HeartsGame& game, bool) {
    // Blocking 5 points adds -5, and Undo adds the same 5 back. Nothing is animated, so a redo is
    // no different.
    game.GetPlayerInfoByID(HeartsGame::HumanPlayerIndex).AddToCurrentGameScore(-PointsBlocked);
}

void BlockPointsCommand::Undo(HeartsGame& game) {
    game.GetPlayerInfoByID(HeartsGame::HumanPlayerIndex).AddToCurrentGameScore(PointsBlocked);
}

void GoldenHandCommand::Do(HeartsGame& game, bool redo) {
    CardContainer& hand = HandOf(game, HeartsGame::HumanPlayerIndex);
    // On the first run the human's cards must already lie in the golden-hand container, which is
    // emptied and refilled; a redo works on the ordinary hand.
    SwapHands(game, redo ? hand : game.LevelInfo().GoldenHandContainer(), PlayerHandsAfter);
    Bus::PostGuarded(HeartsGameEvents::OnCardsDealt, this, {PlayerHandsAfter});
    if (redo) {
        // A redo colours the cards here and doesn't report the golden hand as used a second time.
        for (const Ref<Card>& card : hand.Cards()) card->SetColourGold();
    } else {
        Bus::PostGuarded(HeartsGameEvents::GoldenHandUsedEvent, this, {});
    }
}

void GoldenHandCommand::Undo(HeartsGame& game) {
    SwapHands(game, HandOf(game, HeartsGame::HumanPlayerIndex), PlayerHandsBefore);
    // Covers all cards, not just the human's, because the swap may have sent the gold ones to any
    // seat.
    for (const Ref<Card>& card : game.Cards()) card->SetColourSuit();
    // The seats must know their hands before they choose from them.
    Bus::PostGuarded(HeartsGameEvents::OnCardsDealt, this, {PlayerHandsBefore});
    // SwapHands left the controllers idle. In a round with passing they must choose again, as
    // their collected passes were cleared; otherwise they stay idle.
    if (!game.PassThisRound()) return;
    for (const PlayerInfo& seat : game.PlayerInfos()) seat.PlayerController().SwitchToPass();
}
