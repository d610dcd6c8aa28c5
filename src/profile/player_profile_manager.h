#pragma once

#include "foundation/core/singletons.h"
#include "foundation/logging/log_utils.h"

struct PlayerProfile {
    std::string Name = "Player";
};

// Holds the player's profile.
class PlayerProfileManager : public Singleton<PlayerProfileManager> {
public:
    static inline Global<Event<>> ProfileUpdated;

    static void WorkAroundInitialization() {
        LogUtils::Log("Initialize PlayerProfile", "red");
        SceneObject& object = SceneObject::Create("PlayerProfileManager");
        object.KeepAcrossLoads();
        object.Add<PlayerProfileManager>();
    }

    PlayerProfile currentPlayerProfile;
};
