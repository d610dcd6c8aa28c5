#pragma once

#include "foundation/core/singletons.h"

// An analytics provider, with no client to start.
class DeltaDNAManager : public SceneSingleton<DeltaDNAManager> {
public:
    Routine InitDeltaDNA() { co_return; }
};
