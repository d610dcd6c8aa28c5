/*
 * Small conversions for numbers, enums, values of unknown type, names and exceptions. Failed
 * parsing gives nullopt instead of throwing, and TextOf builds on NumberOf.
 */
#include "foundation/util/extensions.h"

#include <utility>

std::optional<int> ParseInt(std::string_view text) {
    const std::optional<long long> number = ParseInteger(text);
    if (!number || !std::in_range<int>(*number)) return std::nullopt;
    return static_cast<int>(*number);
}

std::optional<int> EnumTool::ParseValue(std::span<const EnumMember> members, std::string_view text) {
    // A number is taken as it is, even if no member has that value.
    if (const auto number = ParseInt(text)) return number;
    int value = 0;
    for (const std::string_view name : Split(text, ',')) {
        const auto member = std::ranges::find(members, Trim(name), &EnumMember::name);
        if (member == members.end()) return std::nullopt;
        // Names in a list are combined as flags: members 1 and 4 give 5. One unknown name fails
        // the whole text.
        value |= member->value;
    }
    return value;
}

std::string DataExtensions::TextOf(const std::any& value) {
    // Must come before NumberOf, which also parses strings and would lose the spelling of "007".
    if (const auto* text = std::any_cast<std::string>(&value)) return *text;
    if (const auto number = NumberOf(value)) return ToText(*number);
    return TypeName(value.type());
}

std::optional<double> DataExtensions::NumberOf(const std::any& value) {
    // any_cast needs the exact type, so each one is tried in turn; others, such as unsigned, give
    // nullopt.
    if (const auto* number = std::any_cast<int>(&value)) return *number;
    if (const auto* number = std::any_cast<std::int64_t>(&value)) return static_cast<double>(*number);
    if (const auto* number = std::any_cast<float>(&value)) return *number;
    if (const auto* number = std::any_cast<double>(&value)) return *number;
    if (const auto* truth = std::any_cast<bool>(&value)) return *truth;
    if (const auto* text = std::any_cast<std::string>(&value)) return ParseNumber(*text);
    return std::nullopt;
}

std::string StringExtensions::FirstCharToLowerCase(std::string text) {
    // Changes ASCII capitals only, so bytes of longer UTF-8 characters stay intact.
    if (!text.empty() && text[0] >= 'A' && text[0] <= 'Z') text[0] += 'a' - 'A';
    return text;
}

std::string StringExtensions::ToCamelCase(std::string text) {
    // Underscores go without raising the next letter: "Max_score" becomes "maxscore".
    return ReplaceAll(FirstCharToLowerCase(std::move(text)), "_", "");
}

std::vector<std::exception_ptr> ExceptionExtensions::InnerExceptionsAndSelf(std::exception_ptr exception) {
    std::vector<std::exception_ptr> chain;
    while (exception) {
        // Stored before it is rethrown, so the outermost exception comes first.
        chain.push_back(exception);
        try {
            std::rethrow_exception(exception);
        } catch (const std::nested_exception& outer) {
            // Null if nothing was nested, which ends the loop.
            exception = outer.nested_ptr();
        } catch (...) {
            break;
        }
    }
    return chain;
}
