/*
 * Maps the profile's settings to JSON fields, with the same Describe for reading and writing;
 * variants pass through DescribeVariant as names.
 */
#include "profile/player_profile_config.h"

namespace {

template <NamedEnum Variant>
void DescribeVariant(JsonFields& fields, std::string_view name, Variant& variant) {
    std::string text = EnumName(variant);
    fields(name, text);
    // Case is ignored, so "gamehud" picks GameHUD. A name that matches none leaves variant as it
    // was, which is the first of its kind in a new HudConfig.
    for (const Variant known : EnumValues<Variant>())
        if (fields.IsReading() && EqualsIgnoringCase(EnumName(known), text)) variant = known;
}

}  // namespace

void HudConfig::Describe(JsonFields& fields) {
    DescribeVariant(fields, "inGameProfileScreenVariant", InGameProfileScreenVariant);
    DescribeVariant(fields, "inGameChallengeScreenVariant", InGameChallengeScreenVariant);
    fields("toastMessagesEnabled", ToastMessagesEnabled)("breadcrumbsEnabled", BreadcrumbsEnabled);
}

void PlayerProfileConfig::Describe(JsonFields& fields) {
    fields("playerProfileEnabled", PlayerProfileEnabled)("tabsConfig", TabsConfig, JsonFields::ByName);
    fields("statisticsUnlockLevel", StatisticsUnlockLevel)("hudConfig", HudConfig);
}
