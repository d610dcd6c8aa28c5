#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/text/text_style.h"
#include "engine/ui/graphic.h"

namespace engine {

// A UTF-8 text in its object's rectangle. Nothing is measured until it is drawn or asked for, and measuring needs no
// window. `color` is that of the letters: tags and the outline keep their own, and only share its alpha.
class Label : public Graphic {
public:
    explicit Label(std::string text = {}, const TextStyle& style = {});
    ~Label() override;

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    // For a name, an error or any other text from outside: turns the tags off, so that it is shown as it is.
    // EscapeTags (rich_text.h) puts one among tags of our own.
    void SetPlainText(std::string_view text);
    std::string PlainText() const;  // as it is read: without tags

    void SetStyle(const TextStyle& style);

    // Unbroken and unshrunk; and the height that it needs when broken at that width.
    Vec2 PreferredSize() override;
    float PreferredHeight(float width);

    // As it stands in its rectangle, in local units.
    Rect TextBounds();
    int LineCount();
    float FittedSize();
    // The middle of a caret before that byte of the text; the byte before which a point would put the caret.
    Vec2 CaretAt(std::size_t offset);
    std::size_t OffsetAt(Vec2 localPoint);

    void Draw(Painter& painter) override;
    Color Tint() const override { return Color().WithAlpha(color.a); }

    TextFormat format;  // size, alignment, fit, ...: may be changed at any time
    Shading gradient;
    TextOutline outline;

private:
    struct Setting;
    Setting& Shaped();
    Setting& Arranged();

    std::string _text;
    std::unique_ptr<Setting> _setting;
    bool _textChanged = true;
};

}  // namespace engine
