/*
 * Takes a text through shaping, arranging in the rectangle and drawing, and keeps the result of
 * each stage until its input changes. Shaped() compares text and format, and Arranged() builds on
 * it and compares the rectangle, so every query has to go through one of them. Colour, gradient
 * and outline are read at drawing time and cost no new layout.
 */
#include "engine/ui/label.h"

#include "engine/text/rich_text.h"
#include "engine/text/text_painter.h"

namespace engine {

struct Label::Setting {
    TextLayout layout;
    TextPainter painter;
    TextFormat format;
    std::optional<Rect> arrangedIn;
    // Layouts ask again in every frame.
    std::optional<Vec2> preferredSize;
    // The width asked about and the height found for it. One pair is kept, so alternating between
    // two widths measures each time.
    std::optional<Vec2> heightForWidth;
};

Label::Label(std::string text, const TextStyle& style) : _text(std::move(text)) { SetStyle(style); }

// Defined here because the unique_ptr can delete a Setting only where that type is complete.
Label::~Label() = default;

void Label::SetText(std::string_view text) {
    if (text == _text) return;
    _text = text;
    _textChanged = true;
}

void Label::SetPlainText(std::string_view text) {
    // Even if the text stays the same, this alters the format, which Shaped() notices.
    format.richText = false;
    SetText(text);
}

std::string Label::PlainText() const { return format.richText ? WithoutTags(_text) : _text; }

void Label::SetStyle(const TextStyle& style) {
    format = style.format;
    color = style.color;
    gradient = style.gradient;
    outline = style.outline;
}

Label::Setting& Label::Shaped() {
    if (!_setting) _setting = std::make_unique<Setting>();
    Setting& setting = *_setting;
    // The exchange stands first so that the flag is cleared even when the format differs too. It
    // starts out true, so a new Setting is shaped whatever its format.
    if (std::exchange(_textChanged, false) || setting.format != format) {
        setting.layout.Shape(_text, format);
        setting.painter.Forget();
        setting.format = format;
        setting.arrangedIn = std::nullopt;
        setting.preferredSize = setting.heightForWidth = std::nullopt;
    }
    return setting;
}

Label::Setting& Label::Arranged() {
    Setting& setting = Shaped();
    if (const Rect box = Object().LocalRect(); setting.arrangedIn != box) {
        setting.layout.Arrange(box);
        setting.arrangedIn = box;
    }
    return setting;
}

Vec2 Label::PreferredSize() {
    Setting& setting = Shaped();
    if (!setting.preferredSize) setting.preferredSize = setting.layout.Measure(0);
    return *setting.preferredSize;
}

float Label::PreferredHeight(float width) {
    Setting& setting = Shaped();
    if (!setting.heightForWidth || setting.heightForWidth->x != width)
        setting.heightForWidth = Vec2(width, setting.layout.Measure(width).y);
    return setting.heightForWidth->y;
}

Rect Label::TextBounds() { return Arranged().layout.Bounds(); }

int Label::LineCount() { return static_cast<int>(Arranged().layout.Lines().size()); }

float Label::FittedSize() { return format.size * Arranged().layout.Shrink(); }

Vec2 Label::CaretAt(std::size_t offset) { return Arranged().layout.CaretAt(offset); }

std::size_t Label::OffsetAt(Vec2 localPoint) { return Arranged().layout.OffsetAt(localPoint); }

void Label::Draw(Painter& painter) {
    if (_text.empty()) return;
    Setting& setting = Arranged();
    // The alpha is left to Tint(), by which the painter multiplies everything; passing it here as
    // well would turn 0.5 into 0.25.
    setting.painter.Draw(painter, setting.layout, {color.WithAlpha(1), gradient, outline});
}

}  // namespace engine
