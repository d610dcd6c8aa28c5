#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace engine {

// A class's name without namespace, enclosing class or template arguments.
std::string TypeName(const std::type_info& type);

template <class T>
std::string TypeName() {
    return TypeName(typeid(T));
}

// An `enum class` whose members can be named at run time. Values, where given, are plain numbers:
//     NAMED_ENUM(PassDirection, Left, Right, Across, None = 9);
// Saved games and the like hold the numbers, so a new member of what is stored goes to the end.
#define NAMED_ENUM(Name, ...)                                                        \
    enum class Name;                                                                 \
    [[maybe_unused]] constexpr const char* EnumSource(Name) { return #__VA_ARGS__; } \
    enum class Name { __VA_ARGS__ }

// The same inside a class.
#define NESTED_NAMED_ENUM(Name, ...)                                       \
    enum class Name;                                                       \
    friend constexpr const char* EnumSource(Name) { return #__VA_ARGS__; } \
    enum class Name { __VA_ARGS__ }

template <class E>
concept NamedEnum = requires(E value) {
    EnumSource(value);
};

struct EnumMember {
    std::string_view name;
    int value;
};

std::vector<EnumMember> ParseEnumSource(std::string_view source);

template <NamedEnum E>
const std::vector<EnumMember>& EnumMembers() {
    static const std::vector<EnumMember> members = ParseEnumSource(EnumSource(E{}));
    return members;
}

template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const EnumMember& member : EnumMembers<E>()) values.push_back(static_cast<E>(member.value));
    return values;
}

// A value that is no member is named by its number.
template <NamedEnum E>
std::string EnumName(E value) {
    for (const EnumMember& member : EnumMembers<E>())
        if (member.value == static_cast<int>(value)) return std::string(member.name);
    return std::to_string(static_cast<int>(value));
}

template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name) {
    for (const EnumMember& member : EnumMembers<E>())
        if (member.name == name) return static_cast<E>(member.value);
    return std::nullopt;
}

}  // namespace engine
