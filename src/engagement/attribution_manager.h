#pragma once

#include "foundation/logging/log_utils.h"

// For the permission to track, which no device here asks for.
class AttributionManager {
public:
    enum class EventType { FTUE_GameOver = 1 };

    static bool IsAuthorized() { return true; }
    static bool CanRequestAuthorization() { return false; }
    static void RequestAuthorizationTracking() {}
    static void TrackEvent(EventType) {}

    void Initialize() { LogUtils::Log("Initialize Atrubution manager", "red"); }
};
