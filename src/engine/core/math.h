/*
 * Defines the small value types for places, rotations, spaces, areas and colours, and the
 * arithmetic on them. A Quat turns a Vec3, and Matrix::From joins a position, a rotation and a
 * scale into axes and an origin, through which Point and Direction take vectors from one space to
 * another. Products of rotations or matrices apply the right-hand one first, so their order
 * matters. Quat's arithmetic expects unit length, which its own makers keep up.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

// y points up. Angles are degrees, counter-clockwise about z.
namespace engine {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float Radians(float degrees) { return degrees * (kPi / 180); }
constexpr float Degrees(float radians) { return radians * (180 / kPi); }
constexpr float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

// Not clamped: t beyond 0 to 1 overshoots.
template <class T>
constexpr T Lerp(const T& from, const T& to, float t) {
    // Gives exactly `to` at t = 1 for finite numbers, which from + (to - from) * t may miss by
    // rounding. T needs only + and a product with a float.
    return from * (1 - t) + to * t;
}
// Where `value` lies between the two, clamped to 0 to 1; 0 if they are equal.
constexpr float InverseLerp(float from, float to, float value) {
    // `from` may be the larger: from 10 to 0, the value 2.5 gives 0.75. Equal ends would divide by
    // 0.
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}
// The shortest turn from one angle to another, -180 to 180.
inline float DeltaAngle(float from, float to) { return std::remainder(to - from, 360.0f); }

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
    constexpr bool operator==(const Vec2&) const = default;
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator+(Vec2 v) const { return {x + v.x, y + v.y}; }
    constexpr Vec2 operator-(Vec2 v) const { return {x - v.x, y - v.y}; }
    constexpr Vec2 operator*(Vec2 v) const { return {x * v.x, y * v.y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 v) { return *this = *this + v; }
    constexpr Vec2& operator-=(Vec2 v) { return *this = *this - v; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    float Length() const { return std::sqrt(x * x + y * y); }
    // Zero has no direction and stays zero; dividing by its length would give NaN.
    Vec2 Normalized() const { return *this == Vec2() ? Vec2() : *this / Length(); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vec2 can be passed where a Vec3 is expected, at z = 0.
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr Vec2 XY() const { return {x, y}; }
    constexpr bool operator==(const Vec3&) const = default;
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator+(Vec3 v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Vec3 operator-(Vec3 v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Vec3 operator*(Vec3 v) const { return {x * v.x, y * v.y, z * v.z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
    constexpr Vec3& operator+=(Vec3 v) { return *this = *this + v; }
    constexpr Vec3& operator-=(Vec3 v) { return *this = *this - v; }
    constexpr Vec3& operator*=(float f) { return *this = *this * f; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vec3 Normalized() const { return *this == Vec3() ? Vec3() : *this / Length(); }
};

constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Swapping the two flips the sign: x cross y is z, y cross x is -z.
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

// Follows a target like a critically damped spring; `velocity` carries over from call to call.
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float deltaTime);
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime);

// A rotation.
struct Quat {
    // The axis times the sine of half the angle, and in w the cosine; the defaults turn nothing.
    float x = 0, y = 0, z = 0, w = 1;

    static Quat AngleAxis(float degrees, Vec3 axis);
    // Turns about z first, then x, then y.
    static Quat Euler(Vec3 degrees);
    // Turns z towards `forward`.
    static Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});

    Vec3 EulerAngles() const;  // each from 0 to 360
    // Enough at unit length only; otherwise it would have to be divided by the squared length.
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat operator*(Quat q) const;
    Vec3 operator*(Vec3 v) const;
    // Compares the numbers: q and -q turn alike but are not equal.
    constexpr bool operator==(const Quat&) const = default;
};

// Along the shorter arc; not clamped.
Quat Slerp(Quat from, Quat to, float t);
// From 0 to 180 degrees, the same whichever sign either quaternion has.
float AngleBetween(Quat a, Quat b);

// Where a space's three axes and its origin lie in another.
struct Matrix {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    static Matrix From(Vec3 position, Quat rotation, Vec3 scale);

    // Leaves out the origin: a direction has no place, so moving the space doesn't change it.
    constexpr Vec3 Direction(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Vec3 Point(Vec3 p) const { return Direction(p) + origin; }
    // Applies m first, then this one: a child's matrix goes on the right of its parent's.
    constexpr Matrix operator*(const Matrix& m) const {
        return {Direction(m.x), Direction(m.y), Direction(m.z), Point(m.origin)};
    }
    // Of a space scaled to nothing: everything maps to the origin.
    Matrix Inverse() const;
};

struct Rect {
    Vec2 min, max;

    static constexpr Rect Around(Vec2 centre, Vec2 size) { return {centre - size / 2, centre + size / 2}; }

    constexpr Vec2 Size() const { return max - min; }
    constexpr float Width() const { return max.x - min.x; }
    constexpr float Height() const { return max.y - min.y; }
    constexpr Vec2 Centre() const { return (min + max) / 2; }
    constexpr Vec2 At(Vec2 fraction) const { return min + Size() * fraction; }
    // Also true if min lies beyond max, as Intersection leaves it for areas apart.
    constexpr bool IsEmpty() const { return max.x <= min.x || max.y <= min.y; }
    // Edges count, so two areas that touch both contain the points between them.
    constexpr bool Contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    constexpr Rect Grown(float by) const { return {min - Vec2(by, by), max + Vec2(by, by)}; }
    // x from 0 to 2 and from 5 to 6 gives 5 to 2, which IsEmpty reports; Width would be -3.
    constexpr Rect Intersection(Rect r) const {
        return {{std::max(min.x, r.min.x), std::max(min.y, r.min.y)},
                {std::min(max.x, r.max.x), std::min(max.y, r.max.y)}};
    }
    constexpr bool operator==(const Rect&) const = default;
};

// Channels from 0 to 1, alpha not multiplied in. White unless told otherwise.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // 0xFF8000 gives 1, 128/255 and 0; bits above the lower 24 are ignored.
    static constexpr Color Hex(std::uint32_t rgb, float alpha = 1) {
        return {(rgb >> 16 & 255) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
    }
    static constexpr Color White() { return {}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // Nothing is clamped, and alpha is added and scaled like the rest, which Lerp relies on.
    constexpr Color operator+(Color c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color operator*(Color c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr bool operator==(const Color&) const = default;
};

}  // namespace engine
