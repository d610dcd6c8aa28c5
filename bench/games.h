#pragma once

#include "game/engine/headless_game.h"

namespace bench {

// Plays `count` games, with the seeds from that of `first` upwards, in as many processes as there are cores. The
// reports are in the order of the seeds, and don't depend on the number of cores. No Program may be running.
std::vector<GameReport> PlayGames(const GameSetup& first, int count);

}  // namespace bench
