#include "recipe.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "instruments.h"

namespace sounds {
namespace {

template <class T>
using Keys = std::map<std::string, Amount T::*>;

const Keys<Recipe> kRecipeKeys = {{"variants", &Recipe::variants}, {"level", &Recipe::level},
                                  {"room", &Recipe::room},         {"echo", &Recipe::echo},
                                  {"muffle", &Recipe::muffle},     {"loop", &Recipe::loop}};
const Keys<Layer> kLayerKeys = {{"at", &Layer::at},     {"every", &Layer::every}, {"times", &Layer::times},
                                {"gain", &Layer::gain}, {"fade", &Layer::fade},   {"pan", &Layer::pan},
                                {"hz", &Layer::hz},     {"glide", &Layer::glide}, {"rise", &Layer::rise},
                                {"fall", &Layer::fall}, {"focus", &Layer::focus}, {"grain", &Layer::grain}};

// D major, and so B minor: whatever rings at the same time goes together. Semitones from A.
const std::map<std::string, int> kKey = {{"C#", -8}, {"D", -7}, {"E", -5}, {"F#", -3}, {"G", -2}, {"A", 0}, {"B", 2}};

std::optional<float> ParseNote(const std::string& word) {
    if (word == "-") return std::nullopt;
    const auto note = kKey.find(word.substr(0, word.size() - 1));
    if (note == kKey.end() || !std::isdigit(word.back())) throw std::runtime_error(word + " is no note of D major");
    return 440 * std::exp2(word.back() - '4' + note->second / 12.0f);
}

template <class T>
void Assign(T& target, const Keys<T>& keys, const std::string& word) {
    const auto equals = word.find('=');
    const auto key = keys.find(word.substr(0, equals));
    if (key == keys.end()) throw std::runtime_error("unknown setting " + word);

    std::istringstream text(word.substr(equals + 1));
    Amount amount;
    if (text >> amount.middle && !text.eof() && text.peek() == '~') text.ignore() >> amount.spread;
    if (text.fail() || !text.eof()) throw std::runtime_error(word + " should have a number, like 0.5 or 0.5~0.1");
    target.*key->second = amount;
}

Recipe ParseHeading(std::istream& words) {
    Recipe recipe;
    words >> recipe.name;
    for (std::string word; words >> word;) Assign(recipe, kRecipeKeys, word);
    return recipe;
}

Layer ParseLayer(const std::string& instrument, std::istream& words) {
    if (!IsInstrument(instrument)) throw std::runtime_error("unknown instrument " + instrument);
    Layer layer{instrument};
    for (std::string word; words >> word;) {
        if (word.find('=') == std::string::npos) {
            layer.notes.push_back(ParseNote(word));
        } else {
            Assign(layer, kLayerKeys, word);
        }
    }
    return layer;
}

void ParseLine(const std::string& line, std::vector<Recipe>& recipes) {
    std::istringstream words(line);
    std::string first;
    if (!(words >> first) || first.starts_with('#')) return;
    if (first == "sound") return recipes.push_back(ParseHeading(words));
    if (recipes.empty()) throw std::runtime_error("a layer before the first sound");

    std::vector<Layer>& layers = recipes.back().layers;
    if (first != "with") return layers.push_back(ParseLayer(first, words));
    std::string name;
    words >> name;
    const auto earlier = std::ranges::find(recipes.begin(), recipes.end() - 1, name, &Recipe::name);
    if (earlier == recipes.end() - 1) throw std::runtime_error("no sound " + name + " above this one");
    layers.insert(layers.end(), earlier->layers.begin(), earlier->layers.end());
}

}  // namespace

std::vector<Recipe> ReadRecipes(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::vector<Recipe> recipes;
    int number = 0;
    try {
        for (std::string line; ++number, std::getline(in, line);) ParseLine(line, recipes);
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
    }
    return recipes;
}

}  // namespace sounds
