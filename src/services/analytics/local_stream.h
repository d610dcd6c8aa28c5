#pragma once

#include "engine/system/json.h"

namespace services {

// Where a local analytics service keeps what it has taken: Analytics/Streams/NAME.jsonl in the persistent folder, a
// record on each line. A full file becomes NAME.old.jsonl, and the one before that is forgotten.
class LocalStream {
public:
    static constexpr std::size_t kFileSize = 512 * 1024;

    // Doesn't wait for the disk. False if they couldn't be written.
    static bool Append(std::string_view name, const engine::Json::List& records);
    static engine::Json::List Read(std::string_view name);  // oldest first
};

}  // namespace services
