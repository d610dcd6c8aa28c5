#include "engagement/rvoffer/rv_offer_config.h"

#include "engine/system/json.h"
#include "foundation/util/extensions.h"

std::optional<ApplicationOpenTriggerState> ParseApplicationOpenTriggerState(const std::string& text) {
    if (const std::optional<int> number = ParseInt(text)) return ApplicationOpenTriggerState{*number};
    return ParseEnum<ApplicationOpenTriggerState>(text);
}

std::optional<ApplicationOpenTriggerState> RVOfferOpenAppVariable::ParseConfig(const std::string& config) const {
    return ParseApplicationOpenTriggerState(config);
}

std::optional<int> RVOfferCountVariable::ParseConfig(const std::string& config) const { return ParseInt(config); }

std::optional<std::vector<int>> RVOfferRefusalPenaltyVariable::ParseConfig(const std::string& config) const {
    if (config.empty()) return std::nullopt;
    try {
        const Json json = Json::Parse(config);
        const std::vector<int> table = json.IsList() ? json.As<std::vector<int>>() : std::vector{json.As<int>()};
        return table.empty() ? std::vector{0} : table;
    } catch (const JsonError& error) {
        Log::Error(
            Format("[RVOfferRefusalPenaltyVariable][InitVariable] Error while parsing config, config: {0}, "
                   "exception: {1}",
                   config, error.what()));
        return std::nullopt;
    }
}
