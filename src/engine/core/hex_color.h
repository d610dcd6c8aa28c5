/*
 * Parses a hex colour, giving nothing for a wrong length or a character that is no hex digit.
 */
#pragma once

#include <charconv>
#include <optional>
#include <string_view>

#include "engine/core/math.h"

namespace engine {

// "#RRGGBB" or "#RRGGBBAA".
inline std::optional<Color> ParseHexColor(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    std::uint32_t value = 0;
    const char* end = text.data() + text.size();
    if (std::from_chars(text.data() + 1, end, value, 16).ptr != end) return std::nullopt;
    // "#FF000080" splits into FF0000 and 0x80, an alpha of 128/255.
    return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, (value & 255) / 255.0f);
}

}  // namespace engine
