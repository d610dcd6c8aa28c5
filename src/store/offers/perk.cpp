#include "store/offers/perk.h"

#include "challenges/challenge.h"
#include "store/offers/perk_manager.h"

std::optional<std::string> Perk::TextProperty(std::string_view name) const {
    const Json& value = GetProperty(name);
    return value.IsText() ? std::optional(value.ToText()) : std::nullopt;
}

GameMode Perk::GameMode() const {
    const std::string name = TextProperty("gameMode").value_or("None");
    for (const EnumMember& member : EnumMembers<::GameMode>())
        if (member.name == name) return ::GameMode{member.value};
    throw std::invalid_argument("There is no game mode " + name);
}

bool Perk::IsActive() const { return PerkManager::ActivePerkWithId(id) != nullptr; }
