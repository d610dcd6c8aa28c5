/*
 * Works on UTF-8 by decoding it into code points, changing those and encoding them again, with
 * utf8proc for the tables of Unicode. Decode and Encode put U+FFFD in place of whatever is
 * invalid, so the functions built on them accept any bytes and return valid text.
 */
#include "engine/system/unicode.h"

#include <utf8proc.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

const utf8proc_uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const utf8proc_uint8_t*>(text.data()); }

std::string MapPoints(std::string_view text, utf8proc_int32_t (*map)(utf8proc_int32_t)) {
    std::u32string points = Unicode::Decode(text);
    // Point by point, so the number of code points stays the same while the number of bytes may
    // change.
    for (char32_t& point : points) point = map(point);
    return Unicode::Encode(points);
}

}  // namespace

std::u32string Unicode::Decode(std::string_view text) {
    std::u32string points;
    while (!text.empty()) {
        utf8proc_int32_t point = 0;
        const auto length = utf8proc_iterate(Bytes(text), std::ssize(text), &point);
        points += length > 0 ? static_cast<char32_t>(point) : kReplacement;
        // After a bad byte just that one is skipped, so decoding finds its way back at the next
        // valid character: 'A', 0xFF, 'B' gives three points with U+FFFD in the middle.
        text.remove_prefix(length > 0 ? length : 1);
    }
    return points;
}

std::string Unicode::Encode(std::u32string_view points) {
    std::string text;
    for (const char32_t point : points) {
        utf8proc_uint8_t bytes[4];
        // Surrogates and numbers above U+10FFFF have no valid encoding. Any other point fits into
        // the four bytes.
        const auto length = utf8proc_encode_char(utf8proc_codepoint_valid(point) ? point : kReplacement, bytes);
        text.append(bytes, bytes + length);
    }
    return text;
}

std::string Unicode::Repair(std::string_view text) {
    // Pure ASCII is valid as it stands and is spared the way through code points.
    const bool isAscii = std::ranges::all_of(text, [](unsigned char c) { return c < 0x80; });
    return isAscii ? std::string(text) : Encode(Decode(text));
}

// Counts code points, not visible characters: an "e" followed by a combining accent is 2, and 1
// once normalized.
std::size_t Unicode::Length(std::string_view text) { return Decode(text).size(); }
std::string Unicode::Left(std::string_view text, std::size_t count) { return Encode(Decode(text).substr(0, count)); }

std::string Unicode::Trim(std::string_view text) {
    const std::u32string points = Decode(text);
    // A view into points, which therefore has to live until the Encode below.
    std::u32string_view kept = points;
    while (!kept.empty() && KindOf(kept.front()) == CharacterKind::WhiteSpace) kept.remove_prefix(1);
    while (!kept.empty() && KindOf(kept.back()) == CharacterKind::WhiteSpace) kept.remove_suffix(1);
    return Encode(kept);
}

std::string Unicode::ToUpper(std::string_view text) { return MapPoints(text, utf8proc_toupper); }
std::string Unicode::ToLower(std::string_view text) { return MapPoints(text, utf8proc_tolower); }

std::string Unicode::Normalize(std::string_view text) {
    // The library refuses a text with invalid bytes, so they are replaced first.
    const std::string valid = Repair(text);
    utf8proc_uint8_t* composed = nullptr;
    const auto options = static_cast<utf8proc_option_t>(UTF8PROC_STABLE | UTF8PROC_COMPOSE);
    const auto length = utf8proc_map(Bytes(valid), std::ssize(valid), &composed, options);
    // The library allocates the result with malloc. On failure the pointer stays null, which free
    // ignores, and the repaired text is returned uncomposed.
    const std::unique_ptr<void, void (*)(void*)> owner(composed, std::free);
    return length < 0 ? valid : std::string(composed, composed + length);
}

CharacterKind Unicode::KindOf(char32_t point) {
    // Unicode files tab, line breaks and U+0085 under control characters, so by category they
    // would be Other.
    if ((point >= '\t' && point <= '\r') || point == 0x85) return CharacterKind::WhiteSpace;
    switch (utf8proc_category(point)) {
        case UTF8PROC_CATEGORY_LU: return CharacterKind::UppercaseLetter;
        case UTF8PROC_CATEGORY_LL: return CharacterKind::LowercaseLetter;
        case UTF8PROC_CATEGORY_LO: return CharacterKind::OtherLetter;
        case UTF8PROC_CATEGORY_ND: return CharacterKind::Digit;
        case UTF8PROC_CATEGORY_MN:
        case UTF8PROC_CATEGORY_MC:
        case UTF8PROC_CATEGORY_ME: return CharacterKind::Mark;
        case UTF8PROC_CATEGORY_ZS:
        case UTF8PROC_CATEGORY_ZL:
        case UTF8PROC_CATEGORY_ZP: return CharacterKind::WhiteSpace;
        default: return CharacterKind::Other;
    }
}

// Category names begin with their main class, as in "Lu". So U+02B0, a modifier letter, is a
// letter here although KindOf calls it Other.
bool Unicode::IsLetter(char32_t point) { return utf8proc_category_string(point)[0] == 'L'; }

}  // namespace engine
