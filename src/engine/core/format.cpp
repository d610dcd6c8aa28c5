/*
 * Turns a pattern and its arguments into text. FormatList walks the pattern from the front and
 * hands each place it can resolve to FormatArgument::Text. Strings go in as they are, whatever the
 * style; numbers without a style take the shortest form that reads back the same, and styled ones
 * go through Styled, which mostly ends in Fixed.
 */
#include "engine/core/format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/core/text.h"

namespace engine {
namespace {

template <class Number>
std::string Shortest(Number number) {
    char digits[40];
    if constexpr (std::floating_point<Number>) {
        // Left to itself, the library writes 100000 as "1e+05".
        if (std::abs(number) >= 1e-5 && std::abs(number) < 1e15)
            return {digits, std::to_chars(digits, std::end(digits), number, std::chars_format::fixed).ptr};
    }
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

// Halves round away from zero, as people round.
std::string Fixed(long double number, int leastDigits, int decimals, bool grouped) {
    // Infinity and NaN have no digits to pad or group.
    if (!std::isfinite(number)) return Shortest(static_cast<double>(number));
    // Works on a whole number and puts the point in afterwards. With 1234.5, two decimals and
    // grouping, 123450 becomes "1234.50" and then "1,234.50". Padding covers the decimals too, so
    // 0.05 gives "005" and then "0.05".
    const long double scaled = std::round(std::abs(number) * std::pow(10.0L, decimals));
    char digits[400];
    std::snprintf(digits, sizeof digits, "%0*.0Lf", std::max(leastDigits, 1) + decimals, scaled);
    std::string text = digits;
    const int whole = static_cast<int>(text.size()) - decimals;
    if (decimals > 0) text.insert(whole, ".");
    for (int at = whole - 3; grouped && at > 0; at -= 3) text.insert(at, ",");
    // What rounds to zero loses its sign: -0.001 with two decimals reads "0.00".
    return number < 0 && scaled != 0 ? "-" + text : text;
}

std::string Styled(long double number, std::string_view style) {
    const auto count = [&](int otherwise) {
        // A missing or unreadable count falls back to the default, and the limit of 20 keeps the
        // digits within the fixed buffers.
        return static_cast<int>(std::clamp(ParseInteger(style.substr(1)).value_or(otherwise), 0LL, 20LL));
    };
    switch (std::toupper(static_cast<unsigned char>(style[0]))) {
        case 'D': return Fixed(number, count(1), 0, false);
        case 'F': return Fixed(number, 1, count(2), false);
        case 'N': return Fixed(number, 1, count(2), true);
        case 'X': {
            char digits[24];
            // Drops any fraction and shows a negative number as its 64-bit pattern: -1 becomes
            // sixteen F's.
            const auto bits = static_cast<unsigned long long>(static_cast<long long>(number));
            std::snprintf(digits, sizeof digits, style[0] == 'X' ? "%0*llX" : "%0*llx", count(1), bits);
            return digits;
        }
        default: {
            // Zeros before the point are the least digits, those after it the decimals, and a
            // comma before it asks for grouping: "0,000.0" turns 12 into "0,012.0".
            const auto sides = Split(style, '.');
            const auto zeros = [](std::string_view side) { return static_cast<int>(std::ranges::count(side, '0')); };
            return Fixed(number, zeros(sides[0]), sides.size() > 1 ? zeros(sides[1]) : 0, Contains(sides[0], ","));
        }
    }
}

}  // namespace

std::string FormatArgument::Text(std::string_view style) const {
    return std::visit(
        [&]<class T>(const T& value) {
            if constexpr (std::same_as<T, std::string>) {
                return value;
            } else {
                return style.empty() ? Shortest(value) : Styled(value, style);
            }
        },
        _value);
}

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    std::string text;
    while (!pattern.empty()) {
        if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
            text += pattern[0];
            pattern.remove_prefix(2);
            continue;
        }
        // For "{0:F1}" the place is "0:F1", which splits into index 0 and style "F1".
        if (const auto end = pattern[0] == '{' ? pattern.find('}') : pattern.npos; end != pattern.npos) {
            const std::string_view place = pattern.substr(1, end - 1);
            const auto colon = place.find(':');
            const auto index = ParseInteger(place.substr(0, colon));
            if (index && *index >= 0 && *index < std::ssize(arguments)) {
                text += arguments.begin()[*index].Text(colon == place.npos ? "" : place.substr(colon + 1));
                pattern.remove_prefix(end + 1);
                continue;
            }
        }
        // Ordinary text arrives here, and so does the brace of a place that can't be filled; the
        // rest of that place then follows character by character.
        text += pattern[0];
        pattern.remove_prefix(1);
    }
    return text;
}

}  // namespace engine
