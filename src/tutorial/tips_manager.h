#pragma once

#include "foundation/core/singletons.h"

// Tips for a new player at the table.
class TipsManager : public Singleton<TipsManager> {
public:
    bool needWaitTips = false;  // holds the game
};
