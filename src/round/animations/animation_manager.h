#pragma once

#include "foundation/core/singletons.h"

namespace engine {
class CanvasGroup;
}

// The hub of the table's animations.
class AnimationManager : public Singleton<AnimationManager> {
public:
    // Pops the panel in at its parent's middle; it takes touches once it has faded in.
    static void OpenModalInCenter(CanvasGroup& group);

    // While true, the game begins no further command.
    bool HaveRunAnimation() const { return debugStop; }

    bool debugStop = false;
};
