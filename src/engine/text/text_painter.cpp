/*
 * Draws an arranged text as textured quads from glyph bitmaps that all painters share in one
 * atlas. Draw works out how many pixels a unit takes, ChooseDensity picks a bitmap density for it,
 * Fetch looks up the glyphs, and Draw then places a quad for each one with ink. A painter keeps
 * pointers into the atlas from frame to frame, so Fetch asks for the edition first and looks
 * everything up again when it has changed. New glyphs in a layout must be announced through
 * Forget, since Fetch does not compare them.
 */
#include "engine/text/text_painter.h"

#include <deque>
#include <map>

#include "engine/core/clock.h"
#include "engine/core/global.h"
#include "engine/draw/texture.h"

namespace engine {

struct AtlasGlyph {
    Texture* page = nullptr;  // none for a glyph without ink
    Rect uv;
    Rect pixels;  // from the pen
};

namespace {

constexpr float kLargestPixelSize = 640;

// Glyphs of every typeface and size, in rows on shared pages. Grown too large, it begins again between two frames.
class GlyphAtlas {
public:
    // Glyphs of an earlier edition are gone.
    int Edition() {
        const std::int64_t frame = Clock::FrameCount();
        // Just the first call in a frame may clear, so what was fetched earlier in the same frame
        // stays valid. If it was cleared one frame ago and is over the limit again, the limit
        // grows: 9 pages over a limit of 8 make it 18.
        if (std::exchange(_frame, frame) != frame && _pages.size() > _pageLimit) {
            if (frame == _clearedAt + 1) _pageLimit = 2 * _pages.size();  // one frame needs that many
            _glyphs.clear();
            _pages.clear();
            _clearedAt = frame;
            ++_edition;
        }
        return _edition;
    }

    // The reference holds until the edition changes: neither the map nor the deque of pages moves
    // its elements when it grows.
    const AtlasGlyph& Get(const Glyph& glyph, float pixelSize, int outline) {
        const auto [entry, isNew] = _glyphs.try_emplace({glyph.face, pixelSize, outline, glyph.cluster});
        if (isNew) entry->second = Add(glyph.face->Rasterise(glyph.cluster, pixelSize, outline));
        return entry->second;
    }

private:
    static constexpr int kPageSide = 1024;

    AtlasGlyph Add(GlyphBitmap bitmap) {
        if (bitmap.coverage.empty()) return {};
        constexpr int kMargin = Texture::Stamp::kMargin;
        const int width = bitmap.width + 2 * kMargin, height = bitmap.height + 2 * kMargin;
        MakeRoom(width, height);
        _pages.back().Add({_x, _y, bitmap.width, bitmap.height, std::move(bitmap.coverage)});

        // One clear pixel all round gives turned and stretched glyphs smooth edges; filtering reaches into the next.
        const Vec2 size(bitmap.width + 2, bitmap.height + 2), at(_x + kMargin - 1, _y + kMargin - 1);
        // With ink 20 high whose top is 18 above the base line, the quad's bottom is at 18 + 1 -
        // 22 = -3, one clear pixel below the ink.
        const Vec2 corner(bitmap.left - 1, bitmap.top + 1 - size.y);
        _x += width;
        _rowHeight = std::max(_rowHeight, height);
        return {&_pages.back(), {at / _side, (at + size) / _side}, {corner, corner + size}};
    }

    // Starts a new row when this one is full, then a new page when the rows are. A glyph too large
    // for the usual page gets one as long as its longer side. Room left on earlier pages is not
    // used again.
    void MakeRoom(int width, int height) {
        if (_x + width > _side) _x = 0, _y += std::exchange(_rowHeight, 0);
        if (!_pages.empty() && width <= _side && _y + height <= _side) return;
        _side = std::max({kPageSide, width, height});
        _pages.emplace_back(_side, _side);
        _x = _y = _rowHeight = 0;
    }

