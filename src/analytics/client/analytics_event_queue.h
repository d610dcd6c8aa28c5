#pragma once

#include <deque>

#include "foundation/core/singletons.h"

namespace Ombrix::Internal::Analytics {

struct AnalyticsEvent;
struct PerformanceEvent;

// Records between their logging and their upload. Events gather here and go to disk in batches, a file for each;
// those that can't be written, and performance records, wait in memory. Of each kind the oldest give way at its cap.
class AnalyticsEventQueue : public SceneSingleton<AnalyticsEventQueue> {
public:
    using Records = std::vector<std::string>;

    static constexpr std::string_view QueueStoragePath = "Analytics/Queue";
    static constexpr std::size_t MaxQueueSize = 100, MaxFiles = 200, MaxRecordsInMemory = 2000;
    static constexpr float FlushDelay = 20;

    static inline Global<Event<int>> OnQueueFlushed;

    static AnalyticsEventQueue& sharedQueue() { return Instance(); }
    static void Add(const AnalyticsEvent& event);
    static void Add(const PerformanceEvent& event);
    static int Count() { return static_cast<int>(sharedQueue().queue.size()); }  // not yet flushed
    static Records Remove(std::size_t count);                                    // of those, the oldest
    static void FlushToDisk();

    // Copies, oldest first. Clearing counts from the front of the last copy.
    static Records GetInMemoryQueue() { return sharedQueue().inMemoryQueue.Copy(); }
    static void ClearInMemoryQueue(std::size_t count) { sharedQueue().inMemoryQueue.Clear(count); }
    static Records GetPerformanceQueue() { return sharedQueue().performanceEventQueue.Copy(); }
    static void ClearPerformanceQueue(std::size_t count) { sharedQueue().performanceEventQueue.Clear(count); }

    void OnFirstFrame() override { StartRoutine(FlushRegularly()); }

private:
    class Backlog {
    public:
        void Add(std::string record);
        Records Copy();
        void Clear(std::size_t count);

    private:
        std::deque<std::string> _records;
        std::size_t _droppedSinceCopy = 0;
    };

    void AfterCreated() override;
    Routine FlushRegularly();

    Records queue;
    Backlog inMemoryQueue, performanceEventQueue;
};

class WaitForQueueSize : public WaitObject {
public:
    explicit WaitForQueueSize(int size) : size(size) {}
    bool KeepWaiting() const override { return AnalyticsEventQueue::Count() < size; }

private:
    int size;
};

class WaitForQueueFlush : public WaitObject, public Trackable {
public:
    WaitForQueueFlush();
    bool KeepWaiting() const override { return !_flushed; }

private:
    bool _flushed = false;
};

}  // namespace Ombrix::Internal::Analytics
