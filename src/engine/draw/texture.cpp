#include "engine/draw/texture.h"

#include <SDL.h>

#include "engine/core/global.h"
#include "engine/core/log.h"

namespace engine {
namespace {

Global<std::uint64_t> editions;

// Grows a rectangle from the middle, a row at a time on the side that keeps it wider, and returns it at its largest.
Rect OpaqueMiddle(const Pixels& pixels) {
    struct Run {
        int left, right;
        int Width() const { return right - left; }
    };
    const int middle = pixels.Width() / 2;
    const auto runIn = [&](int y, Run within) {
        Run run{middle, middle};
        if (y < 0 || y >= pixels.Height() || within.Width() == 0) return run;
        const Pixel* row = &pixels.At(0, y);
        while (run.right < within.right && row[run.right].a == 255) ++run.right;
        while (run.left > within.left && row[run.left - 1].a == 255) --run.left;
        return run;
    };

    int top = pixels.Height() / 2, bottom = top;
    Rect largest;
    for (Run run{0, pixels.Width()}; run.Width() > 0;) {
        const Run above = runIn(top - 1, run), below = runIn(bottom, run);
        if (above.Width() > below.Width()) {
            run = above;
            --top;
        } else {
            run = below;
            ++bottom;
        }
        if (run.Width() * (bottom - top) > largest.Width() * largest.Height())
            largest = {Vec2(run.left, top), Vec2(run.right, bottom)};
    }
    largest = largest.Grown(-1);  // filtering mixes the neighbours in
    if (largest.IsEmpty()) return {};
    const Vec2 texel(1.0f / pixels.Width(), 1.0f / pixels.Height());
    return {largest.min * texel, largest.max * texel};
}

}  // namespace

Texture::Texture(Pixels pixels, Kind kind)
    : _pixels(std::move(pixels)),
      _kind(kind),
      _edition(++*editions),
      _opaque(kind == Fixed ? OpaqueMiddle(_pixels) : Rect()) {}

void Texture::Write(const Pixels& pixels, int left, int top) {
    _pixels.Paste(pixels, left, top);
    _edition = ++*editions;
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
