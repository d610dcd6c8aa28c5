// make_sounds FOLDER RECIPES...: writes a clip for every sound of the recipes, the same on every run.

#include <fstream>
#include <iostream>

#include "engine/audio/wave_header.h"
#include "studio.h"

namespace {

namespace fs = std::filesystem;

void WriteClip(const sounds::Recipe& recipe, const std::string& name, const fs::path& folder) {
    const fs::path file = folder / (name + ".wav");
    if (fs::exists(file)) throw std::runtime_error("there are two sounds called " + name);
    std::seed_seq seed(name.begin(), name.end());
    sounds::Dice dice(seed);
    const auto frames = Record(recipe, dice);

    const engine::WaveHeader header(frames.size());
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(&header), sizeof header);
    out.write(reinterpret_cast<const char*>(frames.data()), header.dataBytes);
    if (!out.flush()) throw std::runtime_error("cannot write " + file.string());
}

void WriteVariants(const sounds::Recipe& recipe, const fs::path& folder) {
    const int variants = static_cast<int>(recipe.variants.middle);
    for (int variant = 1; variant <= variants; ++variant)
        WriteClip(recipe, variants == 1 ? recipe.name : recipe.name + "_" + std::to_string(variant), folder);
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc < 3) throw std::runtime_error("usage: make_sounds FOLDER RECIPES...");
    fs::create_directories(argv[1]);
    for (int i = 2; i < argc; ++i)
        for (const sounds::Recipe& recipe : sounds::ReadRecipes(argv[i])) WriteVariants(recipe, argv[1]);
} catch (const std::exception& error) {
    std::cerr << "make_sounds: " << error.what() << '\n';
    return 1;
}
