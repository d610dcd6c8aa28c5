#pragma once

#include "ai/classic/ai_simulation_result.h"
#include "engine/system/json.h"

// A stretch of the sorted candidates: 0 is the worst, 1 the best.
struct AIRewardRange {
    float Min = 0, Max = 0;
    bool RoundDown = false;
    JSON_FIELDS(Min, Max, RoundDown)
};

struct AIRewardPair {
    int CardIndex = 0;
    float PickPercentage = 0;
    JSON_FIELDS(CardIndex, PickPercentage)
};

struct AIRewardModifiers {
    using Overrides = OrderedMap<int, std::vector<AIRewardPair>>;

    void Describe(JsonFields& fields);

    AIRewardRange PassRange, LeadRange, FollowRange;
    Overrides PassOverrides, LeadOverrides, FollowOverrides;  // part of the format; no pick looks at them
};

// Picks from the scored cards: not the best, but one drawn from the stretch that the difficulty allows.
class AIRewardSystem {
public:
    AIRewardSystem(int id, AIRewardModifiers modifiers) : id(id), modifiers(std::move(modifiers)) {}

    int ID() const { return id; }
    const AIRewardModifiers& Modifiers() const { return modifiers; }

    // Card ids. Fewer, or an empty one, if too few cards were scored.
    std::vector<std::string> ChooseCardsToPass(const AISimulationResult& result, int passCount) const;
    std::string ChooseCardToLead(const AISimulationResult& result) const;
    std::string ChooseCardToFollow(const AISimulationResult& result) const;

    // Takes the card that it draws out of the list; an empty id if the list is empty.
    static std::string ChooseCard(std::vector<AISimulationRewardValue>& sortedRewards, const AIRewardRange& range);

private:
    int id;
    AIRewardModifiers modifiers;
};
