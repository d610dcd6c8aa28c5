#pragma once

#include "ai/classic/ai_simulation_result.h"
#include "ai/classic/classic_player.h"
#include "engine/system/json.h"

// The deciding seat's card in one simulated trick. In a pass, the trick is that card alone.
struct SimulatedMove {
    int Winner() const { return result.PlayerIDForTrickIndex(trick.WinnerIndex()); }
    bool Wins() const { return Winner() == result.PlayerIDToSim(); }
    bool Leads() const { return result.IsLeading(); }
    const CardNumbers& Choices() const { return result.CurrentChoices(); }

    CardNumber card;
    const AISimulationTreeNode& trick;
    const AISimulationResult& result;
};

// One rule of thumb, named in the configuration by its class. An object is shared by strategies, levels and seats, so
// what it caches holds for the present decision only. The play answer runs for every simulated trick: whatever doesn't
// depend on the trick belongs in the cache step.
class AIStrategyModifier {
public:
    virtual ~AIStrategyModifier() = default;
    virtual void Describe(JsonFields& fields);

    // Once for a pass.
    virtual void CacheDataForPass(const AISimulationResult&) {}
    virtual float GenerateRewardValueForPass(const SimulatedMove&) { return 0; }
    // Whenever the seat's card is put into the trick, but not for an only legal lead.
    virtual void CacheDataForPlay(CardNumber, const AISimulationResult&) {}
    virtual float GenerateRewardValueForPlay(const SimulatedMove&) const { return 0; }

    float Weight = 0, Min = 0, Max = 0;

protected:
    float Scale(float t) const { return Min + (Max - Min) * std::clamp(t, 0.f, 1.f); }
    float MaxIf(bool good) const { return good ? Max : Min; }

    // Where the card's key stands among the different keys of the choices: 0 for the lowest, 1 for the highest or the
    // only one.
    static float Position(CardNumber card, const CardNumbers& choices, const std::function<float(CardNumber)>& key);
};

// Judges a card to pass as if it were played to a trick of its own.
class PassLikePlayModifier : public AIStrategyModifier {
public:
    float GenerateRewardValueForPass(const SimulatedMove& move) override;
};

// Lets the configuration name these classes.
template <class... Modifiers>
struct ModifierTypes : JsonSubtype<AIStrategyModifier, Modifiers>... {};

using AIStrategyModifiers = std::vector<std::shared_ptr<AIStrategyModifier>>;

// A reward is the weighted sum of the modifiers' answers.
class AIStrategy {
public:
    AIStrategy(AIStrategyType strategyType, AIStrategyModifiers passModifiers, AIStrategyModifiers playModifiers);

    AIStrategyType StrategyType() const { return strategyType; }
    const AIStrategyModifiers& PassModifiers() const { return passModifiers; }
    const AIStrategyModifiers& PlayModifiers() const { return playModifiers; }

    void CacheDataForPassSimulation(const AISimulationResult& result) const;
    void CacheDataForTrickSimulation(CardNumber card, const AISimulationResult& result) const;
    float CalculateRewardValueForPass(const SimulatedMove& move) const;
    float CalculateRewardValueForTrick(const SimulatedMove& move) const;

private:
    AIStrategyType strategyType;
    AIStrategyModifiers passModifiers, playModifiers;
};
