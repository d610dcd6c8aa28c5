#pragma once

#include <memory>
#include <vector>

#include "engine/draw/bitmap.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// Pixels to draw from. They go to the graphics card when they are first drawn, so a texture needs no window; no copy
// stays behind.
class Texture {
public:
    // White, as much as its coverage says, with kMargin clear pixels all round.
    struct Stamp {
        static constexpr int kMargin = 2;
        int left, top;  // of the margin
        int width, height;
        std::vector<std::uint8_t> coverage;  // rows from the top
    };

    Texture() = default;
    explicit Texture(Bitmap bitmap, Rect opaque = {});
    // For stamps; between them there may be anything.
    Texture(int width, int height) : _width(width), _height(height) {}

    void Add(Stamp stamp);

    // Never the same for different pixels, not even of different textures.
    std::uint64_t Edition() const { return _edition; }
    // A part through which nothing shows, in fractions from the top left; often empty.
    Rect Opaque() const { return _opaque; }

private:
    friend class Renderer;
    SDL_Texture* Upload(const std::shared_ptr<SDL_Renderer>& renderer);

    int _width = 0, _height = 0;
    Bitmap _bitmap;
    std::vector<Stamp> _stamps;
    std::uint64_t _edition = 0;
    Rect _opaque;
    std::shared_ptr<SDL_Texture> _uploaded;  // keeps its renderer alive
};

}  // namespace engine