    std::map<std::tuple<const Typeface*, float, int, Cluster>, AtlasGlyph> _glyphs;
    std::deque<Texture> _pages;
    std::size_t _pageLimit = 8;
    int _side = 0, _x = 0, _y = 0, _rowHeight = 0;  // of the last page
    int _edition = 0;
    std::int64_t _frame = 0, _clearedAt = -2;
};

Global<GlyphAtlas> atlas;

// Quarter-pixel steps let nearly equal sizes share a bitmap: 37.2 becomes 37.25.
float PixelSize(const Glyph& glyph, float density) {
    return std::clamp(std::round(glyph.size * density * 4) / 4, 1.0f, kLargestPixelSize);
}

bool StandsIn(float density, float wanted) { return wanted >= density * 0.6f && wanted <= density * 1.2f; }

Shading Tinted(const Shading& shading, Color by) {
    return {shading.topLeft * by, shading.topRight * by, shading.bottomLeft * by, shading.bottomRight * by};
}

Rect FractionOf(Rect whole, Rect piece) {
    const auto fraction = [&](Vec2 point) {
        return Vec2(InverseLerp(whole.min.x, whole.max.x, point.x), InverseLerp(whole.min.y, whole.max.y, point.y));
    };
    return {fraction(piece.min), fraction(piece.max)};
}

}  // namespace

// While the scale changes, a bitmap may serve from 0.6 to 1.2 times its density. That range spans
// a factor of two, so the resting density times a power of two can cover the scale: resting at 1
// and wanting 3 gives 4, which serves from 2.4 to 4.8.
float TextPainter::ChooseDensity(float wanted, float resting, bool steady) const {
    if (steady) return std::abs(_density - wanted) < wanted * 1e-3f ? _density : wanted;
    if (StandsIn(_density, wanted)) return _density;
    if (StandsIn(resting, wanted)) return resting;
    return resting * std::exp2(std::ceil(std::log2(wanted / resting / 1.2f)));
}

void TextPainter::Fetch(const TextLayout& layout, float density, float outline) {
    const int edition = atlas->Edition();
    if (!_glyphs.empty() && density == _density && outline == _outline && edition == _atlasEdition) return;
    _density = density, _outline = outline, _atlasEdition = edition;
    _glyphs.clear();
    for (const Glyph& glyph : layout.Glyphs()) {
        // Blanks get an empty entry too, so that the indices match the layout's.
        Layers& layers = _glyphs.emplace_back();
        if (glyph.IsBlank()) continue;
        const float size = PixelSize(glyph, density);
        layers.fill = &atlas->Get(glyph, size, 0);
        if (outline > 0) layers.outline = &atlas->Get(glyph, size, std::max(1.0f, std::round(size * outline)));
    }
}

void TextPainter::Draw(Painter& painter, const TextLayout& layout, const Ink& ink, Vec2 origin, Vec2 scale) {
    const float shrink = layout.Shrink();
    const float wanted = painter.PixelsPerUnit() * scale.y * shrink;
    if (layout.Glyphs().empty() || !(wanted > 1e-3f)) return;
    const float resting = painter.RestingPixelsPerUnit() * scale.y * shrink;
    const bool steady = painter.IsStill() || std::abs(_lastWanted - wanted) < wanted * 1e-5f;
    _lastWanted = wanted;
    Fetch(layout, ChooseDensity(wanted, resting, steady), ink.outline.width);

    const bool onPixels = steady && scale.x == scale.y && !painter.IsTurned();
    const float pixel = 1 / painter.PixelsPerUnit();
    // Outlines first: none may cover a neighbouring letter.
    for (const auto layer : {&Layers::outline, &Layers::fill}) {
        for (const TextLine& line : layout.Lines()) {
            const Rect capitals{origin + line.capitals.min * scale, origin + line.capitals.max * scale};
            const Vec2 start = onPixels ? painter.Snap(capitals.min) : capitals.min;
            for (std::size_t i = line.begin; i < line.end; ++i) {
                const AtlasGlyph* drawn = _glyphs[i].*layer;
                if (!drawn || !drawn->page) continue;
                const Glyph& glyph = layout.Glyphs()[i];
                const float size = PixelSize(glyph, _density);
                const bool exact = onPixels && size < kLargestPixelSize;
                // Where exact, one bitmap pixel covers one screen pixel. Otherwise the bitmap is
                // stretched: without scale or shrink, a glyph of size 40 held at 20 pixels takes 2
                // units for each.
                const Vec2 unit = exact ? Vec2(pixel, pixel) : scale * (glyph.size * shrink / size);
                const float along = (layout.PenX(i) - line.capitals.min.x) * scale.x;
                // Rounded from the line's start, not from the pen before, so errors do not add up.
                const Vec2 pen = start + Vec2(exact ? std::round(along / pixel) * pixel : along, 0);
                const Rect quad{pen + drawn->pixels.min * unit, pen + drawn->pixels.max * unit};
                painter.Quad(drawn->page, quad, drawn->uv,
                             layer == &Layers::outline ? Shading(ink.outline.color)
                             : glyph.color             ? Shading(*glyph.color)
                                           : Tinted(ink.gradient.Of(FractionOf(capitals, quad)), ink.color));
            }
        }
    }
}

}  // namespace engine
