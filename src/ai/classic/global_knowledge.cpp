/*
 * Keeps the seats' models of who may hold which card in step with the table. A deal, pass or play
 * first saves all the models and then changes them, so one undo on each model takes back one
 * event. A deal starts them afresh, a pass settles cards for the two seats that saw them, and a
 * play narrows what the observers believe of the player's hand. Seat ids must run from 0, as the
 * loops count them.
 */
#include "ai/classic/global_knowledge.h"

#include "ai/classic/knowledge_representation_model.h"
#include "game/engine/hearts_game.h"
#include "game/model/player_controller.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/card.h"
#include "table/hearts_game_events.h"

GlobalKnowledge::GlobalKnowledge(HeartsGame& game) : _game(game) {
    using Bus = Hearts::NotificationManager;
    Bus::AddObserverToEvent(HeartsGameEvents::OnCardsDealt, this, &GlobalKnowledge::OnCardsDealt);
    Bus::AddObserverToEvent(HeartsGameEvents::OnCardsPassed, this, &GlobalKnowledge::OnCardsPassed);
    Bus::AddObserverToEvent(HeartsGameEvents::OnCardPlayed, this, &GlobalKnowledge::OnCardPlayed);
    Bus::AddObserverToEvent(HeartsGameEvents::OnReDealStarted, this, &GlobalKnowledge::OnReDealStarted);
}

// With four seats and a card dealt to seat 2, seat 2's model gets that seat alone, while seat 0's
// gets 1, 2 and 3, a chance of a third each. The save must come before the reset, or an undo would
// lead back to empty models.
void GlobalKnowledge::OnCardsDealt(Sender, const CardsDealtEventArgs& args) {
    SaveHandKnowledge();
    for (int observer = 0; observer < PlayerCount(); ++observer) Model(observer).ResetKnowledge(PlayerCount());
    for (const auto& [holder, cardIDs] : args.PlayerHands) {
        for (const std::string& cardID : cardIDs) {
            const CardNumber card = NumberOf(cardID);
            // All that an observer can tell is whether the card is its own.
            for (int observer = 0; observer < PlayerCount(); ++observer)
                for (int seat = 0; seat < PlayerCount(); ++seat)
                    if ((seat == observer) == (holder == observer)) Model(observer).AddCard(seat, card);
        }
    }
}

// Giver and receiver both know for certain where the card now is. For the other observers it has
// moved between two hands they can't see, so their models stay as they are.
void GlobalKnowledge::OnCardsPassed(Sender, const CardsPassedEventArgs& args) {
    SaveHandKnowledge();
    for (const PassCardCommand& pass : args.PassCommand.PassCardCommands)
        for (const int observer : {pass.ToPlayerID, pass.FromPlayerID})
            for (const std::string& cardID : pass.CardIDs)
                Model(observer).SetCardToPlayer(pass.ToPlayerID, NumberOf(cardID));
}

void GlobalKnowledge::OnCardPlayed(Sender, const CardPlayedEventArgs& args) {
    SaveHandKnowledge();
    const CardData& played = CardCatalog::Card(args.PlayCardCommand.CardID);
    const CardBits ruledOut = RuledOutBy(played, args.HeartsBroken);
    for (int observer = 0; observer < PlayerCount(); ++observer) {
        Model(observer).RemoveCards(args.PlayCardCommand.PlayerID, ruledOut);
        Model(observer).RemoveCardFromAllPlayers(played.Number());
    }
}

CardBits GlobalKnowledge::RuledOutBy(const CardData& played, bool heartsBroken) const {
    const HeartsRules& rules = _game.Rules();
    // The lead card must be on the table by the time of this call, also when the played card is
    // itself the lead.
    const CardData& lead = _game.LeadCard(_game.CurrentPlayerIndex())->CardData();
    const CardBits leadSuit = BitsOfSuit(lead.Suit().Number());
    if (played.CompareSuit(lead.Suit())) {
        const bool hadNoOtherLead =
            heartsBroken && played.CompareCard(lead) && !rules.GetPointCardCanBeLedAnyTime(played);
        // The complement of the led suit leaves the seat nothing but cards of that suit.
        return hadNoOtherLead ? ~leadSuit : 0;
    }

    // A seat that doesn't follow suit is void in it: a diamond on a club lead rules out all the
    // clubs. If the card also brings points on the first trick, the pointless cards of the other
    // suits go too.
    CardBits ruledOut = leadSuit;
    if (_game.IsFirstTrick() && rules.GetPointsForCard(played) > 0) {
        for (const CardData& card : CardCatalog::Cards())
            if (rules.GetPointsForCard(card) == 0) ruledOut |= BitOf(card.Number());
    }
    return ruledOut;
}

void GlobalKnowledge::OnReDealStarted(Sender, const ReDealStartedEventArgs& args) {
    for (const PlayerInfo& player : _game.PlayerInfos())
        player.SetCardsGlowing(args.FadeInDelay, args.FadeOutDelay, args.StepDelay, args.FadeDuration);
}

int GlobalKnowledge::PlayerCount() const { return _game.PlayerCount(); }

KnowledgeRepresentationModel& GlobalKnowledge::Model(int seat) const {
    return *_game.GetPlayerInfoByID(seat).PlayerController().KRModel();
}

void GlobalKnowledge::SaveHandKnowledge() const {
    for (int seat = 0; seat < PlayerCount(); ++seat) Model(seat).SaveHandKnowledge();
}
