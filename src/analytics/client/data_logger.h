#pragma once

#include "engine/core.h"

namespace Ombrix::Internal {

// Uploads what waits in the event queue to the record streams: events once this run has registered, performance
// records regardless. A record leaves the queue only after the call that carried it went through.
class DataLogger : public Component {
public:
    static constexpr const char* AppAnalyticsStreamName = "appAnalytics";
    static constexpr const char* AppPerformanceMetricsStreamName = "appPerformanceMetrics";

    static void Create(const std::string& partitionKey);  // nothing if there is one
    static void InitializationComplete();
    static void SetPartitionKey(const std::string& partitionKey);

    void OnCreated() override { Object().KeepAcrossLoads(); }
    void OnFirstFrame() override;

private:
    // `succeeded` belongs to the routine that awaits the one it is given to.
    Routine EventLoggerCoroutine();
    Routine LogFiles(std::vector<std::filesystem::path> files, bool& succeeded);
    Routine LogInMemoryRecords(std::vector<std::string> records);
    Routine PerformanceLoggerCoroutine();
    Routine LogPerformanceMetrics();
    Routine LogRecords(const char* streamName, std::vector<std::string> records, bool& succeeded);

    bool waitForInitialization = true;
    std::string partitionKey;
};

}  // namespace Ombrix::Internal
