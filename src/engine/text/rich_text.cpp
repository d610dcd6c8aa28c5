/*
 * Turns marked-up UTF-8 into letters that carry their own style. ReadLetters makes one pass over
 * the bytes: what stands between '<' and '>' goes to OpenTags, whose stacks hold the styles still
 * open, and a tag that it refuses is decoded as plain text. EscapeTags writes the one sequence by
 * which a '<' survives that pass, and WithoutTags runs the pass and keeps just the letters.
 */
#include "engine/text/rich_text.h"

#include <utf8proc.h>

#include "engine/core/hex_color.h"
#include "engine/core/text.h"
#include "engine/system/unicode.h"

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;
constexpr std::string_view kLessThan = "<lt>";
constexpr double kLargestSize = 1000;

constexpr std::pair<std::string_view, std::uint32_t> kNamedColors[] = {
    {"black", 0x000000}, {"blue", 0x0000FF},  {"brown", 0xA52A2A},   {"cyan", 0x00FFFF},   {"green", 0x008000},
    {"grey", 0x808080},  {"lime", 0x00FF00},  {"magenta", 0xFF00FF}, {"orange", 0xFFA500}, {"purple", 0x800080},
    {"red", 0xFF0000},   {"white", 0xFFFFFF}, {"yellow", 0xFFFF00}};

std::optional<Color> ParseColor(std::string_view text) {
    for (const auto& [name, rgb] : kNamedColors)
        if (EqualsIgnoringCase(text, name)) return Color::Hex(rgb);
    return ParseHexColor(text);
}

template <class T>
bool Push(std::vector<T>& stack, std::optional<T> value) {
    if (value) stack.push_back(*value);
    return value.has_value();
}

template <class T>
bool Pop(std::vector<T>& stack) {
    if (stack.empty()) return false;
    stack.pop_back();
    return true;
}

template <class T>
std::optional<T> Top(const std::vector<T>& stack) {
    return stack.empty() ? std::nullopt : std::optional(stack.back());
}

// Each kind of tag has its own stack, so kinds may overlap: in <b><size=20></b>x the x is no
// longer bold but still has size 20. Of the bold stack only the depth counts.
struct OpenTags {
    std::vector<bool> bold;
    std::vector<Color> colors;
    std::vector<float> sizes;

    // False if it is no tag of ours.
    bool Follow(std::string_view tag) {
        if (tag == "b") return Push(bold, {true});
        if (tag == "/b") return Pop(bold);
        if (tag.starts_with("color=")) return Push(colors, ParseColor(tag.substr(6)));
        if (tag == "/color") return Pop(colors);
        if (tag.starts_with("size=")) {
            const double size = ParseNumber(tag.substr(5)).value_or(0);
            // A size that is no number has become 0 and fails here, so its tag is shown as text;
            // 1000 itself is allowed.
            return size > 0 && size <= kLargestSize && Push(sizes, {static_cast<float>(size)});
        }
        return tag == "/size" && Pop(sizes);
    }
};

}  // namespace

std::vector<StyledLetter> ReadLetters(std::string_view text, bool tags) {
    std::vector<StyledLetter> letters;
    // Each letter uses up at least one byte, so this is room enough.
    letters.reserve(text.size());
    OpenTags open;
    StyledLetter style{};
    for (std::size_t at = 0; at < text.size();) {
        if (tags && text[at] == '<') {
            const std::size_t end = text.find('>', at);
            if (end != text.npos && open.Follow(text.substr(at + 1, end - at - 1))) {
                style = {.bold = !open.bold.empty(), .color = Top(open.colors), .size = Top(open.sizes)};
                at = end + 1;
                continue;
            }
        }
        utf8proc_int32_t letter = 0;
        const auto length =
            utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(&text[at]), text.size() - at, &letter);
        StyledLetter& styled = letters.emplace_back(style);
        styled.letter = length > 0 ? static_cast<char32_t>(letter) : kReplacement;
        styled.offset = at;
        // For <lt> the letter decoded above is its '<', and the other three bytes are skipped with
        // it. A broken byte is passed alone, so decoding can start again at the next one.
        at += tags && text.substr(at).starts_with(kLessThan) ? kLessThan.size() : length > 0 ? length : 1;
    }
    return letters;
}

std::string EscapeTags(std::string_view text) {
    std::string escaped;
    for (const char& byte : text) escaped += byte == '<' ? kLessThan : std::string_view(&byte, 1);
    return escaped;
}

std::string WithoutTags(std::string_view text) {
    std::u32string letters;
    for (const StyledLetter& styled : ReadLetters(text, true)) letters += styled.letter;
    return Unicode::Encode(letters);
}

}  // namespace engine
