#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

namespace Ombrix {

// The client of our own analytics service. It asks once for the remote variables, and keeps them from run to run.
class Analytics {
public:
    static inline Global<Event<>> onVariablesUpdated;

    static void Initialize();
    // From the last answer, in this run or an earlier one. Null if that didn't have it.
    static const Json& GetVariable(std::string_view name);
};

}  // namespace Ombrix
