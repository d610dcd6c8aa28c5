#pragma once

#include "ai/classic/ai_table.h"

class AIStrategy;
class KnowledgeRepresentationModel;
class ProviderAISimulationTreeNode;

// One move of the search, with the trick as it stands after it; the root is the empty trick. Only the branch being
// walked exists, on the stack: nothing reads a tree once its leaves are scored.
class AISimulationTreeNode {
public:
    // Throws for a card that is its child already.
    [[nodiscard]] AISimulationTreeNode AddChild(CardNumber card, const AITable& table) {
        if (_children & BitOf(card)) throw std::invalid_argument("a second child for one card");
        AISimulationTreeNode child = *this;
        child._children = 0;
        _children |= BitOf(card);
        const CardNumber best = _cards[_winnerIndex];
        if (SuitOf(card) == SuitOf(best) && table.RankValue(card) >= table.RankValue(best)) child._winnerIndex = _size;
        child._cards[child._size++] = card;
        child._bits |= BitOf(card);
        child._points += table.Points(card);
        return child;
    }

    void RemoveChild(CardNumber card) { _children &= ~BitOf(card); }
    void ResetNodes() {}
    // Its children inherit it.
    void SetProviderAISimulationTreeNode(const ProviderAISimulationTreeNode& provider) { _provider = &provider; }

    const ProviderAISimulationTreeNode* Provider() const { return _provider; }
    CardBits Children() const { return _children; }
    bool BranchContainsCard(CardNumber card) const { return _bits & BitOf(card); }
    std::span<const CardNumber> GetAllCardsToRoot() const { return {_cards.data(), _size}; }  // the lead first
    CardBits Bits() const { return _bits; }
    int LeadSuit() const { return SuitOf(_cards[0]); }
    int WinnerIndex() const { return _winnerIndex; }
    int Points() const { return _points; }

private:
    const ProviderAISimulationTreeNode* _provider = nullptr;
    CardBits _bits = 0, _children = 0;
    std::array<CardNumber, AITable::SeatCount> _cards{};
    std::uint8_t _size = 0, _winnerIndex = 0;
    std::int16_t _points = 0;
};

// What one candidate card has scored.
class AISimulationRewardValue {
public:
    explicit AISimulationRewardValue(CardNumber card = 0) : card(card) {}

    void AddValue(float value) {
        totalValue += value;
        ++count;
    }
    CardNumber Card() const { return card; }
    int Count() const { return count; }
    float AverageValue() const { return count == 0 ? totalValue : totalValue / count; }

private:
    CardNumber card;
    float totalValue = 0;
    int count = 0;
};

// One decision of a classic seat: its situation, which the modifiers read, and the rewards of its candidate cards.
class AISimulationResult {
public:
    // The knowledge and the strategy must outlive it.
    AISimulationResult(AITable table, int leadPlayerID, int playerIDToSim, const KnowledgeRepresentationModel& krModel,
                       const AIStrategy& strategy, bool knowledgeCheat);

    const AITable& Table() const { return _table; }
    const KnowledgeRepresentationModel& KRModel() const { return *krModel; }
    int LeadPlayerID() const { return leadPlayerID; }
    int PlayerIDToSim() const { return playerIDToSim; }
    bool IsLeading() const { return leadPlayerID == playerIDToSim; }
    bool KnowledgeCheat() const { return knowledgeCheat; }
    // The hand in a pass, the legal cards in a play.
    const CardNumbers& CurrentChoices() const { return currentChoices; }
    int CurrentPoints(int seat) const { return _table.seats[seat].totalPoints; }
    int PlayerIDForTrickIndex(int index) const { return (leadPlayerID + index) % AITable::SeatCount; }
    int TrickIndexForPlayerID(int seat) const {
        return (seat - leadPlayerID + AITable::SeatCount) % AITable::SeatCount;
    }
    std::vector<int> GetPlayerIDsFollowing(int seat) const;  // in this trick

    void SetCurrentChoices(const CardNumbers& choices) { currentChoices = choices; }
    void CacheDataForPass(const CardNumbers& choices);
    void CacheDataForTrick(CardNumber card, const CardNumbers& choices);
    // The cards of the lead's suit that are still out. A full trick with none of them counts as impossible.
    void SetMissingCardsOfSuit(CardNumber leadCard);
    void AddMissingCardsOfSuit(CardNumber leadCard, const CardNumbers& cards);

    // Score the seat's own card by that leaf.
    void AddFinalTreeNodeForPass(CardNumber card, const AISimulationTreeNode& leaf);
    void AddFinalTreeNodeForPlay(CardNumber card, const AISimulationTreeNode& leaf);
    // The mean of the chances that each seat holds its card of the trick; those up to the seat's own are certain.
    float GetWeightForTrick(std::span<const CardNumber> trick) const;

    // From the lowest average to the highest. A card whose every trick was impossible is missing.
    std::vector<AISimulationRewardValue> GetSortedRewardValues() const;

private:
    static bool CompareRewardValues(const AISimulationRewardValue& a, const AISimulationRewardValue& b);
    void AddReward(CardNumber card, float reward);

    AITable _table;
    int leadPlayerID, playerIDToSim;
    const KnowledgeRepresentationModel* krModel;
    const AIStrategy* strategy;
    bool knowledgeCheat;

    CardNumbers currentChoices;
    CardBits missingCardsOfLeadSuit = 0;
    CardNumbers _scored;
    std::array<AISimulationRewardValue, kCardCount> rewardValues;
};
