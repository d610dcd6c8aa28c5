#pragma once

#include <string>

#include "engine/core/transform.h"
#include "engine/draw/painter.h"

namespace engine {

// What becomes of a text that is too long for its rectangle. It is never cut, and a rectangle without a width sets no
// limit.
enum class TextFit {
    Overflow,  // lines end only where the text says so
    Wrap,      // lines are broken; the size stays
    Line,      // shrinks to stay on its line; at its smallest it is broken after all
    Block,     // lines are broken, and it shrinks while they are too high
};

// All that decides where the letters of a text stand.
struct TextFormat {
    std::string font;  // a name in data/fonts.json; empty for the standard one
    float size = 40;
    Vec2 alignment = anchor::Centre;  // within its line, a text is centred by the height of its capitals
    TextFit fit = TextFit::Wrap;
    float smallestSize = 0;     // fitting stops here, or at three quarters of `size` if that is more
    float lineSpacing = 1.25f;  // in sizes
    bool evenLines = false;     // broken lines are about equally long, not filled one by one
    // <b>, <color=#RRGGBB>, <color=#RRGGBBAA>, <color=red> and <size=N>, nested; any other tag is shown as it is.
    bool richText = true;

    bool operator==(const TextFormat&) const = default;
};

struct TextOutline {
    float width = 0;  // in sizes
    Color color = Color::Black();
};

struct TextStyle {
    TextFormat format;
    Color color;
    Shading gradient;  // multiplies the colour over each line, from its capitals' top to its base line
    TextOutline outline;

    TextStyle Sized(float size) const { return With(&TextFormat::size, size); }
    TextStyle Aligned(Vec2 alignment) const { return With(&TextFormat::alignment, alignment); }
    TextStyle Fitted(TextFit fit) const { return With(&TextFormat::fit, fit); }
    TextStyle Colored(Color newColor) const { return {format, newColor, {}, outline}; }

private:
    template <class T>
    TextStyle With(T TextFormat::*field, T value) const {
        TextStyle changed = *this;
        changed.format.*field = value;
        return changed;
    }
};

}  // namespace engine
