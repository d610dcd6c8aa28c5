#include "ai/classic/knowledge_representation_model.h"

#include "engine/core.h"

void KnowledgeRepresentationModel::ResetKnowledge(int playerCount) {
    handKnowledge.assign(playerCount, {});
    cardKnowledge = {};
}

bool KnowledgeRepresentationModel::AddCard(int seat, CardNumber card) {
    if (!handKnowledge.at(seat).Add(card)) {
        Log::Info("kr player hand already contains card id: " + DataOf(card).ID());
        return false;
    }
    cardKnowledge.known.Add(card);
    cardKnowledge.byNumber[card].AddPlayer(seat);
    return true;
}

void KnowledgeRepresentationModel::RemoveCards(int seat, CardBits cards) {
    KRPlayerHand& hand = handKnowledge.at(seat);
    for (const CardNumber card : hand.Only(cards)) cardKnowledge.byNumber[card].RemovePlayer(seat);
    hand.RemoveAll(cards);
}

void KnowledgeRepresentationModel::RemoveCardFromAllPlayers(CardNumber card) {
    for (int seat = 0; seat < std::ssize(handKnowledge); ++seat) RemoveCard(seat, card);
}

void KnowledgeRepresentationModel::SetCardToPlayer(int seat, CardNumber card) {
    RemoveCardFromAllPlayers(card);
    AddCard(seat, card);
}

void KnowledgeRepresentationModel::UndoHandKnowledge() {
    if (cardKnowledgeHistory.empty()) return;
    cardKnowledge = cardKnowledgeHistory.back();
    cardKnowledgeHistory.pop_back();
    for (int seat = 0; seat < std::ssize(handKnowledge); ++seat) {
        handKnowledge[seat] = {};
        for (const CardNumber card : cardKnowledge.known)
            if (cardKnowledge.byNumber[card].DoesPlayerHaveCard(seat)) handKnowledge[seat].Add(card);
    }
}

std::vector<int> KnowledgeRepresentationModel::GetSuitsForPlayer(int seat) const {
    std::vector<int> suits;
    for (int suit = 0; suit < kSuitCount; ++suit)
        if (GetCardsForPlayer(seat).CountOfSuit(suit) > 0) suits.push_back(suit);
    return suits;
}

int KnowledgeRepresentationModel::GetNumberOfSuits(int seat) const {
    return static_cast<int>(GetSuitsForPlayer(seat).size());
}

bool KnowledgeRepresentationModel::IsGuarenteedToHaveSuit(int seat, int suit) const {
    return std::ranges::any_of(GetCardsForPlayer(seat), [&](CardNumber card) {
        return SuitOf(card) == suit && cardKnowledge.byNumber[card].PlayerCount() == 1;
    });
}
