#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"

struct LobbyBackgroundStore {
    // None for an id that it doesn't hold in exactly that spelling.
    static Sprite GetById(std::string_view id);
};
