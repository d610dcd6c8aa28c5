#include "engine/draw/texture.h"

#include <SDL.h>

#include "engine/core/global.h"
#include "engine/core/log.h"

namespace engine {
namespace {

Global<std::uint64_t> editions;

}  // namespace

Texture::Texture(Bitmap bitmap, Rect opaque) : _width(bitmap.width), _height(bitmap.height), _opaque(opaque) {
    Write(std::move(bitmap), 0, 0);
}

void Texture::Write(Bitmap bitmap, int left, int top) {
    _waiting.push_back({std::move(bitmap), left, top});
    _edition = ++*editions;
}

SDL_Texture* Texture::Upload(const std::shared_ptr<SDL_Renderer>& renderer) {
    const std::vector<Piece> pieces = std::exchange(_waiting, {});
    if (!_uploaded && !pieces.empty()) {
        SDL_Texture* texture =
            SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, _width, _height);
        if (!texture) {
            Log::Error(std::string("can't make a texture: ") + SDL_GetError());
            return nullptr;
        }
        _uploaded.reset(texture, [renderer](SDL_Texture* ended) { SDL_DestroyTexture(ended); });
        SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    }
    for (const auto& [bitmap, left, top] : pieces) {
        const SDL_Rect where{left, top, bitmap.width, bitmap.height};
        SDL_UpdateTexture(_uploaded.get(), &where, bitmap.rows.get(), bitmap.width * sizeof(Pixel));
    }
    return _uploaded.get();
}

}  // namespace engine
