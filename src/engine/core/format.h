#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/type_name.h"

namespace engine {

class FormatArgument {
public:
    template <class T>
    FormatArgument(const T& value) {
        if constexpr (std::same_as<T, bool>) {
            _value = std::string(value ? "True" : "False");
        } else if constexpr (std::same_as<T, char>) {
            _value = std::string(1, value);
        } else if constexpr (NamedEnum<T>) {
            _value = EnumName(value);
        } else if constexpr (std::integral<T> || std::is_enum_v<T>) {
            _value = static_cast<long long>(value);
        } else if constexpr (std::floating_point<T>) {
            _value = value;
        } else {
            _value = std::string(value);
        }
    }

    std::string Text(std::string_view style) const;

private:
    std::variant<std::string, long long, float, double> _value;
};

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

// Fills "{0}", "{1}", ... in; "{{" and "}}" are braces. A number may have a style: "{0:D2}" or "{0:00}" (least digits),
// "{0:F1}" or "{0:0.0}" (decimals), "{0:N0}" (decimals, and commas between thousands), "{0:X2}". Truth values read
// "True" and "False", a named enum by its name. A place without an argument stays as it is.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return FormatList(pattern, {FormatArgument(arguments)...});
}

template <class T>
std::string ToText(const T& value) {
    return FormatArgument(value).Text({});
}

}  // namespace engine
