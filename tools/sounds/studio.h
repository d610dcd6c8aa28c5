#pragma once

#include "engine/audio/audio_clip.h"
#include "recipe.h"

namespace sounds {

// The finished clip: in its room, at its level, and either dying away or joining its own start.
std::vector<engine::AudioClip::Frame> Record(const Recipe& recipe, Dice& dice);

}  // namespace sounds
