#pragma once

#include "engine/core.h"

NAMED_ENUM(ApplicationOpenTriggerState, None, EveryDay, EverySession);
std::optional<ApplicationOpenTriggerState> ParseApplicationOpenTriggerState(const std::string& text);  // name or number

// A remote variable that is off until it has been given a usable text. Turned off again, it keeps its value.
template <class T>
class IRVAbTestVariable {
public:
    virtual ~IRVAbTestVariable() = default;

    void InitVariable(const std::string& config) {
        const std::optional<T> parsed = ParseConfig(config);
        IsVariableEnabled = parsed.has_value();
        if (parsed) VariableValue = *parsed;
    }

    bool IsVariableEnabled = false;
    T VariableValue{};

private:
    virtual std::optional<T> ParseConfig(const std::string& config) const = 0;
};

class RVOfferOpenAppVariable : public IRVAbTestVariable<ApplicationOpenTriggerState> {
    std::optional<ApplicationOpenTriggerState> ParseConfig(const std::string& config) const override;
};

class RVOfferCountVariable : public IRVAbTestVariable<int> {
    std::optional<int> ParseConfig(const std::string& config) const override;
};
using RVOfferBaseFrequencyVariable = RVOfferCountVariable;
using RVOfferDailyCapVariable = RVOfferCountVariable;

class RVOfferRefusalPenaltyVariable : public IRVAbTestVariable<std::vector<int>> {
    std::optional<std::vector<int>> ParseConfig(const std::string& config) const override;
};

struct RVOfferVariableFactory {
    static RVOfferOpenAppVariable CreateAppOpenVariable() { return {}; }
    static RVOfferBaseFrequencyVariable CreateBaseFrequencyVariable() { return {}; }
    static RVOfferRefusalPenaltyVariable CreateRefusalPenaltyVariable() { return {}; }
    static RVOfferDailyCapVariable CreateDailyCapVariable() { return {}; }
};

// How often the bonus is offered.
struct IRVOfferConfig {
    RVOfferOpenAppVariable OpenAppVariable;
    RVOfferBaseFrequencyVariable BaseFrequencyVariable;    // games without an offer between two with one
    RVOfferDailyCapVariable DailyCapVariable;              // 0 for none
    RVOfferRefusalPenaltyVariable RefusalPenaltyVariable;  // further games after the first refusal, the second, ...
};

// A set of values that works. The live ones are the remote variables.
struct RVOfferFrequencyConfig {
    bool rvOfferEnabled = true;
    std::string rvOfferAppOpen = "EverySession", rvOfferBaseFrequency = "2", rvOfferRefusallPenalty = "[0, 1, 2]",
                rvOfferDailyCap = "0";
};
