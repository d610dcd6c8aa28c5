#pragma once

#include <memory>
#include <string>

#include "engine/core/math.h"

struct SDL_Window;

namespace engine {

// Each starts the system's video for as long as the window lasts, and throws if it can't.

// About that large, as far as the desktop has room.
std::shared_ptr<SDL_Window> OpenWindow(const std::string& title, Vec2 size);
// Needs no display.
std::shared_ptr<SDL_Window> OpenUnseenWindow();

// While a window is open: whether anybody can see it.
bool HasDisplay();

[[noreturn]] void ThrowVideoError(const std::string& what);

}  // namespace engine
