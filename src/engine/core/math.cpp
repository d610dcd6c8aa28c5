/*
 * Does the longer sums behind the vectors, rotations and matrices. Rotations are unit quaternions:
 * AngleAxis makes them, the other makers multiply its results, and Blend scales its sums back to
 * length 1. EulerAngles reads the angles back from the axes of a Matrix, which in turn gets its
 * axes by rotating scaled unit vectors.
 */
#include "engine/core/math.h"

namespace engine {
namespace {

float Dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// Dividing by the length lets Slerp pass weights that don't add up to 1.
Quat Blend(Quat a, float ofA, Quat b, float ofB) {
    const Quat q{a.x * ofA + b.x * ofB, a.y * ofA + b.y * ofB, a.z * ofA + b.z * ofB, a.w * ofA + b.w * ofB};
    const float length = std::sqrt(Dot(q, q));
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

// From -180..180 to 0..360: -90 becomes 270, but -0.00001 becomes 0 and not almost 360.
float PositiveDegrees(float radians) {
    const float degrees = Degrees(radians);
    return degrees < -1e-4f ? degrees + 360 : std::max(degrees, 0.0f);
}

}  // namespace

// Solves the spring's equation exactly for the whole step, so a long deltaTime stays stable and
// two half steps end where one does, but for rounding, if the target rests.
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float deltaTime) {
    const float stiffness = 2 / std::max(smoothTime, 1e-4f);
    const float decay = std::exp(-stiffness * deltaTime);
    const Vec3 offset = current - target;
    const Vec3 drift = (velocity + offset * stiffness) * deltaTime;
    velocity = (velocity - drift * stiffness) * decay;
    return target + (offset + drift) * decay;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime) {
    Vec3 speed(velocity, 0);
    const Vec3 next = SmoothDamp(Vec3(current, 0), Vec3(target, 0), speed, smoothTime, deltaTime);
    velocity = speed.x;
    return next.x;
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    if (axis == Vec3()) return {};
    const float half = Radians(degrees) / 2;
    const Vec3 v = axis.Normalized() * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::Euler(Vec3 degrees) {
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
    if (forward == Vec3()) return {};
    const Vec3 f = forward.Normalized();
    // A positive turn about x lowers z, hence the minus. Rounding can push f.y past 1, where asin
    // gives NaN, hence the clamp.
    const Quat aim = Euler({Degrees(-std::asin(std::clamp(f.y, -1.0f, 1.0f))), Degrees(std::atan2(f.x, f.z)), 0});
    const Vec3 localUp = aim.Inverse() * up;
    return aim * AngleAxis(Degrees(std::atan2(-localUp.x, localUp.y)), {0, 0, 1});
}

Vec3 Quat::EulerAngles() const {
    const Matrix m = Matrix::From({}, *this, {1, 1, 1});
    const float pitch = std::atan2(-m.z.y, std::hypot(m.z.x, m.z.z));
    if (std::abs(m.z.y) > 0.99999f)  // looking straight up or down, yaw and roll are one
        return {PositiveDegrees(pitch), PositiveDegrees(std::atan2(-m.x.z, m.x.x)), 0};
    return {PositiveDegrees(pitch), PositiveDegrees(std::atan2(m.z.x, m.z.z)),
            PositiveDegrees(std::atan2(m.x.y, m.y.y))};
}

Quat Quat::operator*(Quat q) const {
    return {w * q.x + x * q.w + y * q.z - z * q.y, w * q.y - x * q.z + y * q.w + z * q.x,
            w * q.z + x * q.y - y * q.x + z * q.w, w * q.w - x * q.x - y * q.y - z * q.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 axis(x, y, z);
    const Vec3 twice = Cross(axis, v) * 2;
    return v + twice * w + Cross(axis, twice);
}

Quat Slerp(Quat from, Quat to, float t) {
    const float cosine = Dot(from, to);
    // q and -q are the same rotation; the sign picks the nearer one.
    const float side = cosine < 0 ? -1 : 1;
    // Almost equal rotations would make both sines almost 0, and Blend would divide by a tiny
    // length.
    if (std::abs(cosine) > 0.9995f) return Blend(from, 1 - t, to, t * side);
    const float arc = std::acos(std::abs(cosine));
    return Blend(from, std::sin((1 - t) * arc), to, std::sin(t * arc) * side);
}

float AngleBetween(Quat a, Quat b) {
    const Quat turn = a.Inverse() * b;
    return Degrees(2 * std::atan2(Vec3(turn.x, turn.y, turn.z).Length(), std::abs(turn.w)));
}

Matrix Matrix::From(Vec3 position, Quat rotation, Vec3 scale) {
    if (rotation == Quat()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z), position};
}

Matrix Matrix::Inverse() const {
    const Vec3 depth = z == Vec3() ? Cross(x, y).Normalized() : z;  // flat things may well be scaled to no depth
    const float volume = engine::Dot(x, Cross(y, depth));
    if (std::abs(volume) < 1e-20f) return {{}, {}, {}, {}};
    // The rows of the inverse are the cross products of the axes over the volume they span.
    const Vec3 a = Cross(y, depth) / volume, b = Cross(depth, x) / volume, c = Cross(x, y) / volume;
    Matrix inverse{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    // Needs the axes set above. At scale 2 and origin x = 4, the inverse has scale 0.5 and origin
    // x = -2.
    inverse.origin = -inverse.Direction(origin);
    return inverse;
}

}  // namespace engine
