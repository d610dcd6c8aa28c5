#pragma once

#include <vector>

#include "ai/classic/card_numbers.h"

// One seat's view of who may hold which card.
class KnowledgeRepresentationModel {
public:
    // The seats that may hold one card; none once it is played.
    class KRCard {
    public:
        void AddPlayer(int seat) { players |= 1 << seat; }
        void RemovePlayer(int seat) { players &= ~(1 << seat); }
        bool DoesPlayerHaveCard(int seat) const { return players >> seat & 1; }
        int PlayerCount() const { return std::popcount(players); }
        float GetPercentagePlayerHasCard(int seat) const { return DoesPlayerHaveCard(seat) ? 1.f / PlayerCount() : 0; }

    private:
        std::uint8_t players = 0;
    };
    // The cards that one seat may hold.
    using KRPlayerHand = CardNumbers;

    KnowledgeRepresentationModel(int playerID, int playerCount) : playerID(playerID) { ResetKnowledge(playerCount); }

    int PlayerID() const { return playerID; }

    void ResetKnowledge(int playerCount);     // the history stays
    bool AddCard(int seat, CardNumber card);  // false, and a line in the log, if that was possible already
    void RemoveCards(int seat, CardBits cards);
    void RemoveCard(int seat, CardNumber card) { RemoveCards(seat, BitOf(card)); }
    void RemoveSuit(int seat, int suit) { RemoveCards(seat, BitsOfSuit(suit)); }
    void RemoveCardFromAllPlayers(CardNumber card);
    void SetCardToPlayer(int seat, CardNumber card);

    void SaveHandKnowledge() { cardKnowledgeHistory.push_back(cardKnowledge); }
    void UndoHandKnowledge();  // back to the last save, if there is one

    const KRPlayerHand& GetCardsForPlayer(int seat) const { return handKnowledge.at(seat); }
    int GetNumberOfCards(int seat) const { return GetCardsForPlayer(seat).size(); }
    std::vector<int> GetSuitsForPlayer(int seat) const;
    int GetNumberOfSuits(int seat) const;
    bool IsGuarenteedToHaveSuit(int seat, int suit) const;
    float GetPercentagePlayerHasCard(int seat, CardNumber card) const {
        return cardKnowledge.byNumber[card].GetPercentagePlayerHasCard(seat);
    }
    bool GetAnyPlayerHasCard(CardNumber card) const { return cardKnowledge.byNumber[card].PlayerCount() > 0; }

private:
    struct CardKnowledge {
        CardNumbers known;
        std::array<KRCard, kCardCount> byNumber;
    };

    int playerID;
    std::vector<KRPlayerHand> handKnowledge;  // by seat
    CardKnowledge cardKnowledge;
    std::vector<CardKnowledge> cardKnowledgeHistory;
};
