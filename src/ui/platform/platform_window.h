#pragma once

// The sorting layer of windows that stand in for a platform's own: over all of the game, its splash screen included.
constexpr int kPlatformLayer = 50;
