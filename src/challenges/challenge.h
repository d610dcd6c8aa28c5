#pragma once

#include "engine/core.h"

namespace engine {
class JsonFields;
}

NAMED_ENUM(ChallengeType, StatisticChallenge);
NAMED_ENUM(GameMode, Classic, None);

// What a challenge asks for, or a template for such challenges.
struct Challenge {
    static constexpr const char* generatedParameterKey = "generated";

    std::optional<std::string> Parameter(std::string_view key) const;
    bool isGenerated() const { return parameters.contains(generatedParameterKey); }
    void SetIsGenerated(bool generated);
    std::string originalId() const { return Parameter("originalId").value_or(id); }  // its template's
    void SetOriginalId(std::string templateId) { parameters["originalId"] = std::move(templateId); }
    Challenge Copy() const;  // with its three flags off
    void Describe(JsonFields& fields);

    std::string id;
    std::string title;  // "{n}" stands for that parameter
    ChallengeType type = ChallengeType::StatisticChallenge;
    int chargeTime = 0;              // seconds; with 0 it starts at once, below 0 it is available at once
    bool countDownDisabled = false;  // only a skip ends the recharge
    bool isFreeCharge = false;
    GameMode gameMode = GameMode::None;
    // "statisticKey" must rise by "n". In a template, a value may be a range, "3-7", or a choice, "a|b".
    OrderedMap<std::string, std::string> parameters;
    bool isTemplate = false;  // not stored
};

struct ChallengeGroup {
    void Describe(JsonFields& fields);

    std::vector<Challenge> standard;  // each once, in this order
    std::vector<Challenge> random;    // templates for all that come after
};

// The catalog items that are bought to end a recharge, and to finish a challenge.
struct ChallengeEconomicData {
    void Describe(JsonFields& fields);

    std::string SkipRechargeChallengeItemID, CompleteChallengeItemId;
};

// The title data's "challengeConfig": both kinds of record, by variant.
struct ChallengeDataConfig {
    void Describe(JsonFields& fields);

    OrderedMap<std::string, ChallengeGroup> ChallengeGroups;
    OrderedMap<std::string, ChallengeEconomicData> ChallengeEconomicDatas;
};
