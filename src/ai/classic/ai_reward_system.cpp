/*
 * Draws cards at random from a stretch of the sorted scores, so that the configured range sets how
 * well a seat picks.
 */
#include "ai/classic/ai_reward_system.h"

void AIRewardModifiers::Describe(JsonFields& fields) {
    fields("PassRange", PassRange)("PassOverrides", PassOverrides);
    fields("LeadRange", LeadRange)("LeadOverrides", LeadOverrides);
    fields("FollowRange", FollowRange)("FollowOverrides", FollowOverrides);
}

std::vector<std::string> AIRewardSystem::ChooseCardsToPass(const AISimulationResult& result, int passCount) const {
    auto rewards = result.GetSortedRewardValues();
    std::vector<std::string> cardIDs;
    // ChooseCard removes its pick, so no card is passed twice, and the next draw is measured
    // against the shorter list.
    while (std::ssize(cardIDs) < passCount && !rewards.empty())
        cardIDs.push_back(ChooseCard(rewards, modifiers.PassRange));
    return cardIDs;
}

std::string AIRewardSystem::ChooseCardToLead(const AISimulationResult& result) const {
    auto rewards = result.GetSortedRewardValues();
    return ChooseCard(rewards, modifiers.LeadRange);
}

std::string AIRewardSystem::ChooseCardToFollow(const AISimulationResult& result) const {
    auto rewards = result.GetSortedRewardValues();
    return ChooseCard(rewards, modifiers.FollowRange);
}

std::string AIRewardSystem::ChooseCard(std::vector<AISimulationRewardValue>& sortedRewards,
                                       const AIRewardRange& range) {
    if (sortedRewards.empty()) return {};
    const int count = static_cast<int>(sortedRewards.size());
    // With 13 cards and a draw of 0.9 the place is 11.7: index 11 rounded down, 12 rounded up. A
    // draw of 1 gives 13, which the clamp below brings back to the last card.
    const float place = std::clamp(Random::Range(range.Min, range.Max), 0.f, 1.f) * count;
    const int index = static_cast<int>(range.RoundDown ? std::floor(place) : std::ceil(place));
    const auto chosen = sortedRewards.begin() + std::clamp(index, 0, count - 1);
    // Read before the erase, which invalidates the iterator.
    const CardNumber card = chosen->Card();
    sortedRewards.erase(chosen);
    return DataOf(card).ID();
}
