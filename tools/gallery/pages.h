#pragma once

#include "engine/core.h"

namespace gallery {

struct Page {
    std::string name;
    SceneObject::Builder show;  // gets an empty canvas
    float seconds = 1;          // until it is worth a picture
};

// One for every sample, and for every template and scene that has something to show, sorted by name.
std::vector<Page> AllPages();

}  // namespace gallery
