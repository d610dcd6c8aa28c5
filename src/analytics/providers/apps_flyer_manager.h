#pragma once

#include "services/analytics/provider_clients.h"

struct Notification;

// Hears the attribution client. It stands on an object of its own name.
class AppsFlyerTrackerCallbacks : public Component {
public:
    static inline Global<Event<const services::AppsFlyerClient::Values&>> OnReceivedConversionData;

    void OnCreated() override { Object().KeepAcrossLoads(); }
};

// Starts the attribution client, and tells it of every real-money purchase.
class AppsFlyerManager : public Component {
public:
    using Values = services::AppsFlyerClient::Values;

    static void AddTo(SceneObject& scene);
    static void TrackEvent(std::string_view eventName, const std::optional<Values>& values);
    static std::optional<std::string> GetIdentifier();

    void OnCreated() override { Object().KeepAcrossLoads(); }
    void OnFirstFrame() override;

    std::string DeveloperKey, AppleAppId;

private:
    void StartTracking();
    void OnProductPurchased(const Notification& notification);

    Ref<AppsFlyerTrackerCallbacks> _callbacks;
};
