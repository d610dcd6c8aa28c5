#include "backend/manager/rewards.h"

#include "backend/manager/requests.h"
#include "backend/script_records.h"
#include "foundation/util/guid.h"

using namespace play_fab;

namespace {

// A reward is in the retry queue from the start, so that no failure and no kill can lose it, and has an id, so that
// sending it again can't double it.

Global<std::set<std::string>> rewardsUnderWay;

std::string RewardId(const ExecuteCloudScriptRequest& request) {
    return request.FunctionParameter["rewardId"].ToText();
}

void Dequeue(const std::string& rewardId) {
    std::vector<ExecuteCloudScriptRequest>& queue = Change(Store::cloudRequestQueue());
    if (const auto found = std::ranges::find(queue, rewardId, RewardId); found != queue.end()) queue.erase(found);
}

bool IsForItems(const ExecuteCloudScriptRequest& request) { return request.FunctionName == "grantItem"; }

void Deliver(const ExecuteCloudScriptRequest& request, bool isFirstTry) {
    if (!PlayFabManager::IsLoggedIn()) return;  // the login delivers all that wait
    const std::string id = RewardId(request);
    if (!rewardsUnderWay->insert(id).second) return;
    PlayFabManager::ExecuteCloudScript(request, [=](const ExecuteCloudScriptResult& result) {
        rewardsUnderWay->erase(id);
        if (result.Error) {
            const std::string item = request.FunctionParameter["itemId"].ToText();
            Log::Error(IsForItems(request) ? "Item id= " + item + " not granted" : result.Error->Message);
            const bool mayPassLater = result.Error->Error == ScriptExecutionError::kRequestFailed;
            if (isFirstTry && !mayPassLater) Dequeue(id);
            return;
        }
        if (IsForItems(request)) {
            Dequeue(id);
            return PlayFabManager::ReloadInventory();
        }
        const auto credit = result.FunctionResult.As<OnLogCoinReward>();  // what is no receipt throws, and it stays
        Dequeue(id);
        PlayFabManager::UpdateCurrency(credit.VirtualCurrency, credit.Balance);
    });
}

void Grant(ExecuteCloudScriptRequest request) {
    request.FunctionParameter.Set("rewardId", NewGuid());
    // The cloud refuses a negative reward, which would block the queue for good.
    if (request.FunctionParameter["amount"].As<int>() > 0) Change(Store::cloudRequestQueue()).push_back(request);
    Deliver(request, true);
}

}  // namespace

void PlayFabManager::LogCoinReward(const std::string& source, int amount) {
    Grant(NamedScript("onLogCoinReward", Json::Object{{"source", source}, {"amount", amount}}));
}

void PlayFabManager::CollectCoinReward(int amount) { Grant({"onCollectCoinReward", Json::Object{{"amount", amount}}}); }

void GrantItemReward(const std::string& itemId, int count) {
    Grant(NamedScript("grantItem", Json::Object{{"itemId", itemId}, {"amount", count}}));
}

void play_fab::SyncCloudRequestQueue() {
    if (!Store::cloudRequestQueue().empty()) Deliver(Store::cloudRequestQueue().front(), false);
}

void play_fab::DeliverAllRewards() {
    for (const ExecuteCloudScriptRequest& request : Store::cloudRequestQueue()) Deliver(request, false);
}
