/*
 * Holds event records as JSON text and moves them from memory to disk in batches. A routine
 * flushes when enough have gathered or a delay has run out, and a full queue or a suspending
 * program flushes as well. A batch that can't be written moves to a capped backlog, which is
 * copied first and cleared afterwards by count.
 */
#include "analytics/client/analytics_event_queue.h"

#include "analytics/client/analytics_records.h"
#include "analytics/client/client_utilities.h"
#include "analytics/client/json_file_store.h"
#include "engine/system/preferences.h"

namespace Ombrix::Internal::Analytics {
namespace {

constexpr std::string_view QueueKey = "ombrix.queuedEvents";  // where earlier versions kept the queue
constexpr int kFlushSize = 50;

void DeleteOldestFiles() {
    const auto files = StorageManager::ListFiles(AnalyticsEventQueue::QueueStoragePath);
    // Adding on the left avoids an unsigned underflow when there are fewer than 200 files. With
    // 203 files, i runs from 0 to 2.
    for (std::size_t i = 0; i + AnalyticsEventQueue::MaxFiles < files.size(); ++i) Files::Delete(files[i]);
}

}  // namespace

void AnalyticsEventQueue::AfterCreated() {
    Preferences::DeleteKey(QueueKey);
    // By then the others have logged what they have to say about a pause or the quit.
    Program::OnSuspending().Add(this, [] { FlushToDisk(); });
}

void AnalyticsEventQueue::Add(const AnalyticsEvent& event) {
    if (sharedQueue().queue.size() > MaxQueueSize) {
        Log::Warning("QueueCount exceeded, flushing to disk");
        FlushToDisk();
    }
    sharedQueue().queue.push_back(Extensions::ToJson(event));
}

void AnalyticsEventQueue::Add(const PerformanceEvent& event) {
    sharedQueue().performanceEventQueue.Add(Extensions::ToJson(event));
}

AnalyticsEventQueue::Records AnalyticsEventQueue::Remove(std::size_t count) {
    Records& queue = sharedQueue().queue;
    const Records removed(queue.begin(), queue.begin() + std::min(count, queue.size()));
    queue.erase(queue.begin(), queue.begin() + removed.size());
    return removed;
}

void AnalyticsEventQueue::FlushToDisk() {
    // The queue is emptied before the write, so anything added from here on joins the next batch.
    // An empty queue returns without raising OnQueueFlushed.
    Records records = std::exchange(sharedQueue().queue, {});
    if (records.empty()) return;
    if (StorageManager::WriteJsonToTimeStampFile(QueueStoragePath, Json::From(records))) {
        DeleteOldestFiles();
    } else {
        Log::Info("Could not write queue to disk. Storing in memory");
        for (std::string& record : records) sharedQueue().inMemoryQueue.Add(std::move(record));
    }
    OnQueueFlushed->Invoke(Count());
}

Routine AnalyticsEventQueue::FlushRegularly() {
    const auto delay = std::make_shared<WaitForSeconds>(FlushDelay);
    const auto due = YieldCombiner::Any(std::make_shared<WaitForQueueSize>(kFlushSize), delay);
    for (;;) {
        FlushToDisk();
        // due holds this same delay object, so resetting it restarts the timeout for the next
        // wait.
        delay->Reset(FlushDelay);
        co_await due;
    }
}

void AnalyticsEventQueue::Backlog::Add(std::string record) {
    _records.push_back(std::move(record));
    if (_records.size() <= MaxRecordsInMemory) return;
    _records.pop_front();
    ++_droppedSinceCopy;
}

AnalyticsEventQueue::Records AnalyticsEventQueue::Backlog::Copy() {
    _droppedSinceCopy = 0;
    return {_records.begin(), _records.end()};
}

// Records dropped since the copy already count as cleared. If 2 were dropped since then, Clear(3)
// erases only 1 and brings the dropped count back to 0.
void AnalyticsEventQueue::Backlog::Clear(std::size_t count) {
    const std::size_t gone = std::min(count, _droppedSinceCopy);
    _droppedSinceCopy -= gone;
    _records.erase(_records.begin(), _records.begin() + std::min(count - gone, _records.size()));
}

// _flushed is never reset, so an instance waits for one flush only.
WaitForQueueFlush::WaitForQueueFlush() {
    AnalyticsEventQueue::OnQueueFlushed->Add(this, [this](int) { _flushed = true; });
}

}  // namespace Ombrix::Internal::Analytics
