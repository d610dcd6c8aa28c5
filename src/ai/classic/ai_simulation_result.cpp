/*
 * Gathers the rewards of simulated passes and tricks for one seat and averages them for each card.
 * The choices are cached first, then finished paths of the search add rewards worked out by the
 * strategy, and at the end the cards are sorted with the worst first. The model and the strategy
 * are held by address and must outlive the result.
 */
#include "ai/classic/ai_simulation_result.h"

#include "ai/classic/ai_strategy.h"
#include "ai/classic/knowledge_representation_model.h"

AISimulationResult::AISimulationResult(AITable table, int leadPlayerID, int playerIDToSim,
                                       const KnowledgeRepresentationModel& krModel, const AIStrategy& strategy,
                                       bool knowledgeCheat)
    : _table(std::move(table)),
      leadPlayerID(leadPlayerID),
      playerIDToSim(playerIDToSim),
      krModel(&krModel),
      strategy(&strategy),
      knowledgeCheat(knowledgeCheat) {}

std::vector<int> AISimulationResult::GetPlayerIDsFollowing(int seat) const {
    std::vector<int> following;
    for (int index = TrickIndexForPlayerID(seat) + 1; index < AITable::SeatCount; ++index)
        following.push_back(PlayerIDForTrickIndex(index));
    return following;
}

void AISimulationResult::CacheDataForPass(const CardNumbers& choices) {
    // Set first, because the strategy is handed this object and can read the choices from it.
    SetCurrentChoices(choices);
    strategy->CacheDataForPassSimulation(*this);
}

void AISimulationResult::CacheDataForTrick(CardNumber card, const CardNumbers& choices) {
    SetCurrentChoices(choices);
    strategy->CacheDataForTrickSimulation(card, *this);
}

// Collects the lead-suit cards that the model places with the seats other than the simulated one
// and the leader.
void AISimulationResult::SetMissingCardsOfSuit(CardNumber leadCard) {
    missingCardsOfLeadSuit = 0;
    for (int seat = 0; seat < AITable::SeatCount; ++seat)
        if (seat != playerIDToSim && seat != leadPlayerID)
            AddMissingCardsOfSuit(leadCard, krModel->GetCardsForPlayer(seat));
}

void AISimulationResult::AddMissingCardsOfSuit(CardNumber leadCard, const CardNumbers& cards) {
    missingCardsOfLeadSuit |= cards.Bits() & BitsOfSuit(SuitOf(leadCard));
}

void AISimulationResult::AddFinalTreeNodeForPass(CardNumber card, const AISimulationTreeNode& leaf) {
    AddReward(card, strategy->CalculateRewardValueForPass({card, leaf, *this}));
}

void AISimulationResult::AddFinalTreeNodeForPlay(CardNumber card, const AISimulationTreeNode& leaf) {
    const auto trick = leaf.GetAllCardsToRoot();
    const bool nobodyFollowed = missingCardsOfLeadSuit != 0 && (missingCardsOfLeadSuit & leaf.Bits()) == 0;
    // Without the cheat, a full trick is dropped if others are thought to hold the lead suit and
    // none of those cards is in it.
    if (!knowledgeCheat && trick.size() == AITable::SeatCount && nobodyFollowed) return;
    AddReward(card, strategy->CalculateRewardValueForTrick({card, leaf, *this}) * GetWeightForTrick(trick));
}

float AISimulationResult::GetWeightForTrick(std::span<const CardNumber> trick) const {
    const int ownIndex = TrickIndexForPlayerID(playerIDToSim);
    float sum = 0;
    // Cards up to the seat's own count fully, later ones by how likely their player holds them.
    // With own index 1 and later values of 0.5 and 0.25, the weight is 2.75 / 4, about 0.69.
    for (int index = 0; index < std::ssize(trick); ++index)
        sum += index <= ownIndex ? 1 : krModel->GetPercentagePlayerHasCard(PlayerIDForTrickIndex(index), trick[index]);
    return trick.empty() ? sum : sum / trick.size();
}

void AISimulationResult::AddReward(CardNumber card, float reward) {
    // The first reward for a card sets up its slot; later ones only add to it.
    if (_scored.Add(card)) rewardValues[card] = AISimulationRewardValue(card);
    rewardValues[card].AddValue(reward);
}

std::vector<AISimulationRewardValue> AISimulationResult::GetSortedRewardValues() const {
    std::vector<AISimulationRewardValue> sorted;
    for (const CardNumber card : _scored) sorted.push_back(rewardValues[card]);
    // Stable, so cards with equal averages keep the order of _scored.
    std::ranges::stable_sort(sorted, CompareRewardValues);
    return sorted;
}

// What is not a number comes first.
bool AISimulationResult::CompareRewardValues(const AISimulationRewardValue& a, const AISimulationRewardValue& b) {
    // Two NaNs count as equal. A plain < would break the strict weak ordering that the sort relies
    // on.
    return std::isnan(a.AverageValue()) ? !std::isnan(b.AverageValue()) : a.AverageValue() < b.AverageValue();
}
