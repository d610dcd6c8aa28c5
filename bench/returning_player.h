#pragma once

#include "backend/play_fab_manager.h"

namespace bench {

// From now on a start in this folder leads to the lobby, and not to a new player's first game.
inline void BecomeReturningPlayer() {
    for (const char* name : {"TotalGameStartedCount", "GameCompletionCounter"})
        PlayFabManager::IncrementStatistic(name, 1);
    PlayFabManager::SaveStoreForce();
}

}  // namespace bench
