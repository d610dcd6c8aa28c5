#pragma once

#include "ai/classic/ai_simulation_result.h"

// Scores a seat's candidate cards into a result, which says who decides and what that seat knows. It looks no further
// than the end of the present trick.
class AISimulationSystem {
public:
    // The cards that one seat may play at one point of the search.
    struct FilteredKnowledge {
        int PlayerID = -1;
        CardNumbers Cards;
    };
    using Knowledge = std::vector<FilteredKnowledge>;  // in the order of play

    // A leader with more cards than this searches one sampled deal, not all that it can't rule out.
    static constexpr int reduceKnowledgeThreshold = 6;

    // Without a provider it has one of its own.
    explicit AISimulationSystem(std::shared_ptr<ProviderAISimulationTreeNode> provider = nullptr);
    const ProviderAISimulationTreeNode& Provider() const { return *providerAISimulationTreeNode; }

    // Each card of the hand, once.
    void SimulatePass(AISimulationResult& result) const;
    // Each legal card, for every way in which the trick may be completed.
    void SimulateTrick(AISimulationResult& result) const;

    // Gives each card that several seats may hold to one of them, at random but within what hand sizes dictate.
    static Knowledge ReduceFilteredKnowledge(Knowledge knowledge, int currentHandSize, int maxHandSize);
    // The entries that are still uncertain: those with neither one card nor a hand's worth.
    static Knowledge GetNonReducedKnowledge(Knowledge knowledge, int handSize);
    static bool AllHandsAtSize(const Knowledge& knowledge, int handSize);
    static const FilteredKnowledge* GetKnowledgeForPlayer(const Knowledge& knowledge, int playerID);  // or null

private:
    static Knowledge FilterByCardsPlayed(const AISimulationResult& result);
    static FilteredKnowledge GetFilteredKnowledgeForLeadPlay(const Knowledge& knowledge, const AITable& table);
    static Knowledge GetFilteredKnowledgeAfterLeadPlay(const Knowledge& knowledge, CardNumber leadCard,
                                                       const AISimulationResult& result);
    // `simulatedCard` is the deciding seat's own, from its turn on.
    static void Simulate(AISimulationResult& result, CardNumber simulatedCard,
                         std::span<const FilteredKnowledge> remainingHands, AISimulationTreeNode node);

    std::shared_ptr<ProviderAISimulationTreeNode> providerAISimulationTreeNode;
    Knowledge debugFilteredKnowledge;  // stays empty
};
