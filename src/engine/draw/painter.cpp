/*
 * Turns graphics into screen vertices, grouped in batches of one texture, blending and clip. Begin
 * empties the lists; Paint then sets the state for one graphic and lets it call the drawing
 * methods, which all end in Triangles and add vertices in local units. Only when the graphic is
 * done does Paint move its vertices to the screen and tint them. Pictures ask their Artwork for a
 * raster that suits the size they will have on the screen.
 */
#include "engine/draw/painter.h"

#include "engine/draw/artwork.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

// A piece of a picture is given from the bottom left; textures count from the top left.
Rect UvOf(const Raster& raster, Rect piece) {
    // The bottom quarter, 0 to 0.25 in height, becomes 0.75 to 1 from the top.
    return {raster.uv.At({piece.min.x, 1 - piece.max.y}), raster.uv.At({piece.max.x, 1 - piece.min.y})};
}

float ScaleToFill(const Sprite& sprite, Vec2 size) {
    // The larger ratio, so that neither direction lacks pixels: 100 by 50 units filling 200 by 200
    // need 4, not 2. Mirrored sizes are negative, hence abs.
    return std::max(std::abs(size.x) / sprite.Size().x, std::abs(size.y) / sprite.Size().y);
}

// Takes a pixel of the transparent border along wherever the piece reaches the picture's edge.
Rect WithSoftEdges(const Raster& raster, Rect piece) {
    const Vec2 pixels = raster.uv.Size() * raster.textureSize;
    for (const int axis : {Horizontal, Vertical}) {
        // A whole picture 50 pixels wide then runs from -0.02 to 1.02. Callers stretch the target
        // and the texture piece alike, so the picture itself stays put.
        if (piece.min[axis] == 0) piece.min[axis] -= 1 / pixels[axis];
        if (piece.max[axis] == 1) piece.max[axis] += 1 / pixels[axis];
    }
    return piece;
}

}  // namespace

void Painter::Quad(Texture* texture, Rect where, Rect uv, const Shading& shading) {
    const Vertex corners[] = {{{where.min.x, where.max.y}, shading.topLeft, uv.min},
                              {where.max, shading.topRight, {uv.max.x, uv.min.y}},
                              {{where.max.x, where.min.y}, shading.bottomRight, uv.max},
                              {where.min, shading.bottomLeft, {uv.min.x, uv.max.y}}};
    static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
    Triangles(texture, corners, kIndices);
}

void Painter::Triangles(Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices) {
    // Before the vertices go in, since a new batch starts at their current end.
    const int first = Continue(texture);
    _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
    for (const int index : indices) _indices.push_back(first + index);
}

void Painter::Picture(const Sprite& sprite, Rect where, const Shading& shading, Rect piece) {
    if (!sprite) return;
    Raster& raster = RasterFor(sprite, ScaleToFill(sprite, where.Size()));
    const Rect drawn = IsTurned() ? WithSoftEdges(raster, piece) : piece;
    // Shading is taken from `piece`, as `drawn` may reach past 0 to 1.
    Quad(&raster.texture, {where.At(drawn.min), where.At(drawn.max)}, UvOf(raster, drawn), shading.Of(piece));
}

void Painter::TurnedPicture(const Sprite& sprite, Vec2 centre, Vec2 size, float angle, Color color) {
    if (!sprite) return;
    Raster& raster = RasterFor(sprite, ScaleToFill(sprite, size));
    const Rect where = Rect::Around({}, size), drawn = WithSoftEdges(raster, kWhole);
    Quad(&raster.texture, {where.At(drawn.min), where.At(drawn.max)}, UvOf(raster, drawn), color);
    const Vec2 right(std::cos(Radians(angle)), std::sin(Radians(angle))), up(-right.y, right.x);
    // Quad has just added exactly these four, laid around the origin so that they can be turned
    // there.
    for (Vertex& corner : std::span(_vertices).last(4))
        corner.position = centre + right * corner.position.x + up * corner.position.y;
}

void Painter::SlicedPicture(const Sprite& sprite, Rect where, float scale, const Shading& shading) {
    if (!sprite || where.IsEmpty()) return;
    Raster& raster = RasterFor(sprite, scale);
    const Slices borders = sprite.Borders();
    const Vec2 low(borders.left, borders.bottom), high(borders.right, borders.top);

    Vec2 from[4] = {{0, 0}, {}, {}, {1, 1}}, to[4] = {{0, 0}, {}, {}, {1, 1}};  // the cuts, in fractions
    for (const int axis : {Horizontal, Vertical}) {
        // Borders of 20 and 20 on a width of 30 at scale 1 give a length of 40: both cuts fall at
        // 0.5, each border shrinks to 15 and the middle is skipped as empty.
        const float length = std::max(where.Size()[axis] / scale, low[axis] + high[axis]);
        from[1][axis] = low[axis] / sprite.Size()[axis];
        from[2][axis] = 1 - high[axis] / sprite.Size()[axis];
        to[1][axis] = low[axis] / length;
        to[2][axis] = 1 - high[axis] / length;
    }
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < 3; ++x) {
            const Rect source{{from[x].x, from[y].y}, {from[x + 1].x, from[y + 1].y}};
            const Rect target{{to[x].x, to[y].y}, {to[x + 1].x, to[y + 1].y}};
            if (target.IsEmpty()) continue;
            Quad(&raster.texture, {where.At(target.min), where.At(target.max)}, UvOf(raster, source),
                 shading.Of(target));
        }
    }
}

