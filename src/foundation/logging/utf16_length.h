#pragma once

#include <string_view>

// Of a UTF-8 text, in the units in which the logs' limits are given.
inline std::size_t Utf16Length(std::string_view text) {
    std::size_t units = 0;
    for (const unsigned char byte : text) units += ((byte & 0xC0) != 0x80) + (byte >= 0xF0);
    return units;
}
