/*
 * Turns things that happen in the game into named analytics events. A named sender builds its
 * parameters and goes through LogEvent, which tells OnEventLogged first and then hands the event
 * to one shared wrapper around six providers. That wrapper is a global, apart from any
 * AnalyticsManager object, so the static senders need no instance. Initialize adds a second
 * source: it builds the event holders, which the manager owns until it is destroyed or Initialize
 * runs again.
 */
#include "analytics/analytics_manager.h"

#include "analytics/events/first_time_event_holders.h"
#include "analytics/events/game_event_holders.h"
#include "analytics/ftue_analytics.h"
#include "analytics/ombrix_analytics.h"
#include "analytics/providers/delta_dna_analytics_provider.h"
#include "analytics/system_info_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "foundation/logging/log_utils.h"
#include "game/engine/hearts_game.h"
#include "store/free_store_types.h"
#include "store/reward.h"
#include "table/game_instance_manager.h"

namespace {

// The providers are created here and owned by the wrapper, so a new one has to join this list to
// receive events.
struct AllProviders : CombinedAnalyticsProviderWrapper {
    AllProviders()
        : CombinedAnalyticsProviderWrapper(
              std::make_unique<FacebookAnalyticsProvider>(), std::make_unique<AppsFlyerAnalyticsProvider>(),
              std::make_unique<OmbrixAnalyticsProvider>(), std::make_unique<PlayFabAnalyticsProvider>(),
              std::make_unique<DeltaDNAAnalyticsProvider>(), std::make_unique<FirebaseAnalyticsProvider>()) {}
};
Global<AllProviders> _provider;

// Coins and bonus time keep their amount: 50 coins give "Coins_50" and an XP bonus of 30 gives
// "XP_30_minutes". The other listed kinds give their bare enum name, without an amount, and a kind
// not listed gives "Unknown" until it gets a case.
std::string TextOf(const Reward& reward) {
    switch (reward.type) {
        case RewardType::Coins: return Format("Coins_{0}", reward.amount());
        case RewardType::XPBonus: return Format("XP_{0}_minutes", reward.amount());
        case RewardType::GameDoubleXP:
        case RewardType::LevelUpDoubleCoins:
        case RewardType::InstantComplete:
        case RewardType::PointBlocker:
        case RewardType::GoldenHand:
        case RewardType::ReDeal: return EnumName(reward.type);
        default: return "Unknown";
    }
}

// Takes its object by value, so the caller can build the parameters in place and get them back
// extended. Without a statistics manager the total reads 0, while roundCount is left out
// altogether when no game is running.
Json::Object WithGameCounts(Json::Object parameters) {
    const Ref<IStatisticsManager> statistics = *StatisticsManager::instance;
    parameters["totalGameCount"] = statistics ? StatisticExtension::TotalCompletedGameCounter(*statistics) : 0;
    if (const HeartsGame* game = GameInstanceManager::RunningGame()) parameters["roundCount"] = game->CurrentRound();
    return parameters;
}

}  // namespace

// Where they share a notification, they hear it in this order.
struct AnalyticsManager::EventHolders {
    // challenges takes no statistics and so is absent from this list, but it is still built
    // between milestones and summaries: members are constructed in the order of their declaration,
    // not of the initializers.
    explicit EventHolders(IStatisticsManager& statistics)
        : gamePlay(statistics),
          powerUps(statistics),
          milestones(statistics),
          summaries(statistics),
          firstTime(statistics) {}

    GamePlayAnalyticEventHolder gamePlay;
    PowerUpAnalyticsEventHolder powerUps;
    StatisticAnalyticEventHolder milestones;
    ChallengeAnalyticsHolder challenges;
    RoundAndGameOverAnalytics summaries;
    FtueAnalyticsEventHolder firstTime;
};

// Defined here, where EventHolders is complete, because unique_ptr can't delete a type that the
// header only declares.
AnalyticsManager::AnalyticsManager() = default;
AnalyticsManager::~AnalyticsManager() = default;

void AnalyticsManager::Initialize(IStatisticsManager& statisticsManager) {
    _eventHolders = std::make_unique<EventHolders>(statisticsManager);
    LogUtils::Log("Initialize Analytic", "red");
}

