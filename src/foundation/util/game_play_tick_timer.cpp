/*
 * Adds up frame time into ticks and offers each tick to the listeners, newest first. Each entry
 * counts its own ticks and calls back when its count is full; the timer then drops it unless it
 * repeats.
 */
#include "foundation/util/game_play_tick_timer.h"

bool TimeTickControllData::CheckOnPassedDiapazon() {
    if (++_passed < _diapazon) return false;
    _passed = 0;
    Guard("a tick listener", _callBack);
    return true;
}

void GamePlayTickTimer::AddTickListener(Delegate<> tickListner, int diapozone, bool repeat) {
    _tickListeners.push_back(std::make_shared<TimeTickControllData>(std::move(tickListner), diapozone, repeat));
}

void GamePlayTickTimer::RemoveTcikListener(const Trackable* targetClass) {
    const auto oldest = std::ranges::find_if(
        _tickListeners, [&](const auto& entry) { return entry->_callBack.IsOwnedBy(targetClass); });
    if (oldest != _tickListeners.end()) _tickListeners.erase(oldest);
}

void GamePlayTickTimer::OnFrame() {
    _passedMiliseconds += Clock::DeltaTime();
    if (_passedMiliseconds <= 1) return;
    // What exceeds a second is dropped, so a long frame gives one tick, not several.
    _passedMiliseconds = 0;

    std::erase_if(_tickListeners, [](const auto& entry) { return !entry->_callBack; });
    // Walks a copy, because a callback may add or remove listeners; one added now waits for the
    // next tick.
    for (const auto& entry : std::vector(_tickListeners.rbegin(), _tickListeners.rend())) {
        const bool removedMeanwhile = std::ranges::find(_tickListeners, entry) == _tickListeners.end();
        if (!removedMeanwhile && entry->CheckOnPassedDiapazon() && !entry->repeat) std::erase(_tickListeners, entry);
    }
}
