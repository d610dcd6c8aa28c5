#include "engine/draw/renderer.h"

#include <SDL.h>

#include "engine/core/clock.h"
#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/draw/artwork.h"
#include "engine/draw/video.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

Global<std::unique_ptr<Renderer>> current;
const FrameStep drawStep(Phase::Draw, Renderer::DrawFrame);

std::uint8_t Byte(float channel) { return static_cast<std::uint8_t>(Clamp01(channel) * 255 + 0.5f); }

int Whole(float pixels) { return static_cast<int>(std::lround(pixels)); }

}  // namespace

Renderer::Renderer(std::shared_ptr<SDL_Window> window, bool offscreen) : _offscreen(offscreen) {
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    const Uint32 pace = offscreen ? 0 : SDL_RENDERER_PRESENTVSYNC;
    SDL_Renderer* renderer = SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_ACCELERATED | pace);
    if (!renderer) {
        Log::Warning(std::string("drawing without acceleration: ") + SDL_GetError());
        renderer = SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE);
    }
    if (!renderer) ThrowVideoError("can't draw");
    _renderer.reset(renderer, [window](SDL_Renderer* ended) { SDL_DestroyRenderer(ended); });
}

Renderer& Renderer::Open(std::shared_ptr<SDL_Window> window) {
    if (*current) throw std::logic_error("this program has a renderer already");
    current->reset(new Renderer(std::move(window), false));
    (*current)->_drawsFrames = true;
    return **current;
}

Renderer& Renderer::OpenOffscreen() {
    Offscreen()._drawsFrames = true;
    return **current;
}

Renderer& Renderer::Offscreen() {
    if (!*current) current->reset(new Renderer(OpenUnseenWindow(), true));
    return **current;
}

bool Renderer::IsDrawing() { return *current && (*current)->_drawsFrames; }

void Renderer::DrawFrame() {
    if (!IsDrawing() || Program::IsPaused()) return;
    Renderer& self = **current;
    if (self._offscreen) self.AimAtOwnPicture();
    self.Draw(false);
    if (Clock::FrameCount() % 256 == 0) Artwork::DropUnused();
}

Pixels Renderer::Capture() {
    Renderer& self = Offscreen();
    self.AimAtOwnPicture();
    self.Draw(true);
    Pixels pixels(Whole(Screen::Width()), Whole(Screen::Height()));
    const int failed = SDL_RenderReadPixels(self._renderer.get(), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.Data(),
                                            pixels.Width() * sizeof(Pixel));
    if (!self._offscreen) SDL_SetRenderTarget(self._renderer.get(), nullptr);
    if (failed) ThrowVideoError("can't read the picture");
    return pixels;
}

void Renderer::Present() {
    if (HasDisplay()) return SDL_RenderPresent(_renderer.get());
    // Without a display nothing holds frames back, and they would pile up. Reading a pixel waits for the picture.
    const SDL_Rect corner{0, 0, 1, 1};
    Pixel pixel;
    SDL_RenderReadPixels(_renderer.get(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}

Vec2 Renderer::OutputSize() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    return Vec2(width, height);
}

void Renderer::AimAtOwnPicture() {
    if (_pictureSize != Screen::Size()) {
        SDL_Texture* picture = SDL_CreateTexture(_renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET,
                                                 Whole(Screen::Width()), Whole(Screen::Height()));
        if (!picture) ThrowVideoError("can't draw off the screen");
        _picture.reset(picture, SDL_DestroyTexture);
        _pictureSize = Screen::Size();
    }
    SDL_SetRenderTarget(_renderer.get(), _picture.get());
}

void Renderer::Draw(bool still) {
    _painter.Begin(still);
    for (const Shown& shown : ShownGraphics()) _painter.Paint(shown);
    Artwork::FinishNeeded();

    _colors.clear();
    for (const auto& [position, c, uv] : _painter._vertices)
        _colors.push_back({Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a)});

    SDL_SetRenderDrawColor(_renderer.get(), 0, 0, 0, 255);
    SDL_RenderClear(_renderer.get());
    const auto& batches = _painter._batches;
    for (std::size_t i = 0; i < batches.size(); ++i) {
        if (i == 0 || batches[i].clip != batches[i - 1].clip) Clip(batches[i].clip);
        const bool last = i + 1 == batches.size();
        Submit(batches[i], last ? std::ssize(_colors) : batches[i + 1].firstVertex,
               last ? std::ssize(_painter._indices) : batches[i + 1].firstIndex);
    }
}

void Renderer::Clip(Rect pixels) {
    const int left = Whole(pixels.min.x), top = Whole(pixels.min.y);
    const SDL_Rect clip{left, top, std::max(Whole(pixels.max.x) - left, 1), std::max(Whole(pixels.max.y) - top, 1)};
    SDL_RenderSetClipRect(_renderer.get(), &clip);
}

void Renderer::Submit(const Painter::Batch& batch, int endVertex, int endIndex) {
    SDL_Texture* texture = batch.texture ? batch.texture->Upload(_renderer) : nullptr;
    if (endIndex == batch.firstIndex || (batch.texture && !texture)) return;
    const SDL_BlendMode blend = batch.additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    if (texture) {
        SDL_SetTextureBlendMode(texture, blend);
    } else {
        SDL_SetRenderDrawBlendMode(_renderer.get(), blend);
    }
    const Vertex& first = _painter._vertices[batch.firstVertex];
    SDL_RenderGeometryRaw(_renderer.get(), texture, &first.position.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(&_colors[batch.firstVertex]), sizeof(Pixel), &first.uv.x,
                          sizeof(Vertex), endVertex - batch.firstVertex, &_painter._indices[batch.firstIndex],
                          endIndex - batch.firstIndex, sizeof(int));
}

}  // namespace engine
