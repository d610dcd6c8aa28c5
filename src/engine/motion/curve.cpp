#include "engine/motion/curve.h"

#include "engine/system/json.h"

namespace engine {
namespace {

Curve::Key ReadKey(const Json& json) {
    const std::size_t size = json.IsList() ? json.Items().size() : 0;
    if (size < 2 || size > 4) json.Reject("[time, value], [time, value, ease] or [time, value, inTangent, outTangent]");
    const Json::List& items = json.Items();
    const float time = items[0].As<float>(), value = items[1].As<float>();
    if (size == 4) return {time, value, items[2].As<float>(), items[3].As<float>()};
    return {time, value, size == 3 ? items[2].As<Ease>() : Ease::Linear};
}

}  // namespace

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) { std::ranges::stable_sort(_keys, {}, &Key::time); }

Curve Curve::FromJson(const Json& json) {
    if (json.IsNumber()) return Constant(json.As<float>());
    if (json.IsText()) return Along(json.As<Ease>());
    std::vector<Key> keys;
    for (const Json& key : json.Items()) keys.push_back(ReadKey(key));
    return Curve(std::move(keys));
}

float Curve::Evaluate(float time) const {
    if (IsEmpty()) return 0;
    const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::time);
    if (next == _keys.begin()) return next->value;
    const Key& from = *std::prev(next);
    if (next == _keys.end()) return from.value;

    const float span = next->time - from.time, t = (time - from.time) / span;
    if (next->ease) return Lerp(from.value, next->value, Eased(*next->ease, t));
    const float bend = (from.outTangent * (1 - t) - next->inTangent * t) * span * t * (1 - t);
    return Lerp(from.value, next->value, t * t * (3 - 2 * t)) + bend;
}

}  // namespace engine
