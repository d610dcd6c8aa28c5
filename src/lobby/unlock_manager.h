#pragma once

#include "foundation/logging/log_utils.h"

class IStatisticsManager;

NAMED_ENUM(UnlockType, None, DailyGoal, ReDeal, PointBlocker);

struct UnlockableItem {
    UnlockType ID = UnlockType::None;
};

// Hears when an item of one of its types has been earned, and decides when it is unlocked.
class IUnlockController : public Trackable {
public:
    virtual std::vector<UnlockType> GetListOfCheckableItemsTypes() const = 0;
    virtual void ItemIsReadyForUnlock(const UnlockableItem& item) = 0;
};

class SimpleUnlockController : public IUnlockController {
public:
    std::vector<UnlockType> GetListOfCheckableItemsTypes() const final { return GenerateListOfCheckedItemsIds(); }

private:
    virtual std::vector<UnlockType> GenerateListOfCheckedItemsIds() const = 0;
};

// Found through ProviderManager::GetManager.
class IUnlockManager : public Trackable {
public:
    virtual void Register(Ref<IUnlockController> controller) = 0;
    virtual bool IsUnlocked(UnlockType unlockType) const = 0;       // confirmed by the back end or not
    virtual bool IsPendingUnlock(UnlockType unlockType) const = 0;  // not yet confirmed
    virtual void UnlockItemByUnlockType(UnlockType unlockType) = 0;
};

// Unlocks features as the player's level rises. No level is gained, so all stay locked.
class UnlockManager : public IUnlockManager {
public:
    void Initialize(IStatisticsManager&) { LogUtils::Log("Initialize Unlock Manager", "red"); }

    void Register(Ref<IUnlockController>) override {}
    bool IsUnlocked(UnlockType) const override { return false; }
    bool IsPendingUnlock(UnlockType) const override { return false; }
    void UnlockItemByUnlockType(UnlockType unlockType) override {
        Log::Error(Format("Unable to unlock {0}", unlockType));
    }
};
