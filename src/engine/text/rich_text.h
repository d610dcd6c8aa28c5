#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

struct StyledLetter {
    char32_t letter;
    std::size_t offset;  // in the text, in bytes
    bool bold = false;
    std::optional<Color> color;
    std::optional<float> size;
};

// Decodes UTF-8, with U+FFFD for a broken byte, and follows the tags of TextFormat::richText if asked to. A tag that
// is never closed holds to the end.
std::vector<StyledLetter> ReadLetters(std::string_view text, bool tags);

// For a text from outside that goes among tags of our own: none of it will be taken for one.
std::string EscapeTags(std::string_view text);

// The text as it is read on screen.
std::string WithoutTags(std::string_view text);

}  // namespace engine
