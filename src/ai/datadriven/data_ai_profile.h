#pragma once

#include "engine/core.h"

namespace engine {
class JsonFields;
}

// A profile is a tree of weights, guarded by conditions, for each kind of decision. It knows nothing of Hearts.

struct DataDefinition {
    virtual ~DataDefinition() = default;

    int sortPriority = 0;
};

struct DataCondition : DataDefinition {
    void Describe(JsonFields& fields);

    std::string type;
    std::string contextKey, measure;  // what is compared, cut to a whole number
    // Or "NotEqual", "LessThan", "LessThanOrEqual", "GreaterThan", "GreaterThanOrEqual".
    std::string comparisonType = "Equal";
    int comparison = 0;
    bool passOnAnyChild = false;
    std::vector<DataCondition> conditions;  // these must hold as well
};

// Weighs 0 unless its conditions hold; else the sum of its children and its value. With v read from the context:
// "Multiply" is sum + v * value, "AddMultiplyChildren" sum * (v + value), "Add" sum + v + value, "Difference"
// sum + |value - v|, and "Divide" sum + value / v.
struct DataWeight : DataDefinition {
    void Describe(JsonFields& fields);

    float value = 0;
    bool passOnAnyCondition = false;
    std::vector<DataCondition> conditions;
    std::vector<DataWeight> weights;
    std::string valueContextKey, valueContextOperation, valueContextMeasure;
};

struct DataAIProfile : DataDefinition {
    void Describe(JsonFields& fields);

    float weightThreshold = 0;  // the share of the best weight that a choice needs to stay in the draw
    int utility = 0;
    OrderedMap<std::string, DataWeight> weightByEvent;
};

struct DataAIRoot : DataDefinition {
    void Describe(JsonFields& fields);

    OrderedMap<std::string, std::shared_ptr<const DataAIProfile>> profileByName;
};

struct NamedData {
    std::string name;
    std::shared_ptr<const DataDefinition> data;
};
