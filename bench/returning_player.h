#pragma once

#include "backend/play_fab_manager.h"
#include "engagement/consent_service_manager.h"
#include "engine/system/preferences.h"
#include "store/free_store_manager.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_manager.h"

namespace bench {

// The consent dialog would stop the clock.
inline void GiveConsent() { ConsentServiceManager::SetHasGdprConsent(true); }

// From now on a start in this folder leads to the lobby, and not to a new player's first game.
inline void BecomeReturningPlayer() {
    GiveConsent();
    FreeStoreManager::SetLastSessionDisplayed(1'000'000);  // or it would open over the lobby
    for (const char* name : {"TotalGameStartedCount", "GameCompletionCounter"})
        PlayFabManager::IncrementStatistic(name, 1);
    TutorialManager::SetDontIncrementTutorial();
    Preferences::SetInt(TutorialManager::IS_SKILL_CHECK_ROUND, 1);
    for (const auto tip : EnumValues<TipsManager::Counter>()) Preferences::SetInt(EnumName(tip), 0);
    PlayFabManager::SaveStoreForce();
}

}  // namespace bench
