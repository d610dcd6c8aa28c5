#pragma once

#include <string>
#include <string_view>

namespace engine {

enum class CharacterKind { UppercaseLetter, LowercaseLetter, OtherLetter, Digit, Mark, WhiteSpace, Other };

// UTF-8 texts as code points. A byte that belongs to none counts as U+FFFD.
class Unicode {
public:
    static std::u32string Decode(std::string_view text);
    static std::string Encode(std::u32string_view points);
    static std::string Repair(std::string_view text);

    static std::size_t Length(std::string_view text);
    // The first so many code points.
    static std::string Left(std::string_view text, std::size_t count);
    static std::string Trim(std::string_view text);
    // One code point for one, whatever the language.
    static std::string ToUpper(std::string_view text);
    static std::string ToLower(std::string_view text);
    // Normal form C: letters and their accents become one code point where there is one.
    static std::string Normalize(std::string_view text);

    // The letters are the categories Lu, Ll and Lo; Digit is Nd.
    static CharacterKind KindOf(char32_t point);
    static bool IsLetter(char32_t point);  // of any category
};

}  // namespace engine
