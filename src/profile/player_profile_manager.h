#pragma once

#include "foundation/core/singletons.h"

struct PlayerProfile {
    std::string Name;
};

// Holds the player's profile.
class PlayerProfileManager : public Singleton<PlayerProfileManager> {
public:
    PlayerProfile currentPlayerProfile;
};
