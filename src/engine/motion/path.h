#pragma once

#include <span>
#include <vector>

#include "engine/core/math.h"

namespace engine {

enum class PathType {
    Linear,       // the points are the corners
    CubicBezier,  // the points come in threes: a segment's end, the control near its start, the control near its end
};

// A way through space that is travelled at an even speed.
class MotionPath {
public:
    // A segment's length is measured in `resolution` straight steps. Throws if Bézier points don't come in threes.
    MotionPath(Vec3 start, std::span<const Vec3> points, PathType type, int resolution = 10);

    // After that share of the whole length, clamped to 0 to 1.
    Vec3 At(float share) const;

private:
    Vec3 OnSegments(float place) const;

    std::vector<Vec3> _points;     // the start, then control, control and end of each segment
    std::vector<float> _distance;  // from the start, at each step
    int _resolution;
};

}  // namespace engine
