#pragma once

#include <memory>

#include "engine/draw/painter.h"
#include "engine/draw/pixels.h"

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

namespace engine {

// Draws the canvases, into a window or without any display. A program has at most one, and none while nobody looks.
class Renderer {
public:
    // From now on every frame is drawn. Throws if there is nothing to draw with.
    static Renderer& Open(std::shared_ptr<SDL_Window> window);
    static Renderer& OpenOffscreen();
    // Whether frames are being drawn.
    static bool IsDrawing();

    // The screen as it is now, with every picture and letter at its exact size. Works without a display or an Open.
    static Pixels Capture();

    // A frame's drawing only queues commands; this has them carried out and shown.
    void Present();
    Vec2 OutputSize() const;

    static void DrawFrame();

private:
    Renderer(std::shared_ptr<SDL_Window> window, bool offscreen);
    static Renderer& Offscreen();
    void Draw(bool still);
    void Clip(Rect pixels);
    void Submit(const Painter::Batch& batch, int endVertex, int endIndex);
    void AimAtOwnPicture();

    std::shared_ptr<SDL_Renderer> _renderer;
    std::shared_ptr<SDL_Texture> _picture;
    Vec2 _pictureSize;
    bool _offscreen, _drawsFrames = false;
    Painter _painter;
    std::vector<Pixel> _colors;
};

}  // namespace engine
