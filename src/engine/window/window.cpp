/*
 * Runs the main loop on an SDL window and translates SDL's events for the engine. Each round of
 * Run handles the waiting events, steps the program by the time elapsed, presents the frame,
 * matches text input to what the engine wants and sleeps for the rest of the display's period.
 * Pointer positions pass through ScreenPoint, which relies on the screen size that FitScreen sets,
 * so a change of window size must reach FitScreen before later events are placed.
 */
#include "engine/window/window.h"

#include <SDL.h>

#include <chrono>
#include <cmath>
#include <thread>

#include "engine/core/program.h"
#include "engine/core/screen.h"
#include "engine/draw/renderer.h"
#include "engine/draw/video.h"
#include "engine/input/input.h"
#include "engine/motion/idle.h"
#include "engine/system/files.h"

namespace engine {
namespace {

using Stopwatch = std::chrono::steady_clock;
using Span = std::chrono::duration<double>;

std::optional<Key> KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_ESCAPE:
        // The back button of an Android device acts as Escape.
        case SDLK_AC_BACK: return Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_n: return Key::N;
        case SDLK_p: return Key::P;
        case SDLK_q: return Key::Q;
        case SDLK_r: return Key::R;
        case SDLK_u: return Key::U;
        default: return std::nullopt;
    }
}

// In a narrower window, such as one half of a desktop, the screen keeps this shape and stands in the middle.
constexpr float kNarrowestAspect = 4.0f / 3;

// From fractions of a window of that many pixels, y down.
Vec2 ScreenPoint(float x, float y, Vec2 window) { return Vec2(x, 1 - y) * window - (window - Screen::Size()) / 2; }

}  // namespace

Window::Window(Program& program, const std::string& title, Vec2 size)
    : _program(program), _window(OpenWindow(title, size)), _renderer(Renderer::Open(_window)) {
    SDL_SetWindowMinimumSize(_window.get(), 640, 360);
    FitScreen();
}

void Window::SetIcon(const std::string& drawing) {
    const auto svg = Files::Read(Files::PathOf(Folder::Assets, "art/" + drawing + ".svg"));
    auto icon = Pixels::Rasterise(svg.value_or(""), 96, 96);
    if (!icon) return Log::Error("the icon \"" + drawing + "\" can't be drawn");
    // The surface borrows the icon's pixels rather than copying them, so `icon` must outlive it.
    // SDL makes its own copy for the window, so the surface can be freed straight after.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon->Data(), icon->Width(), icon->Height(), 32,
                                                              icon->Width() * sizeof(Pixel), SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(_window.get(), surface);
    SDL_FreeSurface(surface);
}

void Window::Resize(Vec2 size) { SDL_SetWindowSize(_window.get(), static_cast<int>(size.x), static_cast<int>(size.y)); }

void Window::Run() {
    for (auto last = Stopwatch::now(); !Program::WantsToQuit();) {
        // In the background nothing moves, and nothing is spent.
        SDL_Event event;
        // Waiting blocks the thread while paused; polling only empties the queue. Both conditions
        // are asked again for each event, since handling one can pause, resume or quit.
        while (!Program::WantsToQuit() && (Program::IsPaused() ? SDL_WaitEvent(&event) : SDL_PollEvent(&event)))
            Handle(event);
        if (Program::WantsToQuit()) break;

        const auto now = Stopwatch::now();
        // Gets the whole time since the previous step, including any spent waiting in the
        // background.
        _program.Step(Span(now - std::exchange(last, now)).count());
        // The result sets the sleep below. At 60 Hz a shown frame sleeps until 15 ms after the
        // step began and leaves the rest of the 16.7 to the display; one that wasn't shown takes
        // the full period.
        const bool shown = _renderer.Present();
        onFrameShown.InvokeGuarded("a handler of the window");
        FollowTyping();
        // Presenting waits for the display where it can; where it doesn't, this keeps the loop from racing.
        std::this_thread::sleep_until(now + Span(FramePeriod() * (shown ? 0.9 : 1)));
    }
    _program.AnnounceQuit();
}

void Window::ShowError(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

void Window::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: return Program::Quit();
        case SDL_WINDOWEVENT: return HandleWindowEvent(event.window.event);
        // Phones report the background through events of their own, which take the same path as
        // minimising and restoring.
        case SDL_APP_WILLENTERBACKGROUND: return HandleWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
        case SDL_APP_DIDENTERFOREGROUND: return HandleWindowEvent(SDL_WINDOWEVENT_RESTORED);
        // The contents of render targets have been lost, so they must be drawn again.
        case SDL_RENDER_TARGETS_RESET: return _renderer.Refresh();
        case SDL_TEXTINPUT: return Input::Type(event.text.text);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // Repeats aren't filtered out, so a held Backspace arrives as KeyDown again and again.
            // Keys that KeyOf doesn't know are dropped; their letters still come in as
            // SDL_TEXTINPUT.
            if (const auto key = KeyOf(event.key.keysym.sym))
                (event.type == SDL_KEYDOWN ? Input::KeyDown : Input::KeyUp)(*key);
            return;
        default: return HandlePointer(event);
    }
}

