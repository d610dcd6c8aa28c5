#include "challenges/statistics/dynamic_statistics_tracker.h"

#include "engine/system/json.h"

void DynamicStatisticsTracker::Describe(JsonFields& fields) {
    Duration::rep milliseconds = GameTimePassed.count();
    fields("PowerUpsUsed", PowerUpsUsed)("PowerUpsZeroBalanceCount", PowerUpsZeroBalanceCount);
    fields("GameTimePassed", milliseconds)("StartTimeUTC", StartTimeUTC);
    fields("CoinsSpent", CoinsSpent)("LastPurchaseWithCoinsUTC", LastPurchaseWithCoinsUTC);
    if (fields.IsReading()) GameTimePassed = Duration(milliseconds);
}
