/*
 * Rebuilds a draw list with holes where something opaque is drawn later. FindCovers first gathers
 * the opaque parts of large quads in drawing order; then each large quad looks among the covers
 * after it for the one that hides the most of it, and AddAround draws what is left as up to four
 * sides. Both steps work in a quad's own coordinates, which Patch converts to and from the screen.
 * Batches, brushes and original corners are kept; only indices are replaced and inner corners
 * added.
 */
#include "engine/draw/occlusion.h"

#include <algorithm>
#include <array>

#include "engine/draw/texture.h"

namespace engine {
namespace {

constexpr Rect kWhole{{0, 0}, {1, 1}};
constexpr float kLeastHole = 0.15f;  // a smaller one saves less than its triangles cost
constexpr std::size_t kQuadIndices = 6;

// In the order of a quad's corners.
std::array<Vec2, 4> CornersOf(Rect rect) {
    return {rect.min, {rect.max.x, rect.min.y}, rect.max, {rect.min.x, rect.max.y}};
}

float AreaOf(Rect rect) { return rect.IsEmpty() ? 0 : rect.Width() * rect.Height(); }

// In the quad's own coordinates.
Rect OpaquePart(const DrawList::Brush& brush, std::span<const DrawList::Corner> quad) {
    const auto solid = [](const DrawList::Corner& corner) { return corner.color.a == 255; };
    // Added light lets through what is below, and so does a corner that isn't solid.
    if (brush.blend == DrawList::Blend::Add || !std::ranges::all_of(quad, solid)) return {};
    if (!brush.texture) return kWhole;
    const Rect opaque = brush.texture->Opaque(), uv{quad[0].uv, quad[2].uv};
    if (opaque.IsEmpty() || uv.IsEmpty()) return {};
    // Where the quad shows 0.2 to 0.6 of the texture, an opaque part that starts at 0.3 starts at
    // (0.3 - 0.2) / 0.4 = 0.25 of the quad.
    const Vec2 perUv(1 / uv.Width(), 1 / uv.Height());
    return kWhole.Intersection({(opaque.min - uv.min) * perUv, (opaque.max - uv.min) * perUv});
}

}  // namespace

// Undoes At by Cramer's rule; the area mustn't be 0.
Vec2 Occlusion::Patch::Own(Vec2 point) const {
    const Vec2 way = point - origin;
    return Vec2(way.x * down.y - way.y * down.x, way.y * across.x - way.x * across.y) / SignedArea();
}

Rect Occlusion::Patch::Bounds() const {
    return Rect::Around(At({0.5f, 0.5f}),
                        {std::abs(across.x) + std::abs(down.x), std::abs(across.y) + std::abs(down.y)});
}

const DrawList& Occlusion::Uncovered(const DrawList& list, float leastArea) {
    FindCovers(list, leastArea);
    _uncovered.Clear();
    for (std::size_t b = 0; b < list.Count(); ++b) {
        const DrawList::Batch batch = list[b];
        _uncovered.Begin(batch.brush);
        _uncovered.AddCorners(batch.corners);
        // Indices before `done` have been dealt with; whatever isn't cut is copied in runs, so the
        // drawing order stays.
        std::size_t done = 0;
        for (std::size_t i = 0; i < batch.indices.size(); i += kQuadIndices) {
            const std::optional<Patch> quad = QuadAt(batch, i, leastArea);
            const Rect hole = quad ? LargestHole(*quad, batch.brush.clip, b, i) : Rect();
            if (AreaOf(hole) < kLeastHole) continue;
            // Cut up, a gradient would come out differently.
            const auto corners = batch.corners.subspan(batch.indices[i], 4);
            if (hole != kWhole && std::ranges::count(corners, corners[0].color, &DrawList::Corner::color) < 4) continue;
            _uncovered.AddTriangles(batch.indices.subspan(done, i - done));
            AddAround(hole, *quad, batch, batch.indices[i]);
            done = i + kQuadIndices;
        }
        _uncovered.AddTriangles(batch.indices.subspan(done));
    }
    return _uncovered;
}

// Two triangles that show an upright piece of their texture on a parallelogram.
std::optional<Occlusion::Patch> Occlusion::QuadAt(const DrawList::Batch& batch, std::size_t index, float leastArea) {
    if (index + kQuadIndices > batch.indices.size()) return std::nullopt;
    const int* i = &batch.indices[index];
    // The pattern 0, 1, 2, 0, 2, 3, in which Painter::Quad lays its triangles.
    if (i[1] != i[0] + 1 || i[2] != i[0] + 2 || i[3] != i[0] || i[4] != i[2] || i[5] != i[0] + 3) return std::nullopt;
    const DrawList::Corner* c = &batch.corners[i[0]];
    const Patch patch{c[0].position, c[1].position - c[0].position, c[3].position - c[0].position};
    if (std::abs(patch.SignedArea()) >= leastArea && (patch.At({1, 1}) - c[2].position).Length() < 0.01f &&
        c[1].uv == Vec2(c[2].uv.x, c[0].uv.y) && c[3].uv == Vec2(c[0].uv.x, c[2].uv.y))
        return patch;
    return std::nullopt;
}

void Occlusion::FindCovers(const DrawList& list, float leastArea) {
    _covers.clear();
    for (std::size_t b = 0; b < list.Count(); ++b) {
        const DrawList::Batch batch = list[b];
        for (std::size_t i = 0; i < batch.indices.size(); i += kQuadIndices) {
            const std::optional<Patch> quad = QuadAt(batch, i, leastArea);
            if (!quad) continue;
            // A pixel less all round, so that no rounding opens a gap between a cover and its hole.
            const Vec2 pixel = Vec2(quad->down.Length(), quad->across.Length()) / std::abs(quad->SignedArea());
            const Rect opaque = OpaquePart(batch.brush, batch.corners.subspan(batch.indices[i], 4));
            const Rect sure{opaque.min + pixel, opaque.max - pixel};
            if (sure.IsEmpty()) continue;
            const Patch patch{quad->At(sure.min), quad->across * sure.Width(), quad->down * sure.Height()};
            _covers.push_back({patch, patch.Bounds(), batch.brush.clip, b, i});
        }
    }
}

// A rectangle of the quad that lies wholly under the cover; the less they are turned against each other, the larger.
Rect Occlusion::Hidden(const Patch& quad, const Patch& cover) {
    std::array<float, 4> xs, ys;
    for (int i = 0; const Vec2 corner : CornersOf(kWhole)) {
        const Vec2 own = quad.Own(cover.At(corner));
        xs[i] = own.x;
        ys[i++] = own.y;
    }
    std::ranges::sort(xs);
    std::ranges::sort(ys);
    // A cover that lies straight gives each side twice, such as 0.2, 0.2, 0.7, 0.7, and the middle
    // two are exact. A tilted one may give 0, 0.1, 0.9, 1, and the middle two leave out its
    // slanting ends.
    const Rect hole = kWhole.Intersection({{xs[1], ys[1]}, {xs[2], ys[2]}});
    const auto covered = [&](Vec2 corner) { return kWhole.Grown(1e-4f).Contains(cover.Own(quad.At(corner))); };
    // The cover is convex, so it holds the whole hole if it holds the four corners. The margin is
    // for rounding.
    return !hole.IsEmpty() && std::ranges::all_of(CornersOf(hole), covered) ? hole : Rect();
}

Rect Occlusion::LargestHole(const Patch& quad, Rect clip, std::size_t batch, std::size_t index) const {
    const Rect bounds = quad.Bounds();
    const float area = std::abs(quad.SignedArea());
    Rect largest;
    for (auto cover = _covers.rbegin(); cover != _covers.rend(); ++cover) {
        // Covers are sorted by drawing order, so from here on back they lie below the quad or are
        // the quad itself.
        if (std::pair(cover->batch, cover->index) <= std::pair(batch, index)) break;
        const float toBeat = std::max(kLeastHole, AreaOf(largest));
        // No hole can exceed the overlap of the bounds, so a hopeless cover is dropped cheaply. A
        // cover's clip must also take in the quad's whole clip, or the hole could show where the
        // cover doesn't.
        if (AreaOf(bounds.Intersection(cover->bounds)) < toBeat * area || clip.Intersection(cover->clip) != clip)
            continue;
        if (const Rect hole = Hidden(quad, cover->patch); AreaOf(hole) > AreaOf(largest)) largest = hole;
    }
    return largest;
}

// Like a picture frame with mitred corners: its sides share whole edges, so no pixel falls between them.
void Occlusion::AddAround(Rect hole, const Patch& quad, const DrawList::Batch& batch, int firstCorner) {
    const Rect uv{batch.corners[firstCorner].uv, batch.corners[firstCorner + 2].uv};
    int inner[4];
    // Added after the batch's own corners, these leave the indices of the copied ones valid.
    for (int i = 0; const Vec2 own : CornersOf(hole))
        inner[i++] = _uncovered.Add({quad.At(own), batch.corners[firstCorner].color, uv.At(own)});
    // Where the hole reaches the quad's edge, the side there has no width and is left out.
    const bool hasSide[] = {hole.min.y > 0, hole.max.x < 1, hole.max.y<1, hole.min.x> 0};
    for (int side = 0; side < 4; ++side) {
        const int next = (side + 1) % 4, from = firstCorner + side;
        if (hasSide[side])
            _uncovered.AddTriangles(std::array{from, firstCorner + next, inner[next], from, inner[next], inner[side]});
    }
}

}  // namespace engine
