#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct _TTF_Font;

namespace engine {

class MappedFile;

// What is set and drawn as one: a letter with its marks, or a stretch of joined, right-to-left writing.
using Cluster = std::u32string;

constexpr bool IsRightToLeft(char32_t c) { return c >= 0x0590 && c <= 0x077F; }

struct GlyphBitmap {
    int width = 0, height = 0;
    int left = 0, top = 0;               // of the bitmap, from the pen on the base line; y up
    std::vector<std::uint8_t> coverage;  // rows from the top
};

// One font file. Measures are in sizes, and the same at every size. Without its file, every letter is an empty box.
class Typeface {
public:
    explicit Typeface(const std::filesystem::path& file);  // an empty path gives the boxes without a complaint

    bool Has(char32_t letter);
    float CapitalHeight() const { return _capitalHeight; }
    float Advance(const Cluster& cluster);
    float Kerning(char32_t left, char32_t right);

    // With an outline, the shape grown by that many pixels.
    GlyphBitmap Rasterise(const Cluster& cluster, float pixelSize, int outline = 0);

private:
    struct Closer {
        void operator()(_TTF_Font* font) const;
    };

    _TTF_Font* At(float pixelSize);
    float Width(const Cluster& text);

    std::shared_ptr<const MappedFile> _file;
    std::unique_ptr<_TTF_Font, Closer> _font;
    float _pixelSize = 0, _capitalHeight = 0.7f;
    std::unordered_map<char32_t, bool> _has;
    std::unordered_map<Cluster, float> _widths;
};

// The fonts that data/fonts.json names. A file is opened when it is first needed, and stays until the program ends.
class Fonts {
public:
    // An unknown name or a missing file is logged once, and gives a typeface that has no letter.
    static Typeface& Get(std::string_view name, bool bold = false);
    // The first fallback that has all of these letters, or none.
    static Typeface* FallbackFor(std::u32string_view letters);
};

}  // namespace engine
