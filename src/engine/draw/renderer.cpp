/*
 * Turns what the canvases show into a list of batches once a frame and hands it to SDL only if it
 * differs from the list drawn before or a refresh is owed. Record builds the list; DrawIfChanged
 * compares it, lets UpdateBackdrop compose the batches that have stayed the same into one texture,
 * and submits that texture with the remaining batches; Present then shows the result. The static
 * functions share one renderer, kept in current. Capture borrows it for a still picture and calls
 * Refresh afterwards, so that the next frame isn't compared with older ones.
 */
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

// Both in screens: what composing must save in each frame, and the smallest quad that may cover or be covered.
constexpr double kLeastSaving = 1.2;
constexpr float kLeastQuad = 0.002f;
// After a resize the system may hand out a buffer or two of the old size.
constexpr int kFramesOfARefresh = 4;

Global<std::unique_ptr<Renderer>> current;
const FrameStep drawStep(Phase::Draw, Renderer::DrawFrame);

std::uint8_t Byte(float channel) { return static_cast<std::uint8_t>(Clamp01(channel) * 255 + 0.5f); }

int Whole(float pixels) { return static_cast<int>(std::lround(pixels)); }

Rect OnWholePixels(Rect clip) {
    const Vec2 min(Whole(clip.min.x), Whole(clip.min.y));
    return {min, {std::max<float>(Whole(clip.max.x), min.x + 1), std::max<float>(Whole(clip.max.y), min.y + 1)}};
}

SDL_BlendMode ModeOf(DrawList::Blend blend) {
    constexpr SDL_BlendMode kModes[] = {SDL_BLENDMODE_BLEND, SDL_BLENDMODE_ADD, SDL_BLENDMODE_NONE};
    return kModes[static_cast<int>(blend)];
}

// A list that begins with the backdrop leaves no pixel as it was.
bool NeedsClearing(const DrawList& list) {
    return list.Count() == 0 || list[0].brush.blend != DrawList::Blend::Replace;
}

// A window that is higher than the screen has a black bar above and below it.
void CentreInWindow(SDL_Renderer* renderer, Vec2 screen, Vec2 window) {
    if (window.y <= screen.y) return;
    const SDL_Rect middle{0, Whole(window.y - screen.y) / 2, Whole(screen.x), Whole(screen.y)};
    SDL_RenderSetViewport(renderer, &middle);
    SDL_RenderSetClipRect(renderer, nullptr);  // a clip that stays the same would not move with the viewport
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    // Clearing ignores the viewport, so it blackens the bars as well as the middle.
    SDL_RenderClear(renderer);
}

void AddWholeScreen(DrawList& list, Texture& picture, Vec2 size) {
    list.Begin({&picture, 0, DrawList::Blend::Replace, {{}, size}});
    for (const Vec2 uv : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
        list.Add({uv * size, {255, 255, 255, 255}, uv});
    list.AddTriangles(std::array{0, 1, 2, 0, 2, 3});
}

}  // namespace

Renderer::Renderer(std::shared_ptr<SDL_Window> window, bool offscreen) : _offscreen(offscreen) {
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    const Uint32 pace = offscreen ? 0 : SDL_RENDERER_PRESENTVSYNC;
    SDL_Renderer* renderer = SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_ACCELERATED | pace);
    if (!renderer) {
        Log::Warning(std::string("drawing without acceleration: ") + SDL_GetError());
        renderer = SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE);
        _accelerated = false;
    }
    if (!renderer) ThrowVideoError("can't draw");
    // The deleter holds the window, which therefore outlives its renderer.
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

// Takes whatever renderer there is, even one with a window, and makes an unseen one only if there
// is none.
Renderer& Renderer::Offscreen() {
    if (!*current) current->reset(new Renderer(OpenUnseenWindow(), true));
    return **current;
}

// One that exists only because of Capture doesn't count.
bool Renderer::IsDrawing() { return *current && (*current)->_drawsFrames; }

void Renderer::DrawFrame() {
    if (!IsDrawing() || Program::IsPaused()) return;
    (*current)->DrawIfChanged();
    if (Clock::FrameCount() % 256 == 0) Artwork::DropUnused();
}

Pixels Renderer::Capture() {
    Renderer& self = Offscreen();
    self.Record(true);
    self.AimAt(&self._picture);
    self.Submit(self._frame);
    self.Refresh();
    return self.LastFrame();
}

