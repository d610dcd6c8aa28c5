#pragma once

#include "engine/system/json.h"
#include "foundation/core/singletons.h"

// The texts that the debug console shows. Listeners are called inside the change.

NAMED_ENUM(EnumFeatureType, gamePlay, statistic, service, authorization, appsFlyer, ddnaAnalytic, ombrixAnalytic,
           tournament, subscriptions, AdLog);
NAMED_ENUM(EnumAnalyticType, piggyBank, progressionSystem, gamePlay, tournament);

// What the features' channels wrote, in pages; debug mode only.
class LogicLogManager : public SingleToneClass<LogicLogManager> {
public:
    // In UTF-16 units. An entry is never split, so only one that is alone on its page can pass this.
    static constexpr unsigned MAX_LENGTH = 15000;

    void AddGameLog(EnumFeatureType featureType, const std::string& message);
    const std::vector<std::string>& GetLogByType(EnumFeatureType featureType) { return logData[featureType]; }
    void CleanLog(EnumFeatureType featureType);

    Event<EnumFeatureType> updateLogListener;

private:
    std::map<EnumFeatureType, std::vector<std::string>> logData;
};

// Analytics events; debug mode only.
class AnalyticsLogManager : public SingleToneClass<AnalyticsLogManager> {
public:
    void AddFBAnalyticsLog(EnumAnalyticType type, std::string_view command, const Json::Object& values = {});
    void AddGamePlayFBAnalyticsLog(std::string_view command, const Json::Object& values = {});
    void AddProgressionSystemFBAnalyticsLog(std::string_view command, const Json::Object& values = {});
    void AddPiggyBankFBAnalytics(std::string_view command, const Json::Object& values = {});
    void AddTournamnetFBAnalytics(std::string_view command, const Json::Object& values = {});
    const std::string& GetLogByType(EnumAnalyticType type) { return logData[type]; }
    void CleanLog(EnumAnalyticType type);

    Event<EnumAnalyticType> updateLogListener;

private:
    std::map<EnumAnalyticType, std::string> logData;
};

// Attribution events, in debug mode or not.
class AppsFlyerNotificationLogManager : public SingleToneClass<AppsFlyerNotificationLogManager> {
public:
    void AddAppsFlyerNotification(std::string_view eventName, const OrderedMap<std::string, std::string>& trackValue);
    void ResetLog() { _text.clear(); }
    const std::string& GetLogText() const { return _text; }
    void AppsFlyerNotificationWwasUpdated() const { updateLogListener.Invoke(); }

    Event<> updateLogListener;

private:
    std::string _text;
};

// The schedule of local notifications, in debug mode or not. Its writer says when it is complete.
class LocalNotificationLogManager : public SingleToneClass<LocalNotificationLogManager> {
public:
    void ResetLog() { _text = "CLEAN"; }
    void AddNotificationByList(LocalTime sheduledTime, std::string_view title, std::string_view message,
                               std::string_view ticker, std::string_view id);
    void NotificationsWereUpdated() const { updateLogListener.Invoke(); }
    const std::string& GetLogText() const { return _text; }

    Event<> updateLogListener;

private:
    std::string _text;
};
