/*
 * Picks one of three strategies for a seat and scores its cards by a simulation under it. A check
 * sets currentStrategy from measures of the hand or of the points taken; the matching Generate
 * call then builds a fresh result around that strategy, has it simulated and returns it. The check
 * belongs before the call, since the search otherwise runs with whatever was chosen last.
 */
#include "ai/classic/ai_reasoning_system.h"

#include "ai/classic/knowledge_representation_model.h"
#include "ai/classic/simulation_providers.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"

namespace {

// Between min and max as the value is between from and to.
float Measure(float min, float max, int value, int from, int to) {
    // In a range of 20 to 60, 30 has a share of 0.25, which on a scale of 0 to 10 yields 2.5.
    // Values outside stop at the ends, and an empty range counts as 0 instead of dividing by zero.
    const float share = from == to ? 0 : std::clamp(static_cast<float>(value - from) / (to - from), 0.f, 1.f);
    return min + (max - min) * share;
}

}  // namespace

void AIReasoningModifiers::Describe(JsonFields& fields) {
    fields("EagleEye", EagleEye);
    fields("HighRankValueMin", HighRankValueMin)("HighRankValueMax", HighRankValueMax);
    fields("HighRankValueThreshold", HighRankValueThreshold);
    fields("HighRankLinkMin", HighRankLinkMin)("HighRankLinkMax", HighRankLinkMax);
    fields("HighRankLinkThreshold", HighRankLinkThreshold);
    fields("HighRankLinkMaxGapCount", HighRankLinkMaxGapCount)("HighRankLinkMaxGapLength", HighRankLinkMaxGapLength);
    fields("ShootTheMoonMin", ShootTheMoonMin)("ShootTheMoonMax", ShootTheMoonMax);
    fields("ShootTheMoonThreshold", ShootTheMoonThreshold)("ShootTheMoonPointsThreshold", ShootTheMoonPointsThreshold);
    fields("PreventShootTheMoonCardThreshold", PreventShootTheMoonCardThreshold);
    fields("PreventShootTheMoonPointsThreshold", PreventShootTheMoonPointsThreshold);
}

// currentStrategy starts at avoiding points and points into this very object. A copy would still
// refer to the other object's strategies, which is why copying is deleted.
AIReasoningSystem::AIReasoningSystem(std::string variant, int id, AIReasoningModifiers modifiers,
                                     AIStrategy avoidPoints, AIStrategy preventShootTheMoon, AIStrategy shootTheMoon,
                                     std::shared_ptr<ProviderAISimulationTreeNode> provider)
    : variant(std::move(variant)),
      id(id),
      modifiers(modifiers),
      avoidPointsStrategy(std::move(avoidPoints)),
      preventShootTheMoonStrategy(std::move(preventShootTheMoon)),
      shootTheMoonStrategy(std::move(shootTheMoon)),
      simulationSystem(std::move(provider)) {}

void AIReasoningSystem::CheckStrategyForPass(const AITable& table, const KnowledgeRepresentationModel& krModel,
                                             int playerID) {
    // Either measure is enough, and the link is worked out only if the value falls short. The
    // choice is made afresh, whatever the seat followed before, and never falls on prevention.
    const bool isStrong =
        GetHighRankValue(table, krModel.GetCardsForPlayer(playerID)) >= modifiers.HighRankValueThreshold ||
        GetHighRankLink(table, krModel, playerID) >= modifiers.HighRankLinkThreshold;
    currentStrategy = isStrong ? &shootTheMoonStrategy : &avoidPointsStrategy;
}

float AIReasoningSystem::GetHighRankValue(const AITable& table, const CardNumbers& hand) const {
    return Measure(modifiers.HighRankValueMin, modifiers.HighRankValueMax, table.RankValueSum(hand),
                   table.Rules().MinRankValueForHand(), table.Rules().MaxRankValueForHand());
}