// Reads _picture, which a renderer with a window fills only in Capture. The aim goes back to the
// window even when reading fails.
Pixels Renderer::LastFrame() {
    Pixels pixels(Whole(_size.x), Whole(_size.y));
    AimAt(&_picture);
    const int failed = SDL_RenderReadPixels(_renderer.get(), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.Data(),
                                            pixels.Width() * sizeof(Pixel));
    if (!_offscreen) AimAt(nullptr);
    if (failed) ThrowVideoError("can't read the picture");
    return pixels;
}

bool Renderer::Present() {
    if (!std::exchange(_awaitsPresenting, false)) return false;
    if (HasDisplay()) {
        SDL_RenderPresent(_renderer.get());
    } else {
        // Without a display nothing holds frames back, and they would pile up. Reading a pixel waits for the picture.
        const SDL_Rect corner{0, 0, 1, 1};
        Pixel pixel;
        SDL_RenderReadPixels(_renderer.get(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    }
    return true;
}

void Renderer::Refresh() {
    _framesOwed = kFramesOfARefresh;
    _backdropBatches = 0;
    // With zeros here, nothing counts as steady until four later frames in a row have shared
    // batches.
    _unchanged = {};
    _lastFrame.Clear();
}

Vec2 Renderer::OutputSize() const {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer.get(), &width, &height);
    return Vec2(width, height);
}

double Renderer::Overdraw() const {
    if (!_drawn) return 0;
    // In screens: with no clearing, nothing composed, a backdrop of 1 and layers of 0.5, the
    // answer is 1.5.
    return NeedsClearing(*_drawn) + (_composedPixels + _drawn->Filled(0, _drawn->Count())) / (_size.x * _size.y);
}

void Renderer::Record(bool still) {
    // Both textures have the size of the screen, so a new size drops them, and AimAt makes them
    // afresh.
    if (const Vec2 size(Whole(Screen::Width()), Whole(Screen::Height())); std::exchange(_size, size) != size) {
        _picture = _backdrop = {};
        Refresh();
    }
    _painter.Begin(still);
    if (!still) _entrances.BeginFrame();
    for (const Shown& shown : ShownGraphics())
        if (still || _entrances.Admit(shown)) _painter.Paint(shown);
    // Stands before the loop that reads the editions, or a texture changed here would be recorded
    // under its old one.
    Artwork::FinishNeeded();

    _frame.Clear();
    const auto& batches = _painter._batches;
    for (std::size_t i = 0; i < batches.size(); ++i) {
        const auto& [texture, additive, clip, firstVertex, firstIndex] = batches[i];
        const bool last = i + 1 == batches.size();
        // A batch ends where the next begins, the last with the array: starts of 0, 4 and 12 among
        // 20 vertices give 4, 8 and 8.
        const int endVertex = last ? std::ssize(_painter._vertices) : batches[i + 1].firstVertex;
        const int endIndex = last ? std::ssize(_painter._indices) : batches[i + 1].firstIndex;
        // The edition tells apart two states of one texture, whose pointer stays the same when it
        // gains stamps.
        _frame.Begin({texture, texture ? texture->Edition() : 0,
                      additive ? DrawList::Blend::Add : DrawList::Blend::Over, OnWholePixels(clip)});
        for (const auto& [position, c, uv] : std::span(_painter._vertices).first(endVertex).subspan(firstVertex))
            _frame.Add({position, {Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a)}, uv});
        _frame.AddTriangles(std::span(_painter._indices).first(endIndex).subspan(firstIndex));
    }
}

void Renderer::DrawIfChanged() {
    // One a frame, or the first frame of a screen would pay for all that was prepared for it.
    if (Texture* prepared = Artwork::TakePrepared()) prepared->Upload(_renderer);
    Record(false);
    const std::size_t unchanged = _frame.SharedStart(_lastFrame);
    // Both counts matter: if the last frame had 5 batches and this one has just the first 4 of
    // them, all of these are unchanged, yet the fifth must go.
    if (_framesOwed == 0 && unchanged == _frame.Count() && unchanged == _lastFrame.Count()) return;
    _framesOwed = std::max(_framesOwed - 1, 0);

    UpdateBackdrop(unchanged);
    // UpdateBackdrop may have used _layers for its own list.
    _layers.Clear();
    if (_backdropBatches > 0) AddWholeScreen(_layers, _backdrop, _size);
    _layers.Append(_frame, _backdropBatches, _frame.Count());
    _drawn = &Uncovered(_layers);
    AimAt(_offscreen ? &_picture : nullptr);
    if (!_offscreen) CentreInWindow(_renderer.get(), _size, OutputSize());
    Submit(*_drawn);
    SDL_RenderSetViewport(_renderer.get(), nullptr);  // or fingers would come in fractions of it, not of the window
    std::swap(_frame, _lastFrame);
    _awaitsPresenting = true;
}

