/*
 * Reads and changes the text parameters of a challenge, and names the JSON fields in which
 * challenges, their groups and their prices are stored.
 */
#include "challenges/challenge.h"

#include "engine/system/json.h"

std::optional<std::string> Challenge::Parameter(std::string_view key) const {
    const std::string* value = parameters.Find(key);
    // A copy, so it outlives a change of the map; an empty value still differs from a missing one.
    return value ? std::optional(*value) : std::nullopt;
}

void Challenge::SetIsGenerated(bool generated) {
    if (generated) {
        parameters[generatedParameterKey] = "true";
    } else {
        // isGenerated looks for the key, not its value, so "false" would still count as generated.
        parameters.erase(generatedParameterKey);
    }
}

Challenge Challenge::Copy() const {
    Challenge copy = *this;
    copy.countDownDisabled = copy.isFreeCharge = copy.isTemplate = false;
    return copy;
}

void Challenge::Describe(JsonFields& fields) {
    // Without isTemplate, which the manager sets on the templates of the chosen group.
    fields("id", id)("title", title)("type", type)("chargeTime", chargeTime)("countDownDisabled", countDownDisabled);
    fields("isFreeCharge", isFreeCharge)("gameMode", gameMode)("parameters", parameters);
}

void ChallengeGroup::Describe(JsonFields& fields) { fields("standard", standard)("random", random); }

void ChallengeEconomicData::Describe(JsonFields& fields) {
    fields("SkipRechargeChallengeItemID", SkipRechargeChallengeItemID);
    fields("CompleteChallengeItemId", CompleteChallengeItemId);
}

// Both names begin with a Cyrillic letter that looks like a C.
void ChallengeDataConfig::Describe(JsonFields& fields) {
    fields("\u0421hallengeGroups", ChallengeGroups)("\u0421hallengeEconomicDatas", ChallengeEconomicDatas);
}
