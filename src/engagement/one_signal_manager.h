#pragma once

#include "foundation/logging/log_utils.h"

// Starts the push service. No message ever comes.
class OneSignalManager {
public:
    void Initialize() { LogUtils::Log("Initialize OneSignal", "red"); }
};
