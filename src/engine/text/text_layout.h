#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/text_style.h"

namespace engine {

struct Glyph {
    Cluster cluster;
    std::size_t offset = 0;  // in the text, in bytes
    Typeface* face = nullptr;
    float size = 0;
    std::optional<Color> color;      // from a tag
    float advance = 0, kerning = 0;  // kerning: towards the glyph before it

    bool IsBlank() const { return cluster[0] == ' ' || cluster[0] == '\n'; }
};

struct TextLine {
    std::size_t begin = 0, end = 0;  // glyphs
    Rect capitals;                   // from the base line up; blanks at a broken end are left out
    float height = 0;
};

// Where the glyphs of one text stand. Needs no renderer.
class TextLayout {
public:
    // Reads the tags, chooses the typefaces and measures every glyph.
    void Shape(std::string_view text, const TextFormat& format);
    // The size that it takes without shrinking, broken at that width; 0 for no limit.
    Vec2 Measure(float width) const;

    // Fits and aligns it in a rectangle. What follows answers for the latest call.
    void Arrange(Rect box);
    std::span<const Glyph> Glyphs() const { return _glyphs; }
    std::span<const TextLine> Lines() const { return _lines; }  // at least one
    float Shrink() const { return _shrink; }                    // multiplies the glyphs' sizes
    float PenX(std::size_t glyph) const { return _pens[glyph]; }
    Rect Bounds() const;

    // The middle of a caret that stands before this byte, and the byte before which a point would put it.
    Vec2 CaretAt(std::size_t offset) const;
    std::size_t OffsetAt(Vec2 point) const;

private:
    std::vector<TextLine> Break(float width) const;
    std::size_t LineEnd(std::size_t begin, float width) const;
    TextLine MakeLine(std::size_t begin, std::size_t end) const;
    void EvenOutLines();
    float FittingShrink(Vec2 room) const;
    float CaretX(const TextLine& line, std::size_t glyph) const;

    TextFormat _format;
    std::size_t _textSize = 0;
    std::vector<Glyph> _glyphs;
    std::vector<TextLine> _lines;
    std::vector<float> _pens;
    float _shrink = 1;
};

}  // namespace engine
