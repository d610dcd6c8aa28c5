/*
 * Maps the card-move settings to and from named JSON fields, with one Describe per type serving
 * both reading and writing. TransitionSettingsAsset requires all ten moves; each move has its
 * settings and two sets of curves.
 */
#include "game/rules/transition_settings.h"

#include "engine/system/json.h"

namespace {

TransitionCurves ReadCurves(JsonFields& fields, std::string_view name) {
    Json axes;
    fields(name, axes);
    // Each axis has its own fallback to a default Curve, so a set may name just the axes that
    // bend.
    return {axes["xOffsetCurve"].Or(Curve()), axes["yOffsetCurve"].Or(Curve()), axes["zOffsetCurve"].Or(Curve())};
}

}  // namespace

void SmoothTransitionSettings::Describe(JsonFields& fields) {
    fields("ReverseOrder", reverseOrder)("TotalMovementTime", totalMovementTime)("MoveCardDelay", moveCardDelay);
    fields("ResetPositionDelay", resetPositionDelay)("PositionOffset", positionOffset);
    fields("AutoUpdatePosition", autoUpdatePosition)("UseAnimation", useAnimation);
    fields("TotalRotationTime", totalRotationTime)("RotateCardDelay", rotateCardDelay);
    fields("AnimationSpeed", animationSpeed);
    // Reading has to take this branch even though the list is still empty then; when writing, an
    // empty list goes out as a default Json instead.
    if (fields.IsReading() || !audioClips.empty()) {
        fields("AudioClips", audioClips);
    } else {
        Json none;
        fields("AudioClips", none);
    }
    fields("FreezeRotationX", freezeRotationX)("FreezeRotationY", freezeRotationY)("FreezeRotationZ", freezeRotationZ);
}

void CardTransitionSettingsAsset::Describe(JsonFields& fields) {
    fields("settings", settings, JsonFields::Required);
    // The curves are only read; writing ends here with the settings alone.
    if (!fields.IsReading()) return;
    curves = ReadCurves(fields, "curves");
    rotationCurves = ReadCurves(fields, "rotationCurves");
}

void TransitionSettingsAsset::Describe(JsonFields& fields) {
    constexpr auto required = JsonFields::Required;
    fields("dealFlip", dealFlip, required)("dealNoFlip", dealNoFlip, required);
    fields("sendPass", sendPass, required)("receivePass", receivePass, required);
    fields("localPlay", localPlay, required)("opponentPlay", opponentPlay, required);
    fields("trickCollect", trickCollect, required)("trickWon", trickWon, required);
    fields("goldenHandIn", goldenHandIn, required)("goldenHandOut", goldenHandOut, required);
}
