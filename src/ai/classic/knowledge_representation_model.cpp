/*
 * Holds the same facts twice: for each card the seats that may have it, and for each seat the
 * cards it may have. Adding and removing change both sides together, so questions can be put to
 * either. The history saves the card side only, and an undo builds the hands again from it.
 */
#include "ai/classic/knowledge_representation_model.h"

#include "engine/core.h"

using KRPlayerHand = KnowledgeRepresentationModel::KRPlayerHand;

bool KRPlayerHand::AddCard(CardNumber card) {
    if (listCardHand.Add(card)) return true;
    Log::Info("kr player hand already contains card id: " + DataOf(card).ID());
    return false;
}

// The copy is taken before the removal, so the answer names just the cards that were there and
// leaves out the rest of the mask.
CardNumbers KRPlayerHand::RemoveCards(CardBits cards) {
    const CardNumbers removed = listCardHand.Only(cards);
    listCardHand.RemoveAll(cards);
    return removed;
}

// Goes through `known`, which still lists played cards; those have no seat left and drop out here.
// The hand ends up in the order of `known`, whatever its order was before.
void KRPlayerHand::SetHandKnowledgeToCardKnowledge(const CardKnowledge& cardKnowledge) {
    RemoveAllCards();
    for (const CardNumber card : cardKnowledge.known)
        if (cardKnowledge.byNumber[card].DoesPlayerHaveCard(playerID)) AddCard(card);
}

const CardData* KRPlayerHand::GetCard(CardNumber card) const {
    if (HasCard(card)) return &DataOf(card);
    Log::Info("kr player hand does not contain card id: " + DataOf(card).ID());
    return nullptr;
}

std::vector<int> KRPlayerHand::GetSuits() const {
    std::vector<int> suits;
    for (int suit = 0; suit < kSuitCount; ++suit)
        if (listCardHand.CountOfSuit(suit) > 0) suits.push_back(suit);
    return suits;
}

void KnowledgeRepresentationModel::ResetKnowledge(int playerCount) {
    handKnowledge.clear();
    for (int seat = 0; seat < playerCount; ++seat) handKnowledge.emplace_back(seat);
    cardKnowledge = {};
}

bool KnowledgeRepresentationModel::AddCard(int seat, CardNumber card) {
    AddToCardKnowledge(seat, card);
    return handKnowledge.at(seat).AddCard(card);
}

bool KnowledgeRepresentationModel::AddToCardKnowledge(int seat, CardNumber card) {
    cardKnowledge.known.Add(card);
    return cardKnowledge.byNumber[card].AddPlayer(seat);
}

// Only what really left the hand is cleared on the card side, which keeps the two in agreement.
void KnowledgeRepresentationModel::RemoveCards(int seat, CardBits cards) {
    for (const CardNumber card : handKnowledge.at(seat).RemoveCards(cards)) RemoveFromCardKnowledge(seat, card);
}

void KnowledgeRepresentationModel::RemoveCardFromAllPlayers(CardNumber card) {
    for (int seat = 0; seat < std::ssize(handKnowledge); ++seat) RemoveCard(seat, card);
}

// Clearing first leaves this seat as the single holder, with a chance of 1. It also keeps AddCard
// from finding the card in the hand already and logging it.
void KnowledgeRepresentationModel::SetCardToPlayer(int seat, CardNumber card) {
    RemoveCardFromAllPlayers(card);
    AddCard(seat, card);
}

void KnowledgeRepresentationModel::UndoHandKnowledge() {
    if (cardKnowledgeHistory.empty()) return;
    cardKnowledge = cardKnowledgeHistory.back();
    cardKnowledgeHistory.pop_back();
    for (KRPlayerHand& hand : handKnowledge) hand.SetHandKnowledgeToCardKnowledge(cardKnowledge);
}

bool KnowledgeRepresentationModel::IsGuarenteedToHaveSuit(int seat, int suit) const {
    return std::ranges::any_of(GetCardsForPlayer(seat), [&](CardNumber card) {
        // A card is certain once a single seat is left for it. One that may be with seats 2 or 3
        // counts for neither.
        return SuitOf(card) == suit && cardKnowledge.byNumber[card].PlayerCount() == 1;
    });
}
