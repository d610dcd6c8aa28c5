#pragma once

#include "engine/core.h"

namespace season {

// Sees to it that the game stands still behind a window: no card is played and no round ends, but for a command that
// was taken before.
class TableWatch : public Trackable {
public:
    // Again for every new program.
    void Start(std::function<void(const std::string&)> onFault);
    void AfterFrame();

private:
    bool _mustStand = false;
};

}  // namespace season
