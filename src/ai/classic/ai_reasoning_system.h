#pragma once

#include "ai/classic/ai_simulation_system.h"
#include "ai/classic/ai_strategy.h"

// When a seat changes its strategy. Each measure runs from its Min to its Max and is held against a threshold.
struct AIReasoningModifiers {
    void Describe(JsonFields& fields);

    bool EagleEye = false;  // the search sees the other seats' hands
    float HighRankValueMin = 0, HighRankValueMax = 0, HighRankValueThreshold = 0;
    float HighRankLinkMin = 0, HighRankLinkMax = 0, HighRankLinkThreshold = 0;
    int HighRankLinkMaxGapCount = 0, HighRankLinkMaxGapLength = 0;
    float ShootTheMoonMin = 0, ShootTheMoonMax = 0, ShootTheMoonThreshold = 0, ShootTheMoonPointsThreshold = 0;
    float PreventShootTheMoonCardThreshold = 0, PreventShootTheMoonPointsThreshold = 0;
};

// One seat's choice between avoiding points, stopping the human's moon shot and shooting the moon itself. The choice
// outlasts the round.
class AIReasoningSystem {
public:
    AIReasoningSystem(std::string variant, int id, AIReasoningModifiers modifiers, AIStrategy avoidPoints,
                      AIStrategy preventShootTheMoon, AIStrategy shootTheMoon,
                      std::shared_ptr<ProviderAISimulationTreeNode> provider = nullptr);
    AIReasoningSystem(const AIReasoningSystem&) = delete;

    const std::string& Variant() const { return variant; }
    int ID() const { return id; }
    const AIReasoningModifiers& Modifiers() const { return modifiers; }
    const AIStrategy& CurrentStrategy() const { return *currentStrategy; }
    const ProviderAISimulationTreeNode& Provider() const { return simulationSystem.Provider(); }
    const std::optional<AISimulationResult>& LastSimResult() const { return lastSimResult; }

    // By the hand: a strong one goes for the moon.
    void CheckStrategyForPass(const AITable& table, const KnowledgeRepresentationModel& krModel, int playerID);
    // By the points taken. A moon shot, or the fight against one, lasts until two seats have points.
    void CheckStrategyForPlay(const AITable& table, int playerID);

    // Valid until the next of these calls.
    const AISimulationResult& GenerateRewardValuesForPass(const AITable& table,
                                                          const KnowledgeRepresentationModel& krModel, int leadPlayerID,
                                                          int playerID);
    const AISimulationResult& GenerateRewardValuesForPlay(const AITable& table,
                                                          const KnowledgeRepresentationModel& krModel, int leadPlayerID,
                                                          int playerID);

private:
    float GetHighRankValue(const AITable& table, const CardNumbers& hand) const;
    float GetHighRankLink(const AITable& table, const KnowledgeRepresentationModel& krModel, int playerID) const;
    bool IsWithinShootTheMoonThreshold(const AITable& table, int playerID, float cardThreshold,
                                       float pointsThreshold) const;

    std::string variant;
    int id;
    AIReasoningModifiers modifiers;
    AIStrategy avoidPointsStrategy, preventShootTheMoonStrategy, shootTheMoonStrategy;
    AISimulationSystem simulationSystem;
    const AIStrategy* currentStrategy = &avoidPointsStrategy;
    std::optional<AISimulationResult> lastSimResult;
};
