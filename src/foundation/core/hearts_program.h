#pragma once

#include "engine/core.h"

// With these runs every program of this game: the game itself, the tests, the gallery and the benchmarks.
ProgramOptions HeartsOptions();
