/*
 * Cuts, joins, compares and reads texts without changing the caller's. The views that Trim and
 * Split give back point into the text they were given, so that text must outlive them. Both number
 * readers go through Parse, which trims first and then wants every remaining character to belong
 * to the number.
 */
#include "engine/core/text.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace engine {
namespace {

template <class Number>
std::optional<Number> Parse(std::string_view text) {
    text = Trim(text);
    // from_chars takes a minus but no plus, so one plus is skipped here. "+-5" keeps its plus and
    // fails, instead of passing as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // "12px" stops at the p and is refused; so is a number too large for the type.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

std::string_view Trim(std::string_view text) {
    constexpr std::string_view kSpace = " \t\n\v\f\r";
    const auto first = text.find_first_not_of(kSpace);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(kSpace) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    for (const std::string& piece : pieces) {
        // Compares addresses, not contents, so a later piece equal to the first still gets its
        // separator.
        if (&piece != &pieces.front()) text += separator;
        text += piece;
    }
    return text;
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
    // An empty text is found at every position, so the loop below would never end.
    if (from.empty()) return text;
    // The search goes on behind what was put in, so replacing "a" by "aa" ends too.
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

bool Contains(std::string_view text, std::string_view piece) { return text.find(piece) != text.npos; }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    // tolower is undefined for negative values, hence the unsigned characters.
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::optional<long long> ParseInteger(std::string_view text) { return Parse<long long>(text); }
std::optional<double> ParseNumber(std::string_view text) { return Parse<double>(text); }

}  // namespace engine
