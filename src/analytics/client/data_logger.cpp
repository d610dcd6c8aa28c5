/*
 * Moves records from the event queue to the record streams with two endless routines, started on
 * the component's first frame. The event routine holds back until InitializationComplete, then
 * prefers files on disk over records in memory and sleeps until a queue flush when there are
 * neither. The performance routine runs on a timer and doesn't wait for registration. Both send
 * through LogRecords, which does the retrying and reports the outcome through a flag; the callers
 * take records out of the queue or delete files after a success.
 */
#include "analytics/client/data_logger.h"

#include "analytics/client/analytics_event_queue.h"
#include "analytics/client/client_utilities.h"
#include "analytics/client/json_file_store.h"
#include "services/analytics/record_streams.h"

namespace Ombrix::Internal {
namespace {

using Queue = Analytics::AnalyticsEventQueue;

// With calls that keep failing, the waits between them add up to 1 + 2 + 4 + 8 + 16 + 5 × 30 = 181
// seconds, less when reachability changes; the tenth failure is followed by a wait too.
constexpr int kAttempts = 10;
constexpr std::size_t kBatchSize = 100;
constexpr float kRetrySeconds = 30, kPerformanceSeconds = 15;

Global<Ref<DataLogger>> sharedLogger;

// Builds new waits for each use, because a reachability wait that has completed stays completed
// and would end the next delay at once.
std::shared_ptr<YieldCombiner> DelayOrReachabilityChange(float seconds) {
    return YieldCombiner::Any(std::make_shared<WaitForSeconds>(seconds), std::make_shared<WaitForReachabilityChange>());
}

Extensions::ErrorHandler LogFailureOf(const char* routine) {
    return [routine](const std::exception& error) {
        Log::Error(Format("{0} failed with exception: {1}", routine, error.what()));
        Log::Exception(routine);
    };
}

}  // namespace

// The logger has to be stored before the key is set, since SetPartitionKey reaches it through
// sharedLogger. A second call returns early and leaves the first key in place.
void DataLogger::Create(const std::string& partitionKey) {
    if (*sharedLogger) return;
    sharedLogger = SceneObject::Create("DataLogger").Add<DataLogger>();
    SetPartitionKey(partitionKey);
}

// This and SetPartitionKey go straight through sharedLogger, so Create has to have run before
// either.
void DataLogger::InitializationComplete() { (*sharedLogger)->waitForInitialization = false; }
void DataLogger::SetPartitionKey(const std::string& partitionKey) { (*sharedLogger)->partitionKey = partitionKey; }

void DataLogger::OnFirstFrame() {
    Extensions::StartSafeRoutine(*this, EventLoggerCoroutine(), LogFailureOf("EventLoggerCoroutine"));
    Extensions::StartSafeRoutine(*this, PerformanceLoggerCoroutine(), LogFailureOf("PerformanceLoggerCoroutine"));
}

Routine DataLogger::EventLoggerCoroutine() {
    while (waitForInitialization) co_await NextFrame{};
    Queue::FlushToDisk();
    for (;;) {
        const auto files = StorageManager::ListFiles(Queue::QueueStoragePath);
        const auto inMemory = Queue::GetInMemoryQueue();
        if (!files.empty()) {
            bool succeeded = false;
            co_await LogFiles(files, succeeded);
            if (!succeeded) co_await DelayOrReachabilityChange(kRetrySeconds);
        } else if (!inMemory.empty()) {
            // No delay follows a failure here: the back-off inside LogRecords is the pause before
            // the next pass.
            co_await LogInMemoryRecords(inMemory);
        } else {
            Log::Info("No records found. Waiting for queue flush");
            co_await std::make_shared<Analytics::WaitForQueueFlush>();
        }
    }
}

Routine DataLogger::LogFiles(std::vector<std::filesystem::path> files, bool& succeeded) {
    Log::Info("Found files to upload");
    for (const std::filesystem::path& file : files) {
        if (!Files::Exists(file)) continue;  // it has given way to newer ones meanwhile
        Log::Info(Format("Found file to upload: {0}", file.string()));
        const auto records = StorageManager::ReadJson<Queue::Records>(Queue::QueueStoragePath, file);
        // A file that can't be read or holds no records is logged and then deleted below like an
        // uploaded one, or it would turn up again in the next pass.
        if (!records || records->empty()) {
            Log::Error(Format("Unexpected empty file: {0}", file.string()));
        } else {
            co_await LogRecords(AppAnalyticsStreamName, *records, succeeded);
            // Leaves the failed file and those after it on disk for a later pass, which lists the
            // folder anew.
            if (!succeeded) co_return;
        }
        StorageManager::DeleteFile(Queue::QueueStoragePath, file);
        // Else its records would be sent again in every pass, without a pause.
        if (Files::Exists(file)) throw std::runtime_error("can't delete " + file.string());
        co_await NextFrame{};
    }
}

Routine DataLogger::LogInMemoryRecords(std::vector<std::string> records) {
    Log::Info("Found in-memory records to upload");
    // 250 records go out as batches of 100, 100 and 50; the std::min keeps the last one inside the
    // vector.
    for (std::size_t first = 0; first < records.size(); first += kBatchSize) {
        const Queue::Records batch(records.begin() + first,
                                   records.begin() + std::min(first + kBatchSize, records.size()));
        bool succeeded = false;
        co_await LogRecords(AppAnalyticsStreamName, batch, succeeded);
        if (!succeeded) co_return;
        // Passes the number just sent instead of emptying the queue, as events may have been added
        // while the call was awaited.
        Queue::ClearInMemoryQueue(batch.size());
    }
}

Routine DataLogger::PerformanceLoggerCoroutine() {
    for (;;) {
        co_await LogPerformanceMetrics();
        // Counted from the end of an upload, so a slow one with many retries pushes the next back
        // and two never overlap.
        co_await RealSeconds{kPerformanceSeconds};
    }
}

Routine DataLogger::LogPerformanceMetrics() {
    const Queue::Records records = Queue::GetPerformanceQueue();
    if (records.empty()) co_return;
    bool succeeded = false;
    co_await LogRecords(AppPerformanceMetricsStreamName, records, succeeded);
    if (succeeded) Queue::ClearPerformanceQueue(records.size());
}

Routine DataLogger::LogRecords(const char* streamName, std::vector<std::string> records, bool& succeeded) {
    // Copied once, so that all attempts for these records use the same key even if SetPartitionKey
    // is called between them.
    const std::string key = partitionKey;
    std::string error;
    for (int failures = 0; failures < kAttempts; ++failures) {
        Log::Info(Format("Calling PutRecordsAsync. Attempt #{0}", failures + 1));
        const auto call = services::RecordStreams::PutRecords(streamName, key, records);
        co_await call;
        succeeded = !call->error;
        if (succeeded) {
            Log::Info(Format("Successfully put {0} records after {1} attempts:\n\t{2}", records.size(), failures,
                             Extensions::ToJson(records)));
            if (call->failedRecordCount > 0)
                Log::Error(Format("LogRecords: Failed to write {0} records", call->failedRecordCount));
            co_return;
        }
        // Kept outside the loop's scope, so that the last failure can be logged once the attempts
        // are used up.
        error = *call->error;
        Log::Info(Format("PutRecordsAsync failed: {0}", error));
        co_await DelayOrReachabilityChange(BackOffSeconds(failures));
    }
    Log::Error(Format("LogRecords: {0}", error));
}

}  // namespace Ombrix::Internal
