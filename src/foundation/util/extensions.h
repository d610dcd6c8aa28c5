#pragma once

#include <any>
#include <exception>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/core.h"

std::optional<int> ParseInt(std::string_view text);  // none for a number that needs more than 32 bits

// What a handler throws is logged, and the next one runs.
namespace EventExtensions {

template <class... Args>
void SafeInvoke(const Event<Args...>& event, std::type_identity_t<Args>... args) {
    event.InvokeGuarded("a handler", args...);
}

template <class... Args>
void SafeInvoke(const std::function<void(Args...)>& callback, std::type_identity_t<Args>... args) {
    if (callback) Guard("a callback", [&] { callback(args...); });
}

}  // namespace EventExtensions

namespace DoubleExtensions {

template <std::floating_point T>
T FixNaN(T maybeNaN, std::type_identity_t<T> fallback) {
    return std::isnan(maybeNaN) ? fallback : maybeNaN;
}

}  // namespace DoubleExtensions

namespace EnumTool {

// A member's exact name, a number, or names with commas between them, whose bits are joined.
std::optional<int> ParseValue(std::span<const EnumMember> members, std::string_view text);

// Throws std::invalid_argument for what ParseValue can't read.
template <NamedEnum E>
E ConvertToEnum(std::string_view value) {
    if (const auto parsed = ParseValue(EnumMembers<E>(), value)) return static_cast<E>(*parsed);
    throw std::invalid_argument(Format("\"{0}\" is no {1}", value, TypeName<E>()));
}

template <NamedEnum E>
std::vector<E> ConvertStringArray(const std::vector<std::string>& parsingData) {
    std::vector<E> values;
    for (const std::string& text : parsingData) values.push_back(ConvertToEnum<E>(text));
    return values;
}

// Ordered by value, negative ones last.
template <NamedEnum E>
std::vector<E> GetEnumArray() {
    std::vector<E> values = EnumValues<E>();
    std::ranges::sort(values, {}, [](E value) { return static_cast<unsigned>(value); });
    return values;
}

template <NamedEnum E>
std::vector<std::string> GetEnumNames() {
    std::vector<std::string> names;
    for (const E value : GetEnumArray<E>()) names.push_back(EnumName(value));
    return names;
}

}  // namespace EnumTool

namespace SorvendHearts::Enums {

template <NamedEnum E>
E Parse(std::string_view value) {
    return EnumTool::ConvertToEnum<E>(value);
}

template <NamedEnum E>
bool TryParse(std::string_view value, E defaultValue, E& parsedValue) {
    const auto parsed = EnumTool::ParseValue(EnumMembers<E>(), value);
    parsedValue = parsed ? static_cast<E>(*parsed) : defaultValue;
    return parsed.has_value();
}

}  // namespace SorvendHearts::Enums

namespace DataExtensions {

// A text or a number as it reads; of anything else, the name of its type.
std::string TextOf(const std::any& value);
// Of a number or a numeric text.
std::optional<double> NumberOf(const std::any& value);

// Numbers and numeric texts become any kind of number that can hold them; a half is rounded to the even side.
template <class T>
std::optional<T> Convert(const std::any& value) {
    if (const T* same = std::any_cast<T>(&value)) return *same;
    if constexpr (std::floating_point<T>) {
        if (const auto number = NumberOf(value)) return static_cast<T>(*number);
    } else if constexpr (std::signed_integral<T>) {
        constexpr double lowest = std::numeric_limits<T>::min();
        const double whole = std::nearbyint(NumberOf(value).value_or(NAN));
        if (whole >= lowest && whole < -lowest) return static_cast<T>(whole);
    }
    return std::nullopt;
}

// From a map of std::any. False, and an empty value, if the key is absent; throws if what is there can't be a T.
template <class T, class Map, class Key>
bool TryGetAs(const Map& dictionary, const Key& key, T& value) {
    value = T();
    if (!dictionary.contains(key)) return false;
    const std::any& stored = dictionary.at(key);
    std::optional<T> converted = Convert<T>(stored);
    if (!converted) {
        throw std::runtime_error(
            Format("TryGetAs key [{0}] expected [{1}] got a [{2}]", key, TypeName<T>(), TextOf(stored)));
    }
    value = std::move(*converted);
    return true;
}

}  // namespace DataExtensions

namespace ArrayExtensions {

template <class T>
std::vector<T> Concat(std::vector<T> first, const std::vector<T>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace ArrayExtensions

namespace ListExtensions {

// Of an empty list, an empty value.
template <class T>
T LastItem(const std::vector<T>& list) {
    return list.empty() ? T() : list.back();
}

}  // namespace ListExtensions

namespace Helpers {

template <class List>
auto GetRandomValueInArray(const List& array) {
    return array.at(Random::Range(0, static_cast<int>(array.size())));
}

}  // namespace Helpers

// For identifiers: letter case is that of ASCII.
namespace StringExtensions {

std::string FirstCharToLowerCase(std::string text);
std::string ToCamelCase(std::string text);  // "Game_Over" gives "gameOver"

}  // namespace StringExtensions

namespace ExceptionExtensions {

// The exception, then the one nested in it, and so on.
std::vector<std::exception_ptr> InnerExceptionsAndSelf(std::exception_ptr exception);

}  // namespace ExceptionExtensions
