#pragma once

#include <string>

#include "engine/core/type_name.h"

NAMED_ENUM(UnlockType, None, DailyGoal, ReDeal, PointBlocker);

// A feature that opens as the player's level rises.
struct UnlockableItem {
    UnlockType ID = UnlockType::None;
    int Level = 0;
    std::string Item = {};  // its id in the catalog
    int MinGames = 0;       // since the unlock before it

    template <class Fields>
    void Describe(Fields& fields) {
        fields("ID", ID)("Level", Level)("Item", Item)("MinGames", MinGames);
    }
};
