#pragma once

#include <array>
#include <memory>

#include "engine/draw/entrances.h"
#include "engine/draw/occlusion.h"
#include "engine/draw/painter.h"
#include "engine/draw/texture.h"

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

namespace engine {

// Draws the canvases, into a window or without any display. A program has at most one, and none while nobody looks.
// It does no more than it must: a frame like the last isn't drawn, the back layers are composed into one picture for as
// long as they stay as they are, and what is covered is left out.
class Renderer {
public:
    // From now on frames are drawn. Throws if there is nothing to draw with.
    static Renderer& Open(std::shared_ptr<SDL_Window> window);
    static Renderer& OpenOffscreen();
    // Whether frames are being drawn.
    static bool IsDrawing();

    // The screen as it is now, with every picture and letter at its exact size. Works without a display or an Open.
    static Pixels Capture();

    // A frame's drawing only queues commands; this has them carried out and shown. False if there was nothing new to
    // show.
    bool Present();
    // The window may have lost what it showed: the next frames are drawn afresh, changed or not.
    void Refresh();
    Vec2 OutputSize() const;

    // Of the frame drawn last: how often it filled each pixel, clearing and composing included, and, without a window,
    // what it shows.
    double Overdraw() const;
    Pixels LastFrame();

    static void DrawFrame();

private:
    Renderer(std::shared_ptr<SDL_Window> window, bool offscreen);
    static Renderer& Offscreen();
    void Record(bool still);
    void DrawIfChanged();
    void UpdateBackdrop(std::size_t unchanged);
    const DrawList& Uncovered(const DrawList& list);
    void Submit(const DrawList& list);
    void Submit(const DrawList::Batch& batch);
    void AimAt(Texture* picture);

    std::shared_ptr<SDL_Renderer> _renderer;
    bool _offscreen, _accelerated = true, _drawsFrames = false;
    Vec2 _size;
    Texture _picture;  // takes the window's place
    Painter _painter;
    Entrances _entrances;
    Occlusion _occlusion;

    DrawList _frame, _lastFrame, _layers;
    const DrawList* _drawn = nullptr;
    int _framesOwed = 0;
    bool _awaitsPresenting = false;

    Texture _backdrop;
    std::size_t _backdropBatches = 0;         // how many of the frame's first batches it stands for
    std::array<std::size_t, 4> _unchanged{};  // how many each of the last frames shared with the one before it
    double _composedPixels = 0;
};

}  // namespace engine
