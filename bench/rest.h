#pragma once

#include <functional>

namespace bench {

// What the game costs while nobody touches it, in percent of a core: all threads, sound, and a window of 1280 x 720
// whose pixels are really filled, over ten seconds that begin fifteen seconds after the player has arrived.
// `steer` is called after every frame from the start of the application on, until it says that the player is there.
// For a measurement in a process of its own.
double RestCpuPercent(const std::function<bool()>& steer);

}  // namespace bench
