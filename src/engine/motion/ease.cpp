#include "engine/motion/ease.h"

#include "engine/core/math.h"

namespace engine {
namespace {

constexpr float kOvershoot = 1.70158f;

// Each family is given by its slow start.
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return Quad(Quad(t)); }
float Quint(float t) { return Quart(t) * t; }
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float Expo(float t) { return std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float Overshooting(float t, float by) { return t * t * ((by + 1) * t - by); }
float Back(float t) { return Overshooting(t, kOvershoot); }
float WideBack(float t) { return Overshooting(t, kOvershoot * 1.525f); }
float Elastic(float t) { return t == 0 || t == 1 ? t : -Expo(t) * std::sin((t - 1.075f) * 2 * kPi / 0.3f); }

float Bounce(float t) {
    const float x = (1 - t) * 2.75f;
    if (x < 1) return 1 - Quad(x);
    if (x < 2) return 0.25f - Quad(x - 1.5f);
    if (x < 2.5f) return 0.0625f - Quad(x - 2.25f);
    return 0.015625f - Quad(x - 2.625f);
}

float Out(float (*in)(float), float t) { return 1 - in(1 - t); }
float InOut(float (*in)(float), float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

float Spring(float t) {
    const float rest = 1 - t;
    return (std::sin(t * kPi * (0.2f + 2.5f * Cubic(t))) * std::pow(rest, 2.2f) + t) * (1 + 1.2f * rest);
}

}  // namespace

float Eased(Ease ease, float t) {
    switch (ease) {
        case Ease::InQuad: return Quad(t);
        case Ease::OutQuad: return Out(Quad, t);
        case Ease::InOutQuad: return InOut(Quad, t);
        case Ease::InCubic: return Cubic(t);
        case Ease::OutCubic: return Out(Cubic, t);
        case Ease::InOutCubic: return InOut(Cubic, t);
        case Ease::InQuart: return Quart(t);
        case Ease::OutQuart: return Out(Quart, t);
        case Ease::InOutQuart: return InOut(Quart, t);
        case Ease::InQuint: return Quint(t);
        case Ease::OutQuint: return Out(Quint, t);
        case Ease::InOutQuint: return InOut(Quint, t);
        case Ease::InSine: return Sine(t);
        case Ease::OutSine: return std::sin(t * kPi / 2);
        case Ease::InOutSine: return (1 - std::cos(t * kPi)) / 2;
        case Ease::InExpo: return Expo(t);
        case Ease::OutExpo: return Out(Expo, t);
        case Ease::InOutExpo: return InOut(Expo, t);
        case Ease::InCirc: return Circ(t);
        case Ease::OutCirc: return Out(Circ, t);
        case Ease::InOutCirc: return InOut(Circ, t);
        case Ease::Linear: break;
        case Ease::Spring: return Spring(Clamp01(t));
        case Ease::InBounce: return Bounce(t);
        case Ease::OutBounce: return Out(Bounce, t);
        case Ease::InOutBounce: return InOut(Bounce, t);
        case Ease::InBack: return Back(t);
        case Ease::OutBack: return Out(Back, t);
        case Ease::InOutBack: return InOut(WideBack, t);
        case Ease::InElastic: return Elastic(t);
        case Ease::OutElastic: return Out(Elastic, t);
        case Ease::InOutElastic: return InOut(Elastic, t);
    }
    return Clamp01(t);
}

}  // namespace engine
