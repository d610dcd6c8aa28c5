#pragma once

#include <span>
#include <vector>

#include "engine/core/math.h"
#include "engine/draw/sprite.h"

namespace engine {

class Graphic;
class Texture;
struct Raster;
struct Shown;

struct Vertex {
    Vec2 position;
    Color color;
    Vec2 uv;  // from the texture's top left corner, 0 to 1
};

// A colour for each corner of a rectangle; one colour converts to it.
struct Shading {
    Color topLeft, topRight, bottomLeft, bottomRight;

    constexpr Shading(Color all = {}) : Shading(all, all, all, all) {}
    constexpr Shading(Color topLeft, Color topRight, Color bottomLeft, Color bottomRight)
        : topLeft(topLeft), topRight(topRight), bottomLeft(bottomLeft), bottomRight(bottomRight) {}
    static constexpr Shading Down(Color top, Color bottom) { return {top, top, bottom, bottom}; }
    static constexpr Shading Across(Color left, Color right) { return {left, right, left, right}; }

    constexpr Color At(Vec2 fraction) const {
        return Lerp(Lerp(bottomLeft, bottomRight, fraction.x), Lerp(topLeft, topRight, fraction.x), fraction.y);
    }
    // Of a piece of the rectangle, given in fractions of it.
    constexpr Shading Of(Rect piece) const {
        return {At({piece.min.x, piece.max.y}), At(piece.max), At(piece.min), At({piece.max.x, piece.min.y})};
    }
    constexpr bool operator==(const Shading&) const = default;
};

// What a Graphic draws with, in its object's local units. The graphic's colour, its groups' alpha and its clipping are
// applied afterwards. A texture must stay until the frame is over.
class Painter {
public:
    static constexpr Rect kWhole{{0, 0}, {1, 1}};

    // Without a texture they are plain colour. `uv.min` is the top left corner.
    void Quad(Texture* texture, Rect where, Rect uv = kWhole, const Shading& shading = {});
    void Triangles(Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices);

    // `piece` picks a part of the picture and of `where` alike, in fractions from the bottom left.
    void Picture(const Sprite& sprite, Rect where, const Shading& shading = {}, Rect piece = kWhole);
    void TurnedPicture(const Sprite& sprite, Vec2 centre, Vec2 size, float angle, Color color = {});
    // The borders are drawn at `scale`, and shrink where they don't fit.
    void SlicedPicture(const Sprite& sprite, Rect where, float scale = 1, const Shading& shading = {});
    void TiledPicture(const Sprite& sprite, Rect where, float scale = 1);

    // Screen pixels in a local unit: now, and were nothing scaled between the graphic and its canvas.
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    float RestingPixelsPerUnit() const { return _restingPixelsPerUnit; }
    bool IsTurned() const { return _toScreen.x.y != 0 || _toScreen.y.x != 0; }
    // The nearest point on a corner of a screen pixel; the point itself while turned.
    Vec2 Snap(Vec2 point) const;
    // For a still picture, everything is wanted at its exact size at once, whatever it costs.
    bool IsStill() const { return _still; }

private:
    friend class Renderer;

    struct Batch {
        Texture* texture;
        bool additive;
        Rect clip;
        int firstVertex, firstIndex;  // its indices count from its first vertex
    };

    void Begin(bool still);
    void Paint(const Shown& shown);
    Raster& RasterFor(const Sprite& sprite, float scale);
    int Continue(Texture* texture);

    std::vector<Vertex> _vertices;  // on the screen, with y down, but for those of the graphic at hand
    std::vector<int> _indices;
    std::vector<Batch> _batches;

    Matrix _toScreen;
    float _pixelsPerUnit = 1, _restingPixelsPerUnit = 1;
    Rect _clip;
    bool _additive = false, _still = false;
};

}  // namespace engine
