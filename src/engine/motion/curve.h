#pragma once

#include <initializer_list>
#include <optional>
#include <vector>

#include "engine/motion/ease.h"

namespace engine {

class Json;

// A value over time, given by keys. Before the first and after the last it holds their values; without keys it is 0.
//     const Curve pop{{0, 1}, {0.1f, 1.18f, Ease::OutQuad}, {0.25f, 1, Ease::InQuad}};
class Curve {
public:
    struct Key {
        // Reached from the key before along an ease.
        Key(float time, float value, Ease ease = Ease::Linear) : time(time), value(value), ease(ease) {}
        // Reached along a cubic that keeps to the tangents, in value per second.
        Key(float time, float value, float inTangent, float outTangent)
            : time(time), value(value), inTangent(inTangent), outTangent(outTangent) {}

        float time, value;
        float inTangent = 0, outTangent = 0;
        std::optional<Ease> ease;
    };

    Curve() = default;
    Curve(std::initializer_list<Key> keys) : Curve(std::vector(keys)) {}
    explicit Curve(std::vector<Key> keys);

    static Curve Constant(float value) { return {Key(0, value)}; }
    // From (0, 0) to (1, 1).
    static Curve Along(Ease ease) { return {{0, 0}, {1, 1, ease}}; }
    // A number (constant), an ease's name ("OutCubic"), or a list of keys, each [time, value], [time, value, "Ease"]
    // or [time, value, inTangent, outTangent]. Anything else throws JsonError.
    static Curve FromJson(const Json& json);

    float Evaluate(float time) const;
    bool IsEmpty() const { return _keys.empty(); }
    float EndTime() const { return IsEmpty() ? 0 : _keys.back().time; }
    const std::vector<Key>& Keys() const { return _keys; }  // in the order of their times

private:
    std::vector<Key> _keys;
};

}  // namespace engine
