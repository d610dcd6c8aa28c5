/*
 * Finds and opens fonts, measures text and draws it as bitmaps of coverage, with SDL_ttf doing the
 * work on the glyphs. One FontShelf reads the list of families and opens each file when it is
 * first asked for; names that lead to the same file share a Typeface. A Typeface measures at one
 * large size and gives widths as parts of the font size, but rasterises at the size asked for.
 * Both set the size and direction on the same TTF_Font, so each must set them anew before use.
 * Without a usable font it still answers, with a fixed advance and empty boxes.
 */
#include "engine/text/font.h"

#include <SDL_ttf.h>

#include <map>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/system/assets.h"
#include "engine/system/mapped_file.h"
#include "engine/system/unicode.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// Large enough that whole pixels measure well.
constexpr float kMeasuringSize = 1000;
// In parts of the font size. The box itself is 0.5 wide, which leaves a gap of 0.1 before the next
// one.
constexpr float kBoxAdvance = 0.6f;

// Pixels from the pen; top counts upwards from the baseline.
struct Extent {
    int left = 0, top = 0;
};

Extent ExtentOf(TTF_Font* font, char32_t letter) {
    // If the library has no metrics for the letter, the zeros stay.
    Extent extent;
    TTF_GlyphMetrics32(font, letter, &extent.left, nullptr, nullptr, &extent.top, nullptr);
    return extent;
}

