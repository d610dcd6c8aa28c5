#include "engine/draw/video.h"

#include <SDL.h>

#include <stdexcept>

namespace engine {
namespace {

void StartVideo() {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) ThrowVideoError("can't reach a display");
}

std::shared_ptr<SDL_Window> Create(const std::string& title, Vec2 size, Uint32 flags) {
    const auto create = [&](Uint32 more) {
        return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, static_cast<int>(size.x),
                                static_cast<int>(size.y), flags | more);
    };
    // Made for the accelerated renderer from the start, it needn't be made a second time.
    SDL_Window* window = create(SDL_WINDOW_OPENGL);
    if (!window) window = create(0);
    if (!window) ThrowVideoError("can't open a window");
    return {window, [](SDL_Window* ended) {
                SDL_DestroyWindow(ended);
                SDL_QuitSubSystem(SDL_INIT_VIDEO);
            }};
}

}  // namespace

std::shared_ptr<SDL_Window> OpenWindow(const std::string& title, Vec2 size) {
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    StartVideo();
    // Left to itself, the library would rather draw for nobody than fail.
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && !HasDisplay()) throw std::runtime_error("can't reach a display");
    if (SDL_Rect room; HasDisplay() && SDL_GetDisplayUsableBounds(0, &room) == 0)
        size *= std::min({1.0f, 0.92f * room.w / size.x, 0.92f * room.h / size.y});
    return Create(title, size, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

std::shared_ptr<SDL_Window> OpenUnseenWindow() {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    StartVideo();
    return Create("", {16, 16}, SDL_WINDOW_HIDDEN);
}

bool HasDisplay() { return SDL_GetCurrentVideoDriver() != std::string_view("offscreen"); }

void ThrowVideoError(const std::string& what) { throw std::runtime_error(what + ": " + SDL_GetError()); }

}  // namespace engine
