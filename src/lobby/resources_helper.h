#pragma once

#include "engine/draw/sprite.h"

// The lobby's pictures by name. No league has an icon.
class ResourcesHelper {
public:
    static engine::Sprite GetSpriteInfoByName(std::string_view) { return {}; }
};
