#pragma once

#include "analytics/event_parameters.h"

class IStatisticsManager;
class Reward;
enum class FreeStuffDialogResult;
enum class FreeStuffStuffDialogType;

// An event that the back end asks the game to report.
struct EventToRecord {
    std::string eventName;
    std::optional<Json::Object> parameters;
    JSON_FIELDS(eventName, parameters)
};

// The one door for analytics events. Each is offered to every provider, which keeps what concerns it. Sending never
// blocks or throws, and works before Initialize too.
class AnalyticsManager {
public:
    NESTED_NAMED_ENUM(AdEventStateType, Expired, Shown, Other, Success, Fail, Unknown, FailedToDisplay);
    struct AdErrorInfo {
        std::string message, codeName;
    };

    // Hears every event, before the providers do.
    static inline Global<Event<std::string_view, std::optional<float>, const EventParameters&>> OnEventLogged;

    AnalyticsManager();
    ~AnalyticsManager();
    // From here on, statistics and notifications turn into events by themselves.
    void Initialize(IStatisticsManager& statisticsManager);

    //     AnalyticsManager::LogEvent("Store_Visited", {{"StoreType", "Main"}, {"Result", "Closed"}});
    static void LogEvent(std::string_view eventName, const EventParameters& parameters = {});
    static void LogEvent(std::string_view eventName, std::optional<float> value, const EventParameters& parameters);
    static void LogRemoteEvents(const std::vector<EventToRecord>& events);
    // From keys and values in turn. An odd count is logged, and gives none.
    static EventParameters Parameters(const Json::List& args);
    static void SafeInvoke(const Callback& action);  // logs what it throws
    static std::string CleanChallengeId(std::string_view challengeId);

    static void Log_Launch();
    static void SendAnalyticsGameMode(std::string_view leagueId, std::string_view gameModeName);
    static void SendAnalyticsPromo();
    static void SendAnalyticsMedalCollected(int count);
    static void SendAnalyticsDifficultyUnlocked(std::string_view leagueId);
    static void SendAnalyticsPowerupUsed(std::string_view powerupName, std::string_view powerupType,
                                         std::string_view powerupBalance = {});
    static void SendAnalyticsSkillCheckRound(bool isCorrect, std::string_view cards);
    static void SendAnalyticsRoundOver(const EventParameters& parameters);
    static void SendAnalyticsGameOver(const EventParameters& parameters);

    static void RewardedVideoOfferResult(std::string_view offerType, std::string_view result);
    static void RewardedVideoOfferWatched(std::string_view offerType, std::string_view result);
    static void LogFreeStuffView(FreeStuffStuffDialogType dialogType, FreeStuffDialogResult result);
    static void LogFreeStoreDismissed(int viewCount);
    static void HealthFreeStoreTimeout(bool recovered);
    static void LogVideoWatched(const Reward& reward, bool completed);

    static void Log_AdInterstitialConsumed(AdEventStateType state);
    static void Log_AdRewardedConsumed(AdEventStateType state);
    static void Log_AdInterstitialAttempted(AdEventStateType state, const std::optional<AdErrorInfo>& errorInfo = {});
    static void Log_AdRewardedAttempted(AdEventStateType state);

    static void Log_Challenges_Challenge_Skipped(std::string_view challengeId);
    static void Log_Challenges_Completed(std::string_view challengeId, int gameCount);
    static void Log_Challenges_Recharge_Complete(std::string_view method, Duration timeRemaining);
    static void Log_Challenges_Recharge_Complete_TimeExpire(std::string_view method);

private:
    struct EventHolders;
    static void Log_Ads_Event(std::string_view eventName, const EventParameters& parameters);

    std::unique_ptr<EventHolders> _eventHolders;
};