void Renderer::UpdateBackdrop(std::size_t unchanged) {
    _composedPixels = 0;
    // A change within the composed batches makes the backdrop useless.
    if (unchanged < _backdropBatches) _backdropBatches = 0;
    std::shift_left(_unchanged.begin(), _unchanged.end(), 1);
    _unchanged.back() = unchanged;
    // The fewest of the last four drawn frames, so one change holds a batch back for a while: 7,
    // 3, 7 and 7 give 3. It can't be less than _backdropBatches, as a frame that shares fewer has
    // just set that to 0.
    const std::size_t steady = std::ranges::min(_unchanged);
    const double screen = _size.x * _size.y;
    // Counts only what isn't in the backdrop yet. On a screen of a million pixels the newly steady
    // batches must fill over 1.2 million before it is composed again.
    if (!_accelerated || !(_frame.Filled(_backdropBatches, steady) > kLeastSaving * screen)) return;

    _layers.Clear();
    _layers.Append(_frame, 0, steady);
    const DrawList& layers = Uncovered(_layers);
    AimAt(&_backdrop);
    Submit(layers);
    _backdropBatches = steady;
    _composedPixels = screen + layers.Filled(0, layers.Count());
}

// Drawing without acceleration rounds every corner to a whole pixel, and is quick only with upright rectangles.
const DrawList& Renderer::Uncovered(const DrawList& list) {
    return _accelerated ? _occlusion.Uncovered(list, kLeastQuad * _size.x * _size.y) : list;
}

// At a picture as large as the screen, or, with none, at the window.
void Renderer::AimAt(Texture* picture) {
    if (picture && !picture->_uploaded) {
        SDL_Texture* made = SDL_CreateTexture(_renderer.get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET,
                                              Whole(_size.x), Whole(_size.y));
        if (!made) ThrowVideoError("can't draw off the screen");
        picture->_uploaded.reset(made, [renderer = _renderer](SDL_Texture* ended) { SDL_DestroyTexture(ended); });
        SDL_SetTextureScaleMode(made, SDL_ScaleModeNearest);
    }
    SDL_SetRenderTarget(_renderer.get(), picture ? picture->_uploaded.get() : nullptr);
}

void Renderer::Submit(const DrawList& list) {
    if (NeedsClearing(list)) {
        SDL_SetRenderDrawColor(_renderer.get(), 0, 0, 0, 255);
        SDL_RenderClear(_renderer.get());
    }
    // Empty at first, so that the first batch sets its clip whatever an earlier list left behind.
    std::optional<Rect> clip;
    for (std::size_t i = 0; i < list.Count(); ++i) {
        const DrawList::Batch batch = list[i];
        if (std::exchange(clip, batch.brush.clip) != batch.brush.clip) {
            const SDL_Rect pixels{Whole(clip->min.x), Whole(clip->min.y), Whole(clip->Width()), Whole(clip->Height())};
            SDL_RenderSetClipRect(_renderer.get(), &pixels);
        }
        Submit(batch);
    }
}

void Renderer::Submit(const DrawList::Batch& batch) {
    const auto& [brush, corners, indices] = batch;
    SDL_Texture* texture = brush.texture ? brush.texture->Upload(_renderer) : nullptr;
    // No texture at all means plain colour, but one that couldn't be made leaves the batch out.
    if (indices.empty() || (brush.texture && !texture)) return;
    if (texture) {
        // SDL takes the blend mode from the texture if there is one, otherwise from the renderer.
        SDL_SetTextureBlendMode(texture, ModeOf(brush.blend));
    } else {
        SDL_SetRenderDrawBlendMode(_renderer.get(), ModeOf(brush.blend));
    }
    // Position, colour and uv lie together in each corner, so all three share one stride and start
    // in the first corner.
    constexpr int kStride = sizeof(DrawList::Corner);
    SDL_RenderGeometryRaw(_renderer.get(), texture, &corners[0].position.x, kStride,
                          reinterpret_cast<const SDL_Color*>(&corners[0].color), kStride, &corners[0].uv.x, kStride,
                          std::ssize(corners), indices.data(), std::ssize(indices), sizeof(int));
}

}  // namespace engine