// The setting stays on the font until the next call, so it has to come before each measuring or
// drawing. Letters that don't run from right to left are all shaped as Latin.
void SetDirection(TTF_Font* font, char32_t letter) {
    const bool joined = IsRightToLeft(letter);
    TTF_SetFontDirection(font, joined ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
    TTF_SetFontScriptName(font, !joined ? "Latn" : letter < 0x0600 ? "Hebr" : "Arab");
}

GlyphBitmap EmptyBox(float pixelSize, int outline) {
    const int line = std::max(1, static_cast<int>(pixelSize / 16)) + 2 * outline;
    GlyphBitmap box{.width = static_cast<int>(pixelSize * 0.5f) + 2 * outline,
                    .height = static_cast<int>(pixelSize * 0.7f) + 2 * outline,
                    .left = -outline};
    box.top = box.height - outline;
    for (int y = 0; y < box.height; ++y)
        for (int x = 0; x < box.width; ++x)
            box.coverage.push_back(std::min({x, y, box.width - 1 - x, box.height - 1 - y}) < line ? 255 : 0);
    return box;
}

// The inked part of a surface of greys whose top left corner lies at `corner` from the pen.
GlyphBitmap Trimmed(const SDL_Surface& surface, Extent corner) {
    const auto alpha = [&](int x, int y) {
        // A row takes pitch bytes, which may be more than its width.
        return static_cast<const std::uint8_t*>(surface.pixels)[y * surface.pitch + x];
    };
    // The bounds start crossed over, so the first inked pixel sets all four. If right is still 0
    // there was no ink, as with a space, and the bitmap is empty.
    int left = surface.w, right = 0, top = surface.h, bottom = 0;
    for (int y = 0; y < surface.h; ++y)
        for (int x = 0; x < surface.w; ++x) {
            if (alpha(x, y) == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    if (right == 0) return {};

    // Rows count downwards but top counts upwards: with the corner at 20 and 5 blank rows, the
    // bitmap's top is 15.
    GlyphBitmap bitmap{right - left, bottom - top, corner.left + left, corner.top - top};
    bitmap.coverage.reserve(bitmap.width * bitmap.height);
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x) bitmap.coverage.push_back(alpha(x, y));
    return bitmap;
}

// Files are named from the assets' folder, or in full.
struct FontList {
    struct Font {
        std::string file, bold;
        JSON_FIELDS(file, bold)
    };
    std::string standard;
    OrderedMap<std::string, Font> fonts;
    std::vector<std::string> fallbacks;
    JSON_FIELDS(standard, fonts, fallbacks)
};

// Other systems keep the same file elsewhere.
fs::path Located(const fs::path& file) {
    // With an error code a missing folder doesn't throw: its iterator is at the end at once, and
    // the search goes on in the next folder.
    std::error_code error;
    if (file.empty() || fs::exists(file, error)) return file;
    const fs::path own = Program::Options().persistentFolder.parent_path() / "fonts";
    for (const fs::path& folder : {own, fs::path("/usr/local/share/fonts"), fs::path("/usr/share/fonts")})
        for (fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
             entry != end; entry.increment(error))
            if (entry->path().filename() == file.filename()) return entry->path();
    // The name is returned although nothing was found, so that the Typeface can log it.
    return file;
}

// Typefaces are handed out by reference and kept as pointers in the families. Both stay valid
// because a std::map doesn't move its entries and none is removed here.
class FontShelf {
public:
    FontShelf() {
        FontList list;
        Guard("reading the list of fonts", [&] { list = Assets::Load<FontList>("fonts"); });
        const fs::path folder = Program::Options().assetsFolder;
        // Joining a folder with an absolute path gives just that path, which is how the list can
        // name files in full.
        for (const auto& [name, font] : list.fonts)
            _families[name] = {folder / font.file, folder / (font.bold.empty() ? font.file : font.bold)};
        for (const std::string& file : list.fallbacks) _fallbacks.push_back(folder / file);
        // The empty name means the standard family. If the list lacks that one, the family made
        // here has no files and its text becomes boxes.
        _families[""] = _families[list.standard];
    }

    Typeface& Get(std::string_view name, bool bold) {
        auto family = _families.find(name);
        if (family == _families.end()) {
            Log::Error(Format("There is no font named \"{0}\" in data/fonts.json.", std::string(name)));
            // The unknown name is entered as a family without files, so the error is logged once
            // and not at every request.
            family = _families.emplace(name, Family()).first;
        }
        // The flag serves as the index, 0 for regular and 1 for bold; the reference lets the next
        // line fill the slot.
        Typeface*& face = family->second.faces[bold];
        if (!face) face = &Open(bold ? family->second.boldFile : family->second.file);
        return *face;
    }

    Typeface* FallbackFor(std::u32string_view letters) {
        for (const fs::path& file : _fallbacks) {
            Typeface& face = Open(file);
            // One face must have all the letters, since they are drawn together. Fallbacks are
            // tried in the list's order, and those after the first match aren't opened.
            if (std::ranges::all_of(letters, [&](char32_t letter) { return face.Has(letter); })) return &face;
        }
        return nullptr;
    }

private:
    struct Family {
        fs::path file, boldFile;
        std::array<Typeface*, 2> faces{};
    };

    Typeface& Open(const fs::path& file) {
        const auto found = _faces.find(file);
        // The key is the name from the list, not the place found, so the folders are searched once
        // per file. The lookup comes first because try_emplace would run Located even for a known
        // file.
        return found != _faces.end() ? found->second : _faces.try_emplace(file, Located(file)).first->second;
    }

    std::map<std::string, Family, std::less<>> _families;
    std::vector<fs::path> _fallbacks;
    std::map<fs::path, Typeface> _faces;
};

Global<FontShelf> shelf;

}  // namespace

void Typeface::Closer::operator()(TTF_Font* font) const {
    // The library counts its TTF_Init calls, and each open Typeface holds one of them. The font
    // has to be closed before that one is given back.
    TTF_CloseFont(font);
    TTF_Quit();
}

Typeface::Typeface(const fs::path& file) {
    if (file.empty()) return;
    TTF_Init();
    // The font goes on reading from these bytes, so the mapping must last as long as the font
    // does.
    _file = MappedFile::Open(file);  // or every glyph would be read from the disk
    if (_file)
        _font.reset(TTF_OpenFontRW(SDL_RWFromConstMem(_file->Bytes().data(), std::ssize(_file->Bytes())), true, 12));
    if (!_font) {
        Log::Error(Format("The font {0} can't be opened: {1}", file.string(),
                          std::string(_file ? TTF_GetError() : "no such file")));
        // The Closer doesn't run for a null font, so the TTF_Init above has to be undone here.
        TTF_Quit();
        return;
    }
    TTF_SetFontHinting(_font.get(), TTF_HINTING_LIGHT);
    // A part of the font size, as the widths are: an 'H' 700 pixels high at size 1000 gives 0.7.
    if (Has('H')) _capitalHeight = ExtentOf(At(kMeasuringSize), 'H').top / kMeasuringSize;
}

TTF_Font* Typeface::At(float pixelSize) {
    // At 18 dots an inch a point is a quarter of a pixel.
    if (pixelSize != _pixelSize) TTF_SetFontSizeDPI(_font.get(), std::lround(pixelSize * 4), 18, 18);
    // One font serves all sizes, so a size holds only until a call with another. Sizes are rounded
    // to quarter pixels: 20.3 becomes 81 points, which is 20.25 pixels.
    _pixelSize = pixelSize;
    return _font.get();
}

bool Typeface::Has(char32_t letter) {
    if (!_font) return false;
    // A missing letter is remembered too, so the library is asked once per letter.
    const auto [entry, isNew] = _has.try_emplace(letter);
    if (isNew) entry->second = TTF_GlyphIsProvided32(_font.get(), letter) != 0;
    return entry->second;
}

// The library measures ink, and kerns only whole texts: between two bars, a text's width is that of its advances.
float Typeface::Width(const Cluster& text) {
    const auto [entry, isNew] = _widths.try_emplace(text);
    if (isNew) {
        int width = 0;
        SetDirection(_font.get(), text[0]);
        TTF_SizeUTF8(At(kMeasuringSize), Unicode::Encode(U'|' + text + U'|').c_str(), &width, nullptr);
        entry->second = width / kMeasuringSize;
    }
    return entry->second;
}

// Width includes the two bars, and an empty text is the bars alone, so the difference is the
// text's own advance: 1.1 less 0.4 gives 0.7.
float Typeface::Advance(const Cluster& cluster) { return _font ? Width(cluster) - Width({}) : kBoxAdvance; }

float Typeface::Kerning(char32_t left, char32_t right) {
    if (!_font || IsRightToLeft(left) || IsRightToLeft(right)) return 0;
    // What the pair takes beyond its two letters, mostly negative: 1.32 for a pair of letters of
    // 0.7 each gives -0.08.
    return Advance({left, right}) - Advance({left}) - Advance({right});
}

GlyphBitmap Typeface::Rasterise(const Cluster& cluster, float pixelSize, int outline) {
    if (!_font) return EmptyBox(pixelSize, outline);
    TTF_Font* font = At(pixelSize);
    SetDirection(font, cluster[0]);

    // The surface begins at the pen and the font's ascent, or further out where the ink does.
    Extent corner{std::min(0, ExtentOf(font, cluster[0]).left), TTF_FontAscent(font)};
    // A letter may reach above the ascent, and the surface then begins at its top.
    for (const char32_t letter : cluster) corner.top = std::max(corner.top, ExtentOf(font, letter).top);

    // Set after the metrics above, which are meant without it, and taken back after drawing, or it
    // would widen what this font measures later.
    if (outline > 0) TTF_SetFontOutline(font, outline);
    // Shaded drawing gives one byte per pixel, from 0 for the background to 255 for full ink,
    // which Trimmed takes as coverage.
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        TTF_RenderUTF8_Shaded(font, Unicode::Encode(cluster).c_str(), {255, 255, 255, 255}, {0, 0, 0, 255}),
        SDL_FreeSurface);
    if (outline > 0) TTF_SetFontOutline(font, 0);
    // The outline adds its width on every side, so the corner moves out: with an outline of 2, (0,
    // 30) becomes (-2, 32). If nothing could be drawn, the bitmap is empty.
    return surface ? Trimmed(*surface, {corner.left - outline, corner.top + outline}) : GlyphBitmap();
}

Typeface& Fonts::Get(std::string_view name, bool bold) { return shelf->Get(name, bold); }

Typeface* Fonts::FallbackFor(std::u32string_view letters) { return shelf->FallbackFor(letters); }

}  // namespace engine
