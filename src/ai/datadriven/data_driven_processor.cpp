/*
 * Turns a tree of weights into one number for a candidate, and draws from a list of such numbers.
 * CalculateWeight lets Evaluate decide whether a node counts, adds up the node's children and
 * combines that sum with its value; Evaluate walks nested conditions and leaves each comparison to
 * Compare. Both get their readings from contextValueFetcher, while Choose needs nothing but the
 * finished weights.
 */
#include "ai/datadriven/data_driven_processor.h"

namespace {

// What no int can hold becomes the smallest one.
int Truncate(float value) {
    constexpr int smallest = std::numeric_limits<int>::min();
    // The bound is 2147483648, exact as a float. NaN fails the test as well, so the cast never
    // meets a value outside int, which would be undefined. 2.9 becomes 2 and -2.9 becomes -2.
    return std::abs(value) < -static_cast<float>(smallest) ? static_cast<int>(value) : smallest;
}

}  // namespace

std::string WeightedChoice::ToString() const {
    std::string text = Format("W({0})", weight);
    for (const int index : choices) text += std::to_string(index);
    return text;
}

bool DataDrivenProcessor::Evaluate(const std::vector<DataCondition>& conditions, const MoveContext& context,
                                   bool passOnAny) const {
    bool holds = true;
    for (const DataCondition& condition : conditions) {
        // A first condition without a key takes the initial true, so its nested list alone
        // decides.
        holds = Compare(condition, context).value_or(holds) &&
                Evaluate(condition.conditions, context, condition.passOnAnyChild);
        // One false settles a list where all must hold, one true a list where any will do.
        if (holds == passOnAny) break;
    }
    return holds;
}

std::optional<bool> DataDrivenProcessor::Compare(const DataCondition& condition, const MoveContext& context) const {
    if (condition.contextKey.empty()) return std::nullopt;
    const int value = Truncate(contextValueFetcher->FetchValue(condition.contextKey, context, condition.measure));
    const std::string_view type = condition.comparisonType;
    if (type == "Equal") return value == condition.comparison;
    if (type == "NotEqual") return value != condition.comparison;
    if (type == "LessThan") return value < condition.comparison;
    if (type == "LessThanOrEqual") return value <= condition.comparison;
    if (type == "GreaterThan") return value > condition.comparison;
    if (type == "GreaterThanOrEqual") return value >= condition.comparison;
    return std::nullopt;
}

float DataDrivenProcessor::CalculateWeight(const DataWeight& node, const MoveContext& context) const {
    // A failed node silences its whole subtree, whatever its children would weigh.
    if (!Evaluate(node.conditions, context, node.passOnAnyCondition)) return 0;
    float sum = 0;
    for (const DataWeight& child : node.weights) sum += CalculateWeight(child, context);
    const std::string_view operation = node.valueContextOperation;
    if (node.valueContextKey.empty() || operation.empty()) return sum + node.value;

    const float read = contextValueFetcher->FetchValue(node.valueContextKey, context, node.valueContextMeasure);
    // With a child sum of 3, a value of 2 and a reading of 4: Multiply gives 11,
    // AddMultiplyChildren 18, Add 9, Difference 5 and Divide 3.5.
    if (operation == "Multiply") return sum + read * node.value;
    if (operation == "AddMultiplyChildren") return sum * (read + node.value);
    if (operation == "Add") return sum + read + node.value;
    if (operation == "Difference") return sum + std::abs(node.value - read);
    if (operation == "Divide") return sum + node.value / read;
    // An unknown operation leaves the value out, whereas a missing one adds it.
    return sum;
}

WeightedChoice DataDrivenProcessor::Choose(std::vector<WeightedChoice> choices, RandomSource& random,
                                           float weightThreshold) {
    float best = std::numeric_limits<float>::lowest();
    for (const WeightedChoice& choice : choices) best = std::max(best, choice.weight);
    // Weights 10, 6 and 2 with a threshold of 0.5 keep the first two, as the limit is 5. If all
    // weigh 0, all stay. An empty list, or a threshold above 1 with a positive best, keeps none.
    const auto dropped = std::ranges::stable_partition(
        choices, [&](const WeightedChoice& choice) { return choice.weight >= best * weightThreshold; });
    const std::span kept(choices.begin(), dropped.begin());
    if (kept.empty()) {
        std::string list;
        for (const WeightedChoice& choice : choices) list += choice.ToString();
        throw std::runtime_error(
            "Investigate how DataDrivenProcessor managed to hit a line of code that it shouldn't possibly be able to "
            "hit, choices: " +
            list);
    }

    float total = 0;
    for (const WeightedChoice& choice : kept) total += choice.weight;
    // For 10 and 6 the total is 16. A fraction of 0.7 gives 11.2, which passes the 10 and leaves
    // 1.2, so the 6 is drawn. With a total of 0 the first choice is returned.
    float target = total * static_cast<float>(random.Fraction());
    for (const WeightedChoice& choice : kept) {
        if (choice.weight >= target) return choice;
        target -= choice.weight;
    }
    return kept.back();  // rounding can carry the target past the end
}
