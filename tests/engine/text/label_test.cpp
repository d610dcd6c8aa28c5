#include "engine/ui/label.h"
#include "engine/system/unicode.h"

#include "engine/draw/renderer.h"
#include "engine/system/files.h"
#include "engine/text/rich_text.h"
#include "engine/text/text_layout.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class LabelTest : public EngineTest {
protected:
    Label& Show(std::string text, TextStyle style = {}, Vec2 size = {}) {
        if (!_canvas) _canvas = Spawn<Canvas>().Object();
        return _canvas->AddChild("Label").Place(size).Add<Label>(std::move(text), style);
    }

    float Width(std::string text, TextFormat format = {}) { return Show(std::move(text), {format}).PreferredSize().x; }

    static std::vector<std::string> Lines(std::string_view text, const TextFormat& format, float width) {
        TextLayout layout;
        layout.Shape(text, format);
        layout.Arrange({{}, {width, 0}});
        std::vector<std::string> lines;
        for (const TextLine& line : layout.Lines()) {
            Cluster letters;
            for (std::size_t i = line.begin; i < line.end; ++i) letters += layout.Glyphs()[i].cluster;
            lines.emplace_back(Trim(Unicode::Encode(letters)));
        }
        return lines;
    }

    // In pixels from the picture's middle, y up.
    static Rect Inked(const Pixels& picture, const std::function<bool(Pixel)>& isInk) {
        Rect bounds{{1e6f, 1e6f}, {-1e6f, -1e6f}};
        for (int y = 0; y < picture.Height(); ++y) {
            for (int x = 0; x < picture.Width(); ++x) {
                if (!isInk(picture.At(x, y))) continue;
                const Vec2 at(x - picture.Width() / 2, picture.Height() / 2 - y);
                bounds = {{std::min(bounds.min.x, at.x), std::min(bounds.min.y, at.y - 1)},
                          {std::max(bounds.max.x, at.x + 1), std::max(bounds.max.y, at.y)}};
            }
        }
        return bounds;
    }
    static bool IsRed(Pixel pixel) { return pixel.r > 127; }

private:
    Ref<SceneObject> _canvas;
};

TEST(RichTextTest, OnlyWellFormedTagsOfOursDisappear) {
    const std::pair<const char*, const char*> cases[] = {
        {"<b>a<color=#FF000080>b<size=50>c</size></color></b>", "abc"},
        {"<color=yellow>never closed", "never closed"},
        {"1 < 2 <b>and</b> 3 > 2", "1 < 2 and 3 > 2"},
        {"</b><i>x</i>", "</b><i>x</i>"},
        {"<color=#12345><color=#GGGGGG><size=-1><size=1e9>", "<color=#12345><color=#GGGGGG><size=-1><size=1e9>"},
        {"a\xFF\xD0", "a\uFFFD\uFFFD"}};
    for (const auto& [text, read] : cases) EXPECT_EQ(WithoutTags(text), read);
}

TEST(RichTextTest, AClosedTagGivesWayToTheOneAroundIt) {
    const auto letters = ReadLetters("<color=red>a<color=#0000FF><size=9>b</size></color>c</color>d", true);
    ASSERT_EQ(letters.size(), 4);
    EXPECT_EQ(letters[1].color, Color::Hex(0x0000FF));
    EXPECT_EQ(letters[1].size, 9);
    EXPECT_EQ(letters[2].color, Color::Hex(0xFF0000));
    EXPECT_EQ(letters[2].size, std::nullopt);
    EXPECT_EQ(letters[3].color, std::nullopt);
}

TEST_F(LabelTest, PairsAreKerned) {
    for (const char* font : {"Display", "Text"})
        EXPECT_LT(Width("AV", {font}), Width("A", {font}) + Width("V", {font}) - 1) << font;
}

TEST_F(LabelTest, LinesBreakBetweenWordsAndLoseNothing) {
    const float width = Width("one two") + 2;
    EXPECT_THAT(Lines("one two one two", {}, width), ElementsAre("one two", "one two"));
    EXPECT_THAT(Lines("one\n\ntwo\n", {}, width), ElementsAre("one", "", "two", ""));
    EXPECT_THAT(Lines("one two one", {.fit = TextFit::Overflow}, width), ElementsAre("one two one"));
    EXPECT_THAT(Lines("mmmmm", {}, Width("mm") + 2), ElementsAre("mm", "mm", "m"));
    EXPECT_THAT(Lines("ab", {}, 1), ElementsAre("a", "b"));

    const float wide = Width("no no no no no") + 2;
    EXPECT_THAT(Lines("no no no no no no", {.evenLines = true}, wide), ElementsAre("no no no", "no no no"));
    EXPECT_THAT(Lines("mmmmmm i", {.evenLines = true}, Width("mmmmmm") + 2), ElementsAre("mmmmmm", "i"));
}

TEST_F(LabelTest, ALineShrinksToThreeQuartersAndThenBreaks) {
    const struct {
        float room, smallest, size;
        int lines;
    } cases[] = {{1, 0, 40, 1}, {0.8f, 0, 32, 1}, {0.7f, 0, 30, 2}, {0.8f, 36, 36, 2}};
    for (const auto& [room, smallest, size, lines] : cases) {
        Label& label = Show("Lady Clementine", {{.fit = TextFit::Line, .smallestSize = smallest}});
        label.Object().SetSize({label.PreferredSize().x * room, 50});
        EXPECT_NEAR(label.FittedSize(), size, 0.01) << room;
        EXPECT_EQ(label.LineCount(), lines) << room;
    }
}

