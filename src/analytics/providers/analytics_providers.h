#pragma once

#include "analytics/event_parameters.h"
#include "services/analytics/provider_clients.h"

// Is offered every event, and passes on those that concern its service, in the form that the service takes.
class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;
    virtual void LogEvent(std::string_view eventName, std::optional<float> value,
                          const EventParameters& parameters) = 0;
};

// Several as one, in their order. One that throws is logged, and the next still gets the event.
class CombinedAnalyticsProviderWrapper : public IAnalyticsProvider {
public:
    template <class... Providers>
    explicit CombinedAnalyticsProviderWrapper(std::unique_ptr<Providers>... all) {
        (providers.push_back(std::move(all)), ...);
    }
    void LogEvent(std::string_view eventName, std::optional<float> value, const EventParameters& parameters) override;

private:
    std::vector<std::unique_ptr<IAnalyticsProvider>> providers;
};

// Takes only the events of certain names, and those that begin in certain ways.
class WhitelistAnalyticsProvider : public IAnalyticsProvider {
public:
    bool ShouldLogEvent(std::string_view baseName) const;

protected:
    std::vector<std::string_view> eventNames, whitelistedPrefixes;
};

class FacebookAnalyticsProvider : public IAnalyticsProvider {
public:
    void LogEvent(std::string_view eventName, std::optional<float> value, const EventParameters& parameters) override;
    static EventParameters CleanUpParameters(EventParameters parameters);
};

class AppsFlyerAnalyticsProvider : public WhitelistAnalyticsProvider {
public:
    AppsFlyerAnalyticsProvider();
    void LogEvent(std::string_view eventName, std::optional<float>, const EventParameters& parameters) override;
    // Throws for a null among them.
    static std::optional<services::AppsFlyerClient::Values> GetParameters(const EventParameters& parameters);
};

class OmbrixAnalyticsProvider : public WhitelistAnalyticsProvider {
public:
    OmbrixAnalyticsProvider();
    void LogEvent(std::string_view eventName, std::optional<float>, const EventParameters& parameters) override;
};

class PlayFabAnalyticsProvider : public WhitelistAnalyticsProvider {
public:
    PlayFabAnalyticsProvider();
    void LogEvent(std::string_view eventName, std::optional<float>, const EventParameters& parameters) override;
};

class FirebaseAnalyticsProvider : public IAnalyticsProvider {
public:
    void LogEvent(std::string_view eventName, std::optional<float>, const EventParameters& parameters) override;
    static bool ShouldLogEvent(std::string_view baseName) { return baseName != "ProblematicMoveEvent-NeedMoreInfo"; }
    static std::vector<services::FirebaseClient::Parameter> GetParameters(const EventParameters& parameters);
};
