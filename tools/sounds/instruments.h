#pragma once

#include "filter.h"
#include "recipe.h"

namespace sounds {

// One touch of an instrument, with all of the layer's spreads drawn.
struct Strike {
    float hz, glide, rise, fall, focus, grain;
};

bool IsInstrument(const std::string& name);
// Begins and ends in silence, and peaks at 1.
Samples Play(const std::string& instrument, const Strike& strike, Dice& dice);

}  // namespace sounds