void Window::HandleWindowEvent(int what) {
    switch (what) {
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_EXPOSED: return _renderer.Refresh();
        case SDL_WINDOWEVENT_SIZE_CHANGED: Idle::Wake(); return FitScreen();
        // The pointer is cancelled before the pause, since its release may happen where this
        // window doesn't hear of it.
        case SDL_WINDOWEVENT_MINIMIZED: Input::PointerCancel(); return _program.SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED: return Resume();
        // Losing the focus alone doesn't pause: a window that is still visible keeps running.
        case SDL_WINDOWEVENT_FOCUS_LOST: Input::PointerCancel(); return _program.SetFocused(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED: Resume(); return _program.SetFocused(true);
    }
}

void Window::HandlePointer(const SDL_Event& event) {
    int width = 1, height = 1, mouseX = 0, mouseY = 0;
    SDL_GetWindowSize(_window.get(), &width, &height);
    const Vec2 pixels = _renderer.OutputSize();
    // Mouse positions are in window units, which can be larger than pixels on a dense display, so
    // they become fractions first. In a window 800 wide with 1600 pixels, x 400 gives 400.5 / 800
    // * 1600 = 801. The half aims at the middle of the unit.
    const auto mouse = [&](float x, float y) { return ScreenPoint((x + 0.5f) / width, (y + 0.5f) / height, pixels); };
    // Touch positions already are fractions of the window. Adding 1 to the finger's number keeps 0
    // free for the mouse.
    const auto finger = [&](void (*tell)(Vec2, int)) {
        if (SDL_GetTouchDeviceType(event.tfinger.touchId) == SDL_TOUCH_DEVICE_DIRECT)  // not a touchpad
            tell(ScreenPoint(event.tfinger.x, event.tfinger.y, pixels), static_cast<int>(event.tfinger.fingerId) + 1);
    };
    const auto button = [&](void (*tell)(Vec2, int)) {
        if (event.button.button == SDL_BUTTON_LEFT) tell(mouse(event.button.x, event.button.y), 0);
    };
    switch (event.type) {
        case SDL_FINGERDOWN: return finger(Input::PointerDown);
        case SDL_FINGERMOTION: return finger(Input::PointerMove);
        case SDL_FINGERUP: return finger(Input::PointerUp);
        case SDL_MOUSEBUTTONDOWN: return button(Input::PointerDown);
        case SDL_MOUSEBUTTONUP: return button(Input::PointerUp);
        case SDL_MOUSEMOTION: return Input::PointerMove(mouse(event.motion.x, event.motion.y));
        case SDL_MOUSEWHEEL:
            // The position is asked for here, as the event is used only for how far the wheel
            // turned.
            SDL_GetMouseState(&mouseX, &mouseY);
            return Input::Wheel(mouse(mouseX, mouseY), {event.wheel.preciseX, event.wheel.preciseY});
    }
}

void Window::Resume() {
    _program.SetPaused(false);
    _renderer.Refresh();
}

void Window::FitScreen() {
    const Vec2 pixels = _renderer.OutputSize();
    // A window of 1000 by 1000 pixels gets a screen of 1000 by 750, and ScreenPoint takes off the
    // 125 below it. At 1600 by 900 the limit would be 1200, so the full height is used.
    Screen::Resize({pixels.x, std::min(pixels.y, std::round(pixels.x / kNarrowestAspect))});
    _renderer.Refresh();  // the screen may be the same, and only stand elsewhere
}

// On a phone this brings up the keyboard.
void Window::FollowTyping() {
    // Runs after every frame, so SDL is called only when the wish and the actual state differ.
    if (Input::WantsTyping() == static_cast<bool>(SDL_IsTextInputActive())) return;
    (Input::WantsTyping() ? SDL_StartTextInput : SDL_StopTextInput)();
}

double Window::FramePeriod() const {
    // Zeroed, so that a failed query gives 60 Hz just like a display that reports no rate. Asking
    // each frame follows the window to another display.
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window.get()), &mode);
    return 1.0 / (mode.refresh_rate > 0 ? mode.refresh_rate : 60);
}

}  // namespace engine
