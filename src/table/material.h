#pragma once

#include <string>

#include "engine/core.h"
#include "engine/system/json.h"

// A surface of a card's 3D body: a picture and its tint.
struct Material {
    std::string texture;
    Color color;
    JSON_FIELDS(texture, color)

    bool operator==(const Material&) const = default;
};
