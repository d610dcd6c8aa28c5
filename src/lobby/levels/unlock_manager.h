#pragma once

#include <deque>
#include <map>

#include "engine/core.h"
#include "lobby/levels/unlockable_item.h"

class IStatisticsManager;

// The name of the list of unlockable items.
struct AB_UnlockItemsByLevel {
    static constexpr const char* DefaultValue = "Default";
    static std::string Get();
};

// Hears when an item of one of its types has been earned, and decides when it is unlocked. Until it is, it hears of it
// again after every game and every new level.
class IUnlockController : public Trackable {
public:
    virtual std::vector<UnlockType> GetListOfCheckableItemsTypes() const = 0;
    virtual void ItemIsReadyForUnlock(const UnlockableItem& item) = 0;
};

class SimpleUnlockController : public IUnlockController {
public:
    std::vector<UnlockType> GetListOfCheckableItemsTypes() const final { return GetListOfCheckedItemsIds(); }
    std::vector<UnlockType> GetListOfCheckedItemsIds() const { return GenerateListOfCheckedItemsIds(); }

private:
    virtual std::vector<UnlockType> GenerateListOfCheckedItemsIds() const = 0;
};

// Found through ProviderManager::GetManager.
class IUnlockManager : public Trackable {
public:
    virtual void Register(Ref<IUnlockController> controller) = 0;
    virtual void Unregister(Ref<IUnlockController> controller) = 0;
    virtual bool IsUnlocked(UnlockType unlockType) const = 0;       // confirmed by the back end or not
    virtual bool IsPendingUnlock(UnlockType unlockType) const = 0;  // not yet confirmed
    virtual void UnlockItemByUnlockType(UnlockType unlockType) = 0;
};

// Tells its controllers which features the player has earned, from the first login on, and has the back end unlock
// them one at a time.
class UnlockManager : public IUnlockManager {
public:
    static constexpr const char* ItemUnlockedNotification = "itemUnlocked";  // std::string: the item's id
    static constexpr const char* PrefsLastUnlockKey = "GamesPlayedAtLastUnlock";

    void Initialize(IStatisticsManager& statisticsManager);

    void Register(Ref<IUnlockController> controller) override;
    void Unregister(Ref<IUnlockController> controller) override;
    bool IsUnlocked(UnlockType unlockType) const override;
    bool IsPendingUnlock(UnlockType unlockType) const override;
    void UnlockItemByUnlockType(UnlockType unlockType) override;

    bool IsAvailable(UnlockType unlockType) const;  // by level and games
    bool IsAvailable(const UnlockableItem& item) const;
    int LevelItemUnlocked(UnlockType unlockType) const;

private:
    const std::vector<UnlockableItem>& Items() const;
    const UnlockableItem* GetItem(UnlockType unlockType) const;
    int GamesSinceLastUnlock() const;
    void ProcessEnable();
    void CheckItemsForEnable();
    std::vector<UnlockableItem> FindAllLockedItemsThatCanBeUnlockedAtLevel(int level) const;
    void UnlockItem(const UnlockableItem& item);
    void OnItemUnlocked(const UnlockableItem& item, bool success);

    mutable std::optional<std::vector<UnlockableItem>> _unlockableItems;
    std::deque<UnlockableItem> _unlockQueue;
    bool _unlockIsProcessing = false;
    std::map<UnlockType, std::vector<Ref<IUnlockController>>> _registeredControllersByItemId;
    Ref<IStatisticsManager> _statisticsManager;
};
