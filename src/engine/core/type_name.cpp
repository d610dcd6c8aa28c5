/*
 * Makes readable names from a type's run-time name and from the source text of an enum's members.
 */
#include "engine/core/type_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

#include "engine/core/text.h"

namespace engine {

std::string TypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    std::string_view name = full ? full.get() : type.name();
    // Arguments are cut first, as they may hold colons themselves: "a::B<c::D>" gives "B".
    name = name.substr(0, name.find('<'));
    return std::string(name.substr(name.rfind(':') + 1));
}

std::vector<EnumMember> ParseEnumSource(std::string_view source) {
    std::vector<EnumMember> members;
    int next = 0;
    for (std::string_view member : Split(source, ',')) {
        const auto sides = Split(member, '=');
        if (sides.size() > 1) next = std::stoi(std::string(sides[1]), nullptr, 0);
        // "Left, None = 9, Last" gives 0, 9 and 10. Names are views into the source, which must
        // outlive them.
        if (const auto name = Trim(sides[0]); !name.empty()) members.push_back({name, next++});
    }
    return members;
}

}  // namespace engine
