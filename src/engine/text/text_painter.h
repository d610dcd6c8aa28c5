#pragma once

#include <vector>

#include "engine/draw/painter.h"
#include "engine/text/text_layout.h"

namespace engine {

struct AtlasGlyph;

// Draws one arranged text, frame after frame. At rest its glyphs have the screen's own pixel size; while its scale
// changes they are stretched from a few sizes.
class TextPainter {
public:
    struct Ink {
        Color color;
        Shading gradient;
        TextOutline outline;
    };

    // The layout's origin lands on `origin`, and its units are scaled by `scale`.
    void Draw(Painter& painter, const TextLayout& layout, const Ink& ink, Vec2 origin = {}, Vec2 scale = {1, 1});
    // The layout has other glyphs now.
    void Forget() { _glyphs.clear(); }

private:
    struct Layers {
        const AtlasGlyph *outline = nullptr, *fill = nullptr;
    };

    float ChooseDensity(float wanted, float resting, bool steady) const;
    void Fetch(const TextLayout& layout, float density, float outline);

    std::vector<Layers> _glyphs;
    float _density = 0, _lastWanted = 0;  // pixels for a unit of a glyph's size
    float _outline = 0;
    int _atlasEdition = 0;
};

}  // namespace engine
