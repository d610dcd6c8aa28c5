#pragma once

#include "engine/system/json.h"

enum class GameMode;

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
    float Discount() const { return GetProperty("discount").Or(0.f); }
    int Amount() const { return GetProperty("amount").Or(0); }
    std::optional<std::string> PurchaseId() const { return TextProperty("purchaseId"); }
    std::optional<std::string> TemplatePath() const { return TextProperty("prefabPath"); }
    ::GameMode GameMode() const;  // throws for a name that is none
    bool IsActive() const;

private:
    std::optional<std::string> TextProperty(std::string_view name) const;
};
