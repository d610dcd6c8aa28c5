#pragma once

#include "engine/core.h"

// Explains the tournaments. Nothing opens it.
struct LeaderboardInfoDialog {
    static inline Global<bool> isPopupActive;
};
