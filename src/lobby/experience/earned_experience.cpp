#include "lobby/experience/earned_experience.h"

#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "lobby/experience/player_level_up_view.h"
#include "lobby/levels/level_manager.h"
#include "store/club/club_subscription_manager.h"

namespace {

constexpr const char* kOwedKey = "owedExperience";

const AccountKeys accountKeys({kOwedKey});

}  // namespace

int EarnedExperience::ClubBonusOn(int experience) {
    ExpBoostModifyData boost(experience);
    if (const auto club = ClubSubscriptionManager::Instance()) club->CheckBenefitModifier(boost);
    return static_cast<int>(boost.bonus);
}

void EarnedExperience::Owe(int experience) {
    Preferences::SetInt(kOwedKey, Preferences::GetInt(kOwedKey) + experience);
}

int EarnedExperience::Owed() { return AccountKeys::AwaitsLoad() ? 0 : Preferences::GetInt(kOwedKey); }

void EarnedExperience::Grant() {
    const int owed = Owed(), before = LevelManager::level();
    if (owed == 0) return;
    Preferences::DeleteKey(kOwedKey);
    LevelManager::AddExperience(owed);
    for (int level = before; level < LevelManager::level(); ++level)
        PlayFabManager::LogCoinReward("LevelUp", PlayerLevelUpView::GemsForLevel());
}
