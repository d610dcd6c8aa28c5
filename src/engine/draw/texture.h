#pragma once

#include <memory>

#include "engine/draw/pixels.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// Pixels to draw from. They go to the graphics card when they are first drawn, so a texture needs no window.
class Texture {
public:
    // An editable one keeps its pixels in memory, for Write.
    enum Kind { Fixed, Editable };

    Texture() = default;
    explicit Texture(Pixels pixels, Kind kind = Fixed) : _pixels(std::move(pixels)), _kind(kind) {}

    void Write(const Pixels& pixels, int left, int top);

private:
    friend class Renderer;
    SDL_Texture* Upload(const std::shared_ptr<SDL_Renderer>& renderer);

    Pixels _pixels;
    Kind _kind = Fixed;
    int _changedTop = 0, _changedBottom = 0;
    std::shared_ptr<SDL_Texture> _uploaded;  // keeps its renderer alive
};

}  // namespace engine
