#include "engine/motion/curve.h"

#include <nlohmann/json.hpp>

#include "engine/core/math.h"

namespace engine {
namespace {

using nlohmann::ordered_json;

[[noreturn]] void Refuse(const ordered_json& json, const std::string& expected) {
    throw std::invalid_argument("expected " + expected + ", found " + json.dump());
}

float ReadNumber(const ordered_json& json) {
    if (!json.is_number()) Refuse(json, "a number");
    return json.get<float>();
}

Ease ReadEase(const ordered_json& json) {
    const auto ease = json.is_string() ? ParseEnum<Ease>(json.get<std::string>()) : std::nullopt;
    if (!ease) Refuse(json, "the name of an ease, such as \"OutCubic\"");
    return *ease;
}

Curve::Key ReadKey(const ordered_json& json) {
    if (!json.is_array() || json.size() < 2 || json.size() > 4)
        Refuse(json, "[time, value], [time, value, ease] or [time, value, inTangent, outTangent]");
    const float time = ReadNumber(json[0]), value = ReadNumber(json[1]);
    if (json.size() == 4) return {time, value, ReadNumber(json[2]), ReadNumber(json[3])};
    return {time, value, json.size() == 3 ? ReadEase(json[2]) : Ease::Linear};
}

}  // namespace

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) { std::ranges::stable_sort(_keys, {}, &Key::time); }

Curve Curve::FromJson(const ordered_json& json) {
    if (json.is_number()) return Constant(json.get<float>());
    if (json.is_string()) return Along(ReadEase(json));
    if (!json.is_array()) Refuse(json, "a curve: a number, the name of an ease or a list of keys");
    std::vector<Key> keys;
    for (const ordered_json& key : json) keys.push_back(ReadKey(key));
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
