#pragma once

#include "analytics/providers/analytics_providers.h"

struct DeltaDNAEvent {
    std::string Name;
    Json::Object Parameters;
};

// Fits some of the game's events to DeltaDNA's own names and parameters.
class IDeltaDNAEventTransformer {
public:
    virtual ~IDeltaDNAEventTransformer() = default;
    virtual bool SupportsName(std::string_view genericName) const = 0;
    // None if there is nothing to report. Throws if a parameter that it needs is missing.
    virtual std::optional<DeltaDNAEvent> CreateEvent(std::string_view genericName,
                                                     const Json::Object& genericParameters) = 0;
};

// Leaves an event to the first transformer that knows its name.
class DeltaDNAEventFactory {
public:
    DeltaDNAEventFactory();
    std::optional<DeltaDNAEvent> CreateEvent(std::string_view genericName, const EventParameters& genericParameters);

private:
    std::vector<std::unique_ptr<IDeltaDNAEventTransformer>> _transformersRegistry;
};

class DeltaDNAAnalyticsProvider : public IAnalyticsProvider {
public:
    void LogEvent(std::string_view eventName, std::optional<float>, const EventParameters& parameters) override;

private:
    DeltaDNAEventFactory _deltaDNAEventFactory;
};
