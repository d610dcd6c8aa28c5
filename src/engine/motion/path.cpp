#include "engine/motion/path.h"

#include <stdexcept>

namespace engine {

MotionPath::MotionPath(Vec3 start, std::span<const Vec3> points, PathType type, int resolution)
    : _points{start}, _distance{0}, _resolution(std::max(resolution, 1)) {
    if (type == PathType::CubicBezier) {
        if (points.size() % 3 != 0) throw std::invalid_argument("the points of a Bézier path come in threes");
        for (std::size_t i = 0; i < points.size(); i += 3)
            _points.insert(_points.end(), {points[i + 1], points[i + 2], points[i]});
    } else {
        for (const Vec3 corner : points) {
            const Vec3 from = _points.back();
            _points.insert(_points.end(), {Lerp(from, corner, 1 / 3.0f), Lerp(from, corner, 2 / 3.0f), corner});
        }
    }

    const int steps = static_cast<int>(_points.size() / 3) * _resolution;
    for (int step = 1; step <= steps; ++step) {
        const Vec3 point = OnSegments(static_cast<float>(step) / _resolution);
        _distance.push_back(_distance.back() + (point - start).Length());
        start = point;
    }
}

Vec3 MotionPath::At(float share) const {
    const float distance = Clamp01(share) * _distance.back();
    const auto next = std::ranges::upper_bound(_distance, distance);
    if (next == _distance.end()) return _points.back();
    const float step = (next - _distance.begin() - 1) + InverseLerp(next[-1], *next, distance);
    return OnSegments(step / _resolution);
}

// The whole part of `place` counts segments.
Vec3 MotionPath::OnSegments(float place) const {
    const std::size_t segment = std::min(static_cast<std::size_t>(place), _points.size() / 3 - 1);
    const Vec3* p = &_points[segment * 3];
    const float t = place - segment, u = 1 - t;
    return p[0] * (u * u * u) + p[1] * (3 * u * u * t) + p[2] * (3 * u * t * t) + p[3] * (t * t * t);
}

}  // namespace engine
