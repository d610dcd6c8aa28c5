#pragma once

#include <any>
#include <map>

#include "ai/datadriven/data_ai_profile.h"

// The situation of one decision: numbers, flags, cards and lists of cards, by name.
using MoveContext = std::map<std::string, std::any, std::less<>>;

class IContextValueFetcher {
public:
    virtual ~IContextValueFetcher() = default;
    // A measure is a named reading of what stands under the key.
    virtual float FetchValue(std::string_view contextKey, const MoveContext& context,
                             std::string_view measure) const = 0;
};

struct WeightedChoice {
    WeightedChoice(float weight, std::vector<int> choices)
        : choices(std::move(choices)), weight(std::max(weight, 0.f)) {}

    std::string ToString() const;
    bool operator==(const WeightedChoice&) const = default;

    std::vector<int> choices;  // indices into the caller's candidates
    float weight;
};

class DataDrivenProcessor {
public:
    explicit DataDrivenProcessor(std::unique_ptr<IContextValueFetcher> contextValueFetcher)
        : contextValueFetcher(std::move(contextValueFetcher)) {}

    // An empty list holds. A condition without a key or a known comparison inherits the outcome of the one before it.
    bool Evaluate(const std::vector<DataCondition>& conditions, const MoveContext& context, bool passOnAny) const;
    float CalculateWeight(const DataWeight& node, const MoveContext& context) const;
    // Draws by weight, among the choices that have that share of the best weight. Throws if none has.
    static WeightedChoice Choose(std::vector<WeightedChoice> choices, RandomSource& random, float weightThreshold);

private:
    std::optional<bool> Compare(const DataCondition& condition, const MoveContext& context) const;

    std::unique_ptr<IContextValueFetcher> contextValueFetcher;
};
