#pragma once

#include "engine/core.h"

// The game's switches, from data/global_values.json.
struct GlobalGameValue {
    static GlobalGameValue Load();

    Color GetFadeColor() const { return fadeColor; }

    bool needUpdateSave = true;           // the resumable game is written
    bool useCustomNamePlayer = false;     // opponents are called after their seats
    bool startPassDirectionNone = false;  // no pass in a game's first round
    bool fakeOptimization = false;        // no command log is written
    bool isDebug = false;
    bool show3dCards = false;
    bool useKXCardStyle = false;
    Color fadeColor;
};
