#pragma once

#include "engine/core.h"

// The debug console's switches on the scoring.
class SVHDebug : public Component {
public:
    static inline Global<Ref<SVHDebug>> inst;

    void OnCreated() override { inst = this; }

    // Forces the human's final place, 0 being first; -1 stops that.
    void SetPlace(int place);
    // The round score that a seat needs for it.
    int GetFakeScoreByPlace(int seat) const;

    bool hardPlace = false;
    bool debugWinPerfectRound = false;  // the human takes no points

private:
    int _place = -1;
};
