/*
 * Keeps pixels and stamps in memory until the texture is drawn, then sends them to the graphics
 * card and lets go of them. Each new bitmap or stamp takes the next number from one counter for
 * all textures, so that a change can be told by the edition alone.
 */
#include "engine/draw/texture.h"

#include <SDL.h>

#include "engine/core/global.h"
#include "engine/core/log.h"

namespace engine {
namespace {

Global<std::uint64_t> editions;

void Send(SDL_Texture* texture, const SDL_Rect& where, const Pixel* rows) {
    SDL_UpdateTexture(texture, &where, rows, where.w * sizeof(Pixel));
}

void Send(SDL_Texture* texture, const Texture::Stamp& stamp) {
    constexpr int kMargin = Texture::Stamp::kMargin;
    // White even where it is clear, so that filtering at the edge of a stamp blends only the
    // alpha.
    Pixels pixels(stamp.width + 2 * kMargin, stamp.height + 2 * kMargin, {255, 255, 255, 0});
    for (int y = 0; y < stamp.height; ++y)
        for (int x = 0; x < stamp.width; ++x)
            pixels.At(x + kMargin, y + kMargin).a = stamp.coverage[y * stamp.width + x];
    Send(texture, {stamp.left, stamp.top, pixels.Width(), pixels.Height()}, pixels.Data());
}

}  // namespace

Texture::Texture(Bitmap bitmap, Rect opaque)
    : _width(bitmap.width),
      _height(bitmap.height),
      _bitmap(std::move(bitmap)),
      _edition(++*editions),
      _opaque(opaque) {}

void Texture::Add(Stamp stamp) {
    _stamps.push_back(std::move(stamp));
    _edition = ++*editions;
}

SDL_Texture* Texture::Upload(const std::shared_ptr<SDL_Renderer>& renderer) {
    // With nothing waiting, the texture comes back as it is, including one that the renderer made
    // to draw into.
    if (!_bitmap && _stamps.empty()) return _uploaded.get();
    // Taken before the texture is made: after a failure they are gone, and later calls return null
    // without logging again until a stamp is added.
    const Bitmap bitmap = std::exchange(_bitmap, {});
    const std::vector<Stamp> stamps = std::exchange(_stamps, {});
    if (!_uploaded) {
        SDL_Texture* texture =
            SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, _width, _height);
        if (!texture) {
            Log::Error(std::string("can't make a texture: ") + SDL_GetError());
            return nullptr;
        }
        _uploaded.reset(texture, [renderer](SDL_Texture* ended) { SDL_DestroyTexture(ended); });
        SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    }
    if (bitmap) Send(_uploaded.get(), {0, 0, _width, _height}, bitmap.rows.get());
    for (const Stamp& stamp : stamps) Send(_uploaded.get(), stamp);
    return _uploaded.get();
}

}  // namespace engine
