#pragma once

#include "foundation/core/singletons.h"

class TimeTickControllData {
public:
    TimeTickControllData(Delegate<> callBack, int diapazon, bool repeat)
        : _diapazon(diapazon), _callBack(std::move(callBack)), repeat(repeat) {}

    // Counts a tick; true if the listener was due and has been called. What it throws is logged.
    bool CheckOnPassedDiapazon();

private:
    friend class GamePlayTickTimer;

    int _passed = 0;
    int _diapazon;
    Delegate<> _callBack;
    bool repeat;
};

// Ticks after a little more than each second of game time. The listener added last is called first.
class GamePlayTickTimer : public SceneSingleton<GamePlayTickTimer> {
public:
    // Calls on every `diapozone`-th tick from now, or on the first such only, while the listener's owner lives:
    //     AddTickListener({this, &Monitor::OnMinute}, 60, true);
    void AddTickListener(Delegate<> tickListner, int diapozone, bool repeat);
    // Removes that owner's oldest listener.
    void RemoveTcikListener(const Trackable* targetClass);

    void OnFrame() override;

private:
    std::vector<std::shared_ptr<TimeTickControllData>> _tickListeners;
    float _passedMiliseconds = 0;  // in seconds
};
