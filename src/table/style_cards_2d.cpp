/*
 * Picks the canvas cards' distances, icons and gradients from the loaded style. The screen's ratio
 * selects an aspect type, and the type selects a StyleCardDefinition; this is worked out anew on
 * each call, so a changed screen shape takes effect at the next one. AB_CardsAssitants then blends
 * that definition's least and most values by a remote share.
 */
#include "table/style_cards_2d.h"

#include "analytics/variable_manager.h"
#include "table/so_controller.h"

namespace {

// Clamped to 0..1, so a remote value of 1.7 counts as 1 and the blend stays between the style's
// limits.
float RemoteShare(ABTestPredefinedVariable variable, float defaultValue) {
    return Clamp01(VariableManager::GetVariable(variable, defaultValue));
}

}  // namespace

// Both ends of a range count as inside, so a ratio on a shared border takes the earlier
// definition. A ratio in a gap between ranges throws.
AspectRatioType StyleCards2D::GetAspecRatio() const {
    const float ratio = Screen::Aspect();
    for (const AspectRatioDefinition& definition : aspectRatioDefinitions)
        if (definition.InRangeRatio(ratio)) return definition.type;
    throw std::runtime_error(Format("Device ratio {0} is not presented in AspectRatioDefinitions!", ratio));
}

// The type None never matches, even if a definition carries it, so it ends in the exception.
const StyleCardDefinition& StyleCards2D::GetStyleCardDefinition() const {
    const AspectRatioType type = GetAspecRatio();
    for (const StyleCardDefinition& definition : styleCardDefinitions)
        if (definition.aspectRatioType == type && type != AspectRatioType::None) return definition;
    throw std::runtime_error(Format("no card style is defined for the screen shape {0}", type));
}

Sprite StyleCards2D::GetBigIcon(std::string_view suit, std::string_view rank) const {
    if (const std::string* drawing = EntryOfRank(listBigIconInfo, rank).Of(suit)) return *drawing;
    Log::Error(Format(" GetBigIcon {0} {1}", suit, rank));
    return nullptr;
}

Sprite StyleCards2D::GetSmallIcon(std::string_view suit) const {
    if (const std::string* drawing = smallIconInfo.Of(suit)) return *drawing;
    Log::Error(Format(" GetSmallIcon {0}", suit));
    return nullptr;
}

// Unlike the icon look-ups, a miss gives null without a log. An unknown suit is searched for as
// black.
const ColorGradientInfo* StyleCards2D::GetColorGradient(std::string_view suit, GradientType type) const {
    for (const ColorGradientInfo& info : listColorGradientInfo)
        if (info.gradientType == type && info.colorType == ConvertSuitToColor(suit)) return &info;
    return nullptr;
}

void StyleCards2D::SetupTest() {
    for (BigIconInfo& info : listBigIconInfo) info.name = EnumName(info.ranks);
    for (ColorGradientInfo& info : listColorGradientInfo)
        info.name = Format("{0} {1}", info.gradientType, info.colorType);
}

// With limits of 40 and 60, a share of 0.25 gives 45; the default share of 0 gives the least
// distance, 40.
float AB_CardsAssitants::GetDistanceBetweenActiveCards2D() {
    const StyleCardDefinition& style = SOController::inst().styleCards2D.GetStyleCardDefinition();
    return Lerp(style.minDistanceBetweenUserCard2D, style.maxDistanceBetweenUserCard2D,
                RemoteShare(ABTestPredefinedVariable::LegalCardSpaceMultiplicator, LegalCardSpaceDefaultValue));
}

float AB_CardsAssitants::GetOffsetYActiveCards2D() {
    const StyleCardDefinition& style = SOController::inst().styleCards2D.GetStyleCardDefinition();
    return Lerp(style.minOffsetYLegalUserCard2D, style.maxOffsetYLegalUserCard2D,
                RemoteShare(ABTestPredefinedVariable::LegalCardRaisedMultiplicator, LegalCardRaisedDefaultValue));
}
