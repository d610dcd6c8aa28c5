#include "foundation/logging/log_managers.h"

#include "foundation/core/app_controller.h"
#include "foundation/logging/utf16_length.h"
#include "foundation/util/date_utils.h"

void LogicLogManager::AddGameLog(EnumFeatureType featureType, const std::string& message) {
    if (!AppController::IsDebug()) return;
    const std::string text = "\n\n" + message;
    std::vector<std::string>& pages = logData[featureType];
    if (pages.empty() || Utf16Length(pages.back()) + Utf16Length(text) > MAX_LENGTH)
        pages.push_back(Format("PAGE {0}", pages.size() + 1));
    pages.back() += text;
    updateLogListener.Invoke(featureType);
}

void LogicLogManager::CleanLog(EnumFeatureType featureType) {
    logData[featureType].clear();
    updateLogListener.Invoke(featureType);
}

void AnalyticsLogManager::AddFBAnalyticsLog(EnumAnalyticType type, std::string_view command,
                                            const Json::Object& values) {
    if (!AppController::IsDebug()) return;
    std::string& text = logData[type];
    text += Format("\n\nEvent: {0}", command);
    for (const auto& [key, value] : values) text += Format("\n{0}: {1}", key, value.ToText());
    updateLogListener.Invoke(type);
}

void AnalyticsLogManager::AddGamePlayFBAnalyticsLog(std::string_view command, const Json::Object& values) {
    AddFBAnalyticsLog(EnumAnalyticType::gamePlay, command, values);
}

void AnalyticsLogManager::AddProgressionSystemFBAnalyticsLog(std::string_view command, const Json::Object& values) {
    AddFBAnalyticsLog(EnumAnalyticType::progressionSystem, command, values);
}

void AnalyticsLogManager::AddPiggyBankFBAnalytics(std::string_view command, const Json::Object& values) {
    AddFBAnalyticsLog(EnumAnalyticType::piggyBank, command, values);
}

void AnalyticsLogManager::AddTournamnetFBAnalytics(std::string_view command, const Json::Object& values) {
    AddFBAnalyticsLog(EnumAnalyticType::tournament, command, values);
}

void AnalyticsLogManager::CleanLog(EnumAnalyticType type) {
    logData[type].clear();
    updateLogListener.Invoke(type);
}

void AppsFlyerNotificationLogManager::AddAppsFlyerNotification(std::string_view eventName,
                                                               const OrderedMap<std::string, std::string>& trackValue) {
    _text += Format("Event: {0}", eventName);
    for (const auto& [key, value] : trackValue) _text += Format("\n{0} : {1}", key, value);
    _text += "\n\n\n";
    AppsFlyerNotificationWwasUpdated();
}

void LocalNotificationLogManager::AddNotificationByList(LocalTime sheduledTime, std::string_view title,
                                                        std::string_view message, std::string_view ticker,
                                                        std::string_view id) {
    _text += "Date: " + FormatDate(sheduledTime, "MM/dd/yyyy HH:mm");
    if (!id.empty()) _text += Format("\nID: {0}", id);
    _text += Format("\nTitle: {0}\nMessage: {1}\nTicker: {2}\n\n\n", title, message, ticker);
}
