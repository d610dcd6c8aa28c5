#include "backend/manager/requests.h"
#include "backend/script_records.h"
#include "store/free_store_data.h"

using namespace play_fab;

namespace {

void Run(const std::string& commandName, Json parameter, PlayFabManager::ScriptReply callBack) {
    PlayFabManager::ExecuteCloudScript({commandName, std::move(parameter)}, std::move(callBack));
}

PlayFabManager::GoalRewardWait CollectGoalReward(const ExecuteCloudScriptRequest& request) {
    auto wait = std::make_shared<WaitForPlayFabResult<CollectDailyGoalRewardResult>>();
    const auto onAnswer = [wait](const CollectDailyGoalRewardResult* result, const PlayFabError* error) {
        result ? wait->Complete(*result) : wait->Complete(*error);
    };
    RunScript(request, Reading<CollectDailyGoalRewardResult>(onAnswer));
    return wait;
}

// As RunScript, with a pattern for logging each kind of failure.
void RunAndLog(const ExecuteCloudScriptRequest& request, const char* scriptFailed, const char* requestFailed,
               const Reply<Json>& reply) {
    PlayFabManager::ExecuteCloudScript(request, [=](const ExecuteCloudScriptResult* result, const PlayFabError* error) {
        if (error) {
            Log::Error(Format(requestFailed, error->ErrorMessage));
        } else if (const auto& failure = result->Error) {
            for (const std::string& line : {failure->Message, failure->Error, failure->StackTrace})
                Log::Error(Format(scriptFailed, line));
        }
        InformOfOutcome(result, error, reply);
    });
}

}  // namespace

PlayFabManager::GoalRewardWait PlayFabManager::GetDailyGoalReward() {
    return CollectGoalReward(NamedScript("collectDailyGoalReward"));
}

PlayFabManager::GoalRewardWait PlayFabManager::GetweeklyGoalReward() {
    return CollectGoalReward({"onCollectWeeklyGoalReward"});
}

void PlayFabManager::EvaluateRandomResultTable(const std::string& tableID, Reply<DropTableResult> callback) {
    RunAndLog(NamedScript("evaluateDropTable", Json::Object{{"tableID", tableID}}),
              "Error EvaluateRandomResultTable {0}", "Error Evaluating Random Result Table: {0}",
              Reading(std::move(callback)));
}

void PlayFabManager::GrantItem(const std::string& itemId, Handler<const std::string&, const PlayFabError*> callback) {
    RunAndLog(NamedScript("grantItem", Json::Object{{"itemId", itemId}}), "Error Grant Item {0}",
              "Error Granting Item: {0}",
              [=](const Json*, const PlayFabError* error) { Inform(callback, itemId, error); });
}

void PlayFabManager::GetActiveTournament(const std::string& commandName, const std::string& abTestVersion,
                                         const std::string& abExperienceVersion, const Text& abCrownsVersion,
                                         const Text& rewardsConfigId, ScriptReply callBack) {
    Json::Object parameters{{"ab", abTestVersion}, {"experience", abExperienceVersion}};
    if (abCrownsVersion) parameters["crownConfigId"] = *abCrownsVersion;
    if (rewardsConfigId) parameters["rewardsConfigId"] = *rewardsConfigId;
    Run(commandName, parameters, std::move(callBack));
}

void PlayFabManager::GetTournamentData(const std::string& commandName, const std::string& abTestVersion,
                                       ScriptReply callBack) {
    Run(commandName, Json::Object{{"ab", abTestVersion}}, std::move(callBack));
}

void PlayFabManager::JoinTournament(const std::string& commandName, const std::string& abTestVersion,
                                    const std::string& tournamentId, const Text& rewardsConfigId, std::int64_t score,
                                    Json info, ScriptReply callBack) {
    const Json::Object parameters{{"ab", abTestVersion},
                                  {"score", std::to_string(score)},
                                  {"info", std::move(info)},
                                  {"id", tournamentId},
                                  {"rewardsConfigId", Json::From(rewardsConfigId)}};
    Run(commandName, parameters, std::move(callBack));
}

