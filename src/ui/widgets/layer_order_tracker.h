#pragma once

#include "engine/core.h"

// Hands out ever higher sorting orders, so that what opened last is drawn on top.
class LayerOrderTracker {
public:
    static int NextOrderInLayer() { return ++*lastOrderInLayer; }

private:
    static inline Global<int> lastOrderInLayer{100};
};
