#include "engine/draw/texture.h"

#include <SDL.h>

#include "engine/core/log.h"

namespace engine {

void Texture::Write(const Pixels& pixels, int left, int top) {
    _pixels.Paste(pixels, left, top);
    _changedTop = _changedTop < _changedBottom ? std::min(_changedTop, top) : top;
    _changedBottom = std::max(_changedBottom, top + pixels.Height());
}

SDL_Texture* Texture::Upload(const std::shared_ptr<SDL_Renderer>& renderer) {
    if (!_uploaded && _pixels.ByteCount() > 0) {
        SDL_Texture* texture = SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                                 _pixels.Width(), _pixels.Height());
        if (!texture) {
            Log::Error(std::string("can't make a texture: ") + SDL_GetError());
            if (_kind == Fixed) _pixels = {};
            return nullptr;
        }
        _uploaded.reset(texture, [renderer](SDL_Texture* ended) { SDL_DestroyTexture(ended); });
        SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
        _changedTop = 0;
        _changedBottom = _pixels.Height();
    }
    if (_changedTop < _changedBottom) {
        const SDL_Rect rows{0, _changedTop, _pixels.Width(), _changedBottom - _changedTop};
        SDL_UpdateTexture(_uploaded.get(), &rows, &_pixels.At(0, rows.y), rows.w * sizeof(Pixel));
        _changedTop = _changedBottom = 0;
        if (_kind == Fixed) _pixels = {};
    }
    return _uploaded.get();
}

}  // namespace engine