void PlayFabManager::UpdateTournamentSeason(const std::string& commandName, const std::string& crownsSeason,
                                            int crownPoints, ScriptReply callBack) {
    Run(commandName, Json::Object{{"crownsSeason", crownsSeason}, {"crownPoints", crownPoints}}, std::move(callBack));
}

void PlayFabManager::ModifyTournamentScore(const std::string& commandName, std::int64_t score, ScriptReply callBack) {
    Run(commandName, Json::Object{{"score", std::to_string(score)}}, std::move(callBack));
}

void PlayFabManager::GetTournamentParticipants(const std::string& commandName, ScriptReply callBack) {
    Run(commandName, {}, std::move(callBack));
}

void PlayFabManager::UpdatePlayerInfo(const std::string& commandName, Json info, ScriptReply callBack) {
    Run(commandName, std::move(info), std::move(callBack));
}

void PlayFabManager::GetTournamentReward(const std::string& commandName, const Text& abCrownsVersion,
                                         ScriptReply callBack) {
    Run(commandName, abCrownsVersion ? Json(Json::Object{{"crownConfigId", *abCrownsVersion}}) : Json(),
        std::move(callBack));
}

void PlayFabManager::TestTournamentRequest(const std::string& commandName, Json tournamentSettings,
                                           ScriptReply callBack) {
    Run(commandName, std::move(tournamentSettings), std::move(callBack));
}

void PlayFabManager::PiggyBankCheck(const std::string& commandName, const std::string& piggyBankVersion,
                                    ScriptReply callBack) {
    Run(commandName, Json::Object{{"pbVersion", piggyBankVersion}}, std::move(callBack));
}

void PlayFabManager::PiggyBankCollectCoins(const std::string& commandName, int addingPiggyBankCurrency,
                                           ScriptReply callBack) {
    Run(commandName, Json::Object{{"amount", addingPiggyBankCurrency}}, std::move(callBack));
}

void PlayFabManager::PiggyBankBreakOpen(const std::string& commandName, ScriptReply callBack) {
    Run(commandName, {}, std::move(callBack));
}

void PlayFabManager::GetFacebookLoginReward(const std::string& rewardID, ScriptReply callBack) {
    Run("onCollectFacebookLoginReward", Json::Object{{"rewardId", rewardID}}, std::move(callBack));
}

void PlayFabManager::GetABTestVariableValues(const std::string& commandName, ScriptReply callBack) {
    Run(commandName, {}, std::move(callBack));
}

void PlayFabManager::GetFreeStoreDataVariant(const std::string& variantName,
                                             Handler<const FreeStoreData*, const ScriptExecutionError*> callback) {
    const ExecuteCloudScriptRequest request{"getFreeStoreVariantData", variantName};
    ExecuteCloudScript(request, [callback](const ExecuteCloudScriptResult& answer) {
        if (answer.Error) return Inform(callback, nullptr, &*answer.Error);
        if (answer.FunctionResult.IsNull()) return Inform(callback, nullptr, nullptr);
        ReadAndInform<FreeStoreData>(answer.FunctionResult, [&](const FreeStoreData* data, const PlayFabError* error) {
            const ScriptExecutionError failure{.Message = error ? error->ErrorMessage : ""};
            Inform(callback, data, error ? &failure : nullptr);
        });
    });
}

void PlayFabManager::Reset(Callback completionHandler) {
    ExecuteCloudScript("onResetUser", {}, [completionHandler](const ExecuteCloudScriptResult& answer) {
        if (answer.Error) {
            Log::Error(answer.Error->Message);
        } else {
            DebugLog(answer.Logs.Dump());
            for (Ids* list : {&Store::PendingPurchasedItems(), &Store::unlockedItemQueue(), &Store::PurchasedItems(),
                              &Store::unlockedItems()})
                Change(*list).clear();
        }
        Inform(completionHandler);
    });
}
