#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// The game's switches.
struct GlobalGameValue {
    Color GetFadeColor() const { return fadeColor; }

    bool needUpdateSave = true;           // the resumable game is written
    bool useCustomNamePlayer = false;     // opponents are called after their seats
    bool startPassDirectionNone = false;  // no pass in a game's first round
    bool fakeOptimization = false;        // no command log is written
    bool isDebug = false;
    bool show3dCards = false;
    bool useKXCardStyle = false;
    Color fadeColor;
    JSON_FIELDS(needUpdateSave, useCustomNamePlayer, startPassDirectionNone, fakeOptimization, isDebug, show3dCards,
                useKXCardStyle, fadeColor)
};
