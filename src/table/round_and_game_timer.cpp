/*
 * Adds the clock's latest step to both totals.
 */
#include "table/round_and_game_timer.h"

#include "engine/core.h"

void RoundAndGameTimer::Update() {
    currentRoundTime += Clock::DeltaTime();
    currentGameTime += Clock::DeltaTime();
    // The countdown runs only while showDebug is on, and starts at zero, so the first log comes
    // almost at once.
    if (!showDebug || (debugTime -= Clock::DeltaTime()) >= 0) return;
    debugTime = 3;
    Log::Info(Format("currentRoundTime {0} currentGameTime {1}", currentRoundTime, currentGameTime));
}
