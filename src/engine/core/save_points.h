#pragma once

#include "engine/core/event.h"

namespace engine {

// The moments at which stores write. Each comes when everybody else has had their turn.
class SavePoints {
public:
    // The very end of every frame, of a pause's announcement and of the quit's.
    static Event<>& OnCommit();
    // After the quit's commit.
    static Event<>& OnClosing();
    // Whether a frame is under way, so that a commit is about to come.
    static bool IsInFrame();
};

}  // namespace engine
