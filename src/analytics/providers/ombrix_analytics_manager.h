#pragma once

#include "analytics/ombrix_analytics.h"

namespace services {
struct PurchaseEventArgs;
}

// Starts our own analytics client, and tells it who plays, where the installation came from and when a session
// resumes. What goes wrong in passing an event on is logged.
class OmbrixAnalyticsManager : public Component {
public:
    static void AddTo(SceneObject& scene);

    static void LogEvent(std::string_view eventName, const EventParameters& parameters);
    static void LogEvent(std::string_view eventName, const std::function<EventParameters()>& parameterFactory);
    static void LogRevenueEvent(Ombrix::RevenueEventType type, std::string_view currency, float value);
    static void PurchaseManager_OnPurchaseComplete(const services::PurchaseEventArgs& purchase);

    void OnCreated() override { Object().KeepAcrossLoads(); }
    void OnFirstFrame() override;
    void OnPauseChanged(bool paused) override;

    std::string ombrixAppIdentifier;

private:
    static void LogSessionStart(Ombrix::SessionStartType type);
    Routine LogResumedSession();
    void PlayFabManager_onLogin();
    void AppsFlyerTrackerCallbacks_OnReceivedConversionData(const OrderedMap<std::string, std::string>& data);

    bool hasPaused = false;
    UtcTime timeAtLastUpdate;
};
