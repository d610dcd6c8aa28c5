#pragma once

#include "engine/core.h"

// The launch scene's debug panel.
class DebugOnPrelauchScene : public Component {
public:
    bool isDebugWaitFlagEnabled = false;  // holds the launch, in debug mode
};
