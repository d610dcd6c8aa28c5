#pragma once

#include <memory>
#include <string>

#include "engine/core/event.h"
#include "engine/core/math.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

class Program;
class Renderer;

// Shows a program to a person: opens the window, hands on what they do, and steps the frames by the real clock.
class Window {
public:
    // Throws if there is no display.
    Window(Program& program, const std::string& title, Vec2 size = {1600, 900});

    void SetIcon(const std::string& drawing);
    void Resize(Vec2 size);

    // Until the window is closed or the program wants to quit; then announces the quit.
    void Run();

    // In a box of the system's, which needs no window of ours. Waits until it is closed; without a display, nothing.
    static void ShowError(const std::string& title, const std::string& text);

    Event<> onFrameShown;

private:
    void Handle(const SDL_Event& event);
    void HandleWindowEvent(int what);
    void HandlePointer(const SDL_Event& event);
    void Resume();
    void FitScreen();
    void FollowTyping();
    double FramePeriod() const;

    Program& _program;
    std::shared_ptr<SDL_Window> _window;
    Renderer& _renderer;
};

}  // namespace engine
