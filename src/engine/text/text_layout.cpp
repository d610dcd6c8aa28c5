/*
 * Sets a text in lines: Shape turns it into measured glyphs, and Arrange picks a shrink, breaks
 * the glyphs into lines and gives each glyph a pen position. Breaking works in unshrunk units, so
 * a width is divided by the shrink before it reaches Break, and Arrange scales the lines
 * afterwards. Shape must come before Arrange, and Arrange before Bounds, CaretAt and OffsetAt,
 * which read the lines and pens that it left. Arrange leaves the glyphs alone, so one shaped text
 * can be arranged again for another rectangle.
 */
#include "engine/text/text_layout.h"

#include <utf8proc.h>

#include "engine/text/rich_text.h"

namespace engine {
namespace {

constexpr float kSmallestShrink = 0.75f;
constexpr float kShrinkStep = 0.025f;
// A rectangle made from a text's own measure holds it, whatever the rounding.
constexpr float kSlack = 0.05f;

bool IsMark(char32_t letter) { return utf8proc_category(letter) == UTF8PROC_CATEGORY_MN; }
bool IsIdeograph(char32_t letter) { return letter >= 0x3040 && letter <= 0x9FFF; }

// Tabs become spaces; what has no shape and ends no line is dropped.
std::vector<StyledLetter> VisibleLetters(std::string_view text, bool tags) {
    std::vector<StyledLetter> letters = ReadLetters(text, tags);
    for (StyledLetter& styled : letters)
        if (styled.letter == '\t') styled.letter = ' ';
    // Tabs are control characters too, so they must have been replaced by now. A carriage return
    // is dropped, which makes CR LF a single line end.
    std::erase_if(letters, [](const StyledLetter& styled) {
        const auto category = utf8proc_category(styled.letter);
        return styled.letter != '\n' && (category == UTF8PROC_CATEGORY_CC || category == UTF8PROC_CATEGORY_CF);
    });
    return letters;
}

// The fallback in which the whole text is set because its own font lacks a letter, if there is one.
Typeface* WholeFallback(const std::vector<StyledLetter>& letters, Typeface& own) {
    std::u32string needed;
    for (const StyledLetter& styled : letters)
        if (styled.letter != '\n') needed += styled.letter;
    if (std::ranges::all_of(needed, [&](char32_t letter) { return own.Has(letter); })) return nullptr;
    return Fonts::FallbackFor(needed);
}

Typeface& FaceFor(const StyledLetter& styled, std::string_view font) {
    Typeface& own = Fonts::Get(font, styled.bold);
    if (styled.letter == '\n' || own.Has(styled.letter)) return own;
    Typeface* fallback = Fonts::FallbackFor({&styled.letter, 1});
    return fallback ? *fallback : own;
}

// Whether the next letter goes into the last cluster. Right-to-left words join across one space if
// another such letter follows it, so a space at the end of the run stays a glyph of its own. A
// line end takes in nothing, so a cluster that begins with one holds nothing else.
bool Joins(const Cluster& cluster, std::span<const StyledLetter> rest) {
    if (IsMark(rest[0].letter)) return cluster[0] != '\n';
    if (!IsRightToLeft(cluster[0])) return false;
    return IsRightToLeft(rest[0].letter) || (rest[0].letter == ' ' && rest.size() > 1 && IsRightToLeft(rest[1].letter));
}

bool MayBreakBetween(const Glyph& before, const Glyph& after) {
    return !after.IsBlank() && (before.IsBlank() || before.cluster[0] == '-' || IsIdeograph(after.cluster[0]));
}

Vec2 SizeOf(const std::vector<TextLine>& lines) {
    Vec2 size;
    for (const TextLine& line : lines) size = {std::max(size.x, line.capitals.Width()), size.y + line.height};
    return size;
}

}  // namespace

void TextLayout::Shape(std::string_view text, const TextFormat& format) {
    _format = format;
    _textSize = text.size();
    _glyphs.clear();
    const std::vector<StyledLetter> letters = VisibleLetters(text, format.richText);
    Typeface* whole = WholeFallback(letters, Fonts::Get(format.font));
    for (std::span rest(letters); !rest.empty(); rest = rest.subspan(1)) {
        const StyledLetter& styled = rest[0];
        if (!_glyphs.empty() && Joins(_glyphs.back().cluster, rest)) {
            _glyphs.back().cluster += styled.letter;
        } else {
            _glyphs.push_back({Cluster(1, styled.letter), styled.offset, whole ? whole : &FaceFor(styled, format.font),
                               styled.size.value_or(format.size), styled.color});
        }
    }

    const Glyph* before = nullptr;
    for (Glyph& glyph : _glyphs) {
        if (glyph.cluster[0] == '\n') continue;
        glyph.advance = glyph.face->Advance(glyph.cluster) * glyph.size;
        // Kerning is also worked out across the end of a line; LineEnd, MakeLine and Arrange leave
        // it out for a line's first glyph.
        if (before && before->face == glyph.face && before->size == glyph.size)
            glyph.kerning = glyph.face->Kerning(before->cluster[0], glyph.cluster[0]) * glyph.size;
        before = &glyph;
    }
}

// Gives the glyph that starts the next line. It lies beyond begin even if the first glyph is too
// wide, so Break moves on. Blanks may hang over the edge. With glyphs 10 wide and no kerning, "aa
// bb" in a width of 35 passes the limit at the first b, where a break is allowed, and gives 3; the
// space stays on the first line.
std::size_t TextLayout::LineEnd(std::size_t begin, float width) const {
    std::size_t lastChance = begin;
    float x = 0;
    for (std::size_t i = begin; i < _glyphs.size(); ++i) {
        const Glyph& glyph = _glyphs[i];
        if (glyph.cluster[0] == '\n') return i + 1;
        x += glyph.advance;
        if (i == begin) continue;
        x += glyph.kerning;
        if (MayBreakBetween(_glyphs[i - 1], glyph)) lastChance = i;
        if (width > 0 && x > width + kSlack && !glyph.IsBlank()) return lastChance > begin ? lastChance : i;
    }
    return _glyphs.size();
}

TextLine TextLayout::MakeLine(std::size_t begin, std::size_t end) const {
    std::size_t inked = end;
    // A line that reaches the end of the text keeps its blanks in the width, so a caret after
    // typed spaces stands behind them.
    if (end < _glyphs.size())
        while (inked > begin && _glyphs[inked - 1].IsBlank()) --inked;

    float width = 0, size = 0, capitals = 0;
    for (std::size_t i = begin; i < inked; ++i) {
        const Glyph& glyph = _glyphs[i];
        width += glyph.advance + (i > begin ? glyph.kerning : 0);
        size = std::max(size, glyph.size);
        capitals = std::max(capitals, glyph.size * glyph.face->CapitalHeight());
    }
    if (inked == begin) {
        size = _format.size;
        capitals = size * Fonts::Get(_format.font).CapitalHeight();
    }
    return {begin, end, {{}, {width, capitals}}, size * _format.lineSpacing};
}

std::vector<TextLine> TextLayout::Break(float width) const {
    if (_format.fit == TextFit::Overflow) width = 0;
    std::vector<TextLine> lines;
    for (std::size_t begin = 0; begin < _glyphs.size(); begin = lines.back().end)
        lines.push_back(MakeLine(begin, LineEnd(begin, width)));
    // An empty text, or one that closes with a line end, gets an empty last line. So there is at
    // least one line, which Bounds and the caret methods count on.
    if (_glyphs.empty() || _glyphs.back().cluster[0] == '\n') lines.push_back(MakeLine(_glyphs.size(), _glyphs.size()));
    return lines;
}

Vec2 TextLayout::Measure(float width) const { return SizeOf(Break(width)); }

float TextLayout::FittingShrink(Vec2 room) const {
    if (room.x <= 0) return 1;
    // At size 40 a smallest size of 34 gives 0.85; one of 20 gives 0.5, which is raised to 0.75.
    const float least = std::clamp(_format.smallestSize / _format.size, kSmallestShrink, 1.0f);
    if (_format.fit == TextFit::Line) {
        const float width = Measure(0).x;
        return width <= room.x + kSlack ? 1 : std::max(least, room.x / width);
    }
    if (_format.fit != TextFit::Block || room.y <= 0) return 1;
    // A smaller shrink leaves more unshrunk width, so the lines are broken anew for each try. If
    // none fits, the least is returned without a test.
    for (float shrink = 1; shrink > least; shrink -= kShrinkStep)
        if (Measure(room.x / shrink).y * shrink <= room.y + kSlack) return shrink;
    return least;
}

// Narrows the lines for as long as that costs no further line and splits no word.
void TextLayout::EvenOutLines() {
    const auto splitsWord = [&](const TextLine& line) {
        return line.end < _glyphs.size() && _glyphs[line.end - 1].cluster[0] != '\n' &&
               !MayBreakBetween(_glyphs[line.end - 1], _glyphs[line.end]);
    };
    while (_lines.size() > 1) {
        const float width = SizeOf(_lines).x;
        std::vector<TextLine> narrower = Break(width - 1);
        if (narrower.size() != _lines.size() || SizeOf(narrower).x >= width) return;
        if (std::ranges::any_of(narrower, splitsWord)) return;
        _lines = std::move(narrower);
    }
}

void TextLayout::Arrange(Rect box) {
    _shrink = FittingShrink(box.Size());
    _lines = Break(box.Width() / _shrink);
    if (_format.evenLines) EvenOutLines();
    _pens.resize(_glyphs.size());

    const Vec2 alignment = _format.alignment;
    // Must be taken before the loop, which scales the heights in place.
    float top = box.At(alignment).y + SizeOf(_lines).y * _shrink * (1 - alignment.y);
    for (TextLine& line : _lines) {
        const Vec2 size = line.capitals.Size() * _shrink;
        line.height *= _shrink;
        const Vec2 start(box.At(alignment).x - size.x * alignment.x, top - (line.height + size.y) / 2);
        line.capitals = {start, start + size};
        top -= line.height;

        float x = start.x;
        for (std::size_t i = line.begin; i < line.end; ++i) {
            if (i > line.begin) x += _glyphs[i].kerning * _shrink;
            _pens[i] = x;
            x += _glyphs[i].advance * _shrink;
        }
    }
}

Rect TextLayout::Bounds() const {
    const Vec2 size = SizeOf(_lines);
    const TextLine& first = _lines.front();
    const Vec2 topLeft(first.capitals.At(_format.alignment).x - size.x * _format.alignment.x,
                       first.capitals.Centre().y + first.height / 2);
    return {topLeft - Vec2(0, size.y), topLeft + Vec2(size.x, 0)};
}

float TextLayout::CaretX(const TextLine& line, std::size_t glyph) const {
    return glyph < line.end ? _pens[glyph] : line.capitals.max.x;
}

Vec2 TextLayout::CaretAt(std::size_t offset) const {
    // An offset inside a cluster or a tag goes to the next glyph. The search below leaves out the
    // last line, so that an offset past the final glyph lands there.
    const std::size_t glyph = std::ranges::lower_bound(_glyphs, offset, {}, &Glyph::offset) - _glyphs.begin();
    const auto line = std::ranges::upper_bound(_lines.begin(), _lines.end() - 1, glyph, {}, &TextLine::end);
    return {CaretX(*line, glyph), line->capitals.Centre().y};
}

std::size_t TextLayout::OffsetAt(Vec2 point) const {
    const TextLine& line = *std::ranges::min_element(
        _lines, {}, [&](const TextLine& each) { return std::abs(each.capitals.Centre().y - point.y); });
    // The place after the last glyph of an earlier line is the start of the next line, so it is
    // out of reach here.
    const std::size_t last = &line == &_lines.back() ? line.end : line.end - 1;
    std::size_t glyph = line.begin;
    while (glyph < last && point.x > (_pens[glyph] + CaretX(line, glyph + 1)) / 2) ++glyph;
    return glyph < _glyphs.size() ? _glyphs[glyph].offset : _textSize;
}

}  // namespace engine
