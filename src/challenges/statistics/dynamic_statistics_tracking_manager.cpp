#include "challenges/statistics/dynamic_statistics_tracking_manager.h"

#include "backend/catalog_records.h"
#include "backend/play_fab_data_store.h"
#include "foundation/core/notification_manager.h"
#include "game/engine/flow_commands.h"
#include "store/purchase_manager.h"
#include "table/game_hearts_manager.h"

namespace {

constexpr const char* kCoins = "CN";

Global<bool> isSetUp;

auto& Trackers() { return PlayFabDataStore::dynamicStatistics(); }
void MarkDirty() { PlayFabDataStore::MarkDirty(Trackers()); }

}  // namespace

void DynamicStatisticsTrackingManager::SetUp() {
    if (std::exchange(*isSetUp, true)) return;
    ActivateAllTimeTracker();
    RoundEndCommand::eventEndGame = Callback(OnGameEnded);
    NotificationManager::AddObserver(PurchaseManager::PurchaseCompletedNotification, OnPurchaseCompleted);
}

void DynamicStatisticsTrackingManager::ActivateTracker(const std::string& trackerName) {
    SetUp();
    Trackers()[trackerName] = {};
    MarkDirty();
}

void DynamicStatisticsTrackingManager::ActivateAllTimeTracker() {
    if (!GetTracker(ALL_TIME, false)) ActivateTracker(ALL_TIME);
}

void DynamicStatisticsTrackingManager::RemoveTracker(const std::string& trackerName) {
    SetUp();
    Trackers().erase(trackerName);
}

DynamicStatisticsTracker* DynamicStatisticsTrackingManager::GetTracker(const std::string& trackerName,
                                                                       bool fallbackToAllTime) {
    SetUp();
    if (Trackers().contains(trackerName)) return &Trackers()[trackerName];
    if (!fallbackToAllTime) return nullptr;
    ActivateAllTimeTracker();  // a change of account empties the mirror
    return &Trackers()[ALL_TIME];
}

std::vector<std::string> DynamicStatisticsTrackingManager::ActiveTrackerNames() {
    SetUp();
    std::vector<std::string> names;
    for (const auto& [name, tracker] : Trackers()) names.push_back(name);
    return names;
}

std::vector<DynamicStatisticsTracker*> DynamicStatisticsTrackingManager::ActiveTrackers() {
    SetUp();
    std::vector<DynamicStatisticsTracker*> trackers;
    for (auto& [name, tracker] : Trackers()) trackers.push_back(&tracker);
    return trackers;
}

void DynamicStatisticsTrackingManager::OnGameEnded() {
    const auto table = GameHeartsManager::Instance();
    if (!table) return;
    const std::chrono::seconds played(table->roundAndGameTimer.GetGameTime());
    for (DynamicStatisticsTracker* tracker : ActiveTrackers()) tracker->GameTimePassed += played;
    MarkDirty();
}

void DynamicStatisticsTrackingManager::OnPurchaseCompleted(const Notification& notification) {
    const auto* item = std::any_cast<CatalogItem>(&notification.data);
    if (!item || !item->VirtualCurrencyPrices.contains(kCoins)) return;
    for (DynamicStatisticsTracker* tracker : ActiveTrackers()) {
        tracker->CoinsSpent += static_cast<int>(item->VirtualCurrencyPrices.at(kCoins));
        tracker->LastPurchaseWithCoinsUTC = Clock::UtcNow();
    }
    MarkDirty();
}
