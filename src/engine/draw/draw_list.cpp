/*
 * Keeps a frame's batches in three flat arrays: a batch notes where its corners and indices start,
 * and ends where the next one starts. Begin therefore has to come before anything is added.
 * Reading a batch gives spans into those arrays, and copying, comparing and measuring are built on
 * that. The measuring clips triangles to the brush's rectangle and adds up their areas.
 */
#include "engine/draw/draw_list.h"

#include <array>
#include <cstring>

namespace engine {
namespace {

// By their bytes: what is no number would never equal itself.
template <class T>
bool Same(std::span<const T> a, std::span<const T> b) {
    // memcmp mustn't be given null pointers, which empty spans may hold.
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size_bytes()) == 0);
}

struct Polygon {
    // Room enough: cutting a convex shape by a line adds at most one corner, so a triangle cut
    // four times has seven at most.
    std::array<Vec2, 16> points;
    int count;

    // The part on one side of an upright or level line.
    Polygon Cut(int axis, float at, float side) const {
        Polygon kept{{}, 0};
        for (int i = 0; i < count; ++i) {
            const Vec2 from = points[i], to = points[(i + 1) % count];
            const float fromInside = (from[axis] - at) * side, toInside = (to[axis] - at) * side;
            if (fromInside >= 0) kept.points[kept.count++] = from;
            // A corner on the line gives a product of 0 and isn't added twice. From 3 inside to 1
            // outside, the new corner lies 3 / (3 + 1) of the way along.
            if (fromInside * toInside < 0)
                kept.points[kept.count++] = from + (to - from) * (fromInside / (fromInside - toInside));
        }
        return kept;
    }

    double Area() const {
        double twice = 0;
        for (int i = 2; i < count; ++i) {
            const Vec2 a = points[i - 1] - points[0], b = points[i] - points[0];
            twice += a.x * b.y - a.y * b.x;
        }
        return std::abs(twice) / 2;
    }
};

double AreaWithin(Rect clip, Vec2 a, Vec2 b, Vec2 c) {
    Polygon shape{{a, b, c}, 3};
    // With a clip from 0 to 10, the triangle (0, 0), (20, 0), (0, 20) is cut to a square of 100
    // pixels.
    if (!clip.Contains(a) || !clip.Contains(b) || !clip.Contains(c))
        for (const int axis : {0, 1}) shape = shape.Cut(axis, clip.min[axis], 1).Cut(axis, clip.max[axis], -1);
    return shape.Area();
}

}  // namespace

void DrawList::Clear() {
    _starts.clear();
    _corners.clear();
    _indices.clear();
}

int DrawList::Add(const Corner& corner) {
    _corners.push_back(corner);
    return static_cast<int>(_corners.size() - 1 - _starts.back().corner);
}

void DrawList::AddCorners(std::span<const Corner> corners) {
    _corners.insert(_corners.end(), corners.begin(), corners.end());
}

void DrawList::Append(const DrawList& other, std::size_t begin, std::size_t end) {
    // Indices count within their batch, so they are copied unchanged.
    for (std::size_t i = begin; i < end; ++i) {
        const Batch batch = other[i];
        Begin(batch.brush);
        AddCorners(batch.corners);
        AddTriangles(batch.indices);
    }
}

DrawList::Batch DrawList::operator[](std::size_t index) const {
    const Start& start = _starts[index];
    const Start end = index + 1 < Count() ? _starts[index + 1] : Start{{}, _corners.size(), _indices.size()};
    return {start.brush,
            {_corners.data() + start.corner, end.corner - start.corner},
            {_indices.data() + start.index, end.index - start.index}};
}

std::size_t DrawList::SharedStart(const DrawList& other) const {
    std::size_t shared = 0;
    for (; shared < std::min(Count(), other.Count()); ++shared) {
        const Batch a = (*this)[shared], b = other[shared];
        // The brush carries the texture's edition, so the same texture with new pixels ends the
        // shared part.
        if (a.brush != b.brush || !Same(a.corners, b.corners) || !Same(a.indices, b.indices)) break;
    }
    return shared;
}

double DrawList::Filled(std::size_t begin, std::size_t end) const {
    double pixels = 0;
    for (std::size_t i = begin; i < end; ++i) {
        const auto [brush, corners, indices] = (*this)[i];
        for (std::size_t k = 0; k + 2 < indices.size(); k += 3)
            pixels += AreaWithin(brush.clip, corners[indices[k]].position, corners[indices[k + 1]].position,
                                 corners[indices[k + 2]].position);
    }
    return pixels;
}

}  // namespace engine
