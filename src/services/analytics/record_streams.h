#pragma once

#include "engine/core.h"

namespace services {

// A call under way. `co_await call` goes on once it has finished.
struct PutRecordsCall : WaitObject {
    bool KeepWaiting() const override { return !isDone; }

    bool isDone = false;
    std::optional<std::string> error;  // none was stored
    int failedRecordCount = 0;         // refused, in a call that went through
};

// Takes the records of our own analytics. The local one, the host "streams", keeps each stream in a LocalStream of its
// name, with the "partitionKey" and the "data" of every record; it refuses data that isn't JSON.
class RecordStreams {
public:
    static std::shared_ptr<PutRecordsCall> PutRecords(std::string_view streamName, std::string_view partitionKey,
                                                      const std::vector<std::string>& records);
};

}  // namespace services
