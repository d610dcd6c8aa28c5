#include "tutorial/ftue_manager.h"

#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"

void FtueManager::SaveFlag(const std::string& key) {
    if (!Preferences::HasKey(key)) Preferences::SetInt(key, 1);
    if (!PlayFabManager::GetFlag(key)) PlayFabManager::SetFlag(key, true);
}

bool FtueManager::IsHaveFlag(const std::string& key) {
    constexpr const char* kEnabled = "ftue:canShowFtue";
    if (!PlayFabManager::GetFlag(kEnabled) || !Preferences::HasKey(kEnabled)) return false;
    if (!Preferences::HasKey(key) && !PlayFabManager::GetFlag(key)) return true;
    SaveFlag(key);
    return false;
}
