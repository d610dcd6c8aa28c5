#pragma once

#include <utility>
#include <vector>

#include "ai/classic/card_numbers.h"

// One seat's view of who may hold which card.
class KnowledgeRepresentationModel {
public:
    // The seats that may hold one card; none once it is played.
    class KRCard {
    public:
        // False if that changes nothing.
        bool AddPlayer(int seat) { return SetPlayers(players | 1 << seat); }
        bool RemovePlayer(int seat) { return SetPlayers(players & ~(1 << seat)); }
        bool DoesPlayerHaveCard(int seat) const { return players >> seat & 1; }
        int PlayerCount() const { return std::popcount(players); }
        float GetPercentagePlayerHasCard(int seat) const { return DoesPlayerHaveCard(seat) ? 1.f / PlayerCount() : 0; }

    private:
        bool SetPlayers(std::uint8_t seats) { return std::exchange(players, seats) != seats; }

        std::uint8_t players = 0;
    };

    struct CardKnowledge {
        CardNumbers known;
        std::array<KRCard, kCardCount> byNumber;
    };

    // The cards that one seat may hold, in the order in which that became known.
    class KRPlayerHand {
    public:
        explicit KRPlayerHand(int playerID) : playerID(playerID) {}

        bool AddCard(CardNumber card);  // false, and a line in the log, if it is there already
        bool RemoveCard(CardNumber card) { return !RemoveCards(BitOf(card)).empty(); }
        // Both answer what they have removed.
        CardNumbers RemoveCards(CardBits cards);
        CardNumbers RemoveSuit(int suit) { return RemoveCards(BitsOfSuit(suit)); }
        void RemoveAllCards() { listCardHand = {}; }
        void SetHandKnowledgeToCardKnowledge(const CardKnowledge& cardKnowledge);

        int PlayerID() const { return playerID; }
        const CardNumbers& GetCards() const { return listCardHand; }
        bool HasCard(CardNumber card) const { return listCardHand.Contains(card); }
        const CardData* GetCard(CardNumber card) const;  // null, and a line in the log, if it isn't there
        std::vector<int> GetSuits() const;
        int GetNumberOfCards() const { return listCardHand.size(); }
        int GetNumberOfSuits() const { return static_cast<int>(GetSuits().size()); }

    private:
        int playerID;
        CardNumbers listCardHand;
    };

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

    const CardNumbers& GetCardsForPlayer(int seat) const { return handKnowledge.at(seat).GetCards(); }
    int GetNumberOfCards(int seat) const { return handKnowledge.at(seat).GetNumberOfCards(); }
    std::vector<int> GetSuitsForPlayer(int seat) const { return handKnowledge.at(seat).GetSuits(); }
    int GetNumberOfSuits(int seat) const { return handKnowledge.at(seat).GetNumberOfSuits(); }
    bool IsGuarenteedToHaveSuit(int seat, int suit) const;
    float GetPercentagePlayerHasCard(int seat, CardNumber card) const {
        return cardKnowledge.byNumber[card].GetPercentagePlayerHasCard(seat);
    }
    bool GetAnyPlayerHasCard(CardNumber card) const { return cardKnowledge.byNumber[card].PlayerCount() > 0; }

private:
    bool AddToCardKnowledge(int seat, CardNumber card);
    bool RemoveFromCardKnowledge(int seat, CardNumber card) { return cardKnowledge.byNumber[card].RemovePlayer(seat); }

    int playerID;
    std::vector<KRPlayerHand> handKnowledge;  // by seat
    CardKnowledge cardKnowledge;
    std::vector<CardKnowledge> cardKnowledgeHistory;
};
