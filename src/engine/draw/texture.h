#pragma once

#include <memory>

#include "engine/core/math.h"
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
    explicit Texture(Pixels pixels, Kind kind = Fixed);

    void Write(const Pixels& pixels, int left, int top);

    // Never the same for different pixels, not even of different textures.
    std::uint64_t Edition() const { return _edition; }
    // A part through which nothing shows, in fractions from the top left; often empty.
    Rect Opaque() const { return _opaque; }

private:
    friend class Renderer;
    SDL_Texture* Upload(const std::shared_ptr<SDL_Renderer>& renderer);

    Pixels _pixels;
    Kind _kind = Fixed;
    std::uint64_t _edition = 0;
    Rect _opaque;
    int _changedTop = 0, _changedBottom = 0;
    std::shared_ptr<SDL_Texture> _uploaded;  // keeps its renderer alive
};

}  // namespace engine