void Painter::TiledPicture(const Sprite& sprite, Rect where, float scale) {
    if (!sprite || scale <= 0) return;
    Raster& raster = RasterFor(sprite, scale);
    const Vec2 tile = sprite.Size() * scale;
    const Vec2 halfTexel(0.5f / raster.textureSize.x, 0.5f / raster.textureSize.y);
    const Rect uv{raster.uv.min + halfTexel, raster.uv.max - halfTexel};  // the transparent border would show as seams
    for (float top = where.max.y; top > where.min.y; top -= tile.y) {
        for (float left = where.min.x; left < where.max.x; left += tile.x) {
            // Tiles start at the top left; the last ones are cut, and their texture with them: a
            // width of 250 in tiles of 100 ends with half a tile.
            const Rect part = where.Intersection({{left, top - tile.y}, {left + tile.x, top}});
            Quad(&raster.texture, part, {uv.min, uv.At({part.Width() / tile.x, part.Height() / tile.y})});
        }
    }
}

Vec2 Painter::Snap(Vec2 point) const {
    if (IsTurned() || _toScreen.x.x == 0 || _toScreen.y.y == 0) return point;
    const Vec3 pixel = _toScreen.Point(point);
    // At 2 pixels a unit, a point at pixel 10.6 moves by 0.4 / 2 = 0.2 units to reach 11. A
    // flipped axis has a negative factor, which turns the step as well.
    return point +
           Vec2((std::round(pixel.x) - pixel.x) / _toScreen.x.x, (std::round(pixel.y) - pixel.y) / _toScreen.y.y);
}

void Painter::Begin(bool still) {
    _still = still;
    _vertices.clear();
    _indices.clear();
    _batches.clear();
}

void Painter::Paint(const Shown& shown) {
    Graphic& graphic = *shown.graphic;
    const Color tint = graphic.Tint() * Color{1, 1, 1, shown.alpha};
    const float pixels = Screen::PixelsPerUnit();
    const Matrix worldToScreen{{pixels, 0, 0}, {0, -pixels, 0}, {}, Screen::Size() / 2};
    _toScreen = worldToScreen * graphic.Object().LocalToWorld();
    _pixelsPerUnit = std::max(_toScreen.x.XY().Length(), _toScreen.y.XY().Length());
    // Written so that a scale that isn't a number also ends here.
    if (tint.a <= 0 || !(_pixelsPerUnit > 1e-4f)) return;

    _restingPixelsPerUnit = pixels * shown.canvasScale;
    _clip = {worldToScreen.Point(shown.clip.At(anchor::TopLeft)).XY(),
             worldToScreen.Point(shown.clip.At(anchor::BottomRight)).XY()};
    _additive = graphic.additive;

    const std::size_t first = _vertices.size();
    try {
        graphic.Draw(*this);
        // Listeners get the vertices still in local units and untinted.
        graphic.onVerticesMade.Invoke(std::span(_vertices).subspan(first));
    } catch (...) {
        Log::Exception(graphic.ClassName() + "::Draw on " + graphic.Object().Path());
    }
    // Also after an exception: whatever was drawn before it must not stay in local units.
    for (Vertex& vertex : std::span(_vertices).subspan(first)) {
        vertex.position = _toScreen.Point(vertex.position).XY();
        vertex.color = vertex.color * tint;
    }
}

Raster& Painter::RasterFor(const Sprite& sprite, float scale) {
    return sprite._artwork->RasterFor(scale * _pixelsPerUnit, scale * _restingPixelsPerUnit, _still);
}

// Makes the last batch one that these vertices can join, and tells where in it they begin.
int Painter::Continue(Texture* texture) {
    const int count = static_cast<int>(_vertices.size());
    const Batch* last = _batches.empty() ? nullptr : &_batches.back();
    // Only the last batch is tried; joining an earlier one would change what lies on top. If it
    // began at vertex 100 and there are 140, the answer is 40.
    if (!last || last->texture != texture || last->additive != _additive || last->clip != _clip)
        _batches.push_back({texture, _additive, _clip, count, static_cast<int>(_indices.size())});
    return count - _batches.back().firstVertex;
}

}  // namespace engine
