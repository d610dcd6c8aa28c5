#pragma once

#include "foundation/core/singletons.h"

// The hub of the table's animations.
class AnimationManager : public Singleton<AnimationManager> {
public:
    // While true, the game begins no further command.
    bool HaveRunAnimation() const { return debugStop; }

    bool debugStop = false;
};