TEST_F(LabelTest, ABlockShrinksUntilItsLinesFit) {
    Label& label = Show("one two one two one two", {{.fit = TextFit::Block}}, {Width("one two") + 2, 135});
    EXPECT_FLOAT_EQ(label.PreferredHeight(label.Object().Size().x), 150);
    EXPECT_NEAR(label.TextBounds().Height(), 135, 4);
    EXPECT_LE(label.TextBounds().Height(), 135.1f);
}

TEST_F(LabelTest, FollowsChangesOfTextFormatAndRectangle) {
    Label& label = Show("Hi", {{.alignment = anchor::TopRight}}, {400, 200});
    const float width = label.TextBounds().Width();
    label.format.size = 80;
    EXPECT_NEAR(label.PreferredSize().x, 2 * width, 0.01);
    label.SetText("Hi\nHi");
    label.Object().SetSize({600, 400});
    EXPECT_EQ(label.LineCount(), 2);
    EXPECT_NEAR((label.TextBounds().max - Vec2(300, 200)).Length(), 0, 0.01);
}

TEST_F(LabelTest, AForeignNameIsSetWholeInAFallbackThatHasIt) {
    for (const char* name : {"Anna Ёлкина", "王小明", "김영희", "ليلى", "Ольга 李", "李 영희"}) {
        TextLayout layout;
        layout.Shape(name, {});
        for (const Glyph& glyph : layout.Glyphs()) EXPECT_TRUE(glyph.face->Has(glyph.cluster[0])) << name;
    }
    TextLayout layout;
    layout.Shape("Anna Ёлкина", {});
    EXPECT_EQ(layout.Glyphs().front().face, layout.Glyphs().back().face);
}

TEST_F(LabelTest, CaretsAndPointsFindEachOther) {
    Label& label = Show("aЖ b\ncd", {{.alignment = anchor::Left}}, {400, 200});
    EXPECT_FLOAT_EQ(label.CaretAt(0).x, -200);
    for (const std::size_t offset : {0, 1, 3, 4, 5, 6, 7, 8})
        EXPECT_EQ(label.OffsetAt(label.CaretAt(offset) + Vec2(2, 5)), offset);

    label.SetText("a ");
    EXPECT_GT(label.CaretAt(2).x, label.CaretAt(1).x + 4);
    label.SetText("");
    EXPECT_EQ(label.CaretAt(0), Vec2(-200, 0));
    EXPECT_EQ(label.OffsetAt({50, 50}), 0);
}

TEST_F(LabelTest, CapitalsAreCentredAndSharpAtEveryWindowSize) {
    Show("H", {{.size = 200}});
    for (const float height : {360, 1500}) {
        Screen::Resize({height / 4, height});
        Frames();
        const Pixels picture = Renderer::Capture();
        const Rect ink = Inked(picture, IsRed);
        EXPECT_NEAR(ink.Height(), 140 * height / 1080, 1.5);
        EXPECT_NEAR(ink.Centre().y, 0, 1);

        // Across two stems there are four edges, each at most one pixel of grey.
        int grey = 0;
        const int row = picture.Height() / 2 - ink.Height() / 3;
        for (int x = 0; x < picture.Width(); ++x) grey += picture.At(x, row).r > 8 && picture.At(x, row).r < 247;
        EXPECT_LE(grey, 4) << height;
    }
}

TEST_F(LabelTest, SizesShareABaseLineAndTagsAndOutlineKeepTheirColours) {
    Screen::Resize({300, 540});
    Show("H<size=80><color=#00FF00>H</color></size>",
         {.format = {.size = 200}, .color = Color::Hex(0xFF0000), .outline = {0.1f, Color::Hex(0x0000FF)}});
    Frames();
    const Pixels picture = Renderer::Capture();
    const Rect large = Inked(picture, IsRed), small = Inked(picture, [](Pixel pixel) { return pixel.g > 127; });
    const Rect outline = Inked(picture, [](Pixel pixel) { return pixel.b > 127; });
    EXPECT_EQ(small.min.y, large.min.y);
    EXPECT_NEAR(small.Height(), large.Height() * 0.4f, 1.5);
    EXPECT_NEAR(outline.min.x, large.min.x - 10, 1);
    EXPECT_NEAR(outline.max.y, large.max.y + 10, 1);
}

TEST_F(LabelTest, WithoutItsFontATextIsStillSeenAndTheLogSaysWhyOnce) {
    options.assetsFolder = options.persistentFolder / "assets";
    Files::Write(options.assetsFolder / "data/fonts.json",
                 R"({"standard": "A", "fonts": {"A": {"file": "lost.otf"}}})");
    Restart();
    Screen::Resize({200, 540});
    Show("one");
    Show("two");
    Frames();
    EXPECT_FALSE(Inked(Renderer::Capture(), IsRed).IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("lost.otf")));
}

TEST_F(LabelTest, AFontThatTheSystemKeepsElsewhereIsFound) {
    const Files::Path kept = options.persistentFolder.parent_path() / "fonts/elsewhere/Kept.ttf";
    Files::Write(kept, Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf").value());
    options.assetsFolder = options.persistentFolder / "assets";
    Files::Write(options.assetsFolder / "data/fonts.json",
                 R"({"standard": "A", "fonts": {"A": {"file": "/usr/share/fonts/other/Kept.ttf"}}})");
    Restart();
    EXPECT_TRUE(Fonts::Get("").Has('H'));
}

TEST_F(LabelTest, AnEscapedTextIsReadAsItIsAmongOurOwnTags) {
    for (const std::string name : {"<size=400>Bo", "</b>", "<lt>", "a<b", "<<b>>"}) {
        const auto letters = ReadLetters("<b>" + EscapeTags(name) + "!</b>", true);
        EXPECT_EQ(WithoutTags("<b>" + EscapeTags(name) + "</b>"), name);
        EXPECT_TRUE(letters.back().bold && !letters.back().size) << name;
    }
}

}  // namespace