float AIReasoningSystem::GetHighRankLink(const AITable& table, const KnowledgeRepresentationModel& krModel,
                                         int playerID) const {
    const std::vector<int> suits = krModel.GetSuitsForPlayer(playerID);
    // A hand in one suit gets the full measure without any counting. With no suits the sum below
    // stays 0, which yields the minimum.
    if (suits.size() == 1) return modifiers.HighRankLinkMax;
    const CardList hand = table.CardsOf(krModel.GetCardsForPlayer(playerID));
    int linked = 0;
    for (const int suit : suits) {
        linked += table.Rules().GetRankLinkFromHighest(
            CardCatalog::Suits()[suit], hand, modifiers.HighRankLinkMaxGapCount, modifiers.HighRankLinkMaxGapLength);
    }
    // With 13 cards each and suits that contribute 5, 2 and 0, the measure lies 7/13 of the way
    // from minimum to maximum.
    return Measure(modifiers.HighRankLinkMin, modifiers.HighRankLinkMax, linked, 0, table.cardsPerPlayer);
}

// The order of the branches matters. An impossible moon resets the seat first; only after that may
// a strategy other than avoidance hold on. The seat's own chance comes before the human's threat,
// and the human's seat is not checked against itself.
void AIReasoningSystem::CheckStrategyForPlay(const AITable& table, int playerID) {
    constexpr int human = HeartsGame::HumanPlayerIndex;
    if (!table.isShootTheMoonPossible) {
        currentStrategy = &avoidPointsStrategy;
    } else if (currentStrategy != &avoidPointsStrategy) {
        return;
    } else if (IsWithinShootTheMoonThreshold(table, playerID, modifiers.ShootTheMoonThreshold,
                                             modifiers.ShootTheMoonPointsThreshold)) {
        currentStrategy = &shootTheMoonStrategy;
    } else if (playerID != human &&
               IsWithinShootTheMoonThreshold(table, human, modifiers.PreventShootTheMoonCardThreshold,
                                             modifiers.PreventShootTheMoonPointsThreshold)) {
        currentStrategy = &preventShootTheMoonStrategy;
    }
}

// Cards and points share one scale, also when it is the human who is watched. Reaching one
// threshold is enough: on a scale of 0 to 1, 7 of 14 point cards give 0.5 and meet a card
// threshold of 0.5.
bool AIReasoningSystem::IsWithinShootTheMoonThreshold(const AITable& table, int playerID, float cardThreshold,
                                                      float pointsThreshold) const {
    const AITable::Seat& seat = table.seats[playerID];
    const auto progress = [this](int taken, int all) {
        return Measure(modifiers.ShootTheMoonMin, modifiers.ShootTheMoonMax, taken, 0, all);
    };
    return seat.isShootTheMoonPossible &&
           (progress(seat.wonPointCards, table.Rules().GetNumberOfPointCards()) >= cardThreshold ||
            progress(seat.roundPoints, HeartsRules::ShootTheMoonScore) >= pointsThreshold);
}

const AISimulationResult& AIReasoningSystem::GenerateRewardValuesForPass(const AITable& table,
                                                                         const KnowledgeRepresentationModel& krModel,
                                                                         int leadPlayerID, int playerID) {
    // This destroys the previous result. The new one has its own table but only the addresses of
    // krModel and the strategy, so the model must live as long as the result is used.
    lastSimResult.emplace(table, leadPlayerID, playerID, krModel, *currentStrategy, modifiers.EagleEye);
    simulationSystem.SimulatePass(*lastSimResult);
    Provider().PrintData(" GenerateRewardValuesForPass ");
    return *lastSimResult;
}

const AISimulationResult& AIReasoningSystem::GenerateRewardValuesForPlay(const AITable& table,
                                                                         const KnowledgeRepresentationModel& krModel,
                                                                         int leadPlayerID, int playerID) {
    // A pass result is replaced here too, as both kinds share lastSimResult.
    lastSimResult.emplace(table, leadPlayerID, playerID, krModel, *currentStrategy, modifiers.EagleEye);
    simulationSystem.SimulateTrick(*lastSimResult);
    Provider().PrintData(" GenerateRewardValuesForPlay ");
    return *lastSimResult;
}
