#include "backend/manager/requests.h"

using namespace play_fab;

namespace {

constexpr std::size_t kBatchLimit = 500;

Global<int> requestsUnderWay;

// Those that aren't confirmed, each once.
Store::Ids CleanupUnlockList(const Store::Ids& ids) {
    std::set<std::string> seen(Store::unlockedItems().begin(), Store::unlockedItems().end());
    Store::Ids cleaned;
    for (const std::string& id : ids)
        if (seen.insert(id).second) cleaned.push_back(id);
    return cleaned;
}

void SendUnlockRequest(const Store::Ids& wanted, const std::function<void(bool)>& handler) {
    const Store::Ids ids = CleanupUnlockList(wanted);
    if (ids.empty()) {
        DebugLog("No items to unlock");
        return Inform(handler, true);
    }
    for (const std::string& id : ids)
        if (!Has(Store::unlockedItemQueue(), id)) Change(Store::unlockedItemQueue()).push_back(id);

    ++*requestsUnderWay;
    const auto onAnswer = [ids, handler](const ExecuteCloudScriptResult& result) {
        --*requestsUnderWay;
        if (result.Error) {
            Log::Error(result.Error->Message);
            return Inform(handler, false);
        }
        for (const std::string& id : CleanupUnlockList(ids)) Change(Store::unlockedItems()).push_back(id);
        Change(Store::unlockedItemQueue()) = CleanupUnlockList(Store::unlockedItemQueue());
        Inform(handler, true);
    };
    PlayFabManager::ExecuteCloudScript("onUnlockItems", Json::Object{{"unlockIds", Json::From(ids)}}, onAnswer);
}

}  // namespace

PlayFabManager::Ids PlayFabManager::UnlockedItems() {
    Ids ids = Store::unlockedItems();
    std::ranges::copy(Store::unlockedItemQueue(), std::back_inserter(ids));
    return ids;
}

void PlayFabManager::UnlockItem(const std::string& id, Handler<bool> handler) { SendUnlockRequest({id}, handler); }
void PlayFabManager::UnlockItems(const Ids& ids, Handler<bool> handler) { SendUnlockRequest(ids, handler); }

// After a failure the next sync tries again.
void PlayFabManager::ProcessUnlockQueue() {
    if (Store::unlockedItemQueue().empty() || *requestsUnderWay > 0) return;
    Ids batch = Change(Store::unlockedItemQueue()) = CleanupUnlockList(Store::unlockedItemQueue());
    batch.resize(std::min(batch.size(), kBatchLimit));
    SendUnlockRequest(batch, [](bool confirmed) {
        if (confirmed) ProcessUnlockQueue();
    });
}
