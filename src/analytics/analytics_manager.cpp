#include "analytics/analytics_manager.h"

#include "analytics/ftue_analytics.h"
#include "analytics/ombrix_analytics.h"
#include "analytics/system_info_manager.h"
#include "foundation/logging/log_utils.h"
#include "store/free_store_types.h"

struct AnalyticsManager::EventHolders {};

AnalyticsManager::AnalyticsManager() = default;
AnalyticsManager::~AnalyticsManager() = default;

void AnalyticsManager::Initialize(IStatisticsManager&) { LogUtils::Log("Initialize Analytic", "red"); }

void AnalyticsManager::LogEvent(std::string_view eventName, const EventParameters& parameters) {
    LogEvent(eventName, std::nullopt, parameters);
}

void AnalyticsManager::LogEvent(std::string_view eventName, std::optional<float> value,
                                const EventParameters& parameters) {
    OnEventLogged->InvokeGuarded("OnEventLogged", eventName, value, parameters);
}

void AnalyticsManager::LogRemoteEvents(const std::vector<EventToRecord>& events) {
    for (const auto& [eventName, parameters] : events)
        LogEvent(eventName, 1, parameters ? EventParameters(*parameters) : EventParameters());
}

EventParameters AnalyticsManager::Parameters(const Json::List& args) { return Ombrix::Analytics::Parameters(args); }

void AnalyticsManager::SafeInvoke(const Callback& action) { Guard("AnalyticsManager", action); }

std::string AnalyticsManager::CleanChallengeId(std::string_view challengeId) {
    return std::string(challengeId.substr(0, challengeId.find(':')));
}

void AnalyticsManager::Log_Launch() {
    LogEvent("App_Launch", 1,
             {{"Connectivity", Ombrix::SystemInfoManager::IsReachable() ? "Online" : "Offline"},
              {"realTimeSinceStartup", static_cast<float>(Clock::RealTime())}});
}

void AnalyticsManager::SendAnalyticsGameMode(std::string_view leagueId, std::string_view gameModeName) {
    LogEvent("eng_gameCreated", {{"difficulty", leagueId}, {"gameMode", gameModeName}});
}

void AnalyticsManager::SendAnalyticsPromo() { LogEvent("ua_crossPromoTap", {{"gamePromoClick", "Dovrane"}}); }

void AnalyticsManager::SendAnalyticsMedalCollected(int count) {
    LogEvent("eng_MedalCollected", {{"medalCount", count}});
}

void AnalyticsManager::SendAnalyticsDifficultyUnlocked(std::string_view leagueId) {
    LogEvent("eng_DifficultyUnlocked", {{"difficulty", leagueId}});
}

void AnalyticsManager::SendAnalyticsPowerupUsed(std::string_view powerupName, std::string_view powerupType,
                                                std::string_view powerupBalance) {
    Json::Object parameters;
    if (!powerupType.empty()) parameters["powerupType"] = powerupType;
    if (!powerupBalance.empty()) parameters["powerupRemainingBalance"] = powerupBalance;
    LogEvent(powerupName, parameters);
}

void AnalyticsManager::SendAnalyticsSkillCheckRound(bool isCorrect, std::string_view cards) {
    FtueAnalytics::Send_game2_pass_complete(isCorrect ? "skillCheck:  pass" : "skillCheck: fail");
    LogEvent("skillCheck", {{isCorrect ? "passCard" : "failCard", cards}});
}

void AnalyticsManager::SendAnalyticsRoundOver(const EventParameters& parameters) { LogEvent("RoundOver", parameters); }
void AnalyticsManager::SendAnalyticsGameOver(const EventParameters& parameters) { LogEvent("GameOver", parameters); }

void AnalyticsManager::RewardedVideoOfferResult(std::string_view offerType, std::string_view result) {
    LogEvent("RV_Offer_Result", {{"OfferType", offerType}, {"Result", result}});
}

void AnalyticsManager::RewardedVideoOfferWatched(std::string_view offerType, std::string_view result) {
    LogEvent("RV_Offer_VideoWatched", {{"Reward", offerType}, {"Result", result}});
}

void AnalyticsManager::LogFreeStuffView(FreeStuffStuffDialogType dialogType, FreeStuffDialogResult result) {
    LogEvent(Format("FreeStuff_{0}_View", FreeStuffStoreTypeExtensions::Identifier(dialogType)),
             {{"Result", EnumName(result)}});
}

void AnalyticsManager::LogFreeStoreDismissed(int viewCount) { LogEvent("Store_Free", 1, {{"AdsViewed", viewCount}}); }

void AnalyticsManager::HealthFreeStoreTimeout(bool recovered) {
    LogEvent("Health_FreeStore_Timeout", 1, {{"Recovered", recovered}});
}

void AnalyticsManager::Log_AdRewardedConsumed(AdEventStateType state) {
    Log_Ads_Event("Ad_RewardedConsumed", {{"Cause", EnumName(state)}});
}

void AnalyticsManager::Log_AdInterstitialAttempted(AdEventStateType state,
                                                   const std::optional<AdErrorInfo>& errorInfo) {
    Json::Object parameters{{"Result", EnumName(state)}};
    if (errorInfo) {
        parameters["errorInfoMessage"] = errorInfo->message;
        parameters["errorInfoCode"] = errorInfo->codeName;
    }
    Log_Ads_Event("Ad_InterstitialAttempted", parameters);
}

void AnalyticsManager::Log_AdRewardedAttempted(AdEventStateType state) {
    Log_Ads_Event("Ad_RewardedAttempted", {{"Result", EnumName(state)}});
}

void AnalyticsManager::Log_Ads_Event(std::string_view eventName, const EventParameters& parameters) {
    LogEvent(eventName, parameters);
}

void AnalyticsManager::Log_Challenges_Challenge_Skipped(std::string_view challengeId) {
    LogEvent("Challenge_Skipped", 1, {{"ChallengeID", challengeId}});
}

void AnalyticsManager::Log_Challenges_Completed(std::string_view challengeId, int gameCount) {
    LogEvent("Challenge_Complete", static_cast<float>(gameCount), {{"id", CleanChallengeId(challengeId)}});
}

void AnalyticsManager::Log_Challenges_Recharge_Complete(std::string_view method, Duration timeRemaining) {
    Json::Object parameters{{"method", method}};
    if (timeRemaining > Duration::zero())
        parameters["timeRemaining"] = std::chrono::ceil<std::chrono::minutes>(timeRemaining).count();
    LogEvent("Challenge_Recharge", 1, parameters);
}

void AnalyticsManager::Log_Challenges_Recharge_Complete_TimeExpire(std::string_view method) {
    Log_Challenges_Recharge_Complete(method, Duration::zero());
}