void AnalyticsManager::LogEvent(std::string_view eventName, const EventParameters& parameters) {
    LogEvent(eventName, std::nullopt, parameters);
}

// The other overload and the senders below end here, so a change to this order or these arguments
// touches all the events they send.
void AnalyticsManager::LogEvent(std::string_view eventName, std::optional<float> value,
                                const EventParameters& parameters) {
    OnEventLogged->InvokeGuarded("OnEventLogged", eventName, value, parameters);
    _provider->LogEvent(eventName, value, parameters);
}

// Remote events carry no value of their own and are sent with 1. Absent parameters become an empty
// set.
void AnalyticsManager::LogRemoteEvents(const std::vector<EventToRecord>& events) {
    for (const auto& [eventName, parameters] : events)
        LogEvent(eventName, 1, parameters ? EventParameters(*parameters) : EventParameters());
}

EventParameters AnalyticsManager::Parameters(const Json::List& args) { return Ombrix::Analytics::Parameters(args); }

void AnalyticsManager::SafeInvoke(const Callback& action) { Guard("AnalyticsManager", action); }

// Keeps what stands before the first colon: "daily:42" gives "daily". Without a colon, find
// returns npos and substr keeps the whole id.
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

// The power-up's own name is the event name. An empty type or balance leaves its key out rather
// than sending an empty string.
void AnalyticsManager::SendAnalyticsPowerupUsed(std::string_view powerupName, std::string_view powerupType,
                                                std::string_view powerupBalance) {
    Json::Object parameters;
    if (!powerupType.empty()) parameters["powerupType"] = powerupType;
    if (!powerupBalance.empty()) parameters["powerupRemainingBalance"] = powerupBalance;
    LogEvent(powerupName, parameters);
}

// Reports twice: once through FtueAnalytics, and once as an event whose key tells the outcome,
// with the cards under passCard or failCard.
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

// TextOf and WithGameCounts run before LogEvent is entered, so the guard has to enclose them too.
void AnalyticsManager::LogVideoWatched(const Reward& reward, bool completed) {
    SafeInvoke([&] {
        LogEvent("VideoWatched", 1,
                 WithGameCounts({{"Reward", TextOf(reward)}, {"Result", completed ? "watched" : "dismissed"}}));
    });
}

void AnalyticsManager::Log_AdInterstitialConsumed(AdEventStateType state) {
    Log_Ads_Event("Ad_InterstitialConsumed", WithGameCounts({{"Cause", EnumName(state)}}));
}

void AnalyticsManager::Log_AdRewardedConsumed(AdEventStateType state) {
    Log_Ads_Event("Ad_RewardedConsumed", {{"Cause", EnumName(state)}});
}

void AnalyticsManager::Log_AdInterstitialAttempted(AdEventStateType state,
                                                   const std::optional<AdErrorInfo>& errorInfo) {
    Json::Object parameters{{"Result", EnumName(state)}};
    // Both error keys are present or both are absent, depending on errorInfo.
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

// The number of games travels as the event's value, not among the parameters.
void AnalyticsManager::Log_Challenges_Completed(std::string_view challengeId, int gameCount) {
    LogEvent("Challenge_Complete", static_cast<float>(gameCount), {{"id", CleanChallengeId(challengeId)}});
}

void AnalyticsManager::Log_Challenges_Recharge_Complete(std::string_view method, Duration timeRemaining) {
    Json::Object parameters{{"method", method}};
    // Whole minutes, rounded up: 61 seconds give 2 and a single second gives 1. Zero or less
    // leaves timeRemaining out, so a reported time is at least 1.
    if (timeRemaining > Duration::zero())
        parameters["timeRemaining"] = std::chrono::ceil<std::chrono::minutes>(timeRemaining).count();
    LogEvent("Challenge_Recharge", 1, parameters);
}

// Zero makes the call leave timeRemaining out.
void AnalyticsManager::Log_Challenges_Recharge_Complete_TimeExpire(std::string_view method) {
    Log_Challenges_Recharge_Complete(method, Duration::zero());
}
