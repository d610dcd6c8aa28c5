/*
 * Pairs each field of the profile structs with its name in the JSON, from the root's named
 * profiles down to weights and conditions that nest in themselves. The strings are the file
 * format: a renamed member must keep its string.
 */
#include "ai/datadriven/data_ai_profile.h"

#include "engine/system/json.h"

// sortPriority lives in the base, which has no Describe, so each struct names it itself.
void DataCondition::Describe(JsonFields& fields) {
    fields("type", type)("contextKey", contextKey)("measure", measure);
    fields("comparisonType", comparisonType)("comparison", comparison);
    fields("passOnAnyChild", passOnAnyChild)("conditions", conditions)("sortPriority", sortPriority);
}

void DataWeight::Describe(JsonFields& fields) {
    fields("value", value)("passOnAnyCondition", passOnAnyCondition)("conditions", conditions)("weights", weights);
    fields("valueContextKey", valueContextKey)("valueContextOperation", valueContextOperation);
    fields("valueContextMeasure", valueContextMeasure)("sortPriority", sortPriority);
}

void DataAIProfile::Describe(JsonFields& fields) {
    fields("weightThreshold", weightThreshold)("utility", utility)("weightByEvent", weightByEvent);
    fields("sortPriority", sortPriority);
}

void DataAIRoot::Describe(JsonFields& fields) { fields("profileByName", profileByName)("sortPriority", sortPriority); }
