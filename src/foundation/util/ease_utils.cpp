/*
 * Computes eased values between two ends, leaving the curves to the engine except for Punch.
 */
#include "foundation/util/ease_utils.h"

#include "engine/core.h"
#include "engine/motion/ease.h"

namespace EaseUtils {

float Ease(EaseType ease, float start, float end, float value) {
    // The cast goes by number, so both enums must keep the same order.
    return start + (end - start) * Eased(static_cast<engine::Ease>(ease), value);
}

float EaseInOut(EaseType inEase, EaseType outEase, float start, float end, float value) {
    const float midpoint = start + (end - start) / 2;
    if (value < 0.5f) return Ease(inEase, start, midpoint, Clamp01(2 * value));
    // Stretches the second half to a full run: 0.75 becomes 0.5.
    if (value > 0.5f) return Ease(outEase, midpoint, end, Clamp01(2 * value - 1));
    return midpoint;
}

float Clerp(float start, float end, float value) {
    float turn = end - start;
    // From 350 to 10 the turn is -340 and becomes 20, so halfway lies 360.
    if (std::abs(turn) > 180) turn -= std::copysign(360.0f, turn);
    return start + turn * value;
}

float Punch(float amplitude, float value) {
    constexpr float kPeriod = 0.3f;
    // At 1 the formula would still leave a small remainder, so both ends are set to exactly 0.
    if (value == 0 || value == 1) return 0;
    return amplitude * std::exp2(-10 * value) * std::sin(value * 2 * kPi / kPeriod);
}

}  // namespace EaseUtils
