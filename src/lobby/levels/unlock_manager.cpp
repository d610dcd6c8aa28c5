#include "lobby/levels/unlock_manager.h"

#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/statistics/statistic_extension.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/event_names.h"
#include "lobby/levels/level_manager.h"

namespace {

const AccountKeys accountKeys({UnlockManager::PrefsLastUnlockKey});

bool IsItemUnlocked(const UnlockableItem& item) {
    return std::ranges::count(PlayFabManager::UnlockedItems(), item.Item) > 0;
}

}  // namespace

std::string AB_UnlockItemsByLevel::Get() {
    return VariableManager::GetVariable(ABTestPredefinedVariable::UnlockItemsByLevel, DefaultValue);
}

void UnlockManager::Initialize(IStatisticsManager& statisticsManager) {
    _statisticsManager = statisticsManager;
    if (PlayFabManager::IsLoggedIn()) {
        ProcessEnable();
    } else {
        PlayFabManager::onLogin->Add(this, &UnlockManager::ProcessEnable);
    }
    LogUtils::Log("Initialize Unlock Manager", "red");
}

void UnlockManager::ProcessEnable() {
    PlayFabManager::onLogin->Remove(this, &UnlockManager::ProcessEnable);
    _unlockableItems.reset();  // what was read before the login may be out of date
    if (!PlayFabDataStore::unlockedItemQueue().empty()) {
        Log::Info("Restoring unlocks");
        PlayFabManager::ProcessUnlockQueue();
    }
    CheckItemsForEnable();
    for (const char* name : {LevelManager::LevelUpdatedNotificaton, StatisticEventsHolder::GameEndedNotification,
                             StatisticEventsHolder::GameForfeitedNotification})
        NotificationManager::AddObserver(name, this, [this](const Notification&) { CheckItemsForEnable(); });
}

void UnlockManager::Register(Ref<IUnlockController> controller) {
    if (!controller) return;
    for (const UnlockType type : controller->GetListOfCheckableItemsTypes()) {
        if (type == UnlockType::None) continue;
        auto& controllers = _registeredControllersByItemId[type];
        if (std::ranges::count(controllers, controller) == 0) controllers.push_back(controller);
    }
}

void UnlockManager::Unregister(Ref<IUnlockController> controller) {
    for (auto& [type, controllers] : _registeredControllersByItemId) std::erase(controllers, controller);
}

const std::vector<UnlockableItem>& UnlockManager::Items() const {
    if (!_unlockableItems) {
        _unlockableItems.emplace();
        if (const auto& lists = PlayFabManager::TitleData().unlockItemsByLevel) {
            const auto* list = lists->Find(AB_UnlockItemsByLevel::Get());
            if (!list) list = lists->Find(AB_UnlockItemsByLevel::DefaultValue);
            if (list) _unlockableItems = *list;
        }
    }
    return *_unlockableItems;
}

const UnlockableItem* UnlockManager::GetItem(UnlockType unlockType) const {
    const auto found = std::ranges::find(Items(), unlockType, &UnlockableItem::ID);
    if (found != Items().end()) return &*found;
    LogUtils::Log(Format("Could not find locked item for {0}", unlockType), "white");
    return nullptr;
}

bool UnlockManager::IsUnlocked(UnlockType unlockType) const {
    const UnlockableItem* item = GetItem(unlockType);
    return item && IsItemUnlocked(*item);
}

bool UnlockManager::IsPendingUnlock(UnlockType unlockType) const {
    const UnlockableItem* item = GetItem(unlockType);
    return item && std::ranges::count(PlayFabDataStore::unlockedItemQueue(), item->Item) > 0;
}

bool UnlockManager::IsAvailable(UnlockType unlockType) const {
    const UnlockableItem* item = GetItem(unlockType);
    return item && IsAvailable(*item);
}

bool UnlockManager::IsAvailable(const UnlockableItem& item) const {
    return LevelManager::level() >= item.Level && GamesSinceLastUnlock() >= item.MinGames;
}

int UnlockManager::LevelItemUnlocked(UnlockType unlockType) const {
    const UnlockableItem* item = GetItem(unlockType);
    return item ? item->Level : 0;
}

int UnlockManager::GamesSinceLastUnlock() const {
    return StatisticExtension::TotalCompletedGameCounter(*_statisticsManager) - Preferences::GetInt(PrefsLastUnlockKey);
}

void UnlockManager::CheckItemsForEnable() {
    for (const UnlockableItem& item : FindAllLockedItemsThatCanBeUnlockedAtLevel(LevelManager::level()))
        for (const Ref<IUnlockController>& controller : std::vector(_registeredControllersByItemId[item.ID]))
            if (controller) controller->ItemIsReadyForUnlock(item);
}

// The games played count for the first one only: those after it come along if they ask for none.
std::vector<UnlockableItem> UnlockManager::FindAllLockedItemsThatCanBeUnlockedAtLevel(int level) const {
    std::vector<UnlockableItem> items = Items();
    std::erase_if(items, [&](const UnlockableItem& item) { return item.Level > level || IsItemUnlocked(item); });
    std::ranges::stable_sort(items, {},
                             [](const UnlockableItem& item) { return std::pair(item.Level, item.MinGames); });
    int budget = GamesSinceLastUnlock();
    const auto tooEarly = [&](const UnlockableItem& item) { return item.MinGames > std::exchange(budget, 0); };
    items.erase(std::ranges::find_if(items, tooEarly), items.end());
    return items;
}

void UnlockManager::UnlockItemByUnlockType(UnlockType unlockType) {
    if (const UnlockableItem* item = GetItem(unlockType)) return UnlockItem(*item);
    Log::Error(Format("Unable to unlock {0}", unlockType));
}

void UnlockManager::UnlockItem(const UnlockableItem& item) {
    if (std::exchange(_unlockIsProcessing, true)) return _unlockQueue.push_back(item);
    PlayFabManager::UnlockItem(item.Item, Bind(this, [this, item](bool success) { OnItemUnlocked(item, success); }));
}

void UnlockManager::OnItemUnlocked(const UnlockableItem& item, bool success) {
    if (success) {
        NotificationManager::PostNotification(this, ItemUnlockedNotification, item.Item);
        if (item.ID != UnlockType::DailyGoal)
            Preferences::SetInt(PrefsLastUnlockKey, StatisticExtension::TotalCompletedGameCounter(*_statisticsManager));
    }
    _unlockIsProcessing = false;
    if (_unlockQueue.empty()) return;
    const UnlockableItem next = _unlockQueue.front();
    _unlockQueue.pop_front();
    UnlockItem(next);
}
