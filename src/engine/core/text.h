#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Helpers that treat a text as bytes; letter case and white space are those of ASCII.
namespace engine {

std::string_view Trim(std::string_view text);
// Empty pieces are kept, so there is always at least one.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);
bool Contains(std::string_view text, std::string_view piece);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// The whole text, but for white space around it, must be the number.
std::optional<long long> ParseInteger(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);

}  // namespace engine
