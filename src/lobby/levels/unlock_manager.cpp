#include "lobby/levels/unlock_manager.h"

#include "foundation/logging/log_utils.h"

void UnlockManager::Initialize(IStatisticsManager&) { LogUtils::Log("Initialize Unlock Manager", "red"); }
void UnlockManager::Register(Ref<IUnlockController>) {}
void UnlockManager::Unregister(Ref<IUnlockController>) {}
bool UnlockManager::IsUnlocked(UnlockType) const { return false; }
bool UnlockManager::IsPendingUnlock(UnlockType) const { return false; }
void UnlockManager::UnlockItemByUnlockType(UnlockType unlockType) {
    Log::Error(Format("Unable to unlock {0}", unlockType));
}
