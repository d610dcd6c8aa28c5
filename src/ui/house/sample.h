#pragma once

#include <string>
#include <vector>

#include "engine/core.h"

namespace house {

// A page of the gallery (./gallery), registered beside the template that it shows as players see it:
//     const house::Sample forfeitSample("idConfirmationDialog", [](SceneObject&) { ShowForfeitDialog({}, {}, {}); });
// Under a template's or scene's name it takes the place of the bare page; any other name adds a page. `show` runs in a
// fresh program, and gets an empty canvas in front of the garden.
class Sample {
public:
    // The gallery's picture is taken after that many seconds.
    Sample(std::string name, SceneObject::Builder show, float seconds = 1);
    Sample(const Sample&) = delete;

    static const std::vector<const Sample*>& All();

    const std::string name;
    const SceneObject::Builder show;
    const float seconds;
};

}  // namespace house
