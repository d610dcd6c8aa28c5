#pragma once

#include "store/offers/perk.h"

struct ActivePerk {
    const ::Perk* Perk() const { return nullptr; }  // its definition
};

// The perks that the player holds. There is none.
class PerkManager {
public:
    static std::vector<ActivePerk> GetActivePerks(PerkType) { return {}; }  // of those that have a definition
};
