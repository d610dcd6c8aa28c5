#pragma once

#include "engine/core.h"

namespace engine {
class JsonFields;
}

// What has been played and spent since some moment. Kept on this device only.
struct DynamicStatisticsTracker {
    Duration RealTimePassed() const { return Clock::UtcNow() - StartTimeUTC; }
    void Describe(JsonFields& fields);

    int PowerUpsUsed = 0, PowerUpsZeroBalanceCount = 0;  // stored, but not counted
    Duration GameTimePassed{};
    UtcTime StartTimeUTC = Clock::UtcNow();
    int CoinsSpent = 0;
    UtcTime LastPurchaseWithCoinsUTC{};  // the epoch until there is one
};
