#pragma once

#include <filesystem>
#include <optional>
#include <random>
#include <string>
#include <vector>

// The form of a recipe is described in assets/sounds/README.md.
namespace sounds {

using Dice = std::minstd_rand;

inline float Between(Dice& dice, float from, float to) {
    return from + (to - from) * static_cast<float>(dice()) / static_cast<float>(Dice::max());
}

// A number of a recipe. One with a spread is drawn anew for every strike.
struct Amount {
    float middle = 0, spread = 0;

    float Draw(Dice& dice) const { return middle + Between(dice, -spread, spread); }
};

// One instrument, struck once or many times.
struct Layer {
    std::string instrument;
    std::vector<std::optional<float>> notes;  // hertz, or a rest
    Amount at, every, times{1}, gain, fade, pan;
    Amount hz{1000}, glide{1}, rise{0.001f}, fall{0.3f}, focus{1}, grain;
};

struct Recipe {
    std::string name;
    Amount variants{1}, level{-22}, room{0.1f}, echo{0.6f}, muffle{11000}, loop;
    std::vector<Layer> layers;
};

// Throws an error that names file and line.
std::vector<Recipe> ReadRecipes(const std::filesystem::path& file);

}  // namespace sounds
