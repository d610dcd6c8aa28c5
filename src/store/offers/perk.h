#pragma once

#include "engine/system/json.h"

NAMED_ENUM(PerkType, CompleteTimers, Coins, FreePlay, InstantCompleteDiscount, GameTypeDiscount, XP, FreeTimerRecharge);

// An advantage that a player can hold for a time, as the title data defines it.
struct Perk {
    std::string id;
    PerkType type = PerkType::CompleteTimers;
    std::string title, description;
    engine::Json filters, properties;  // values by name
    JSON_FIELDS(id, type, title, description, filters, properties)

    const engine::Json& GetProperty(std::string_view name) const { return properties[name]; }
    int Duration() const { return GetProperty("duration").Or(0); }  // minutes; -1 is for ever
    float Multiplier() const { return GetProperty("multiplier").Or(0.f); }
};
