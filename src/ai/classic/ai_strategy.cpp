/*
 * Turns a simulated move into one number: each modifier of the pass or the play list answers for
 * the move, and the answers are added up by weight. The matching cache step has to run before the
 * rewards are asked for, as modifiers may answer from what they cached.
 */
#include "ai/classic/ai_strategy.h"

void AIStrategyModifier::Describe(JsonFields& fields) { fields("Weight", Weight)("Min", Min)("Max", Max); }

float AIStrategyModifier::Position(CardNumber card, const CardNumbers& choices,
                                   const std::function<float(CardNumber)>& key) {
    std::array<float, kCardCount> keys;
    auto end = std::transform(choices.begin(), choices.end(), keys.begin(), std::cref(key));
    std::sort(keys.begin(), end);
    end = std::unique(keys.begin(), end);
    // Keys of 2, 5, 5 and 9 shrink to 2, 5 and 9, so `last` is 2 and a card with key 5 stands at 1
    // / 2 = 0.5. A key that is not among them gives a negative position, which Scale clamps to 0.
    const auto last = end - keys.begin() - 1;
    if (last < 1) return 1;
    const auto found = std::find(keys.begin(), end, key(card));
    return static_cast<float>(found == end ? -1 : found - keys.begin()) / last;
}

float PassLikePlayModifier::GenerateRewardValueForPass(const SimulatedMove& move) {
    CacheDataForPlay(move.card, move.result);
    return GenerateRewardValueForPlay(move);
}

AIStrategy::AIStrategy(AIStrategyType strategyType, AIStrategyModifiers passModifiers,
                       AIStrategyModifiers playModifiers)
    : strategyType(strategyType), passModifiers(std::move(passModifiers)), playModifiers(std::move(playModifiers)) {
    // The parameters of the same names have been moved from, hence `this->`. Without null entries
    // the loops below can call each modifier unchecked.
    std::erase(this->passModifiers, nullptr);
    std::erase(this->playModifiers, nullptr);
}

void AIStrategy::CacheDataForPassSimulation(const AISimulationResult& result) const {
    for (const auto& modifier : passModifiers) modifier->CacheDataForPass(result);
}

void AIStrategy::CacheDataForTrickSimulation(CardNumber card, const AISimulationResult& result) const {
    for (const auto& modifier : playModifiers) modifier->CacheDataForPlay(card, result);
}

float AIStrategy::CalculateRewardValueForPass(const SimulatedMove& move) const {
    float sum = 0;
    for (const auto& modifier : passModifiers) sum += modifier->GenerateRewardValueForPass(move) * modifier->Weight;
    return sum;
}

float AIStrategy::CalculateRewardValueForTrick(const SimulatedMove& move) const {
    float sum = 0;
    for (const auto& modifier : playModifiers) sum += modifier->GenerateRewardValueForPlay(move) * modifier->Weight;
    return sum;
}
