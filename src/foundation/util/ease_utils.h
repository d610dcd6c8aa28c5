#pragma once

#include "engine/core/type_name.h"

// From `start` to `end` at the progress `value`. Only linear and spring clamp it to 0 to 1.
namespace EaseUtils {

// In the order of the engine's eases.
NAMED_ENUM(EaseType, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic, easeInQuart,
           easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine, easeOutSine,
           easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, linear,
           spring, easeInBounce, easeOutBounce, easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic,
           easeOutElastic, easeInOutElastic, punch);

float Ease(EaseType ease, float start, float end, float value);  // punch counts as linear
// One ease up to the midpoint, another from there.
float EaseInOut(EaseType inEase, EaseType outEase, float start, float end, float value);
// Between angles in degrees, the short way round. The result may lie outside 0 to 360.
float Clerp(float start, float end, float value);
// A swing about 0 that dies away.
float Punch(float amplitude, float value);

template <EaseType ease>
float Along(float start, float end, float value) {
    return Ease(ease, start, end, value);
}

constexpr auto EaseInQuad = Along<EaseType::easeInQuad>;
constexpr auto EaseOutQuad = Along<EaseType::easeOutQuad>;
constexpr auto EaseInOutQuad = Along<EaseType::easeInOutQuad>;
constexpr auto EaseInCubic = Along<EaseType::easeInCubic>;
constexpr auto EaseOutCubic = Along<EaseType::easeOutCubic>;
constexpr auto EaseInOutCubic = Along<EaseType::easeInOutCubic>;
constexpr auto EaseInQuart = Along<EaseType::easeInQuart>;
constexpr auto EaseOutQuart = Along<EaseType::easeOutQuart>;
constexpr auto EaseInOutQuart = Along<EaseType::easeInOutQuart>;
constexpr auto EaseInQuint = Along<EaseType::easeInQuint>;
constexpr auto EaseOutQuint = Along<EaseType::easeOutQuint>;
constexpr auto EaseInOutQuint = Along<EaseType::easeInOutQuint>;
constexpr auto EaseInSine = Along<EaseType::easeInSine>;
constexpr auto EaseOutSine = Along<EaseType::easeOutSine>;
constexpr auto EaseInOutSine = Along<EaseType::easeInOutSine>;
constexpr auto EaseInExpo = Along<EaseType::easeInExpo>;
constexpr auto EaseOutExpo = Along<EaseType::easeOutExpo>;
constexpr auto EaseInOutExpo = Along<EaseType::easeInOutExpo>;
constexpr auto EaseInCirc = Along<EaseType::easeInCirc>;
constexpr auto EaseOutCirc = Along<EaseType::easeOutCirc>;
constexpr auto EaseInOutCirc = Along<EaseType::easeInOutCirc>;
constexpr auto Linear = Along<EaseType::linear>;
constexpr auto Spring = Along<EaseType::spring>;
constexpr auto EaseInBounce = Along<EaseType::easeInBounce>;
constexpr auto EaseOutBounce = Along<EaseType::easeOutBounce>;
constexpr auto EaseInOutBounce = Along<EaseType::easeInOutBounce>;
constexpr auto EaseInBack = Along<EaseType::easeInBack>;
constexpr auto EaseOutBack = Along<EaseType::easeOutBack>;
constexpr auto EaseInOutBack = Along<EaseType::easeInOutBack>;
constexpr auto EaseInElastic = Along<EaseType::easeInElastic>;
constexpr auto EaseOutElastic = Along<EaseType::easeOutElastic>;
constexpr auto EaseInOutElastic = Along<EaseType::easeInOutElastic>;

}  // namespace EaseUtils
