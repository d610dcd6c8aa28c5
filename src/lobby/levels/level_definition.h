#pragma once

#include "engine/system/json.h"

// A row of a level table.
struct LevelDefinition {
    int level = 1;
    int xpThreshold = 1;  // the experience that completes it

    void Describe(engine::JsonFields& fields) { fields("level", level)("xp", xpThreshold); }
};
